/*
 * Checks what single screens draw or say, mostly without playing. Pictures are judged by the
 * pixels and the area drawn, texts by their use in the string table and by a walk through the
 * whole tree of windows. Every test starts a game of its own, and brings a screen up first where
 * its content needs time to appear.
 */
#include "screens/Player.h"

#include "core/text/StringTable.h"
#include "gui/HandOver.h"
#include "gui/scrolling/TextBox.h"

#include <functional>
#include <map>

namespace {

// Whether no large part of a screen is black, as it is without its picture.
bool isFilled(Player& player, const BGUI::Window& screen)
{
    // Squares that would reach the right or bottom edge are left out. On a screen from 0 to 1080
    // the last row starts at 960, and the 56 pixels below 1024 aren't checked.
    constexpr int size = 64;

    player.draw();
    for (int y = screen.getTop(); y + size < screen.getBottom(); y += size) {
        for (int x = screen.getLeft(); x + size < screen.getRight(); x += size) {
            const auto part = player.pixelsIn({x, y, x + size, y + size});
            // A single pixel of another colour is enough for a square to pass. A part without
            // pixels counts as a hole, since zero equals zero.
            if (std::ranges::count(part, support::Pixel{0, 0, 0, 255}) == std::ssize(part))
                return false;
        }
    }
    return true;
}

// Whether what is drawn is there, about in the middle from left to right.
bool isInTheMiddle(Player& player, const std::function<void()>& drawing)
{
    // The left and right edges add up to twice the middle, so the limit of a tenth of the width
    // lets the middle be off by a twentieth. At a width of 1920 the sum may differ by less than
    // 192, the middle by less than 96. An empty area fails the first condition.
    const BGUI::ClipRect area = player.drawnArea(drawing);
    return area.left < area.right &&
           std::abs(area.left + area.right - BGUI::display.width) < BGUI::display.width / 10;
}

}

TEST(ScreensTest, TheMenuAndBothPagesOfTheMapHaveTheirPictures)
{
    for (const support::Device& device : {support::tablet, support::phone}) {
        Player player(device);
        Player::winMainGame();
        EXPECT_TRUE(isFilled(player, player.screen(ScreenName::mainMenu))) << "the menu has a hole";
        player.choose("playbutton");
        EXPECT_TRUE(isFilled(player, player.map())) << "the main page has a hole";
        player.map().setNextLevelIndex(99); // a phone scrolls to the end
        player.choose("bonuslevelsbutton");
        EXPECT_TRUE(isFilled(player, player.map())) << "the bonus page has a hole";
        EXPECT_EQ(player.log.count("_page_"), 0) << "the file of a picture is missing";
    }
}

TEST(ScreensTest, TheLoadingMessageTheLogoAndTheCreditsStandInTheMiddle)
{
    Player player;
    BGUI::Window& loading = player.screen(ScreenName::levelLoadingWindow);
    EXPECT_TRUE(isInTheMiddle(player, [&] { loading.draw(); }))
        << "the loading message is missing or beside the middle";

    BGUI::Window& logo = player.screen(ScreenName::logoScreens);
    handOver(player.screen(ScreenName::mainMenu), ScreenName::logoScreens);
    player.wait(1.5);
    EXPECT_TRUE(isInTheMiddle(player, [&] { logo.draw(); }))
        << "the logo is missing or beside the middle";

    BGUI::Window& credits = player.screen(ScreenName::creditsWindow);
    handOver(logo, ScreenName::creditsWindow);
    player.wait(13);
    // The button is drawn with the credits and would widen the area that is measured.
    credits.setChildVisible("skipcredits", false);
    EXPECT_TRUE(isInTheMiddle(player, [&] { credits.draw(); }))
        << "the credits are missing or beside the middle";
}

TEST(ScreensTest, TheCreditsLeaveNoLineOut)
{
    // Nothing is done with this game, but building it must make the credits ask for their lines.
    const Player player;
    BGUI::StringTable& texts = BGUI::StringTable::instance();
    // Ends at the first number without a text, so the lines must be numbered from 1 without a gap.
    for (int line = 1; texts.stringExists("credits" + std::to_string(line)); ++line) {
        // Asking counts as a use too, so each line may be asked for only once here.
        const bool isFirstUse = texts.countUseString("credits" + std::to_string(line));
        EXPECT_FALSE(isFirstUse) << "line " << line << " is never shown";
    }
}

// A window that says the same as another one has got the wrong text.
TEST(ScreensTest, NoTwoWindowsSayTheSame)
{
    Player player(support::phone);              // a tablet lacks some
    std::map<std::string, std::string> windows; // their names, by what they say
    // A std::function, because the lambda has to call itself by name. It doesn't ask whether a
    // window is visible, so hidden screens are compared as well.
    const std::function<void(const BGUI::Window&)> visit = [&](const BGUI::Window& window) {
        for (const BGUI::Window* child : window.getChildren()) {
            const auto* box = dynamic_cast<const BGUI::TextBox*>(child);
            if (box && !box->getText().empty()) {
                // Keeps the first window that holds a text, under the name of the box's parent.
                // Parents without a name never count as the same dialog, so two of them with one
                // text fail.
                const auto [first, isNew] = windows.emplace(box->getText(), window.getName());
                // Several screens have a dialog of the same name for their connection.
                const bool isSameDialog =
                    !first->second.empty() && first->second == window.getName();
                EXPECT_TRUE(isNew || isSameDialog) << "two windows say: " << box->getText();
            }
            visit(*child);
        }
    };
    visit(player.root());
}
