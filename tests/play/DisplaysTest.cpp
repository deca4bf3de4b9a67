#include "play/PlayFixture.h"

#include "core/math/Numbers.h"
#include "core/text/Text.h"
#include "entities/definitions/ElementEntityDefs.h"
#include "play/hud/StarDisplay.h"
#include "profile/LevelDefinitions.h"
#include "scripting/ScriptableEntities.h"
#include "support/Layout.h"
#include "world/elements/ElementPath.h"

using BGUI::Vector2d;

namespace {

using DisplaysTest = PlayFixture;

std::shared_ptr<ElementPath> pathBetween(const Vector2d& from, const Vector2d& to)
{
    const auto path = std::make_shared<ElementPath>();
    path->getPath().addPoint({from, {}, {150, 0}});
    path->getPath().addPoint({to, {-100, 60}, {}});
    path->getPath().segmentPath();
    return path;
}

int redAt(support::Play& game, const Vector2d& place, int player = 0)
{
    const Vector2d pixel = game.toScreen(place, player);
    return game.draw().pixel(static_cast<int>(pixel.x), static_cast<int>(pixel.y))[0];
}

// Returns the brightest green of an area in the frame last drawn.
int greenestIn(support::Play& game, const BGUI::ClipRect& area)
{
    return std::ranges::max(game.pixelsIn(area), {}, [](const auto& pixel) { return pixel[1]; })[1];
}

// Checks that a display's texts and bars lie inside it and beside each other.
void checkDisplay(const BGUI::Window& display)
{
    std::vector<const BGUI::Window*> parts;
    for (const BGUI::Window* child : display.getChildren()) {
        if (!child->isVisible())
            continue;
        const auto texts = labelsIn(*child);
        const BGUI::Window& part = texts.empty() ? *child : *texts.front();
        // The window of a bar is higher than its picture, which lies at the top.
        const int height = texts.empty() ? 0 : part.getPixHeight();
        const int middle = part.getTop() + height / 2;
        EXPECT_LT(height, display.getPixHeight()) << display.getName();
        EXPECT_GE(part.getLeft(), display.getLeft()) << display.getName();
        EXPECT_LE(part.getRight(), display.getRight()) << display.getName();
        EXPECT_TRUE(display.getTop() < middle && middle < display.getBottom()) << display.getName();
        for (const BGUI::Window* other : parts)
            EXPECT_LE(2 * support::overlap(part, *other),
                      std::min(part.getPixHeight(), other->getPixHeight()))
                << display.getName();
        parts.push_back(&part);
    }
}

// Draws every display and window of play. Set MORVIMARINE_PICTURES to look at them.
class PlayPicturesTest : public PlayFixture, public testing::WithParamInterface<support::Device> {
protected:
    // The level has the name of a built-in one, so that it has a timer and medals.
    PlayPicturesTest() : PlayFixture(GetParam())
    {
        support::TestLevel level("sink1part1");
        addPond(level, "first").triggerArea = 14000;
        level.addStart(start + Vector2d(150, 0), startArea, support::TestLevel::dolphin)
            .setMultiPlayer2(true);
        addPond(level, "second", 0.025).triggerArea = 30000;
        level.save();
    }

    ElementEntity& addToLevel(const std::string& definition, const Vector2d& pos, double area)
    {
        const auto entity = support::TestLevel::makeEntity(definition, area);
        Level& level = *game.window().getLevel();
        entity->setLevel(&level);
        entity->setPos(pos);
        level.getElementEngine()->addElement(entity, level.getCharacterLayerNum());
        return *entity;
    }

    // Keeps a picture, and checks that it differs from the one before, that no display or button covers
    // another, and that screens stand in the middle.
    void look(const std::string& name)
    {
        SCOPED_TRACE(name);
        game.keepPicture(name);
        EXPECT_NE(game.headless.frame().pixels, lastPicture);
        lastPicture = game.headless.frame().pixels;
        for (const BGUI::Window* window : game.root().getChildren()) {
            if (!window->isVisible())
                continue;
            if (window == &game.window())
                support::checkParts(*window);
            else
                support::checkLayout(*window);
            support::checkIsCentred(*window);
        }
    }

    decltype(host::Image::pixels) lastPicture;
};

}

