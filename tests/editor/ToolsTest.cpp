#include "editor/EditorTest.h"
#include "editor/commands/CommandSelectElements.h"
#include "editor/tools/ToolRuler.h"
#include "effects/water/WaveEngine.h"
#include "entities/EntityEmitter.h"
#include "profile/DeveloperSwitches.h"
#include "world/elements/ElementDecoration.h"
#include "world/elements/ElementPath.h"
#include "world/elements/ElementWall.h"
#include "world/physics/ShapeDefConPoly.h"
#include "world/physics/ShapeDefs.h"

namespace {

using BGUI::Vector2d;

class ToolsTest : public EditorTest {
protected:
    // Whether a line passes within a pixel of this place.
    bool hasLine(int x, int y)
    {
        draw();
        const auto pixels = pixelsIn({x - 1, y - 1, x + 2, y + 2});
        const auto standsOut = [](const support::Pixel& a, const support::Pixel& b) {
            return std::abs(a[0] - b[0]) + std::abs(a[1] - b[1]) + std::abs(a[2] - b[2]) > 20;
        };
        return std::ranges::adjacent_find(pixels, standsOut) != pixels.end();
    }

    bool hasFrame(int left, int top, int right, int bottom)
    {
        const int x = (left + right) / 2, y = (top + bottom) / 2;
        return hasLine(left, y) && hasLine(right, y) && hasLine(x, top) && hasLine(x, bottom);
    }
};

void expectAt(const Vector2d& point, double x, double y)
{
    EXPECT_NEAR(point.x, x, 1e-6);
    EXPECT_NEAR(point.y, y, 1e-6);
}

TEST_F(ToolsTest, TheWidgetsOfEachToolStandBesideEachOther)
{
    EXPECT_EQ(shown<BGUI::ToggleButtonGroup>("tools").getSelectedIndex(), 1) << "painting first";
    EXPECT_LT(shown("tools").getRight(), shown("layers").getLeft());
    support::checkParts(shown("tools"));
    paint("Entity", 512, 384);
    for (const char* name : {"Paint", "Select", "Ruler"}) {
        tool(name);
        step();
        support::checkParts(editor());
    }
    int x = 450;
    for (const auto& [mode, name] :
         {std::pair{"Path", "Path"}, {"Water", "Water"}, {"Wall", "Intersection"}}) {
        paint(mode, x += 30, 384);
        support::checkParts(editor());
        const auto painted = middle();
        control('Z');
        EXPECT_NE(middle(), painted) << mode << " can be seen";
        control('Y');
        tool(name);
        step();
        support::checkParts(editor());
    }
    paint("Decoration", 512, 384);
    support::checkParts(editor());
}

TEST_F(ToolsTest, ClicksStepThroughOverlappingElementsAndTheDigitKeysAddAndRemove)
{
    const std::array stack = {addFish({}), addFish({}), addFish({})};
    tool("Select");
    for (int i = 0; i < 4; ++i) {
        click(512, 384);
        ASSERT_EQ(selection().size(), 1);
        EXPECT_EQ(selection()[0].element, stack[i % 3]);
    }
    key(letter('O')); // moves it forward
    EXPECT_GT(stack[0]->getDrawPriority(), stack[1]->getDrawPriority());
    key(letter('L')); // and back
    EXPECT_LT(stack[0]->getDrawPriority(), stack[1]->getDrawPriority());
    control('O'); // to the front
    EXPECT_GT(stack[0]->getDrawPriority(), stack[2]->getDrawPriority());
    control('L'); // to the back
    EXPECT_LT(stack[0]->getDrawPriority(), stack[1]->getDrawPriority());

    holding(Key::digit1, [&] { stroke(600, 450, 100, 200); }); // ends on the panel
    EXPECT_EQ(selection().size(), 3);
    holding(Key(int(Key::digit1) + 1), [&] { click(512, 384); });
    EXPECT_EQ(selection().size(), 2);
    holding(Key::leftShift, [&] { control('A'); });
    EXPECT_TRUE(selection().empty());
    control('Z');
    EXPECT_EQ(selection().size(), 2);
    click(700, 600);
    EXPECT_TRUE(selection().empty());
}

TEST_F(ToolsTest, ClicksPastesAndPaintGoToTheSelectedLayer)
{
    const auto behind = addFish({});
    menu("Layers", "Add Layer");
    tool("Select");
    click(512, 384);
    EXPECT_TRUE(selection().empty());

    hit("Active Layer Only");
    click(512, 384);
    ASSERT_EQ(selection().size(), 1);
    EXPECT_EQ(selection()[0].element, behind);
    control('C');
    hover(700, 500);
    control('V');
    EXPECT_EQ(selection().at(0).layer, 1);

    const BGUI::Window& layers = shown("layers");
    click(layers.getRight() - 20, layers.getBottom() - 5);
    EXPECT_EQ(editor().getSelectedLayer(), 0) << "the list's last row is the layer at the back";
    paint("Decoration", 400, 500);
    EXPECT_EQ(selection().at(0).layer, 0);
    click(layers.getLeft() + 10, layers.getBottom() - 12);
    EXPECT_EQ(editor().getVisibleLayers(), (std::vector{false, true}))
        << "its box hides that layer";
    editor().getLayer(0)->setDrawAbove(true);
    EXPECT_EQ(colourAt(400, 500), colourAt(400, 600)) << "even one before the players";
}

TEST_F(ToolsTest, OnlyTheTickedKindsInVisibleLayersAreSelected)
{
    paint("Wall", 512, 384);
    tool("Select");
    click(512, 384);
    EXPECT_TRUE(selection().empty());
    hit("selectfilter", "Wall");
    click(512, 384);
    EXPECT_EQ(selection().size(), 1);

    hit("Active Layer Only");
    const BGUI::Window& layers = shown("layers");
    click(layers.getLeft() + 10, layers.getTop() + 12); // hides the layer
    click(512, 384);
    EXPECT_TRUE(selection().empty());
    EXPECT_FALSE(hasLine(462, 384)) << "the wall's frame is hidden, too";
}

// Around another point than the origin.
TEST_F(ToolsTest, DragsMoveTurnAndScaleTheSelection)
{
    const double width = addFish({-60, 30})->getWidth();
    addFish({140, 30});
    tool("Select");
    stroke(340, 330, 740, 480);
    const auto right = [&]() -> Element& {
        if (selection().empty())
            throw std::runtime_error("nothing is selected");
        return *std::ranges::max(selection(), {}, [](const auto& pair) {
                    return pair.element->getDrawPriority();
                }).element;
    };

    holding(letter('R'), [&] {
        press(602, 414);
        drag(552, 364);
        EXPECT_TRUE(hasLine(552, 390)) << "from the middle, around which it turns";
        EXPECT_EQ(colourAt(652, 414), colourAt(700, 600)) << "nothing stays at the old place";
        for (const int y : {314, 514})
            EXPECT_NE(colourAt(552, y), colourAt(700, 600)) << "each shows where it will be";
        release(552, 364);
    });
    expectAt(right().getPos(), 40, -70);
    EXPECT_NEAR(right().getAngle(), 90, 1e-6);

    holding(letter('T'), [&] { stroke(602, 414, 652, 414); });
    holding(letter('T'), [&] { stroke(602, 414, 552, 414); }); // to nothing, which is refused
    expectAt(right().getPos(), 40, -170);
    EXPECT_NEAR(right().getWidth(), 2 * width, 1e-6);
    const auto& fish = dynamic_cast<const ElementEntity&>(right());
    EXPECT_NEAR(fish.getActualArea(), fish.widthToArea(fish.getWidth()), 1e-6);

    press(552, 214);
    drag(582, 224);
    look("editor_select");
    release(582, 224);
    key(letter('A'));
    expectAt(right().getPos(), 69, -160);
}

TEST_F(ToolsTest, APressThatClosesAMenuDoesNothingElse)
{
    paint("Goo Start", 512, 384);
    hit("File");
    EXPECT_TRUE(isInFront(shown("File menu")));
    click(600, 500);
    EXPECT_EQ(countElements(), 1);
    click(600, 500);
    EXPECT_EQ(countElements(), 2);
}

TEST_F(ToolsTest, TheViewShowsWhatIsSwitchedOn)
{
    writeLevel("pond", 3);
    editor().loadMultiLevel("pond");
    addFish({0, 40})->setTransferLevels(1);
    editor().setCurrentLevelIndex(1);
    addFish({0, -40});
    Level& other = *editor().getMultiLevel()->getLevel(0);
    const auto start = std::make_shared<ElementGooStart>();
    start->setWidth(100);
    start->calcOtherVars();

    const std::pair<const char*, std::function<void()>> switches[] = {
        {"grid", [&] { menu("View", "Show Grid"); }},
        {"start", [&] { history().run<CommandCreateElements>(editor(), Selection{{start, 0}}); }},
        {"emitter", [&] { addFish({})->setEntityEmitter(std::make_shared<EntityEmitter>()); }},
        {"edges", [&] { editor().getLevel()->edges = {-60, -60, 60, 60}; }},
        {"water", [&] { menu("View", "Show Water"); }},
        {"layer", [&] { shown<BGUI::CheckBox>().setSelected(false); }},
        {"what moves on from another sub-level", [&] { other.editorTransferOpacity = 1; }},
        {"all of it, faintly", [&] { other.editorOpacity = 0.5; }},
        {"all of it", [&] { other.editorOpacity = 1; }},
    };
    for (const auto& [what, change] : switches) {
        const auto before = middle();
        change();
        EXPECT_NE(middle(), before) << what;
    }
    EXPECT_FALSE(developerSwitches.showEditorWater);

    addFish({0, 40})->setColour({0, 0, 1, 1});
    editor().getLevel()->editorOpacity = 1;
    editor().setCurrentLevelIndex(2);
    const auto inFront = colourAt(512, 424);
    EXPECT_GT(inFront[0], inFront[2]) << "the first sub-level lies before the second one";
    editor().setCurrentLevelIndex(1);

    other.setMeterPerPix(other.getMeterPerPix() / 2);
    other.setPosOnNextMulti({50, 0});
    const auto colour = colourAt(566, 404); // the fish was 40 pixels below the middle
    EXPECT_GT(colour[0], colour[2]) << "its level shows at half the size, and where it lies";
}

TEST_F(ToolsTest, EachToolShowsWhatItWillDo)
{
    menu("Background", "Rainbow");
    const auto colour = colourAt(700, 600);
    wait(0.5);
    EXPECT_NE(colourAt(700, 600), colour) << "it changes all the time";
    checkBackgrounds([&](const char* colour) { menu("Background", colour); });
    const auto isEmpty = [&](int x, int y) {
        return colourAt(x, y) == std::array<std::uint8_t, 3>{255, 0, 0};
    };
    paint("Decoration", 450, 350);
    const auto& star = selected<ElementDecoration>();
    EXPECT_EQ(star.getWidth(), star.getSprite()->getLargestSourceWidth());
    hover(550, 350);
    EXPECT_FALSE(isEmpty(550, 350)) << "painting";

    tool("Select");
    press(450, 350);
    drag(550, 350);
    EXPECT_TRUE(isEmpty(450, 350) && !isEmpty(550, 350)) << "moving";
    release(550, 350);
    const WorldBox box = selected<Element>().getExtent();
    EXPECT_TRUE(hasFrame(512 + int(box.left), 384 + int(box.top), 512 + int(box.right),
                         384 + int(box.bottom)));
    const auto marked = middle();
    menu("Edit", "Select None");
    const auto unmarked = middle();
    EXPECT_NE(unmarked, marked) << "selecting";
    press(440, 400);
    drag(500, 450);
    EXPECT_TRUE(hasFrame(440, 400, 500, 450)) << "the rectangle";
    EXPECT_TRUE(says("-12.000000, 66.000000")) << "the pointer's place";
    release(500, 450);
    click(550, 350);
    control('C');
    hover(450, 350);
    EXPECT_FALSE(isEmpty(450, 350)) << "pasting";

    tool("Ruler");
    const auto picture = colourAt(550, 350);
    stroke(500, 350, 600, 350);
    EXPECT_NE(colourAt(550, 350), picture) << "measuring across a picture";
    stroke(450, 425, 550, 425);
    EXPECT_FALSE(isEmpty(500, 425)) << "measuring";
    const BGUI::ClipRect length = changedArea([&] { editor().getLevel()->setMeterPerPix(3); });
    EXPECT_GT(length.top, 430) << "below the line and its ends";
    EXPECT_NEAR((length.left + length.right) / 2, 500, 10);
    menu("View", "50% Zoom");
    EXPECT_TRUE(!isEmpty(500, 404) && isEmpty(560, 404)) << "half as long";
    hit("Always Show");
    tool("Paint");
    EXPECT_FALSE(isEmpty(500, 404));
}

TEST_F(ToolsTest, WithSnappingTheExactPlaceOfThePointerDoesNotMatter)
{
    editor().setGrid({.x = {50}, .y = {50}, .snap = true});
    paint("Decoration", 600, 500);
    const Vector2d painted = selected<Element>().getPos();
    click(604, 504);
    EXPECT_EQ(selected<Element>().getPos(), painted);

    tool("Select");
    control('C');
    hover(600, 500);
    control('V');
    const Vector2d pasted = selected<Element>().getPos();
    hover(604, 504);
    control('V');
    EXPECT_EQ(selected<Element>().getPos(), pasted);

    const int x = 512 + int(pasted.x), y = 384 + int(pasted.y);
    stroke(x, y, x + 4, y + 4);
    EXPECT_EQ(selected<Element>().getPos(), pasted);
}

TEST_F(ToolsTest, LinesShowWhereTheLevelAndTheWaterEndAndWhereElementsSnapTo)
{
    editor().getLevel()->sideScroll = true;
    editor().getLevel()->waterLevel = 40;
    editor().getLevel()->edges = {-90, -50, 60, 70};
    developerSwitches.showCollisionInfo = true;
    EXPECT_TRUE(hasLine(700, 424)) << "the water's surface";
    EXPECT_TRUE(hasFrame(422, 334, 572, 454)) << "the level's edges";

    const Grid grid = {.x = {90, 20}, .y = {70, -25}, .show = true};
    const Vector2d snapped = grid.getGridSnapAdjust({}); // moves the origin
    const int x = 512 + int(snapped.x), y = 384 + int(snapped.y);
    editor().setGrid(grid);
    EXPECT_TRUE(hasLine(x, y + 10));
    EXPECT_TRUE(hasLine(x + 10, y));
    EXPECT_FALSE(hasLine(x + 10, y + 10));
    editor().getSpriteCamera().setZoom(50);
    EXPECT_FALSE(hasLine(x, y + 100)) << "the lines would be too close together";
}

TEST_F(ToolsTest, APaintedElementStaysUnderThePointerInALayerWithParallax)
{
    editor().getLayer(0)->setParallax(0.5, 0.5);
    editor().getSpriteCamera().setPos({200, 100});
    paint("Decoration", 612, 384);
    expectAt(selected<Element>().getPos(), 200, 50);
    EXPECT_TRUE(says("200.000000, 50.000000")) << "the pointer's place";

    control('Z');
    EXPECT_NE(colourAt(612, 384), colourAt(612, 600)) << "the next one already shows there";
    paint("Goo Start", 612, 384);
    EXPECT_TRUE(hasLine(562, 384) && hasLine(662, 384)) << "the frame in which it shows";
}

TEST_F(ToolsTest, TheClipboardOutlastsTheLevelAndPastesAtThePointer)
{
    addFish({300, 100});
    tool("Select");
    control('X');
    EXPECT_EQ(history().getUndoName(), "Cut Elements");
    EXPECT_EQ(countElements(), 0);

    editor().newLevel();
    control('V');
    menu("Layers", "Add Layer");
    hover(532, 374);
    control('V');
    control('V');
    EXPECT_EQ(countElements(), 2);
    expectAt(selection().at(0).element->getPos(), 20, -10);

    EXPECT_TRUE(says("20.000000, -10.000000")) << "the pointer's place";
    EXPECT_TRUE(says("(20.000000, -10.000000)")) << "the element's";
    const int priority = selected<Element>().getDrawPriority();
    EXPECT_TRUE(says("Priority: " + std::to_string(priority)));
    support::checkParts(editor());

    for (const Key remover : {Key::del, Key::backspace}) {
        key(remover);
        EXPECT_EQ(countElements(), 1);
        step();
        if (remover == Key::del)
            control('V');
    }
    EXPECT_FALSE(says("(20.000000, -10.000000)"));

    click(532, 374);
    for (const auto& [entry, count] : {std::pair("Copy", 1), {"Paste", 2}, {"Cut", 1}}) {
        menu("Edit", entry);
        EXPECT_EQ(countElements(), count) << entry;
    }
}

TEST_F(ToolsTest, PastedElementsKeepTheirLayersAndTheirOrder)
{
    const auto back = addFish({0, 0}), front = addFish({50, 0});
    menu("Layers", "Add Layer");
    const auto above = addFish({100, 0}, 900, 1);
    history().run<CommandSelectElements>(editor(), Selection{{above, 1}, {front, 0}, {back, 0}});
    tool("Select");
    control('C');
    control('V');

    Selection pasted = selection();
    std::ranges::sort(pasted, {}, [](const auto& pair) { return pair.element->getPos().x; });
    ASSERT_EQ(pasted.size(), 3);
    EXPECT_EQ(pasted[1].layer, 0);
    EXPECT_EQ(pasted[2].layer, 1);
    EXPECT_LT(pasted[0].element->getDrawPriority(), pasted[1].element->getDrawPriority());
}

TEST_F(ToolsTest, ASlowPaintDragFillsItsRectangleInOneCommand)
{
    paint("Entity", 400, 200);
    const auto& painted = selected<ElementEntity>();
    EXPECT_NEAR(painted.getActualArea(), painted.widthToArea(painted.getWidth()), 1e-6);
    const int right = 400 + BGUI::roundToInt(painted.getWidth());
    const int top = 560 - BGUI::roundToInt(painted.getHeight());
    press(400, 560);
    drag(right, top);
    wait(0.6);
    look("editor_paint_entity");
    for (const int x : {400, right})
        for (const int y : {560, top})
            EXPECT_NE(colourAt(x + 3, y - 3), colourAt(760, 650)) << x << ", " << y;
    release(right, top);
    EXPECT_EQ(countElements(), 5);
    control('Z');
    EXPECT_EQ(countElements(), 1);
    control('Y');
    EXPECT_EQ(countElements(), 5);
    menu("Edit", "Undo");
    menu("Edit", "Redo");
    EXPECT_EQ(countElements(), 5);
}

TEST_F(ToolsTest, ThePathToolEditsPointsAndDropsAPathThatIsUndone)
{
    paint("Path", 512, 384);
    tool("Path");
    history().resetChangesMade();
    for (const int x : {412, 512, 712}) {
        click(x, 284);
        draw();
    }
    EXPECT_TRUE(editor().needClosingSaveWindow());
    EXPECT_TRUE(hasLine(612, 284)) << "the way to the last point";

    const BGUI::Path& path = selected<ElementPath>().getPath();
    hit("Move Point");
    stroke(532, 284, 512, 244); // the outgoing handle; the incoming one turns with it
    expectAt(path.getSplinePoint(1).coefOut, 0, -40);
    expectAt(path.getSplinePoint(1).coefIn, 0, 20);
    look("editor_path");
    hit("Lock Coef Distance");
    stroke(512, 244, 512, 254);
    expectAt(path.getSplinePoint(1).coefIn, 0, 30);

    hit("Remove Point");
    click(512, 334); // just out of reach
    click(502, 294);
    hit("Set Entity Size");
    expectAt(selected<ElementPath>().getPos(), 50, -100);
    EXPECT_EQ(selected<ElementPath>().getWidth(), 300);
    EXPECT_EQ(selected<ElementPath>().getHeight(), 3);
    expectAt(selected<ElementPath>().getPath().getSplinePoint(0).pos, -100, -100);

    control('Z');
    control('Z');
    click(412, 284);
    EXPECT_EQ(path.getNumSplinePoints(), 2);
    EXPECT_FALSE(findShown("Set Entity Size"));
}

TEST_F(ToolsTest, TheFitKeepsTheSizeOfALongElement)
{
    const auto path = std::make_shared<ElementPath>();
    for (const double x : {-9000, 9000})
        path->getPath().addPoint({.pos = {x, 0}});
    for (const auto& [before, fitted] : {std::pair(100, 10000), {18100, 18000}}) {
        path->setWidth(before);
        history().run<CommandCreateElements>(editor(), Selection{{path, 0}});
        tool("Path");
        hit("Set Entity Size");
        EXPECT_EQ(selected<ElementPath>().getWidth(), fitted);
        history().undo();
        history().undo();
    }
}

TEST_F(ToolsTest, TheWaterToolMovesTheNearestCornerEvenAcrossTheOppositeOne)
{
    paint("Water", 512, 384);
    history().resetChangesMade();
    developerSwitches.showWaterInfo = false; // as in a level that has its water already
    tool("Water");
    EXPECT_TRUE(developerSwitches.showWaterInfo);
    stroke(632, 284, 900, 500); // just out of reach
    stroke(615, 280, 712, 234);
    EXPECT_TRUE(editor().needClosingSaveWindow());
    expectAt(selected<ElementWater>().getWorldTopLeft(), -100, -150);
    expectAt(selected<ElementWater>().getWorldBottomRight(), 200, 100);

    press(412, 234);
    drag(500, 400);
    EXPECT_TRUE(hasLine(600, 400)) << "the new outline, from the opposite corner";
    drag(812, 584);
    EXPECT_FALSE(hasLine(600, 400)) << "it follows the drag";
    release(812, 584);
    hit("Set Entity Size");
    look("editor_water");
    expectAt(selected<ElementWater>().getPos(), 250, 150);
    expectAt(selected<ElementWater>().getWorldTopLeft(), 200, 100);
    expectAt(selected<ElementWater>().getWorldBottomRight(), 300, 200);
}

TEST_F(ToolsTest, UpdateWaveMakesTheWavesAnewWhereTheWaterIsNow)
{
    paint("Water", 512, 384);
    menu("View", "Update Wave");
    const WaveEngine& waves = *waveEngineOf(*editor().getLevel());
    for (const double x : {0, 1000}) {
        selected<ElementWater>().setWorldTopLeft({x - 100, -100});
        selected<ElementWater>().setWorldBottomRight({x + 100, 100});
        wait(5.1); // they are made anew every five seconds
        EXPECT_EQ(waves.getPoolAt({0, 0}) != nullptr, x == 0);
        EXPECT_EQ(waves.getPoolAt({1000, 0}) != nullptr, x == 1000);
    }
}

TEST_F(ToolsTest, TheShapePanelKeepsPolygonsToEightPointsAndTheFitLeavesShapesInPlace)
{
    paint("DefinedArea", 512, 384);
    tool("Intersection");
    EXPECT_LE(support::overlap(shown("intersectioneditor"), shown("layers")), 0);

    paint("Wall", 512, 384);
    EXPECT_TRUE(developerSwitches.showCollisionInfo) << "or walls would be invisible";
    tool("Intersection");
    history().resetChangesMade();
    const auto shape = [&](int i) {
        return selected<ElementWall>().getShapeDefs()->getShapes().at(i);
    };
    const auto area = [&] {
        return shape(0)->getArea() * std::pow(selected<ElementWall>().getWidth(), 2);
    };

    hit("Add Convex Poly");
    for (int i = 0; i < 9; ++i)
        click(612 + int(100 * std::cos(i * 0.6)), 384 + int(100 * std::sin(i * 0.6)));
    EXPECT_EQ(message(), "A polygon has at most 8 corners.");
    hit("Ok");
    EXPECT_EQ(shape(0)->getCorners().size(), 8);
    const auto mark = colourAt(714, 382); // on the first corner
    EXPECT_NE(mark, colourAt(714, 372));
    EXPECT_TRUE(editor().needClosingSaveWindow());
    inspect("intersectioneditor");
    hit("Remove Convex Poly");

    hit("Add Convex Poly");
    for (const auto& [x, y] : {std::pair(300, 200), {500, 200}, {700, 200}, {700, 300}, {300, 300}})
        for (int clicks = 0; clicks < 2; ++clicks)
            click(x, y);
    EXPECT_EQ(message(), "");
    EXPECT_EQ(shape(0)->getCorners().size(), 4) << "the second one lies on a side";
    EXPECT_NEAR(area(), 40'000, 1);
    click(500, 250);
    EXPECT_NE(message().find("dent"), std::string::npos);
    hit("Ok");
    EXPECT_EQ(shape(0)->getCorners().size(), 4);

    hit("Move");
    stroke(700, 300, 750, 350);
    EXPECT_GT(area(), 41'000);
    EXPECT_EQ(colourAt(750, 350), mark) << "the corner at the pointer";
    hit("Remove");
    click(750, 350);
    EXPECT_EQ(shape(0)->getCorners().size(), 3);
    hit("Remove Convex Poly");

    hit("Add Circle");
    stroke(512, 384, 612, 384);
    stroke(662, 384, 712, 384);
    hit("Set Entity Size");
    expectAt(selected<ElementWall>().getPos(), 100, 0);
    EXPECT_NEAR(selected<ElementWall>().getWidth(), 200, 1e-6);
    EXPECT_NEAR(shape(0)->getExtentX1(), -0.5, 1e-6);
    developerSwitches.showCollisionInfo = false; // only the tool shows the shapes now
    EXPECT_TRUE(hasLine(712, 384));
    hit("Add Convex Poly");
    hit("Add");
    click(800, 300);
    EXPECT_EQ(colourAt(800, 300), mark);

    shown<BGUI::ListBox>("shapes").setSelected(0);
    hit("Remove Convex Poly");
    EXPECT_TRUE(std::dynamic_pointer_cast<ShapeDefConPoly>(shape(0))) << "the circle has gone";
}

TEST_F(ToolsTest, TheWheelAndTheArrowsMoveTheViewExceptOverTheChooserOrADialog)
{
    const SpriteCamera& camera = editor().getSpriteCamera();
    const auto wheelAt = [&](int x, int y) {
        hover(x, y);
        input().mouseWheel(1, {float(x), float(768 - y)});
    };
    wheelAt(100, 300);
    EXPECT_EQ(camera.getZoom(), 1);
    inspect("cellanimation");
    wheelAt(600, 300);
    EXPECT_NEAR(camera.getZoom(), 0.8 * 1.016, 1e-6);
    input().mouseWheel(-1, {600, 468});
    EXPECT_GT(camera.getZoom(), 0.9);

    menu("View", "50% Zoom"); // the view moves by as many pixels as at 100%
    holding(Key::down, [&] { step(10); });
    menu("View", "1:1 Zoom");
    EXPECT_NEAR(camera.getPos().y, 2 * 96, 1e-3);
    holding(Key::right, [&] { step(10); });
    EXPECT_NEAR(camera.getPos().x, 96, 1e-3);
    tap(shown("pattern"));
    hover(600, 300);
    holding(Key::right, [&] { step(10); }); // moves the cursor of the text field
    EXPECT_NEAR(camera.getPos().x, 96, 1e-3);
    tool("Paint");
    holding(letter('F'), [&] { holding(Key::right, [&] { step(10); }); });
    EXPECT_GT(camera.getPos().x, 500) << "a faster way";

    menu("View", "Go to Origin");
    EXPECT_EQ(camera.getPos(), Vector2d());

    menu("View", "Show Grid");
    tool("Ruler");
    stroke(400, 300, 700, 400);
    editor().getLevel()->setMeterPerPix(0.01);
    EXPECT_EQ(editor().getToolRuler().getLengthText(), "3.16m");
    hit("View");
    look("editor_ruler");
    const auto isChecked = [&](const char* entry) {
        return shown<BGUI::MenuButton>(entry).getChecked();
    };
    EXPECT_TRUE(isChecked("Show Grid") && !isChecked("Snap to Grid"));
    EXPECT_TRUE(isChecked("100% Zoom") && !isChecked("50% Zoom"));
    EXPECT_TRUE(isChecked("Show Water") && !isChecked("Update Wave"));

    hit("Edit");
    EXPECT_EQ(shown<BGUI::MenuButton>("Undo").getText(), "Undo " + history().getUndoName());
    EXPECT_FALSE(shown<BGUI::MenuButton>("Cut").isEnabled()) << "only while selecting";

    menu("View", "Grid Properties...");
    wheelAt(600, 300);
    control('Z');
    EXPECT_EQ(camera.getZoom(), 1);
    EXPECT_TRUE(editor().getGrid().show);

    hit("gridproperties", "Cancel");
    menu("Layers", "Remove Layer");
    menu("View", "50% Zoom");
    stroke(400, 300, 700, 400);
    EXPECT_EQ(editor().getToolRuler().getLengthText(), "6.32m");
}

}
