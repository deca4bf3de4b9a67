/*
 * Joins SVG files as text and renders the result to pixels with librsvg. read parses a file with
 * TinyXML, prints its elements back as XML and pastes in the files that it borrows; draw puts them
 * behind a new root with a margin, the common definitions and the folder's shared file, checks the
 * references, renders the whole and cuts the margin off. The regular expressions and text searches
 * rely on the form in which TinyXML prints, so a file's text must pass through readAlone first.
 * What goes wrong in draw is added to the problems, and nothing is returned.
 */
#include "datamaker/Look.h"

#include "datamaker/Lines.h"
#include "datamaker/Problems.h"

#include <librsvg/rsvg.h>
#include <tinyxml.h>

#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <regex>

namespace datamaker {

namespace {

// The light and shade filters read the pixels around a shape, so a drawing is rendered with a
// margin and cut to size afterwards.
constexpr int surroundings = 64; // pixels on each side

// A wider page, such as a phone's comic, shows its drawings so large that their outlines are smooth.
constexpr int widestSmallPage = 2048; // pixels

using Svg = std::unique_ptr<RsvgHandle, Releaser<g_object_unref>>;

// One file as it was read. After read, the elements include borrowed content, while viewBox, width
// and parts still describe the file itself.
struct SvgFile {
    std::string viewBox; // attributes of the root, empty if missing
    std::string width;
    std::string elements; // everything inside the root, as XML
    std::vector<std::string> parts;
    std::vector<std::filesystem::path> borrowed; // the files whose elements were copied in
};

// TinyXML returns null for a missing attribute, and a string must not be made from null.
std::string attribute(const TiXmlElement& element, const char* name)
{
    const char* value = element.Attribute(name);
    return value ? value : "";
}

// Goes depth first, so the names come in the order of the file, nested parts after the one around
// them.
void collectParts(const TiXmlElement& parent, std::vector<std::string>& parts)
{
    for (const auto* child = parent.FirstChildElement(); child;
         child = child->NextSiblingElement()) {
        if (const char* name = child->Attribute("data-cell"))
            parts.push_back(name);
        collectParts(*child, parts);
    }
}

// Returns false for a colour that librsvg doesn't know, which it would silently leave out.
bool isColour(const std::string& value)
{
    constexpr const char* hexDigits = "0123456789abcdefABCDEF";
    // These are accepted without a trial. Most of them would paint nothing below although they are
    // valid, and the hex forms, such as #fa0 and #ffaa00, are plain enough to check here.
    if (value.starts_with("url(") || value == "none" || value == "inherit" ||
        value == "transparent" ||
        ((value.size() == 4 || value.size() == 7) && value[0] == '#' &&
         value.find_first_not_of(hexDigits, 1) == value.npos))
        return true;

    // Building the element with TinyXML escapes the value, so a quote in it cannot break the trial
    // drawing.
    TiXmlElement square("path");
    square.SetAttribute("d", "M0 0H1V1H0Z");
    square.SetAttribute("fill", value);
    TiXmlPrinter printer;
    square.Accept(&printer);
    // An unknown fill is ignored, and the square then inherits "none" from the group and leaves
    // the pixel empty. Without the group it would be black by default and every value would pass.
    const std::string svg = "<svg xmlns=\"http://www.w3.org/2000/svg\"><g fill=\"none\">" +
                            printer.Str() + "</g></svg>";
    const Svg parsed(rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(svg.data()),
                                               svg.size(), nullptr));
    const Surface pixel = makeSurface(1, 1);
    const RsvgRectangle area{0, 0, 1, 1};
    return parsed &&
           rsvg_handle_render_document(parsed.get(), Painter(cairo_create(pixel.get())).get(),
                                       &area, nullptr) &&
           visibleArea(pixel.get()).width == 1;
}

// Checks the element and everything below it, but only colours in attributes of their own, not
// those inside a style. Each borrowed file is checked when it is read itself, so the message names
// the right file and row.
void checkColours(const TiXmlElement& element, const std::filesystem::path& file,
                  Problems& problems)
{
    for (const char* name :
         {"fill", "stroke", "color", "stop-color", "flood-color", "lighting-color"})
        if (const char* value = element.Attribute(name); value && !isColour(value))
            problems.add(file.string() + ":" + std::to_string(element.Row()),
                         "\"" + std::string(value) + "\" is no colour: write it as #rrggbb");
    for (const auto* child = element.FirstChildElement(); child;
         child = child->NextSiblingElement())
        checkColours(*child, file, problems);
}

std::optional<SvgFile> readAlone(const std::filesystem::path& file, Problems& problems)
{
    // A missing file and an empty one both give an empty text, hence the common message.
    const std::string text = contentOf(file);
    if (text.empty()) {
        problems.add(file, "is missing or empty: draw it or bring it back");
        return {};
    }

    TiXmlDocument document;
    document.Parse(text.c_str(), nullptr, TIXML_ENCODING_UTF8);
    const TiXmlElement* const root = document.FirstChildElement("svg");
    // A syntax error is reported before a missing root, because broken XML may be the very reason
    // why no root was found.
    if (document.Error()) {
        problems.add(file, "is not well-formed XML (line " + std::to_string(document.ErrorRow()) +
                               ": " + document.ErrorDesc() + "): mend it");
        return {};
    }
    if (!root) {
        problems.add(file, "has no <svg> element: mend it");
        return {};
    }

    checkColours(*root, file, problems);

    TiXmlPrinter printer;
    // Adds no line breaks or indentation, which could show as spaces inside a text.
    printer.SetStreamPrinting();
    for (const auto* child = root->FirstChildElement(); child; child = child->NextSiblingElement())
        child->Accept(&printer);

    SvgFile svg{attribute(*root, "viewBox"), attribute(*root, "width"), printer.Str()};
    collectParts(*root, svg.parts);
    return svg;
}

// Continues after the inserted text, so a replacement that contains the old text is not replaced
// again. The old text must not be empty, or the search would never end.
void replaceAll(std::string& text, const std::string& old, const std::string& replacement)
{
    for (std::size_t at = 0; (at = text.find(old, at)) != std::string::npos;
         at += replacement.size())
        text.replace(at, old.size(), replacement);
}

// Puts a prefix before every id that the elements define, so that two drawings may use the same ids.
// Parts get their names as ids.
std::string withPrefixedIds(const std::string& elements, const std::string& prefix)
{
    static const std::regex definition(" id=\"([^\"]+)\"");

    std::string result = elements;
    // Finds the ids in the unchanged input, so the iterator stays valid while the result grows.
    // With the prefix "cat-", id="eye" becomes id="cat-eye", and "#eye" and (#eye) follow it. The
    // closing quote or bracket belongs to the pattern, so that #eyelid is left alone.
    for (std::sregex_iterator id(elements.begin(), elements.end(), definition), end; id != end;
         ++id)
        for (const auto& [before, after] : {std::pair{" id=\"", "\""}, {"\"#", "\""}, {"(#", ")"}})
            replaceAll(result, before + id->str(1) + after, before + prefix + id->str(1) + after);
    // Comes after the loop, so a part's name gets no prefix here. Without data-cell, the rule in
    // draw that hides other parts no longer applies to it.
    replaceAll(result, " data-cell=", " id=");
    return result;
}

// Reads the file and fills each empty group `<g data-from="FILE"/>` with that file's elements.
std::optional<SvgFile> read(const std::filesystem::path& file, Problems& problems, int depth = 0)
{
    // A file that borrows itself, even through others, would be read without end. A chain of nine
    // files, at depths 0 to 8, is still accepted.
    constexpr int deepest = 8;
    // Matches an empty group as TinyXML prints it, with at most an id, which must stand before
    // data-from.
    static const std::regex group("<g(?: id=\"([^\"]+)\")? data-from=\"([^\"]+)\" />");

    if (depth > deepest) {
        problems.add(file, "borrows from itself: remove a data-from");
        return {};
    }
    std::optional<SvgFile> svg = readAlone(file, problems);
    if (!svg || svg->elements.find(" data-from=") == std::string::npos)
        return svg;

    // The iterator points into this copy, because the elements themselves change in the loop.
    const std::string own = svg->elements;
    for (std::sregex_iterator use(own.begin(), own.end(), group), end; use != end; ++use) {
        const std::string id = use->str(1);
        // The name is relative to the folder of the file that borrows, not to that of the
        // outermost drawing.
        const std::filesystem::path source = file.parent_path() / use->str(2);
        const std::optional<SvgFile> other = read(source, problems, depth + 1);
        if (!other)
            return {};
        // The group's id also serves as the prefix, so one file can be borrowed twice under
        // different ids without a clash. A group without an id leaves the ids as they are.
        const std::string content =
            id.empty() ? "<g>" + other->elements
                       : "<g id=\"" + id + "\">" + withPrefixedIds(other->elements, id + "-");
        // Replaces every identical group at once. A later match of the same text finds nothing
        // left to replace, but still adds its source to the borrowed files again.
        replaceAll(svg->elements, use->str(), content + "</g>");
        svg->borrowed.push_back(source);
        svg->borrowed.insert(svg->borrowed.end(), other->borrowed.begin(), other->borrowed.end());
    }
    return svg;
}

// Returns the first shape, colour or filter that is used but not defined, which librsvg would
// silently ignore. The text was written by the XML printer, so all attributes have the same form.
std::string missingElement(const std::string& svg)
{
    // The first pattern also finds xlink:href, which ends in the same characters.
    for (const std::string use : {"href=\"#", "url(#"}) {
        for (std::size_t at = 0; (at = svg.find(use, at)) != std::string::npos;) {
            at += use.size();
            // The name ends at the quote of an href or at the bracket of a url.
            const std::string name = svg.substr(at, svg.find_first_of("\")", at) - at);
            if (svg.find(" id=\"" + name + "\"") == std::string::npos)
                return name;
        }
    }
    return {};
}

Svg parse(const std::string& svg, const std::filesystem::path& file, Problems& problems)
{
    GError* error = nullptr;
    Svg parsed(
        rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(svg.data()), svg.size(), &error));
    if (!parsed)
        problems.add(file, std::string("is no sound SVG (") + error->message +
                               "): mend it, or what it shares in shared.svg and look.svg");
    // Frees the message, so this must come after its use; without an error it does nothing.
    g_clear_error(&error);
    return parsed;
}

}