TEST_F(DisplaysTest, TheEatenPanelLeavesByItselfAndComesBackForAMealAsItLeaves)
{
    writePond();
    ASSERT_TRUE(game.startLevel("pond"));
    BGUI::Window& panel = *game.window().getChild("eatendisplay");
    EXPECT_FALSE(panel.isVisible());

    ASSERT_TRUE(eatFood());
    const auto isAtRest = [&] { return panel.isVisible() && !panel.getTransition(); };
    ASSERT_TRUE(game.waitUntil(isAtRest, 1));
    const int top = panel.getTop();
    game.wait(2);
    EXPECT_TRUE(isAtRest()) << "nobody reads so fast";
    ASSERT_TRUE(game.waitUntil([&] { return !isAtRest(); }, 4));
    game.window().gooAteEntity(0, ElementEntityDefs::instance().getDef(food));
    game.wait(2);
    EXPECT_TRUE(isAtRest());
    EXPECT_EQ(panel.getTop(), top);
    EXPECT_TRUE(game.waitUntil([&] { return !panel.isVisible(); }, 4));

    EXPECT_EQ(game.window().getEatenEntities().size(), 1);
    EXPECT_EQ(countMeals(), 2);
    const auto crab = ElementEntityDefs::instance().getDef("crab_base");
    game.window().gooAteEntity(0, crab);
    EXPECT_EQ(labelsIn(panel).at(0)->getText(), crab->getDisplayName());

    game.wait(0.3);
    const auto picture = [&] {
        return game.draw().pixel(panel.getLeft() + 20, panel.getTop() + 18);
    };
    const support::Pixel ofCrab = picture();
    game.window().gooAteEntity(0, ElementEntityDefs::instance().getDef(food));
    EXPECT_NE(picture(), ofCrab);

    checkDisplay(panel);
    const int height = panel.getPixHeight();
    const BGUI::ClipRect drawn = game.drawnArea([&] { panel.draw(); });
    EXPECT_LT(drawn.bottom - drawn.top, height + 5) << "the picture is too large for the panel";
    ASSERT_GT(drawn.bottom - drawn.top, 0.7 * height) << "nothing lies behind the name";
    EXPECT_GE(drawn.left, panel.getLeft() - 3);
    EXPECT_GT(labelsIn(panel).at(0)->getLeft(), panel.getLeft() + 20) << "the name is beside it";
    EXPECT_GT(game.headless.engine.queue().vertices().back().x, panel.getLeft() + 40)
        << "the name lies before the picture";

    // Only the picture's colour changes.
    const auto barracuda = support::TestLevel::makeEntity("barracuda_base", foodArea);
    const auto eatIn = [&](const BGUI::Colour& colour) {
        game.window().gooAteEntity(0, crab);
        barracuda->setColour(colour);
        game.window().gooAteEntity(0, barracuda);
    };
    eatIn({1, 1, 1, 1});
    const BGUI::ClipRect fish = game.changedArea([&] { eatIn({0, 0, 0, 1}); });
    EXPECT_GT(fish.right - fish.left, 2 * (fish.bottom - fish.top)) << "it lies as it swims";
    EXPECT_GT(fish.right - fish.left, height / 2) << "it is large enough";

    ASSERT_TRUE(game.startLevel("pond"));
    EXPECT_FALSE(panel.isVisible()) << "nothing is eaten yet";
}

