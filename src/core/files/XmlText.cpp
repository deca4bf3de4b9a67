/*
 * Rewrites XML text in a single pass. The main loop copies the words up to the next "<", decides
 * from the characters there what kind of piece follows, and takes that piece off the front of the
 * text. Character references are converted in words and in element tags, but not in comments and
 * CDATA sections, where they are plain text. Leaving the loop early is how a text is cut off: what
 * was copied so far is returned.
 */
#include "core/files/XmlText.h"

#include <algorithm>
#include <cctype>
#include <charconv>

namespace BGUI {

namespace {

constexpr int deepestNesting = 200;
constexpr int mostAttributes = 100; // of one element

// Without the mark, the piece reaches to the end of the text, so the main loop still advances and
// ends.
std::size_t endAfter(std::string_view text, std::string_view mark, std::size_t from)
{
    const std::size_t found = text.find(mark, from);
    return found == std::string_view::npos ? text.size() : found + mark.size();
}

struct Tag {
    std::size_t length = 0;
    int attributes = 0;
};

// A ">" within a quoted value doesn't end the tag.
Tag measureTag(std::string_view text)
{
    Tag tag;
    char quote = 0;
    while (tag.length < text.size()) {
        const char c = text[tag.length++];
        if (quote) {
            if (c == quote)
                quote = 0;
        } else if (c == '"' || c == '\'') {
            quote = c;
        } else if (c == '=') {
            // An attribute needs an equals sign outside quotes, so <a b="x=y" c="1"> counts two.
            ++tag.attributes;
        } else if (c == '>') {
            break;
        }
    }
    return tag;
}

// Has no one-byte form, so the code must be at least 0x80. For 0x2026 it appends e2, then 80 from
// follow(6) and a6 from follow(0).
void appendUtf8(std::string& out, unsigned code)
{
    const auto append = [&](unsigned byte) { out += static_cast<char>(byte); };
    const auto follow = [&](int shift) { append(0x80 | ((code >> shift) & 0x3f)); };

    if (code < 0x800) {
        append(0xc0 | (code >> 6));
    } else if (code < 0x10000) {
        append(0xe0 | (code >> 12));
        follow(6);
    } else {
        append(0xf0 | (code >> 18));
        follow(12);
        follow(6);
    }
    follow(0);
}

// Appends the text, converting character references beyond ASCII, such as "&#8230;", to UTF-8.
// Returns false at a malformed character reference.
bool appendWithReferences(std::string& out, std::string_view part)
{
    for (;;) {
        const std::size_t start = part.find("&#");
        out += part.substr(0, start);
        if (start == std::string_view::npos)
            return true;

        part.remove_prefix(start);
        const bool isHex = part.substr(2).starts_with('x');
        const char* digits = part.data() + (isHex ? 3 : 2);
        const char* end = part.data() + part.size();
        unsigned code = 0;
        const auto [stop, error] =
            std::from_chars(std::min(digits, end), end, code, isHex ? 16 : 10);
        // Refuses "&#;", which has no digits, "&#12" without its semicolon, and "&#1114112;",
        // which is one beyond the last Unicode code. A number too large for unsigned sets error.
        if (error != std::errc() || stop == end || *stop != ';' || code > 0x10ffff)
            return false;

        const std::size_t length = stop + 1 - part.data();
        // ASCII references are left to the parser: "&#60;" written out as "<" would begin a tag.
        if (code < 0x80)
            out += part.substr(0, length);
        else
            appendUtf8(out, code);
        part.remove_prefix(length);
    }
}

bool beginsElement(std::string_view tag)
{
    // A lone "<" at the end gives 0, which begins nothing. Bytes from 0x7f count as letters, so a
    // name may begin with a UTF-8 character.
    const unsigned char c = tag.size() > 1 ? tag[1] : 0;
    return std::isalpha(c) || c == '_' || c >= 0x7f;
}

}

std::string makeSafeXmlText(std::string_view text)
{
    constexpr std::string_view byteOrderMark = "\xef\xbb\xbf";
    if (text.starts_with(byteOrderMark))
        text.remove_prefix(byteOrderMark.size());

    std::string safe;
    safe.reserve(text.size());
    int depth = 0;

    while (!text.empty()) {
        const std::size_t words = std::min(text.find('<'), text.size());
        if (!appendWithReferences(safe, text.substr(0, words)))
            break;
        text.remove_prefix(words);

        std::size_t length;
        if (text.starts_with("<!--") || text.starts_with("<![CDATA[")) {
            // The search starts behind the opening mark, so the dashes of "<!-->" don't also close
            // the comment.
            length = text[2] == '-' ? endAfter(text, "-->", 4) : endAfter(text, "]]>", 9);
            safe += text.substr(0, length);
        } else if (text.starts_with("</")) {
            length = endAfter(text, ">", 0);
            safe += text.substr(0, length);
            // Surplus end tags must not make the depth negative, or later elements could nest
            // deeper than the limit.
            depth = std::max(depth - 1, 0);
        } else if (beginsElement(text)) {
            const auto [tagLength, attributes] = measureTag(text);
            length = tagLength;
            const std::string_view tag = text.substr(0, length);
            // A tag that closes itself adds no level. The 200th open level is still accepted and
            // the 201st ends the text.
            if (attributes > mostAttributes || (!tag.ends_with("/>") && ++depth > deepestNesting))
                break;
            if (!appendWithReferences(safe, tag))
                break;
        } else {
            // Declarations are dropped: the game does not need them.
            length = endAfter(text, ">", 0);
        }
        text.remove_prefix(length);
    }
    return safe;
}

}
