/*
 * Checks what the displays of play tell and how they look: the status, the timer, the panel of the
 * last meal, the danger signs, the medals, the controls and the red view after a bite. Texts and
 * positions are read from the windows themselves, while colours and areas are measured in pixels,
 * so a picture has to be drawn between a change and its measurement. The panel and the signs have
 * fixtures of their own that can draw them without the rest of the picture.
 */
#include "play/PlayFixture.h"

#include "play/hud/StarDisplay.h"
#include "profile/LevelDefinitions.h"
#include "support/GameStep.h"
#include "support/Layout.h"

using BGUI::ClipRect;
using BGUI::Vector2d;

namespace {

class DisplaysTest : public PlayFixture {
protected:
    // Starts a level with the given way to win and the given creature as the player. The three
    // specials are set for each victory type, but matter to the status only where specials win.
    void startListedPond(int victoryType, support::TestLevel::Creature creature)
    {
        support::TestLevel level(listedLevel);
        level.multiLevel.setVictoryType(victoryType);
        level.multiLevel.setNumSpecialEntities(3);
        level.addSubLevel("pond1a").triggerArea = 100000;
        level.addStart(start, startArea, creature);
        level.save();
        ASSERT_TRUE(game.startLevel(listedLevel));
        // One step lets the displays take up the new level before a test reads them.
        game.step();
    }

    // The display must hold a label: at() throws if there is none.
    const BGUI::Label& textOf(const char* name) { return *labelsIn(display(name)).at(0); }

    // Reports the damage directly to the window, so no hunter has to reach the player. The short
    // wait lets the red appear before it is measured.
    double redAfterBite(double damage)
    {
        game.window().playerTookDamage(damage, game.player());
        game.wait(0.1);
        game.draw();
        return redIn(water);
    }

    // A strip of water above the player and below the displays.
    const ClipRect water = {0, game.device.size.height / 4, game.device.size.width,
                            game.device.size.height / 4 + 50};
};

// The panel at the upper edge that shows what was eaten last.
class EatenPanelTest : public PlayFixture {
protected:
    EatenPanelTest() { startPond(); }

    // While the panel moves in or out it is visible but has a transition, so it is not at rest.
    bool isAtRest() { return panel.isVisible() && !panel.getTransition(); }

    const BGUI::Label& name() { return *labelsIn(panel).at(0); }

    // Draws only the panel, and returns what stands at its left end.
    std::vector<support::Pixel> picture()
    {
        support::drawFrame(game.headless, [this] { panel.draw(); });
        const int left = panel.getLeft();
        // The picture fills a square at the left end, whose side is the height of the panel.
        return game.pixelsIn(
            {left, panel.getTop(), left + panel.getPixHeight(), panel.getBottom()});
    }

    BGUI::Window& panel = display("eatendisplay");
};

// A sign at the edge of the picture for each danger outside it.
class WarningsTest : public PlayFixture {
protected:
    // Both rectangles are the same, so a place in the level is also its pixel: {500, -100} is 100
    // pixels above the middle of the upper edge.
    WarningsTest() { view.set(0, 0, 1000, 600, 0, 0, 1000, 600); }

    // Draws only the sign of a danger at this place, and returns its area.
    ClipRect drawSign(const Vector2d& place)
    {
        const auto danger = support::TestLevel::makeEntity(hunter, 30000);
        danger->setPos(place);
        const SpriteCamera camera;
        // New warnings for each sign, so that nothing remains of the danger before.
        GooEatWarnings warnings;
        warnings.add(*danger, std::array{&camera});
        return game.drawnArea([&] { warnings.draw(view); });
    }

    int lightOfSignFor(double distanceAbove)
    {
        // The area is not needed here. The call leaves the sign in the frame, from which the next
        // line reads the strongest red.
        drawSign({500, -distanceAbove});
        return std::ranges::max(game.pixelsIn({0, 0, 1000, 600}))[0];
    }

    SpriteToScreen view;
};

}

TEST_F(EatenPanelTest, StaysLongEnoughToBeReadAndThenLeaves)
{
    EXPECT_FALSE(panel.isVisible()) << "the panel is there before the first meal";
    ASSERT_TRUE(eatFood());
    ASSERT_TRUE(game.waitUntil([&] { return isAtRest(); }, 1)) << "the panel doesn't come";
    game.wait(2);
    EXPECT_TRUE(isAtRest()) << "the panel leaves before anybody has read it";
    // Waits for the end of the movement, not for its beginning, as the panel stays visible while
    // it leaves.
    EXPECT_TRUE(game.waitUntil([&] { return !panel.isVisible(); }, 10)) << "the panel stays";
}

