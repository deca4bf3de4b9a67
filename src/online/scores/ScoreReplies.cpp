/*
 * Turns the text of replies into values. A marker, sought anywhere in the text, decides whether
 * the reply is of the expected kind; only then is the rest read. XML replies share `readDocument`,
 * which passes the root to a function that walks its children. A missing marker and a malformed
 * rest stay distinguishable, because callers show different error codes for them.
 */
#include "online/scores/ScoreReplies.h"

#include "core/files/XmlDocument.h"
#include "core/text/Text.h"
#include "profile/Difficulty.h"
#include "profile/LevelProgress.h"

#include <charconv>
#include <limits>
#include <string_view>

using BGUI::XmlElement;

namespace ScoreReplies {

namespace {

bool contains(const std::string& reply, std::string_view marker)
{
    return reply.find(marker) != std::string::npos;
}

// Returns what follows the prefix, if the reply opens with it and goes on with digits only.
std::optional<std::string_view> digitsAfter(std::string_view prefix, std::string_view reply)
{
    if (!reply.starts_with(prefix) || !BGUI::isStringInt(reply.substr(prefix.size())))
        return std::nullopt;
    return reply.substr(prefix.size());
}

// Returns nothing for no digits, and for more than an int holds.
std::optional<int> toInt(std::string_view digits)
{
    int value = 0;
    // `from_chars` stops quietly at the first character that is no digit, so the callers pass only
    // what `digitsAfter` has let through.
    if (std::from_chars(digits.data(), digits.data() + digits.size(), value).ec != std::errc())
        return std::nullopt;
    return value;
}

// Loads the reply only if it holds the marker. Text that does not load, or has no root, gives a
// result with the marker but no value; `readRoot` itself cannot report a failure.
template <class Value>
Parsed<Value> readDocument(const std::string& reply, std::string_view marker,
                           Value (*readRoot)(XmlElement root))
{
    if (!contains(reply, marker))
        return {};
    BGUI::XmlDocument document;
    if (!document.loadString(reply) || !document.getRoot())
        return {true, std::nullopt};
    return {true, readRoot(document.getRoot())};
}

std::string textOf(const XmlElement& element, const char* attribute)
{
    std::string text;
    element.queryStringAttribute(attribute, text);
    return text;
}

std::optional<int> numberOf(const XmlElement& element, const char* attribute)
{
    int number = 0;
    // The query returns 0 for success, so an attribute with the number 0 stays distinct from one
    // that could not be read.
    return element.queryIntAttribute(attribute, number) == 0 ? std::optional(number) : std::nullopt;
}

LevelKey levelOf(const XmlElement& element)
{
    LevelKey level{textOf(element, "levelname")};
    // Fills in the number of players and the deadly flag from the server's word for the type.
    LevelProgress::HSTypeToInGame(textOf(element, "leveltype"), level.numPlayers, level.deadly);
    return level;
}

Limits limitsOf(XmlElement root)
{
    Limits result;
    // A limit whose numbers cannot be read is kept, with zeros in their place.
    while (const XmlElement limit = root.iterateChildren("highscorelimit"))
        result.limits.push_back({levelOf(limit), numberOf(limit, "beforeversion").value_or(0),
                                 numberOf(limit, "limitbesttime").value_or(0)});
    while (const XmlElement gold = root.iterateChildren("settogoldtime"))
        result.setToGoldTime.push_back(
            {levelOf(gold), difficultyToInt(textOf(gold, "difficulty"))});
    return result;
}

std::optional<std::vector<ProfileScores::Entry>> sectionOf(XmlElement& root, const char* name)
{
    // The search begins again at the first child, so the two sections may come in either order.
    root.resetIterateChildren();
    XmlElement section = root.iterateChildren(name);
    // A missing section gives no list, while one without entries gives an empty list.
    if (!section)
        return std::nullopt;

    std::vector<ProfileScores::Entry> entries;
    while (const XmlElement entry = section.iterateChildren())
        entries.push_back(
            {{textOf(entry, "ln"), textOf(entry, "lt"), textOf(entry, "d")}, numberOf(entry, "s")});
    return entries;
}

ProfileScores profileScoresOf(XmlElement root)
{
    return {sectionOf(root, "hashighscores"), sectionOf(root, "nohighscores")};
}

std::vector<Place> placesOf(XmlElement root)
{
    std::vector<Place> places;
    while (const XmlElement place = root.iterateChildren())
        places.push_back({textOf(place, "name"), numberOf(place, "score").value_or(0)});
    return places;
}

}

std::optional<int> readProfileID(const std::string& reply)
{
    const auto digits = digitsAfter("profileid:", reply);
    // A number too large for an int gives no ID, whereas `readRank` accepts such a number.
    return digits ? toInt(*digits) : std::nullopt;
}

Parsed<int> readRank(const std::string& reply)
{
    if (!contains(reply, "rank:"))
        return contains(reply, "norank") ? Parsed<int>{true, 0} : Parsed<int>{};
    const auto digits = digitsAfter("rank:", reply);
    if (!digits)
        return {true, std::nullopt};
    // No digits also count as rank 0. A number beyond the int range, such as 99999999999, becomes
    // the largest int, and the scoreboard then opens at its own upper limit.
    return {true, digits->empty() ? 0 : toInt(*digits).value_or(std::numeric_limits<int>::max())};
}

Parsed<Limits> readLimits(const std::string& reply)
{
    return readDocument(reply, "<highscorelimits>", limitsOf);
}

Parsed<ProfileScores> readProfileScores(const std::string& reply)
{
    return readDocument(reply, "<highscores>", profileScoresOf);
}

Parsed<std::vector<Place>> readLevelScores(const std::string& reply)
{
    return readDocument(reply, "<highscores>", placesOf);
}

}