TEST_F(DisplaysTest, TheCornersTellTheLengthOrTheSpecialsAndTheWholeSeconds)
{
    using support::TestLevel;
    const struct {
        TestLevel::Creature creature;
        int victoryType;
        const char* status;
    } cases[] = {
        {TestLevel::dolphin, MultiLevel::size, "97.9cm"},
        {TestLevel::shark, MultiLevel::size, "81.7cm"},
        {TestLevel::goldfish, MultiLevel::size, "70.1cm"},
        {TestLevel::goldfish, MultiLevel::specials, "1 / 3"},
    };
    for (const auto& c : cases) {
        TestLevel level("ducky1"); // only the built-in levels show a timer
        level.multiLevel.setVictoryType(c.victoryType);
        level.multiLevel.setNumSpecialEntities(3);
        level.addSubLevel("corners1a").triggerArea = 100000;
        level.addStart(start, startArea, c.creature);
        level.save();
        ASSERT_TRUE(game.startLevel("ducky1"));
        game.window().addSpecialEntityEaten();
        game.window().gooAteEntity(0, ElementEntityDefs::instance().getDef(food)); // not a special
        game.wait(1.9);

        EXPECT_EQ(std::ranges::count_if(game.window().getChild("levelstatus")->getChildren(),
                                        &BGUI::Window::isVisible),
                  c.victoryType == MultiLevel::size ? 2 : 1)
            << "a length has a bar";
        for (const auto& [name, shown] :
             {std::pair{"levelstatus", c.status}, {"timerdisplay", "0:01"}}) {
            const BGUI::Window& display = *game.window().getChild(name);
            const BGUI::Label& text = *labelsIn(display).at(0);
            checkDisplay(display);
            EXPECT_EQ(text.getText(), shown);
            EXPECT_NEAR((text.getLeft() + text.getRight()) / 2,
                        (display.getLeft() + display.getRight()) / 2, 10)
                << name;
            EXPECT_LT(display.getBottom(), BGUI::display.height / 4) << name << " is at the top";
            for (const BGUI::Window* part : display.getChildren()) {
                if (part->isVisible()) {
                    EXPECT_NEAR(part->getLeft() + part->getRight(),
                                display.getLeft() + display.getRight(), 20)
                        << name << ": all of it is in the middle";
                }
            }
        }
    }
}

TEST_F(DisplaysTest, AWarningSitsAtTheEdgeAndFadesWithDistance)
{
    SpriteToScreen view;
    view.set(0, 0, 1000, 600, 0, 0, 1000, 600);
    const GooEatWarnings warnings;
    EXPECT_FALSE(warnings.getSign({990, 10}, view));
    for (const auto& [y, alpha] : {std::pair(-25, 0.5), {-50, 1}, {-450, 0.5}, {-900, 0}}) {
        const auto sign = warnings.getSign(Vector2d(500, y), view);
        ASSERT_TRUE(sign);
        EXPECT_NEAR(sign->alpha, alpha, 1e-9);
        EXPECT_EQ(sign->top, 3);
    }
    EXPECT_EQ(warnings.getSign({-100, 300}, view)->left, 8);
    const auto corner = warnings.getSign({1100, 660}, view);
    ASSERT_TRUE(corner);
    EXPECT_TRUE(corner->left < 960 && corner->top < 560) << "all of it is in the picture";

    const auto shark = support::TestLevel::makeEntity(hunter, 30000);
    const auto redness = [&](double y) {
        const SpriteCamera camera;
        GooEatWarnings one;
        shark->setPos({500, y});
        one.add(*shark, std::array{&camera});
        game.drawnArea([&] { one.draw(view); });
        int sum = 0;
        for (const support::Pixel& pixel : game.pixelsIn({450, 0, 550, 60}))
            sum += pixel[0];
        return sum;
    };
    EXPECT_LT(redness(-450), 0.7 * redness(-50));
}

TEST_F(DisplaysTest, TheHelperArrowFadesOutOnAMealBeforeItPointsToTheNext)
{
    support::TestLevel level("two");
    addPond(level, "two1a");
    level.addEntity("octopus_anemone1", {0, 650}, 8000); // bites whatever is smaller
    level.addEntity("missile_base", {0, 420}, foodArea); // is never food
    level.addEntity(food, {100, 500}, foodArea).setScriptableName("near");
    level.addEntity(food, {-250, 500}, foodArea).setScriptableName("far");
    level.addEntity(food, {-250, 1100}, foodArea).setScriptableName("late");
    level.save();
    ASSERT_TRUE(game.startLevel("two"));
    const HelperArrow& arrow = *game.window().getEntityHelperArrow(game.player());
    game.wait(0.4);
    ASSERT_TRUE(arrow.getShownTarget());
    EXPECT_EQ(arrow.getShownTarget()->getScriptableName(), "near");
    EXPECT_EQ(arrow.getFade(), 1);
    const auto near = ScriptableEntities::instance().getEntity("near");
    near->setBodyTransform(near->getPos() + Vector2d(0, 80), 0);
    game.wait(0.1);
    const WorldBox box = near->getReticleLocalPos();
    const auto marks = [&, pos = near->getPos()] { // one at each corner, which opens inwards
        return std::array{redAt(game, pos + Vector2d(box.left, box.top - 4)),
                          redAt(game, pos + Vector2d(box.right, box.top - 4)),
                          redAt(game, pos + Vector2d(box.left, box.bottom + 4)),
                          redAt(game, pos + Vector2d(box.right, box.bottom + 4))};
    };
    const auto marked = marks();

    near->removeSelf();
    game.wait(0.08);
    EXPECT_EQ(arrow.getShownTarget()->getScriptableName(), "near");
    EXPECT_NEAR(arrow.getFade(), 0.5, 0.1);
    EXPECT_NEAR(arrow.getEyeBallTarget().x, -250, 5);
    game.wait(0.3);
    EXPECT_EQ(arrow.getShownTarget()->getScriptableName(), "far");
    EXPECT_EQ(arrow.getFade(), 1);
    const auto unmarked = marks();
    for (std::size_t corner = 0; corner < marked.size(); ++corner)
        EXPECT_LT(unmarked[corner], marked[corner] - 50) << "corner " << corner;
    EXPECT_GT(redAt(game, {-50, 500}), 150) << "the arrow stands on that side of the player";

    ScriptableEntities::instance().getEntity("late")->setBodyTransform({-100, 500}, 0);
    game.wait(0.5);
    EXPECT_EQ(arrow.getShownTarget()->getScriptableName(), "late");
    ScriptableEntities::instance().getEntity("late")->setBodyTransform({0, 455}, 0);
    game.step();
    const Vector2d close = arrow.getShownTarget()->getPos();
    EXPECT_LT(redAt(game, close + Vector2d(box.left, box.top - 4)), marked[0] - 50)
        << "nobody needs the arrow close to a meal";
}

