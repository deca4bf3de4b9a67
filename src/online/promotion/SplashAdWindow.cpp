/*
 * Shows an ad that SplashAds has made ready and turns touches on its areas into actions.
 * beginSplash creates the picture and lays out one button per area; the transition in then starts
 * the clock that canExitWindow reads. A press is matched to its area by position in the list and
 * either opens an address or returns to the menu. When the transition out ends, the picture is
 * freed, and the game exits if an address is waiting for shutdown.
 */
#include "online/promotion/SplashAdWindow.h"

#include "core/math/Numbers.h"
#include "core/time/Timer.h"
#include "graphics/Shapes.h"
#include "gui/HandOver.h"
#include "gui/Manager.h"
#include "gui/ScreenNames.h"
#include "gui/buttons/Button.h"
#include "gui/widgets/WidgetDrawing.h"
#include "online/promotion/SplashAds.h"
#include "platform/KInput.h"
#include "platform/KMiscTools.h"
#include "platform/drawing/KGraphic.h"
#include "profile/Options.h"

#include <algorithm>
#include <utility>

using namespace BGUI;

namespace {

// An ad's areas come from a server. The limit keeps sums of their pixels within an int.
int toPixels(double length)
{
    constexpr double limit = 1e6;
    // Clamping precedes the rounding, since a double beyond the range of int can't be converted.
    // Two limited values add up to at most two million.
    return roundToInt(std::clamp(length, -limit, limit));
}

}

SplashAdWindow::SplashAdWindow()
{
    setName(ScreenName::splashAd);
    setPixSize(Options::instance().getWidth(), Options::instance().getHeight());
    setAlign(alignCentre, alignCentre);
    setFullScreenContains(true);
}

// Defined where Button is a complete type, which unique_ptr needs to delete the buttons.
SplashAdWindow::~SplashAdWindow() = default;

bool SplashAdWindow::hasSplashToShow() const
{
    const SplashAds& ads = SplashAds::instance();
    return ads.foundSplashToShow() && !ads.showedAnotherAdAlready();
}

void SplashAdWindow::beginSplash()
{
    // The upload comes first because init measures the finished picture.
    SplashAds::instance().uploadPicture();
    init();
    SplashAds::instance().messageShowing();
}

void SplashAdWindow::init()
{
    constexpr float filledPart = 0.98f;

    buttons.clear();
    timeOpen = 0;
    const SplashAds& ads = SplashAds::instance();
    const KGraphic* picture = ads.getSplashImage();
    // Without a picture there are no buttons either; updateSelf then finds the way back to the
    // menu.
    if (!picture)
        return;

    const auto width = static_cast<float>(Manager::getWidth());
    const auto height = static_cast<float>(Manager::getHeight());
    // The tighter direction decides. On a screen of 1024 by 768, a picture of 800 by 400 gets 0.98
    // * min(1.28, 1.92) = 1.2544, which leaves margins of about 10 pixels left and right and 133
    // above and below.
    scale = filledPart * std::min(width / picture->getWidth(), height / picture->getHeight());
    pictureLeft = (width - picture->getWidth() * scale) / 2;
    pictureTop = (height - picture->getHeight() * scale) / 2;

    for (int i = 0; i < ads.getNumButtons(); ++i) {
        const SplashAdsButtonDefinition& area = *ads.getButton(i);
        // Areas are given in pixels of the picture. With the scale 1.2544, x from 100 to 300
        // starts at 10.24 + 125.44, rounded to 136, and is 251 wide.
        const double left = double(scale) * area.x1;
        const double top = double(scale) * area.y1;
        Button& button = *buttons.emplace_back(std::make_unique<Button>());
        button.setAlign(alignLeft, alignTop);
        button.setPixAlPos(toPixels(pictureLeft + left), toPixels(pictureTop + top));
        button.setPixSize(toPixels(double(scale) * area.x2 - left),
                          toPixels(double(scale) * area.y2 - top));
        button.setListener(this);
        addWindow(&button);
    }
}

void SplashAdWindow::finish()
{
    SplashAds::instance().deleteImage();
}

