/*
 * Drives a promotion screen from its appearance to the hand-over to the next window. The
 * constructor builds the widgets once; messageBecomeVisible looks up the game for the type and
 * loads its pictures, and messageBecomeInvisible releases them. In between, updateSelf advances
 * the speech, the goldfish and the strip, all of which depend on `game` being set. Both the later
 * button and a missing game end in leave, which either hands over to the next window or fades out
 * and lets transitionFinished end the application.
 */
#include "online/promotion/GenericNagScreen.h"

#include "core/files/Pathnames.h"
#include "core/math/Numbers.h"
#include "core/math/RandomNumbers.h"
#include "core/text/Languages.h"
#include "core/text/Text.h"
#include "core/time/Timer.h"
#include "graphics/Shapes.h"
#include "gui/HandOver.h"
#include "gui/Manager.h"
#include "gui/ScreenNames.h"
#include "gui/widgets/Dialog.h"
#include "online/promotion/PromotionLayout.h"
#include "online/promotion/SiblingGames.h"
#include "platform/KMiscTools.h"
#include "screens/levels/LevelSelect.h"
#include "screens/menu/OutsideFrame.h"

#include <algorithm>

using namespace BGUI;

GenericNagScreen::GenericNagScreen()
{
    setName(ScreenName::genericNagScreen);
    setPixSize(Options::getTitleScreenWidth(), Options::getTitleScreenHeight());
    setAlign(alignCentre, alignCentre);

    addButton(getOtherGameButton, "getothergame", localText("buygametip"), alignRight);
    addButton(maybeLaterButton, "maybelater", localText("maybelatertip"), alignLeft);

    addTextBox(titleBox, 0, -40, 1024, 164);
    titleBox.setFont(FontSlot::title);
    titleBox.setVerticalSpacing(0);
    titleBox.setKerning(2);
    titleBox.setTextColour(1, 1, 0, 1);

    addTextBox(speechBox, 459, 84, 396, 139);
    speechBox.setName("speech");
    speechBox.setVerticalSpacing(4);

    // Stays null when the screen fills the display, so drawing has to test it.
    if (getPixWidth() < Options::instance().getWidth() ||
        getPixHeight() < Options::instance().getHeight())
        outsideFrame = addOutsideFrame(*this);
}

// The two buttons stand side by side around the middle of the bottom edge.
void GenericNagScreen::addButton(TextButton& button, const char* key, const std::string& tooltip,
                                 int side)
{
    constexpr int width = 300;
    constexpr int gap = 10;

    button.setName(key);
    button.setText(localText(key));
    button.setTooltip(true, tooltip);
    button.setPixWidth(width);
    button.setAlign(side, alignBottom);
    // The offset counts from the side the button is aligned to. On a screen 1024 wide it is 512 -
    // 300 - 5 = 207, so each button ends 5 pixels short of the middle and 10 pixels remain between
    // them.
    button.setPixAlPos(getPixWidth() / 2 - width - gap / 2, gap);
    button.setAlwaysOnTop(true);
    button.setListener(this);
    addWindow(&button);
}

// Takes the box in design pixels and converts it once. On a phone whose title screen is 1136 wide,
// the speech box at 459, 84 with 396 by 139 lands at 524, 70 with 330 by 116.
void GenericNagScreen::addTextBox(TextBox& box, double x, double y, double width, double height)
{
    const Vector2d corner = PromotionLayout::convertPosition(x, y);
    const double scale = PromotionLayout::getScale();
    box.setPixAlPos(roundToInt(corner.x), roundToInt(corner.y));
    box.setPixSize(roundToInt(width * scale), roundToInt(height * scale));
    box.setBackColour(1, 1, 1, 0);
    addWindow(&box);
}

void GenericNagScreen::messageBecomeVisible()
{
    // The reset comes before the lookup, so a second visit starts at the first line again and
    // shows no text of the previous game, even if no game is found now.
    talkingLine = 0;
    speechBox.setText({});
    titleBox.setText({});
    startSpeechPhase(Speech::waiting, 0.25);

    game = SiblingGame::find(type);
    if (!game)
        return;

    const std::string title = game->getTitle();
    titleBox.setText(Languages::instance().isNonEnglish() ? title : stringToUpper(title));
    goldfish.load();
    strip.initScreenshots(*game);
    background.emplace().loadNonChunked(Pathnames::instance().getGraphics(),
                                        Options::isIPad() ? "genericnagscreen_ipad"
                                                          : "genericnagscreen_iphone40");
}

void GenericNagScreen::messageBecomeInvisible()
{
    goldfish.unload();
    strip.clearScreenshots();
    background.reset();
}