TEST_F(DisplaysTest, TheHelperArrowPointsToTheMeal)
{
    support::TestLevel level("above");
    addPond(level, "above1a");
    level.addEntity("clownfish_base", start - Vector2d(0, 250), foodArea);
    level.save();
    ASSERT_TRUE(game.startLevel("above"));
    game.wait(0.4);
    game.draw();

    const Vector2d player = game.toScreen(game.player().getPos());
    const auto isArrow = [&](int x, int y) { // it is brighter than the water above the player
        return std::abs(x - player.x) < 50 && y > player.y - 100 && y < player.y - 30 &&
               game.headless.pixel(x, y)[0] > 150;
    };
    const BGUI::ClipRect arrow = game.areaWhere(isArrow);
    ASSERT_LT(arrow.left, arrow.right);
    EXPECT_LT(arrow.right - arrow.left, 30) << "it is much smaller than the player";
    const BGUI::ClipRect tip =
        game.areaWhere([&](int x, int y) { return y == arrow.top && isArrow(x, y); });
    EXPECT_NEAR(tip.left, player.x, 4);
    EXPECT_NEAR(tip.right, player.x, 5);
    const support::Pixel colour = game.headless.pixel(tip.left, tip.top);
    EXPECT_LT(colour[2], colour[0] - 50) << "it is as orange as the meal";
}

TEST_F(DisplaysTest, ATutorialArrowNeedsAPathAndIsGoneAfterItsFade)
{
    writePond();
    ASSERT_TRUE(game.startLevel("pond"));
    TutArrowEngine& arrows = game.window().getTutArrowEngine();
    arrows.createTutArrow("lost", nullptr);
    EXPECT_FALSE(arrows.hasTutArrow("lost"));

    for (int frame = 0; frame < 40; ++frame) { // also when it is laid again while it fades
        if (frame == 20)
            arrows.removeTutArrow("way");
        if (frame < 20 || frame > 25)
            arrows.layTutArrow("way", pathBetween({-300, 700}, {300, 700}));
        game.step();
    }
    const int withArrow = redAt(game, {-280, 700});
    EXPECT_LT(redAt(game, {-280, 740}), withArrow - 50) << "its tail is narrower than its head";
    const auto arrowsEnd = [&] {
        return game.drawnArea([&] { arrows.draw(game.window().getCameras().getView(0), 0); }).right;
    };
    const int before = arrowsEnd();
    game.step();
    EXPECT_NEAR(arrowsEnd(), before, 10) << "it swells and shrinks slowly";
    arrows.removeTutArrow("way");
    game.wait(0.3);
    EXPECT_FALSE(arrows.hasTutArrow("way"));
    arrows.layTutArrow("partner's", pathBetween({-300, 700}, {300, 700}), 1);
    game.wait(0.3);
    EXPECT_GT(withArrow, redAt(game, {-280, 700}) + 50);
}

