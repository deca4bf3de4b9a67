#include "datamaker/Look.h"

#include "datamaker/Lines.h"
#include "datamaker/Problems.h"

#include <librsvg/rsvg.h>
#include <tinyxml.h>

#include <cmath>
#include <cstdio>
#include <cstdlib>

namespace datamaker {

namespace {

// Light and shade look at what surrounds them, so a shape that is cut by the picture's border goes
// on beyond it while it is drawn.
constexpr int surroundings = 64; // pixels on each side

using Svg = std::unique_ptr<RsvgHandle, Releaser<g_object_unref>>;

struct SvgFile {
    std::string viewBox; // attributes of the root, empty if missing
    std::string width;
    std::string elements; // everything inside the root, as XML
    std::vector<std::string> parts;
};

std::string attribute(const TiXmlElement& element, const char* name)
{
    const char* value = element.Attribute(name);
    return value ? value : "";
}

void collectParts(const TiXmlElement& parent, std::vector<std::string>& parts)
{
    for (const auto* child = parent.FirstChildElement(); child;
         child = child->NextSiblingElement()) {
        if (const char* name = child->Attribute("data-cell"))
            parts.push_back(name);
        collectParts(*child, parts);
    }
}

std::optional<SvgFile> read(const std::filesystem::path& file, Problems& problems)
{
    const std::string text = contentOf(file);
    if (text.empty()) {
        problems.add(file, "is missing or empty: draw it or bring it back");
        return {};
    }

    TiXmlDocument document;
    document.Parse(text.c_str(), nullptr, TIXML_ENCODING_UTF8);
    const TiXmlElement* const root = document.FirstChildElement("svg");
    if (document.Error()) {
        problems.add(file, "is not well-formed XML (line " + std::to_string(document.ErrorRow()) +
                               ": " + document.ErrorDesc() + "): mend it");
        return {};
    }
    if (!root) {
        problems.add(file, "has no <svg> element: mend it");
        return {};
    }

    TiXmlPrinter printer;
    printer.SetStreamPrinting();
    for (const auto* child = root->FirstChildElement(); child; child = child->NextSiblingElement())
        child->Accept(&printer);

    SvgFile svg{attribute(*root, "viewBox"), attribute(*root, "width"), printer.Str()};
    collectParts(*root, svg.parts);
    return svg;
}

// The first shape, colour or filter that is used but drawn nowhere; the library leaves it out silently.
// The text comes from the printer, so its attributes all have the same form.
std::string missingElement(const std::string& svg)
{
    for (const std::string use : {"href=\"#", "url(#"}) {
        for (std::size_t at = 0; (at = svg.find(use, at)) != std::string::npos;) {
            at += use.size();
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
    g_clear_error(&error);
    return parsed;
}

}

Look::Look(const std::filesystem::path& file, Problems& problems)
    : definitions(read(file, problems).value_or(SvgFile{}).elements)
{}

std::vector<std::string> Look::partsOf(const std::filesystem::path& file)
{
    Problems reportedWhenDrawn;
    return read(file, reportedWhenDrawn).value_or(SvgFile{}).parts;
}

std::optional<Drawing> Look::draw(const std::filesystem::path& file, Problems& problems,
                                  const std::string& part) const
{
    const std::optional<SvgFile> source = read(file, problems);
    if (!source)
        return {};

    double left, top, width, height;
    if (std::sscanf(source->viewBox.c_str(), "%lf %lf %lf %lf", &left, &top, &width, &height) !=
            4 ||
        width < 1 || height < 1) {
        problems.add(file, "has no viewBox on its root: give it one, it is the picture's size");
        return {};
    }

    Drawing drawing;
    if (const double pixels = std::atof(source->width.c_str()); pixels >= 1)
        drawing.scaleFromRaw = pixels / width;

    const Area inner{surroundings, surroundings, int(std::lround(width * drawing.scaleFromRaw)),
                     int(std::lround(height * drawing.scaleFromRaw))};
    const RsvgRectangle outer{0, 0, inner.width + 2.0 * surroundings,
                              inner.height + 2.0 * surroundings};

    char root[300];
    std::snprintf(root, sizeof root,
                  "<svg xmlns=\"http://www.w3.org/2000/svg\""
                  " xmlns:xlink=\"http://www.w3.org/1999/xlink\" viewBox=\"%f %f %f %f\">",
                  left - surroundings / drawing.scaleFromRaw,
                  top - surroundings / drawing.scaleFromRaw, outer.width / drawing.scaleFromRaw,
                  outer.height / drawing.scaleFromRaw);

    std::string svg = root + definitions;
    if (const auto shared = file.parent_path() / sharedFile; std::filesystem::exists(shared))
        svg += read(shared, problems).value_or(SvgFile{}).elements;
    if (!part.empty())
        svg += "<style>[data-cell] { display: none } [data-cell=\"" + part +
               "\"] { display: inline }</style>";
    svg += source->elements + "</svg>";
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
    if (visibleArea(drawing.surface.get()).width == 0) {
        problems.add(file, (part.empty() ? "shows nothing" : "shows nothing of " + part) +
                               ": put the drawing inside its viewBox");
        return {};
    }
    return drawing;
}

}