TEST_F(EatenPanelTest, ComesBackForAMealAsItLeaves)
{
    reportMeal(food);
    ASSERT_TRUE(game.waitUntil([&] { return isAtRest(); }));
    const int top = panel.getTop();
    // Catches the panel as it starts to leave. The new meal has to turn it round, and it must come
    // to rest at the same height as before, not where it was caught.
    ASSERT_TRUE(game.waitUntil([&] { return !isAtRest(); }, 10));
    reportMeal(food);
    game.wait(1);
    EXPECT_TRUE(isAtRest());
    EXPECT_EQ(panel.getTop(), top);
}

TEST_F(EatenPanelTest, ShowsTheLastMealAndItsName)
{
    reportMeal(food);
    game.wait(0.5);
    // Keeps the pixels of the first meal, as the next drawing replaces them.
    const std::vector<support::Pixel> fish = picture();
    reportMeal("crab_base");
    EXPECT_EQ(name().getText(),
              ElementEntityDefs::instance().getDef("crab_base")->getDisplayName());
    EXPECT_FALSE(picture() == fish) << "the picture is still that of the meal before";
}

TEST_F(EatenPanelTest, HoldsThePictureWithTheNameBesideIt)
{
    reportMeal(food);
    game.wait(0.5);
    EXPECT_TRUE(support::isInside(name(), panel)) << "the name sticks out";
    EXPECT_GT(name().getLeft(), panel.getLeft() + panel.getPixHeight() / 2)
        << "the name covers the picture";
    const ClipRect drawn = game.drawnArea([&] { panel.draw(); });
    // Allows 30 percent either way: for a panel 60 pixels high, what is drawn may be from 42 to 78
    // pixels high.
    EXPECT_NEAR(drawn.bottom - drawn.top, panel.getPixHeight(), 0.3 * panel.getPixHeight())
        << "the picture sticks out, or there is no panel behind the name";
}

TEST_F(EatenPanelTest, IsGoneInANewGame)
{
    reportMeal(food);
    ASSERT_TRUE(game.startLevel("pond"));
    EXPECT_FALSE(panel.isVisible());
}

TEST_F(EatenPanelTest, IsForASinglePlayer)
{
    ASSERT_TRUE(game.startLevel("pond", 2));
    reportMeal(food, 1);
    game.wait(0.5);
    // An area whose right edge is 0 is empty, so nothing at all was drawn.
    EXPECT_LE(game.drawnArea([&] { panel.draw(); }).right, 0) << "two players see the panel, too";
}

TEST_F(DisplaysTest, TheStatusTellsHowLongThePlayerIs)
{
    using support::TestLevel;
    for (const auto creature : {TestLevel::dolphin, TestLevel::shark, TestLevel::goldfish}) {
        startListedPond(MultiLevel::size, creature);
        const double metres = game.player().getWidth() * game.window().getLevel()->getMeterPerPix();
        const std::string length = textOf("levelstatus").getText(); // such as "95.1cm" or "1.02m"
        // stod() reads the number and stops at the unit. "95.1cm" gives 95.1 and, divided by 100,
        // 0.951 metres; "1.02m" stays 1.02. The abbreviation comes from the game's texts, so the
        // test follows the language.
        const double shown =
            std::stod(length) / (length.ends_with(text("centimeters_abr")) ? 100 : 1);
        EXPECT_NEAR(shown, metres, 0.2 * metres) << creature;
    }
}

TEST_F(DisplaysTest, TheStatusCountsTheSpecialsThatAreEaten)
{
    startListedPond(MultiLevel::specials, support::TestLevel::shark);
    game.window().addSpecialEntityEaten();
    reportMeal(food); // which is none
    game.step();
    // One special was reported and the ordinary meal must not count, so this is 1 out of the 3
    // that startListedPond() sets.
    EXPECT_EQ(textOf("levelstatus").getText(), BGUI::localText("numberoutofnumbereaten", "1", "3"));
}