TEST_F(DisplaysTest, EachOfTwoPlayersSeesTheArrowsThatAreMeantForIt)
{
    support::TestLevel level("pair");
    addPond(level, "pair1a");
    level.addStart({600, 500}, startArea).setMultiPlayer2(true);
    level.addEntity(food, {600, 350}, foodArea).setScriptableName("meal");
    level.save();
    ASSERT_TRUE(game.startLevel("pair", 2));
    game.window().getTutArrowEngine().layTutArrow("way", pathBetween({200, 700}, {400, 700}), 1);
    game.wait(0.4);

    EXPECT_GT(redAt(game, {220, 700}, 1), redAt(game, {220, 700}, 0) + 50);
    const auto meal = ScriptableEntities::instance().getEntity("meal");
    const WorldBox box = meal->getReticleLocalPos();
    EXPECT_GT(redAt(game, meal->getPos() + Vector2d(box.left, box.top - 4), 1), 150);
    game.window().gooAteEntity(1, meal);
    BGUI::Window& panel = *game.window().getChild("eatendisplay");
    EXPECT_LE(game.drawnArea([&] { panel.draw(); }).right, 0) << "it is for a single player";
}

TEST_F(DisplaysTest, ATutorialArrowsHeadIsNotStretchedByALongPath)
{
    writePond();
    ASSERT_TRUE(game.startLevel("pond"));
    const auto way = pathBetween({-2250, 700}, {750, 700});
    game.window().getTutArrowEngine().createTutArrow("way", way);
    game.wait(0.3);
    const Vector2d shaft = way->getPath().getPos(0.75);
    EXPECT_GT(redAt(game, shaft), redAt(game, shaft + Vector2d(0, 30)) + 50);
    const Vector2d head = way->getPath().getPos(0.885);
    EXPECT_GT(redAt(game, head + Vector2d(0, 30)), redAt(game, head + Vector2d(0, 60)) + 50);
}

TEST_F(DisplaysTest, ABetterMedalHasMoreStarsWhichStandInARow)
{
    const auto draw = [](int medal) { StarDisplay::instance().drawMedal(medal, 400, 300, 1); };
    const BGUI::ClipRect row = game.drawnArea([&] { draw(LevelDefinitions::gold); });
    const int starWidth = (row.right - row.left) / 3;
    EXPECT_LT(row.bottom - row.top, 1.2 * starWidth);
    const BGUI::ClipRect middle = game.areaWhere([&](int x, int y) {
        return std::abs(x - 400) < starWidth / 3 && game.headless.pixel(x, y)[0] > 60;
    });
    EXPECT_LT(middle.top, row.top + 3) << "none is higher than the middle one";

    const auto look = [&](int medal) {
        support::drawFrame(game.headless, [&] { draw(medal); });
        return game.pixelsIn(row);
    };
    const auto without = look(LevelDefinitions::noMedal);
    int last = 0;
    for (const int medal :
         {LevelDefinitions::bronze, LevelDefinitions::silver, LevelDefinitions::gold}) {
        const auto with = look(medal);
        int golden = 0; // pixels
        for (std::size_t i = 0; i < with.size(); ++i)
            golden += with[i][0] > without[i][0] + 30;
        EXPECT_GT(golden, last + starWidth * starWidth / 4) << medal;
        last = golden;
    }
}

TEST_F(DisplaysTest, TheJoystickIsFaintForWhoeverHasPlayedForHours)
{
    Options::instance().setControlMethod(Options::joystick);
    writePond();
    const auto redAfter = [&](double secondsOfPlay, int x) {
        const double step = std::exchange(BGUI::Timer::dt,
                                          secondsOfPlay - Options::instance().getTotalInGameTime());
        Options::instance().incrementTotalInGameTime();
        BGUI::Timer::dt = step;
        std::srand(1); // gives all levels but the first the same water behind the controls
        EXPECT_TRUE(game.startLevel("pond"));
        return game.draw().pixel(x, 571)[0];
    };
    for (const int x : {82, 985}) { // the joystick's nub and the boost button
        const int clear = redAfter(0, x);
        const int faint = redAfter(5000, x);
        EXPECT_NEAR(faint, redAfter(4000, x), 5);
        EXPECT_LT(faint, clear - 20);
    }
    game.wait(1);
    EXPECT_GT(Options::instance().getTotalInGameTime(), 0.9) << "what is played counts";
}

