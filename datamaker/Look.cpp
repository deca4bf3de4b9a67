#include "datamaker/Look.h"

#include "datamaker/Lines.h"
#include "datamaker/Problems.h"

#include <librsvg/rsvg.h>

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
    std::string root;     // the start tag of the root element
    std::string elements; // what stands inside it
};

std::optional<SvgFile> read(const std::filesystem::path& file, Problems& problems)
{
    const std::string text = contentOf(file);
    if (text.empty()) {
        problems.add(file, "is missing or empty: draw it or bring it back");
        return {};
    }

    const std::size_t root = text.find("<svg");
    const std::size_t inside = text.find('>', root);
    const std::size_t end = text.rfind("</svg>");
    if (root == std::string::npos || inside == std::string::npos || end == std::string::npos ||
        end < inside) {
        problems.add(file, "has no <svg> element: mend it");
        return {};
    }
    return SvgFile{text.substr(root, inside - root), text.substr(inside + 1, end - inside - 1)};
}

// The text behind an attribute's opening quote, empty when the tag has no such attribute.
const char* attribute(const std::string& tag, const std::string& name)
{
    const std::string begin = " " + name + "=\"";
    const std::size_t found = tag.find(begin);
    return found == std::string::npos ? "" : tag.c_str() + found + begin.size();
}

// The first shape, colour or filter that is used but drawn nowhere; the library leaves it out silently.
std::string missingElement(const std::string& svg)
{
    for (const std::string use : {"href=\"#", "url(#"}) {
        for (std::size_t at = 0; (at = svg.find(use, at)) != std::string::npos;) {
            at += use.size();
            const std::string name = svg.substr(at, svg.find_first_of("\")", at) - at);
            if (svg.find("id=\"" + name + "\"") == std::string::npos)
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
    constexpr std::string_view mark = " data-cell=\"";
    const std::string text = contentOf(file);
    std::vector<std::string> parts;
    for (std::size_t at = 0; (at = text.find(mark, at)) != std::string::npos;) {
        at += mark.size();
        parts.push_back(text.substr(at, text.find('"', at) - at));
    }
    return parts;
}

std::optional<Drawing> Look::draw(const std::filesystem::path& file, Problems& problems,
                                  const std::string& part) const
{
    const std::optional<SvgFile> source = read(file, problems);
    if (!source)
        return {};

    double left, top, width, height;
    if (std::sscanf(attribute(source->root, "viewBox"), "%lf %lf %lf %lf", &left, &top, &width,
                    &height) != 4 ||
        width < 1 || height < 1) {
        problems.add(file, "has no viewBox on its root: give it one, it is the picture's size");
        return {};
    }

    Drawing drawing;
    if (const double pixels = std::atof(attribute(source->root, "width")); pixels >= 1)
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