void GenericNagScreen::updateSelf()
{
    if (game) {
        updateSpeech();
        goldfish.update();
        strip.update();
    } else if (!getTransition()) {
        leave();
    }
    Window::updateSelf();
}

// The goldfish makes a sound, its last line fades out, the next one fades in and stays for a while.
void GenericNagScreen::updateSpeech()
{
    constexpr double fadeSeconds = 0.3;

    speechTimeLeft -= Timer::dt;
    // At most one phase changes in a frame, and the time by which the old phase overran is
    // dropped. The change comes before the opacity is worked out, so that a fade is never computed
    // from a negative remainder.
    if (speechTimeLeft < 0) {
        switch (speech) {
        case Speech::waiting:
            goldfish.speak();
            startSpeechPhase(Speech::fadingOut, fadeSeconds);
            break;
        case Speech::fadingOut:
            // The text is exchanged here because the old line has just become invisible.
            speechBox.setText(getNextTalkingString());
            startSpeechPhase(Speech::fadingIn, fadeSeconds);
            break;
        case Speech::fadingIn:
            startSpeechPhase(Speech::waiting, randomDouble(6.5, 7.5));
            break;
        }
    }

    // With 0.1 of 0.3 seconds left this is a third: a line fading out then has opacity 0.7 / 3,
    // about 0.23, and one fading in about 0.47. While waiting, the quotient can exceed 1 and isn't
    // used.
    const double fadeLeft = speechTimeLeft / fadeSeconds;
    const double shown = speech == Speech::waiting     ? 1
                         : speech == Speech::fadingOut ? fadeLeft
                                                       : 1 - fadeLeft;
    speechBox.setTextColour(0.1f, 0.1f, 0.5f, static_cast<float>(0.7 * shown));
}

void GenericNagScreen::startSpeechPhase(Speech phase, double seconds)
{
    speech = phase;
    speechTimeLeft = seconds;
}

std::string GenericNagScreen::getNextTalkingString()
{
    // With three lines the numbers run 1, 2, 3, 1 and so on, since 3 % 3 + 1 is 1. Needs a game
    // with at least one line, as the remainder would otherwise divide by zero.
    talkingLine = talkingLine % game->numTalkingLines + 1;
    return game->getTalkingLine(talkingLine);
}

void GenericNagScreen::draw()
{
    constexpr int phonePictureWidth = 1136; // a narrower phone shows its middle

    if (background) {
        // A phone screen 960 wide hides (1136 - 960) / 2 = 88 pixels on the left and as many on
        // the right.
        const int hidden = Options::isIPad() ? 0 : (phonePictureWidth - getPixWidth()) / 2;
        background->blitAlphaRectFx(getLeft() - hidden, getTop(), static_cast<float>(getOpacity()));
    }
    strip.draw(*this);
    Window::draw();
}

// The black border also hides the screenshots that are on their way in or out.
void GenericNagScreen::drawBetweenWindowAndTransition()
{
    // Drawn before the border, so that the border also covers what sticks out of the goldfish's
    // picture.
    goldfish.draw(*this);

    const Options& options = Options::instance();
    Shapes::instance().drawRectCutOut(nullptr, 0, 0, options.getWidth(), options.getHeight(),
                                      getLeft(), getTop(), getRight(), getBottom(), 0, 0, 0,
                                      getOpacity());
    if (outsideFrame)
        outsideFrame->draw();
}

void GenericNagScreen::buttonReleased(Button* button)
{
    if (button == &maybeLaterButton)
        leave();
    else if (button == &getOtherGameButton && game)
        KMiscTools::launchURL(game->getStorePage());
}

void GenericNagScreen::leave()
{
    constexpr double seconds = 0.5;

    // The window is watched, not owned. If there is none, the fade out below is followed by the
    // end of the application, which has to wait for transitionFinished so that the fade can be
    // seen.
    Window* next = maybeLaterWindow.get();
    if (!next) {
        startTransition(*this, Transition::colourOut, seconds);
        setAlwaysActive(false);
        exitWhenFadedOut = true;
        return;
    }

    // The map may have been built before the victory, so its state and its next level are worked
    // out anew before it comes into view.
    if (auto* map = dynamic_cast<LevelSelect*>(next)) {
        map->calculateScreenState();
        map->setNextLevelToLastAvailable();
    }
    constexpr HandOver fade = {.seconds = seconds};
    constexpr HandOver cut = {.in = Transition::instantIn, .seconds = seconds, .inSeconds = 0.05};
    handOver(*this, *next, next->getName() == ScreenName::logoScreens ? cut : fade);
}

void GenericNagScreen::transitionFinished(bool isIn)
{
    // The end of the transition in arrives here as well and must not end the application.
    if (!isIn && exitWhenFadedOut)
        Manager::instance().exit();
}