TEST_F(DisplaysTest, AFastPlayerSeesMoreAlsoAfterAMove)
{
    writeRiver();
    ASSERT_TRUE(game.startLevel("river"));
    game.window().nextInMultiLevel();
    game.wait(3);
    const auto viewWidth = [&] {
        const SpriteToScreen view = game.window().getCameras().getView(0);
        return view.getSpriteRight() - view.getSpriteLeft();
    };
    const double before = viewWidth();
    const double zoomAtRest = game.window().getSpriteCamera(0)->getDesiredZoom();
    EXPECT_TRUE(game.toScreen(game.player().getPos()).roughlyEqual({512, 384}, 80));
    game.press(1000, 384);
    game.wait(1.5);
    EXPECT_GT(viewWidth(), 1.2 * before);
    EXPECT_LT(game.window().getSpriteCamera(0)->getDesiredZoom(), 2 * zoomAtRest)
        << "the player does not become tiny";
    EXPECT_NEAR(game.toScreen(game.player().getPos()).x, 512, 200) << "the view follows";
}

TEST_F(DisplaysTest, TheViewStopsAtTheEdgeOfTheLevel)
{
    writePond();
    ASSERT_TRUE(game.startLevel("pond"));
    EXPECT_TRUE(game.toScreen(start).roughlyEqual({512, 384}, 50)) << "it begins at the player";
    const Vector2d size =
        game.toScreen(start + Vector2d(game.player().getWidth(), 0)) - game.toScreen(start);
    EXPECT_TRUE(size.x > 50 && size.x < 150) << "the player sees what is around it";
    for (const int side : {1, -1}) {
        game.player().setBodyTransform(Vector2d(1950 * side, 1450), 0);
        game.wait(1);
        const SpriteToScreen view = game.window().getCameras().getView(0);
        EXPECT_NEAR(side > 0 ? view.getSpriteRight() : -view.getSpriteLeft(), 2000, 1);
        EXPECT_NEAR(view.getSpriteBottom(), 1500, 1);
    }
}

TEST_F(DisplaysTest, ABiteReddensTheView)
{
    writePond();
    ASSERT_TRUE(game.startLevel("pond"));
    const BGUI::ClipRect display = BGUI::screenRect(*game.window().getChild("levelstatus"));
    const int before = redAt(game, {-380, 300});
    game.window().gooAteEntity(0, ElementEntityDefs::instance().getDef(food));
    game.wait(0.1);
    EXPECT_NEAR(redAt(game, {-380, 300}), before, 10) << "this was a meal";
    const int usualLight = greenestIn(game, display);
    game.window().playerTookDamage(0.1, game.player());
    game.wait(0.1);
    const int bitten = redAt(game, {-380, 300});
    EXPECT_GT(bitten, before + 20);
    EXPECT_NEAR(greenestIn(game, display), usualLight, 5) << "the displays stay as they are";
    EXPECT_NEAR(redAt(game, {380, 300}), bitten, 20) << "on both sides";
    game.wait(0.6);
    EXPECT_LT(redAt(game, {-380, 300}), (before + bitten) / 2);
    game.window().playerTookDamage(0.01, game.player());
    game.wait(0.1);
    EXPECT_LT(redAt(game, {-380, 300}), bitten - 10) << "a light bite shows less";
    EXPECT_GT(redAt(game, {-380, 300}), before + 10) << "but it shows";
}