TEST_F(DisplaysTest, TheTimerTellsTheWholeSeconds)
{
    startListedPond(MultiLevel::size, support::TestLevel::shark);
    game.wait(1.9);
    // 1.9 seconds would be rounded to 0:02. The timer must cut the fraction off.
    EXPECT_EQ(textOf("timerdisplay").getText(), "0:01");
}

TEST_F(DisplaysTest, ThereIsAGrowthBarWhereGrowthWins)
{
    for (const int victoryType : {MultiLevel::size, MultiLevel::specials}) {
        startListedPond(victoryType, support::TestLevel::shark);
        const bool hasBar =
            std::ranges::any_of(display("levelstatus").getChildren(), [](const BGUI::Window* part) {
                // The bar is recognised as a visible part of the status that contains no label.
                return part->isVisible() && labelsIn(*part).empty();
            });
        EXPECT_EQ(hasBar, victoryType == MultiLevel::size);
    }
}

TEST_F(DisplaysTest, TheTextsAndTheBarStandInTheMiddleOfTheirFrames)
{
    for (const int victoryType : {MultiLevel::size, MultiLevel::specials}) {
        startListedPond(victoryType, support::TestLevel::shark);
        for (const char* name : {"levelstatus", "timerdisplay"}) {
            SCOPED_TRACE(testing::Message() << name << " of the victory type " << victoryType);
            const BGUI::Window& frame = display(name);
            const BGUI::Label& text = textOf(name);
            EXPECT_TRUE(support::isInside(text, frame)) << "the text sticks out";
            for (const BGUI::Window* part : frame.getChildren()) {
                if (!part->isVisible())
                    continue;
                // Left plus right is twice the middle, so 20 lets the two middles lie 10 pixels
                // apart.
                EXPECT_NEAR(part->getLeft() + part->getRight(), frame.getLeft() + frame.getRight(),
                            20);
                if (labelsIn(*part).empty()) {
                    EXPECT_LE(support::overlap(text, *part), text.getPixHeight() / 2)
                        << "the bar covers the text";
                }
            }
        }
    }
}

TEST_F(WarningsTest, StandInThePictureOnTheSideOfTheDanger)
{
    const ClipRect above = drawSign({500, -100});
    EXPECT_TRUE(0 < above.top && above.top < above.bottom && above.bottom < 300);
    const ClipRect left = drawSign({-100, 300});
    EXPECT_TRUE(0 < left.left && left.left < left.right && left.right < 500);
    // 100 pixels beyond the right edge and 60 below the lower one, so the sign belongs in the
    // lower right quarter.
    const ClipRect corner = drawSign({1100, 660});
    EXPECT_TRUE(500 < corner.left && corner.left < corner.right && corner.right <= 1000);
    EXPECT_TRUE(300 < corner.top && corner.bottom <= 600);
}

TEST_F(WarningsTest, AreOnlyForWhatIsOutOfSight)
{
    // The danger is 10 pixels inside the corner. No sign may be drawn, though a body of this size
    // reaches over the edges.
    EXPECT_EQ(drawSign({990, 10}).right, 0) << "there is a sign for a danger in the picture";
}

TEST_F(WarningsTest, FadeWithTheDistanceAndAsTheDangerComesIntoSight)
{
    // The sign is compared at 5, 60, 400 and 700 pixels above the picture. It must be weaker at 5,
    // where the danger is about to appear, and weaker again from 400 to 700.
    const int strongest = lightOfSignFor(60);
    EXPECT_LT(lightOfSignFor(5), strongest);
    EXPECT_LT(lightOfSignFor(400), strongest);
    EXPECT_LT(lightOfSignFor(700), lightOfSignFor(400));
}

TEST_F(WarningsTest, AreDrawnInFrontOfTheDisplays)
{
    support::TestLevel level("pond");
    addPond(level, "pond1a");
    level.addEntity(hunter, {-574, 70}, 30000); // beyond the corner where the status is
    level.save();
    ASSERT_TRUE(game.startLevel("pond"));
    game.step();
    const std::vector<support::Pixel> status = game.lookOf(display("levelstatus"));
    // Looks for a pixel in the area of the status that is much redder than it is blue, which is
    // the mark of the sign in front of it.
    EXPECT_TRUE(std::ranges::any_of(status, [](const auto& p) { return p[0] > p[2] + 80; }));
}

