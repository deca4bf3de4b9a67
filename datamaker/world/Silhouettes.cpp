#include "datamaker/world/Silhouettes.h"

#include "core/Pathnames.h"
#include "graphics/ImageMap.h"
#include "graphics/ImageMapCellPair.h"

#include <algorithm>
#include <iterator>

namespace datamaker {

using BGUI::Outline;
using BGUI::Vector2d;

namespace {

constexpr int opaque = 128;
constexpr double mostEmpty = 0.12; // of an outline
constexpr int smallest = 48;       // pixels; a smaller part isn't cut any more
constexpr int crumb = 64;          // visible pixels that are not worth an outline
constexpr Vector2d directions[] = {{0, -1}, {1, -1}, {1, 0},  {1, 1},
                                   {0, 1},  {-1, 1}, {-1, 0}, {-1, -1}};

struct Box {
    int left, top, right, bottom;
};

double areaOf(const Outline& corners)
{
    double twice = 0;
    for (std::size_t i = 0; i < corners.size(); ++i) {
        const Vector2d& a = corners[i];
        const Vector2d& b = corners[(i + 1) % corners.size()];
        twice += a.x * b.y - b.x * a.y;
    }
    return twice / 2;
}

class Picture {
public:
    Picture(const host::Image& image, const BGUI::Cell& cell)
        : image(image),
          centre(cell.x1 - cell.cropOffsetX + cell.origWidth / 2.0,
                 cell.y1 - cell.cropOffsetY + cell.origHeight / 2.0)
    {}

    // Outlines what is visible in the box, in halves as long as too much inside it is empty.
    void outline(const Box& box, std::vector<Outline>& outlines) const
    {
        Outline corners(std::size(directions));
        double distances[std::size(directions)];
        std::ranges::fill(distances, -1e9);
        int visible = 0;
        for (int y = box.top; y < box.bottom; ++y) {
            for (int x = box.left; x < box.right; ++x) {
                if (!isVisible(x, y))
                    continue;
                ++visible;
                const Vector2d point = Vector2d(x + 0.5, y + 0.5) - centre;
                for (std::size_t i = 0; i < corners.size(); ++i) {
                    const double along = point.x * directions[i].x + point.y * directions[i].y;
                    if (along > distances[i]) {
                        distances[i] = along;
                        corners[i] = point;
                    }
                }
            }
        }
        if (visible < crumb)
            return;

        const int width = box.right - box.left;
        const int height = box.bottom - box.top;
        if (areaOf(corners) * (1 - mostEmpty) <= visible || std::max(width, height) < smallest) {
            outlines.push_back(corners);
            return;
        }
        Box first = box, second = box;
        if (width > height)
            first.right = second.left = box.left + width / 2;
        else
            first.bottom = second.top = box.top + height / 2;
        outline(first, outlines);
        outline(second, outlines);
    }

private:
    bool isVisible(int x, int y) const // a picture that can't be read counts as full
    {
        return image.pixels.empty() || image.pixels[(y * image.width + x) * 4 + 3] > opaque;
    }

    const host::Image& image;
    const Vector2d centre;
};

}

const std::vector<Outline>& Silhouettes::outlinesOf(const BGUI::ImageMapCellPair& pair)
{
    const auto [place, isNew] = outlines.try_emplace(&pair);
    if (isNew) {
        const BGUI::Cell& cell = *pair.imageMap->getCell(pair.cell);
        Picture(sheet(pair.imageMap->getFilename()), cell)
            .outline({cell.x1, cell.y1, cell.x2, cell.y2}, place->second);
    }
    return place->second;
}

const host::Image& Silhouettes::sheet(const std::string& name)
{
    const auto [place, isNew] = sheets.try_emplace(name);
    if (isNew)
        if (auto image =
                host::decodeImage(BGUI::Pathnames::instance().getGraphics() + name + ".png"))
            place->second = host::premultiplied(*image); // always with opacity
    return place->second;
}

}