bool SplashAdWindow::canExitWindow() const
{
    constexpr double guardSeconds = 0.33;
    return isVisible() && !getTransition() && timeOpen > guardSeconds;
}

void SplashAdWindow::dismissWindow()
{
    if (canExitWindow())
        returnToMenu();
}

void SplashAdWindow::returnToMenu()
{
    handOver(*this, ScreenName::mainMenu, {.onTop = HandOver::next});
}

void SplashAdWindow::urlButtonAction(const std::string& address)
{
    if (canExitWindow())
        KMiscTools::launchURL(address); // the host opens only http and https
}

void SplashAdWindow::launchURLIfNeeded()
{
    // The exchange empties the stored address, so a second call opens nothing.
    if (const auto address = std::exchange(launchAddress, std::nullopt))
        KMiscTools::launchURL(*address);
}

void SplashAdWindow::updateSelf()
{
    Window::updateSelf();
    timeOpen += Timer::dt;
    // Covers a picture that couldn't be created. It waits for the transition in to end, and the
    // running transition out then keeps it from starting another.
    if (isVisible() && !getTransition() && !SplashAds::instance().getSplashImage())
        returnToMenu();
}

void SplashAdWindow::transitionFinished(bool isIn)
{
    if (isIn) {
        // updateSelf also counts during the transition, so the guard time has to start afresh
        // here.
        timeOpen = 0;
        return;
    }
    // The picture is freed only now because it is still drawn during the fade out.
    finish();
    if (launchAddress)
        Manager::instance().exit();
}

void SplashAdWindow::buttonReleased(Button* button)
{
    const auto found = std::ranges::find(buttons, button, &std::unique_ptr<Button>::get);
    // For an unknown button the index is one past the last button; the test below rejects that
    // before the area is used.
    const auto* area = SplashAds::instance().getButton(static_cast<int>(found - buttons.begin()));
    if (found == buttons.end() || !area)
        return;

    if (area->kind == SplashAdsButtonDefinition::opensAddress)
        urlButtonAction(area->address);
    else
        dismissWindow();
}

void SplashAdWindow::messageCallback(DEvent& event)
{
    // The escape key is subject to the same guard time as a touch, and the event still goes on to
    // the base class.
    if (event.type == DEvent::keyPressed && event.key == keyEscape)
        dismissWindow();
    Window::messageCallback(event);
}

void SplashAdWindow::draw()
{
    fillRect({0, 0, Manager::getWidth(), Manager::getHeight()}, grey(0, getOpacity()));
    drawPicture();
    drawButtonStatusOverlay();
    Window::draw();
}

void SplashAdWindow::drawPicture() const
{
    KGraphic* picture = SplashAds::instance().getSplashImage();
    if (!picture)
        return;

    const float width = picture->getWidth();
    const float height = picture->getHeight();
    const float left = static_cast<float>(getLeft()) + pictureLeft;
    const float top = static_cast<float>(getTop()) + pictureTop;
    const float right = left + width * scale;
    const float bottom = top + height * scale;
    // The first eight numbers are corners in the picture, the last eight the matching corners on
    // the screen, both clockwise from the top left.
    picture->blitArbitraryQuad(0, 0, width, 0, width, height, 0, height, left, top, right, top,
                               right, bottom, left, bottom);
}

// Faint rectangles on top of each other darken a pressed area towards its middle.
void SplashAdWindow::drawButtonStatusOverlay() const
{
    constexpr int layers = 10;

    for (const auto& button : buttons) {
        if (button->getState() != Button::stateDown)
            continue;
        for (int layer = 0; layer < layers; ++layer) {
            // The last of the ten layers is inset by 0.015 * 9 = 13.5 percent on each side. Where
            // all ten overlap, they darken by 1 - 0.985^10, about 14 percent.
            const double insetX = 0.015 * layer * button->getPixWidth();
            const double insetY = 0.015 * layer * button->getPixHeight();
            Shapes::instance().drawFillRect(nullptr, button->getLeft() + insetX,
                                            button->getTop() + insetY, button->getRight() - insetX,
                                            button->getBottom() - insetY, 0, 0, 0,
                                            0.015 * getOpacity());
        }
    }
}