TEST_F(DisplaysTest, ABetterMedalHasMoreGold)
{
    // Starting from 0, even the stars without a medal must show some red, and each better medal
    // more than the one before.
    double last = 0;
    for (const int medal : {LevelDefinitions::noMedal, LevelDefinitions::bronze,
                            LevelDefinitions::silver, LevelDefinitions::gold}) {
        const ClipRect stars =
            game.drawnArea([&] { StarDisplay::instance().drawMedal(medal, 400, 300, 1); });
        EXPECT_GT(stars.right - stars.left, 2 * (stars.bottom - stars.top)) << "the stars overlap";
        const double red = redIn(stars);
        EXPECT_GT(red, last) << medal;
        last = red;
    }
}

TEST_F(DisplaysTest, TheControlsAreFaintForWhoeverHasPlayedForHours)
{
    const auto [width, height] = game.device.size;
    const ClipRect joystick = {0, height / 2, width / 2, height};
    const ClipRect boostButton = {width / 2, height / 2, width, height};

    // Returns how much redder an area is with the controls than without them.
    const auto strengthIn = [&](const ClipRect& area) {
        Options::instance().setControlMethod(Options::joystick);
        game.draw();
        const double with = redIn(area);
        Options::instance().setControlMethod(Options::touch);
        game.draw();
        return with - redIn(area);
    };
    startPond();
    const double joystickBefore = strengthIn(joystick);
    const double buttonBefore = strengthIn(boostButton);

    {
        // The step lasts for this block only, so 5000 seconds, about 1.4 hours, are added at once
        // and the frames after it have their usual length.
        const support::GameStep step(5000); // more than an hour of play at once
        Options::instance().incrementTotalInGameTime();
    }
    startPond();
    EXPECT_LT(strengthIn(joystick), 0.8 * joystickBefore);
    EXPECT_LT(strengthIn(boostButton), 0.8 * buttonBefore);
}

// The longer somebody has played, the fainter are the controls on the screen.
TEST_F(DisplaysTest, TheTimeOfPlayIsCounted)
{
    startPond();
    game.wait(1);
    EXPECT_NEAR(Options::instance().getTotalInGameTime(), 1, 0.1);
}

TEST_F(DisplaysTest, ABiteReddensTheViewForAMoment)
{
    startPond();
    game.draw();
    const double before = redIn(water);
    // The red is compared with the same strip before the bite, so the colour of the water itself
    // does not matter.
    const double bitten = redAfterBite(0.1);
    EXPECT_GT(bitten, before + 4);
    game.wait(1.5);
    game.draw();
    EXPECT_LT(redIn(water), bitten - 4) << "the view stays red";
}

TEST_F(DisplaysTest, ADeeperBiteReddensTheViewMore)
{
    startPond();
    game.draw();
    const double before = redIn(water);
    // The light bite comes first, so the deeper one has to add to whatever red is already there.
    const double light = redAfterBite(0.01);
    EXPECT_GT(light, before + 2) << "a light bite doesn't show";
    EXPECT_GT(redAfterBite(0.1), light + 2);
}

TEST_F(DisplaysTest, AMealDoesNotReddenTheView)
{
    startPond();
    game.draw();
    const double before = redIn(water);
    reportMeal(food);
    game.wait(0.1);
    game.draw();
    // A change of 2 is the limit that even the light bite of 0.01 has to exceed, so a meal must
    // stay within it.
    EXPECT_NEAR(redIn(water), before, 2);
}

TEST_F(DisplaysTest, ABiteLeavesTheDisplaysLegible)
{
    startPond();
    // Takes the second channel, green, which a red veil over the display would darken.
    const auto brightest = [&] { return std::ranges::max(game.lookOf(display("levelstatus")))[1]; };
    const int before = brightest();
    redAfterBite(0.1);
    EXPECT_NEAR(brightest(), before, 10);
}

TEST_F(DisplaysTest, EachWindowHasItsTitle)
{
    for (const auto& [screen, title] : {std::pair{ScreenName::gamePaused, "gamepausedtitle"},
                                        {ScreenName::victoryWindow, "victorywindowtitle"},
                                        {ScreenName::failureWindow, "failurewindowtitle"}}) {
        game.screen(screen).setVisible(true);
        game.step();
        EXPECT_TRUE(game.isWritten(text(title), BGUI::FontSlot::title)) << screen;
        // Hidden again before the next round, so that each title is looked for with its own window
        // shown.
        game.screen(screen).setVisible(false);
    }
}