TEST_P(PlayPicturesTest, FromTheFirstMealToVictory)
{
    Options::instance().setControlMethod(Options::joystick);
    ASSERT_TRUE(game.startLevel("sink1part1"));
    const Vector2d pos = game.player().getPos();
    for (const char* name : {food, "clownfish_base", "crab_base", "jellyfish_base", food})
        game.window().gooAteEntity(0, ElementEntityDefs::instance().getDef(name));
    game.player().setActualArea(5000);
    addToLevel(food, pos + Vector2d(220, -120), 2000);
    ElementEntity& danger = addToLevel(hunter, pos + Vector2d(-800, -100), 30000);
    game.window().getTutArrowEngine().createTutArrow(
        "way", pathBetween(pos + Vector2d(-350, -80), pos + Vector2d(0, -200)));
    game.wait(0.5);
    game.press(150, 520);
    game.drag(200, 490);
    EXPECT_EQ(game.window().getGooEatWarnings().size(), 1);
    look("play");
    game.release(200, 490);
    danger.removeSelf();

    const auto [width, height] = game.device.size;
    const BGUI::ClipRect joystick = {0, height / 2, width / 8, height}; // beside all dialogs
    const int usualLight = greenestIn(game, joystick);
    pause();
    look("pause");
    EXPECT_LT(greenestIn(game, joystick), 0.8 * usualLight) << "play stands back";
    game.tap(ScreenName::gamePaused, "resume");
    game.window().getTipWindow().setTipText(text("failureeaten"));
    game.window().activateTipWindow();
    game.wait(0.5);
    look("tip");
    EXPECT_LT(greenestIn(game, joystick), 0.8 * usualLight) << "the joystick stands back too";
    const TipWindow& tip = game.window().getTipWindow();
    const BGUI::Window& button = *tip.getChild("continue");
    EXPECT_GT(button.getTop() + button.getBottom(), tip.getTop() + tip.getBottom())
        << "the text is above it";
    EXPECT_NEAR((tip.getLeft() + tip.getRight()) / 2, game.device.size.width / 2, 2);
    EXPECT_GT(tip.getTop(), game.toScreen(game.player().getPos()).y) << "it hides the player";
    game.window().getTipWindow().setTipText(text("tipthreetouch"));
    game.window().getTipWindow().setTipImage("tipthreetouch");
    game.window().getTipWindow().setupWindows();
    game.step();
    look("tip_picture");
    support::checkIsCentred(tip);
    support::checkLayout(tip);
    game.window().getTipWindow().resumeGame();

    game.player().setActualArea(game.window().getLevel()->triggerArea);
    game.wait(0.3);
    look("move");
    game.wait(1);
    game.waitUntil([&] {
        game.player().setActualArea(game.window().getLevel()->triggerArea);
        return game.window().isWon();
    });
    game.wait(0.2);
    const ParticleEngine& sparkles = *game.manager().getAdditiveParticleEngine();
    EXPECT_GT(sparkles.getNumActive(), 19);
    const Vector2d winner = game.toScreen(game.player().getPos());
    sparkles.forEachActive([&](const Particle& sparkle) {
        EXPECT_LT((sparkle.pos - winner).getR(), 300) << "they fly from the winner";
        EXPECT_LT(sparkle.size, 50);
        EXPECT_LT(sparkle.lifetime, 5) << "seconds";
    });
    look("sparkles");
    ASSERT_TRUE(game.waitFor(ScreenName::victoryWindow));
    game.wait(1.3);
    look("victory");
    EXPECT_EQ(labelsIn(game.screen(ScreenName::victoryWindow)).at(1)->getText(),
              BGUI::localText("timetaken", BGUI::timeHundredthsToHundredthsDisplay(BGUI::roundToInt(
                                               game.window().getLevelTime() * 100))))
        << "of all sub-levels";
}

TEST_P(PlayPicturesTest, TwoPlayersAndFailure)
{
    ASSERT_TRUE(game.startLevel("sink1part1", 2));
    addToLevel(food, game.player(1).getPos() + Vector2d(200, -100), 1000);
    addToLevel(hunter, game.player().getPos() + Vector2d(-800, -100), 30000);
    game.wait(0.4);
    game.window().playerTookDamage(0.1, game.player(1));
    game.wait(0.1);
    look("split");

    const auto pixel = [&](int x, int y) { return game.headless.pixel(x, y); };
    const auto [width, height] = game.device.size;
    for (const char* name : {"levelstatus", "timerdisplay"}) {
        const BGUI::Window& display = *game.window().getChild(name);
        EXPECT_NEAR((display.getLeft() + display.getRight()) / 2, width / 2, 2) << name;
        EXPECT_LT(display.getBottom(), height / 4) << name;
        EXPECT_NE(pixel(width / 2, (display.getTop() + display.getBottom()) / 2),
                  pixel(width / 2, height / 2))
            << name << " lies before the line that divides the halves";
    }
    for (const int y : {10, height - 10})
        EXPECT_GT(pixel(width - 10, y)[0], pixel(10, y)[0] + 50) << "only one player was bitten";

    game.player().destroySelf();
    ASSERT_TRUE(game.waitFor(ScreenName::failureWindow));
    look("failure");
}

INSTANTIATE_TEST_SUITE_P(Devices, PlayPicturesTest,
                         testing::Values(support::tablet, support::phone),
                         testing::PrintToStringParamName());
