/*
 * Converts numbers and times to text and back, edits strings, matches wildcard patterns and hashes
 * text. The number functions share formatted, and the clock displays build on them, with minDigits
 * for leading zeros. wildcardMatch lets some names through at once and leaves the rest to
 * wildcardFit1, which reads its pattern through elementAt. Both public hash functions reduce the
 * value of hashOf to the range asked for. No state is kept between calls.
 */
#include "core/text/Text.h"

#include "core/math/Numbers.h"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <limits>

namespace BGUI {

namespace {

// The values go to snprintf unchecked, so their types have to agree with the format.
template <class... Values>
std::string formatted(const char* format, Values... values)
{
    char text[256]; // a longer result is cut
    std::snprintf(text, sizeof text, format, values...);
    return text;
}

// Formats minutes or seconds with two digits. A negative value counts as 0.
std::string twoDigits(int n)
{
    std::string text = intToString(std::max(n, 0));
    minDigits(text, 2);
    return text;
}

}

std::string boolToString(int v)
{
    return v ? "true" : "false";
}
std::string intToString(int v)
{
    return formatted("%d", v);
}
std::string doubleToString(double v)
{
    return formatted("%f", v);
}
std::string doubleToString(double v, int decimals)
{
    // The asterisk takes the precision from decimals. A negative one counts as not given, which
    // means six decimals.
    return formatted("%.*f", decimals, v);
}
std::string floatToString(double v)
{
    return formatted("%f", v);
}
std::string doubleToStringSci(double v)
{
    return formatted("%e", v);
}
std::string doubleToStringScientific(double v)
{
    // One decimal: 12345 gives "1.2e+04".
    return formatted("%.1e", v);
}

std::string doubleToStringRemoveZeros(double v)
{
    std::string text = doubleToString(v);
    // Infinity and NaN have no point, and neither has a huge number that formatted cut short.
    // Erasing zeros there would change the value.
    if (text.find('.') == std::string::npos)
        return text;

    // 2.5 goes from "2.500000" to "2.5". 3 goes from "3.000000" to "3.", and then loses its point
    // as well.
    text.erase(text.find_last_not_of('0') + 1);
    if (text.back() == '.')
        text.pop_back();
    return text;
}

int stringToInt(const std::string& text)
{
    using Int = std::numeric_limits<int>;
    // Reads leading digits and ignores what follows: "12abc" gives 12 and "abc" gives 0. strtol
    // stops at the limits of long, and the clamp covers platforms where long is wider than int.
    const long value = std::strtol(text.c_str(), nullptr, 10);
    return static_cast<int>(std::clamp<long>(value, Int::min(), Int::max()));
}

double stringToDouble(const std::string& text)
{
    return std::strtod(text.c_str(), nullptr);
}
float stringToFloat(const std::string& text)
{
    return static_cast<float>(stringToDouble(text));
}

bool isStringInt(std::string_view text)
{
    // No sign is accepted, and an empty text counts as an integer because all_of is true for an
    // empty range.
    return std::all_of(text.begin(), text.end(), isDigit);
}

// The zeros go in front of everything, a minus sign included: "-5" with three digits becomes
// "0-5". This is why twoDigits raises negative values to 0 first.
void minDigits(std::string& text, int digits)
{
    const int missing = digits - static_cast<int>(text.size());
    if (missing > 0)
        text.insert(0, missing, '0');
}

std::string removeNumPrefix(const std::string& text)
{
    const std::size_t dot = text.find('.');
    // "12.name" becomes "name", while ".name" and "12." stay as they are. The test for dot > 0 is
    // needed because isStringInt accepts an empty text.
    const bool isPrefixed = dot != std::string::npos && dot > 0 && dot + 1 < text.size() &&
                            isStringInt(std::string_view(text).substr(0, dot));
    return isPrefixed ? text.substr(dot + 1) : text;
}

std::string stringToUpper(std::string text)
{
    // toupper is undefined for negative values other than EOF, so a char that may be signed has to
    // pass through unsigned char.
    for (char& c : text)
        c = static_cast<char>(std::toupper(static_cast<unsigned char>(c)));
    return text;
}

std::string stringToLower(std::string text)
{
    for (char& c : text)
        c = static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
    return text;
}

std::string timeSecondsToSecondDisplay(int s)
{
    // 125 gives "2:05". Minutes are not split into hours, so 3600 gives "60:00".
    return intToString(s / 60) + ":" + twoDigits(s % 60);
}

std::string doubleTimeSecondsToSecondDisplay(double s, bool roundUp)
{
    // 59.2 shows as "1:00" when rounded up and as "0:59" otherwise.
    return timeSecondsToSecondDisplay(roundUp ? roundUpToInt(s) : truncateToInt(s));
}

std::string timeHundredthsToHundredthsDisplay(int h)
{
    // A minute has 6000 hundredths. 7545 leaves 1545 and gives "1:15.45".
    const int rest = h % 6000;
    return intToString(h / 6000) + ":" + twoDigits(rest / 100) + "." + twoDigits(rest % 100);
}

std::string getTimePreciseString(double s)
{
    const int whole = truncateToInt(s);
    std::string minutes = intToString(whole / 60);
    std::string seconds = intToString(whole % 60);
    // Cut, not rounded, so that the milliseconds cannot reach 1000. 75.25 seconds give
    // "01:15:250".
    std::string milliseconds = intToString(truncateToInt((s - whole) * 1000));
    minDigits(minutes, 2);
    minDigits(seconds, 2);
    minDigits(milliseconds, 3);
    return minutes + ":" + seconds + ":" + milliseconds;
}

std::string getTimeString(double s)
{
    // From 100 minutes on, the minutes would need a third digit.
    return s >= 6000 ? "-" : getTimePreciseString(s);
}

void searchAndReplace(std::string& text, std::string_view search, std::string_view replacement)
{
    // An empty search would be found at the same place again and again, and the loop would not
    // end.
    if (search.empty())
        return;
    std::string result;
    std::size_t done = 0;
    for (std::size_t at = text.find(search); at != std::string::npos;
         at = text.find(search, done)) {
        // Copies the stretch before the match, then the replacement. The search goes on in the old
        // text behind the match, so a replacement that contains the searched text is not replaced
        // again.
        result.append(text, done, at - done).append(replacement);
        done = at + search.size();
    }
    text = result.append(text, done, std::string::npos);
}

namespace {

// One element of a wildcard pattern other than '*': its length, and whether it matches the
// character.
struct PatternElement {
    std::size_t length = 1;
    bool fits = false;
};

// start has to lie inside the pattern and not on a '*', which the caller handles.
PatternElement elementAt(std::string_view pattern, std::size_t start, char c)
{
    if (pattern[start] != '[')
        return {1, pattern[start] == '?' || pattern[start] == c};

    const bool isNegated = pattern.substr(start + 1, 1) == "!";
    const std::size_t first = start + 1 + isNegated;
    const std::size_t end = pattern.find(']', first + 1); // a ']' right at the start is a member
    // Without a closing bracket, '[' stands for itself.
    if (end == std::string_view::npos)
        return {1, c == '['};

    bool isMember = false;
    for (std::size_t i = first; i < end; ++i) {
        // A '-' makes a range only between two characters in ascending order. In "[a-c]" it does,
        // and i skips to the 'c'; in "[a-]" both 'a' and '-' are plain members.
        const bool isRange = i + 2 < end && pattern[i + 1] == '-' && pattern[i] < pattern[i + 2];
        isMember |= isRange ? pattern[i] <= c && c <= pattern[i + 2] : pattern[i] == c;
        if (isRange)
            i += 2;
    }
    // The length covers both brackets, 5 for "[a-c]". The comparison inverts the result for a set
    // that starts with '!'.
    return {end + 1 - start, isMember != isNegated};
}

}

bool wildcardMatch(std::string_view pattern, std::string_view name)
{
    // Names of digits only, the empty name and "0null" match whatever the pattern is.
    return isStringInt(name) || name == "0null" || wildcardFit1(pattern, name);
}

// Backtracks only to the last '*', since an earlier one could not match more.
bool wildcardFit1(std::string_view pattern, std::string_view text)
{
    std::size_t p = 0;
    std::size_t t = 0;
    std::size_t afterStar = std::string_view::npos;
    std::size_t starTaken = 0; // where the text after the last '*' starts

    while (t < text.size()) {
        if (p < pattern.size() && pattern[p] == '*') {
            // The star takes nothing at first. These two positions are where matching resumes when
            // a later element fails.
            afterStar = ++p;
            starTaken = t;
            continue;
        }
        if (p < pattern.size()) {
            const PatternElement element = elementAt(pattern, p, text[t]);
            if (element.fits) {
                p += element.length;
                ++t;
                continue;
            }
        }
        if (afterStar == std::string_view::npos)
            return false;
        // Lets the star take one more character and tries again. For "*ab" and "aab", the second
        // 'a' fails against 'b', so the star takes the first 'a' and the rest fits.
        p = afterStar;
        t = ++starTaken;
    }
    // The text is used up, so what is left of the pattern may only be stars, which match nothing
    // as well.
    return pattern.find_first_not_of('*', p) == std::string_view::npos;
}

// Only '*' is special here; '?' and '[' stand for themselves.
bool wildcardFit2(std::string_view pattern, std::string_view text)
{
    bool afterStar = false;
    while (!pattern.empty()) {
        if (pattern.front() == '*') {
            afterStar = true;
            pattern.remove_prefix(1);
            continue;
        }
        const std::string_view piece = pattern.substr(0, pattern.find('*'));
        const std::size_t at = text.find(piece);
        // A piece without a star before it has to start right where the previous one ended.
        if (at == std::string_view::npos || (at > 0 && !afterStar))
            return false;
        text.remove_prefix(at + piece.size());
        pattern.remove_prefix(piece.size());
        afterStar = false;
    }
    return afterStar || text.empty();
}

namespace {

// Bytes from 0x80 on count as negative. The names of existing save files depend on that.
std::uint32_t hashOf(std::string_view text)
{
    std::uint32_t hash = 5381;
    // Unsigned arithmetic wraps modulo 2^32 by definition. "a" gives 5381 * 33 + 97 = 177670.
    for (char c : text)
        hash = hash * 33 + static_cast<std::uint32_t>(static_cast<signed char>(c));

    // Takes the magnitude of the hash read as a signed number. 0x80000000 is its own negative and
    // stays as it is.
    const bool isNegative = hash & 0x80000000;
    return isNegative ? 0 - hash : hash;
}

}

std::string stringHashDigits(std::string_view text, int digits)
{
    // Nine digits at most, because 10^10 would not fit in range. "a" with seven digits gives
    // "0177670", with four "7670".
    const int wanted = std::clamp(digits, 1, 9);
    std::uint32_t range = 1;
    for (int i = 0; i < wanted; ++i)
        range *= 10;

    std::string hash = std::to_string(hashOf(text) % range);
    minDigits(hash, wanted);
    return hash;
}

int stringHashMaxSize(std::string_view text, int max)
{
    const std::int64_t hash = static_cast<std::int32_t>(hashOf(text));
    // max itself is a possible result, hence the 1, added in 64 bits so that the largest int does
    // not overflow. A max of -1 gives size 0, which must not reach the remainder. "a" with max 99
    // gives 70.
    const std::int64_t size = std::int64_t(max) + 1;
    return size == 0 ? 0 : static_cast<int>(hash % size);
}

}
