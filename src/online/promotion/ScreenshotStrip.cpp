/*
 * Moves a closed loop of five screenshots with chain links between them. initScreenshots has to
 * fill the list before draw shows anything; update then only changes one offset, from which drawAt
 * derives the position of each picture and link. Positions are computed in design pixels and
 * converted to the device at the last moment, so speed and spacing look alike on tablet and phone.
 */
#include "online/promotion/ScreenshotStrip.h"

#include "core/time/Timer.h"
#include "graphics/images/ImageMaps.h"
#include "gui/Window.h"
#include "online/promotion/PromotionLayout.h"
#include "online/promotion/SiblingGames.h"

using namespace BGUI;

namespace {

constexpr int numScreenshots = 5;

// In pixels of the design.
constexpr double spacing = 360;
constexpr double stripLength = numScreenshots * spacing;
constexpr double startX = -350;
constexpr double startY = 510;
constexpr double screenshotWidth = 256;
constexpr double speed = 100; // each second

}

void ScreenshotStrip::initScreenshots(const SiblingGame& game)
{
    chain = ImageMaps::instance().getPair("chain");
    chain->imageMap->setNeeded(true);
    ImageMaps::instance().loadUnloadNeeded();

    clearScreenshots();
    for (int number = 1; number <= numScreenshots; ++number) {
        // A list never moves its elements, so `picture` and the earlier images stay where they are
        // as more are added.
        ImageMap& picture = screenshots.emplace_back(game.getScreenshotName(number));
        picture.loadAllGraphics();
        if (picture.getLoaded())
            picture.addFullImageCell();
    }
}

void ScreenshotStrip::update()
{
    // The loop is 5 * 360 = 1800 pixels long, so a round takes 18 seconds. One addition brings the
    // offset back into range unless a single frame lasts longer than that.
    scrollOffset -= speed * Timer::dt;
    if (scrollOffset < 0)
        scrollOffset += stripLength;
}

void ScreenshotStrip::draw(const Window& screen)
{
    if (screenshots.empty())
        return;

    chain->setCell();
    // Links sit at the half places, in the gaps after each screenshot, and are drawn first so that
    // the screenshots cover their ends.
    for (std::size_t link = 0; link < screenshots.size(); ++link)
        drawAt(static_cast<double>(link) + 0.5, *chain->imageMap, 1, screen);

    double place = 0;
    for (ImageMap& picture : screenshots) {
        picture.setCell(0);
        // The test also prevents a division by zero. On a tablet a picture 512 wide gets zoom 256
        // / 512 = 0.5.
        if (const int width = picture.getCellWidth(); width > 0)
            drawAt(place, picture, screenshotWidth * PromotionLayout::getScale() / width, screen);
        ++place;
    }
}

// `place` counts screenshots from the first one.
void ScreenshotStrip::drawAt(double place, ImageMap& picture, double zoom,
                             const Window& screen) const
{
    // With offset 1700, place 1 gives 2060, which wraps to 260 and so to x = -90. The sum stays
    // below 1800 + 4.5 * 360 = 3420, so one subtraction is enough. On a tablet the jump from x =
    // -350 to 1450 happens with the whole screenshot outside the screen.
    double distance = scrollOffset + place * spacing;
    if (distance > stripLength)
        distance -= stripLength;

    const Vector2d point = PromotionLayout::convertPosition(startX + distance, startY);
    picture.setBlitColour(1, 1, 1, 1);
    picture.setNormalBlending();
    picture.blitAlphaFxFCenter(static_cast<float>(screen.getLeft() + point.x),
                               static_cast<float>(screen.getTop() + point.y), 0,
                               static_cast<float>(zoom), static_cast<float>(screen.getOpacity()));
}
