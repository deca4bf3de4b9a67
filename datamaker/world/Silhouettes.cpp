#include "datamaker/world/Silhouettes.h"

#include "core/files/Pathnames.h"
#include "graphics/images/ImageMap.h"
#include "graphics/images/ImageMapCellPair.h"

#include <algorithm>
#include <limits>

namespace datamaker {

using BGUI::Outline;
using BGUI::Vector2d;

namespace {

constexpr int opaque = 128;
constexpr double mostEmpty = 0.1; // of an outline
constexpr int smallest = 48;      // pixels; a smaller part isn't cut any more
constexpr int crumb = 64;         // visible pixels that are not worth an outline
constexpr std::size_t mostCorners = 8;

struct Box {
    int left, top, right, bottom;
};

// Above 0 when it runs clockwise on the screen.
double areaOf(const Vector2d& a, const Vector2d& b, const Vector2d& c)
{
    return ((b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x)) / 2;
}

double areaOf(const Outline& corners)
{
    double area = 0;
    for (std::size_t i = 2; i < corners.size(); ++i)
        area += areaOf(corners[0], corners[i - 1], corners[i]);
    return area;
}

// Goes on along the next side of points that lie in order, and leaves out those in dents.
void wrap(Outline& outline, const Outline& side)
{
    const std::size_t start = outline.size();
    for (const Vector2d& point : side) {
        while (outline.size() > start + 1 && areaOf(outline.end()[-2], outline.back(), point) <= 0)
            outline.pop_back();
        outline.push_back(point);
    }
}

// Leaves out the corners that matter least.
void simplify(Outline& outline)
{
    while (outline.size() > mostCorners) {
        std::size_t least = 0;
        double leastArea = std::numeric_limits<double>::max();
        for (std::size_t i = 0, count = outline.size(); i < count; ++i) {
            const double area =
                areaOf(outline[(i + count - 1) % count], outline[i], outline[(i + 1) % count]);
            if (area < leastArea) {
                least = i;
                leastArea = area;
            }
        }
        outline.erase(outline.begin() + least);
    }
}

class Picture {
public:
    Picture(const host::Image& image, const BGUI::Cell& cell)
        : image(image),
          centre(cell.x1 - cell.cropOffsetX + cell.origWidth / 2.0,
                 cell.y1 - cell.cropOffsetY + cell.origHeight / 2.0)
    {}

    // Outlines what is visible in the box, in halves as long as too much inside it is empty.
    void addOutlines(const Box& box, std::vector<Outline>& outlines) const
    {
        Outline leftSide, rightSide;
        int visible = 0;
        for (int y = box.top; y < box.bottom; ++y) {
            int first = box.right, last = box.left;
            for (int x = box.left; x < box.right; ++x) {
                if (!isVisible(x, y))
                    continue;
                first = std::min(first, x);
                last = x;
                ++visible;
            }
            if (first <= last) {
                leftSide.push_back(Vector2d(first, y + 0.5) - centre);
                rightSide.push_back(Vector2d(last + 1, y + 0.5) - centre);
            }
        }
        if (visible < crumb)
            return;

        Outline outline;
        wrap(outline, rightSide);
        std::ranges::reverse(leftSide);
        wrap(outline, leftSide);

        const int width = box.right - box.left;
        const int height = box.bottom - box.top;
        if (areaOf(outline) * (1 - mostEmpty) <= visible || std::max(width, height) < smallest) {
            simplify(outline);
            outlines.push_back(outline);
            return;
        }
        Box first = box, second = box;
        if (width > height)
            first.right = second.left = box.left + width / 2;
        else
            first.bottom = second.top = box.top + height / 2;
        addOutlines(first, outlines);
        addOutlines(second, outlines);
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
            .addOutlines({cell.x1, cell.y1, cell.x2, cell.y2}, place->second);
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
