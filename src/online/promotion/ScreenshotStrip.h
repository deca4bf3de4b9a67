#pragma once

#include "graphics/images/ImageMap.h"
#include "graphics/images/ImageMapCellPair.h"

#include <list>

namespace BGUI {
class Window;
}
struct SiblingGame;

// A game's screenshots, chained together, that slide to the left across the promotion screen and come
// round again. A missing picture leaves its place empty.
class ScreenshotStrip {
public:
    void initScreenshots(const SiblingGame& game);
    void clearScreenshots() { screenshots.clear(); }

    void update();
    void draw(const BGUI::Window& screen);

private:
    void drawAt(double place, BGUI::ImageMap& picture, double zoom,
                const BGUI::Window& screen) const;

    const BGUI::ImageMapCellPair* chain = nullptr; // set with the screenshots
    std::list<BGUI::ImageMap> screenshots;
    double scrollOffset = 0; // pixels of the design
};
