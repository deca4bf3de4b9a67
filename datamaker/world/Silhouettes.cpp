#include "datamaker/world/Silhouettes.h"

#include "core/Pathnames.h"
#include "graphics/ImageMap.h"
#include "graphics/ImageMapCellPair.h"

namespace datamaker {

using BGUI::Vector2d;

namespace {

constexpr int opaque = 128;
constexpr Vector2d directions[] = {{0, -1}, {1, -1}, {1, 0},  {1, 1},
                                   {0, 1},  {-1, 1}, {-1, 0}, {-1, -1}};

}

std::vector<Vector2d> Silhouettes::cornersOf(const BGUI::ImageMapCellPair& pair)
{
    const BGUI::Cell& cell = *pair.imageMap->getCell(pair.cell);
    const host::Image& image = sheet(pair.imageMap->getFilename());
    const auto isVisible = [&image](int x, int y) { // a picture that can't be read counts as full
        return image.pixels.empty() || image.pixels[(y * image.width + x) * 4 + 3] > opaque;
    };
    const Vector2d centre(cell.x1 - cell.cropOffsetX + cell.origWidth / 2.0,
                          cell.y1 - cell.cropOffsetY + cell.origHeight / 2.0);

    std::vector<Vector2d> corners;
    for (const Vector2d& direction : directions) {
        Vector2d farthest;
        double distance = 0;
        for (int y = cell.y1; y < cell.y2; ++y) {
            for (int x = cell.x1; x < cell.x2; ++x) {
                const Vector2d point = Vector2d(x + 0.5, y + 0.5) - centre;
                const double along = point.x * direction.x + point.y * direction.y;
                if (along > distance && isVisible(x, y)) {
                    distance = along;
                    farthest = point;
                }
            }
        }
        corners.push_back(farthest);
    }
    return corners;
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