// If the file cannot be read, the problem is reported and the definitions stay empty.
Look::Look(const std::filesystem::path& file, Problems& problems)
    : definitions(read(file, problems).value_or(SvgFile{}).elements)
{}

std::vector<std::string> Look::partsOf(const std::filesystem::path& file)
{
    // These problems are dropped, because draw reads the file again and reports them. A file that
    // cannot be read has no parts.
    Problems reportedWhenDrawn;
    return read(file, reportedWhenDrawn).value_or(SvgFile{}).parts;
}

// The list can name a file more than once, and it is empty if one of the borrowed files cannot be
// read.
std::vector<std::filesystem::path> Look::borrowedBy(const std::filesystem::path& file)
{
    Problems reportedWhenDrawn;
    return read(file, reportedWhenDrawn).value_or(SvgFile{}).borrowed;
}

std::optional<Drawing> Look::drawPage(const std::filesystem::path& file, Problems& problems) const
{
    return draw(file, problems, {}, true);
}

std::optional<Drawing> Look::draw(const std::filesystem::path& file, Problems& problems,
                                  const std::string& part, bool isPage) const
{
    const std::optional<SvgFile> source = read(file, problems);
    if (!source)
        return {};

    double left, top, width, height;
    // Expects four numbers with spaces between them, as in "0 0 64 32". Sizes below 1 are refused,
    // since the width is a divisor below and both sizes become those of a surface.
    if (std::sscanf(source->viewBox.c_str(), "%lf %lf %lf %lf", &left, &top, &width, &height) !=
            4 ||
        width < 1 || height < 1) {
        problems.add(file, "has no viewBox on its root: give it one, it is the picture's size");
        return {};
    }

    Drawing drawing;
    // A width of 50 on a viewBox 100 wide gives 0.5 pixels for each unit. A missing width reads as
    // 0 and leaves the scale at 1.
    if (const double pixels = std::atof(source->width.c_str()); pixels >= 1)
        drawing.scaleFromRaw = pixels / width;

    const int finalWidth = int(std::lround(width * drawing.scaleFromRaw));
    const int finalHeight = int(std::lround(height * drawing.scaleFromRaw));
    // A page 300 pixels wide is rendered with an inner width of 600 and margins of 128, so 856 in
    // all. An ordinary drawing of that size takes 300 + 2 * 64 = 428.
    const int enlarged = isPage && finalWidth <= widestSmallPage ? 2 : 1;
    const double scale = enlarged * drawing.scaleFromRaw;
    const int margin = enlarged * surroundings;
    const Area inner{margin, margin, enlarged * finalWidth, enlarged * finalHeight};
    const RsvgRectangle outer{0, 0, inner.width + 2.0 * margin, inner.height + 2.0 * margin};

    char root[300];
    // Widens the viewBox by the margin, converted to units, so that the drawing's own viewBox
    // falls exactly on the inner area. At scale 1, "0 0 100 50" becomes "-64 -64 228 178".
    std::snprintf(root, sizeof root,
                  "<svg xmlns=\"http://www.w3.org/2000/svg\""
                  " xmlns:xlink=\"http://www.w3.org/1999/xlink\" viewBox=\"%f %f %f %f\">",
                  left - margin / scale, top - margin / scale, outer.width / scale,
                  outer.height / scale);

    std::string svg = root + definitions;
    // The shared file is optional, and reading it without this test would report it as missing.
    if (const auto shared = file.parent_path() / sharedFile; std::filesystem::exists(shared))
        svg += read(shared, problems).value_or(SvgFile{}).elements;
    // Both selectors have the same weight, so the later rule wins: the one that shows the part
    // must stay second.
    if (!part.empty())
        svg += "<style>[data-cell] { display: none } [data-cell=\"" + part +
               "\"] { display: inline }</style>";
    svg += source->elements + "</svg>";
    // Searches the joined text, so that names defined in the look or the shared file count as
    // well.
    if (const std::string missing = missingElement(svg); !missing.empty()) {
        problems.add(file, "uses #" + missing +
                               ", which neither it nor shared.svg draws: mend the name or draw it");
        return {};
    }

    const Svg parsed = parse(svg, file, problems);
    if (!parsed)
        return {};

    const Surface wide = makeSurface(int(outer.width), int(outer.height));
    const Painter painter(cairo_create(wide.get()));
    rsvg_handle_render_document(parsed.get(), painter.get(), &outer, nullptr);

    drawing.surface = makeSurface(inner.width, inner.height);
    copyWithMargin(wide.get(), inner, drawing.surface.get(), 0, 0, 0);
    // Tested after the cut, so a drawing that lies wholly in the margin counts as empty too.
    if (visibleArea(drawing.surface.get()).width == 0) {
        problems.add(file, (part.empty() ? "shows nothing" : "shows nothing of " + part) +
                               ": put the drawing inside its viewBox");
        return {};
    }
    // scaleFromRaw was never doubled, so it already fits the reduced picture.
    if (enlarged == 2)
        drawing.surface = halved(drawing.surface.get());
    return drawing;
}

}
