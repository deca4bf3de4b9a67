#include "datamaker/Look.h"

#include "datamaker/Problems.h"

#include <librsvg/rsvg.h>

#include <cmath>
#include <fstream>
#include <iterator>

namespace datamaker {

namespace {

using Svg = std::unique_ptr<RsvgHandle, Releaser<g_object_unref>>;

std::string read(const std::filesystem::path& file, Problems& problems)
{
    std::ifstream in(file, std::ios::binary);
    std::string text{std::istreambuf_iterator<char>(in), {}};

    if (text.empty())
        problems.add(file, "is missing or empty: draw it or bring it back");
    return text;
}

// The place behind the root element's start tag, npos when there is none.
std::size_t insideRoot(const std::string& svg)
{
    const std::size_t root = svg.find("<svg");
    const std::size_t end = root == std::string::npos ? root : svg.find('>', root);
    return end == std::string::npos ? end : end + 1;
}

// Takes over the message of a failed call.
std::string take(GError* error)
{
    const std::string message = error ? error->message : "unknown fault";
    g_clear_error(&error);
    return message;
}

}

Look::Look(const std::filesystem::path& file, Problems& problems)
{
    const std::string svg = read(file, problems);
    const std::size_t begin = insideRoot(svg);
    const std::size_t end = svg.rfind("</svg>");

    if (begin != std::string::npos && end != std::string::npos && begin <= end)
        definitions = svg.substr(begin, end - begin);
    else if (!svg.empty())
        problems.add(file, "has no <svg> root: mend it");
}

std::optional<Drawing> Look::draw(const std::filesystem::path& file, Problems& problems) const
{
    std::string svg = read(file, problems);
    if (svg.empty())
        return {};
    if (const std::size_t place = insideRoot(svg); place != std::string::npos)
        svg.insert(place, definitions);

    GError* error = nullptr;
    const Svg handle(
        rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(svg.data()), svg.size(), &error));
    if (!handle) {
        problems.add(file, "is no sound SVG (" + take(error) + "): mend it");
        return {};
    }

    gboolean hasWidth, hasHeight, hasViewBox;
    RsvgLength width, height;
    RsvgRectangle units;
    rsvg_handle_get_intrinsic_dimensions(handle.get(), &hasWidth, &width, &hasHeight, &height,
                                         &hasViewBox, &units);
    if (!hasViewBox || units.width < 1 || units.height < 1) {
        problems.add(file, "has no viewBox on its root: give it one, it is the picture's size");
        return {};
    }

    Drawing drawing;
    if (hasWidth && width.unit == RSVG_UNIT_PX)
        drawing.scaleFromRaw = width.length / units.width;

    const RsvgRectangle pixels{0, 0, std::round(units.width * drawing.scaleFromRaw),
                               std::round(units.height * drawing.scaleFromRaw)};
    drawing.surface = makeSurface(int(pixels.width), int(pixels.height));

    const Painter painter(cairo_create(drawing.surface.get()));
    if (!rsvg_handle_render_document(handle.get(), painter.get(), &pixels, &error)) {
        problems.add(file, "cannot be drawn (" + take(error) + "): simplify it");
        return {};
    }
    if (visibleArea(drawing.surface.get()).width == 0) {
        problems.add(file, "shows nothing: put the drawing inside its viewBox");
        return {};
    }
    return drawing;
}

}
