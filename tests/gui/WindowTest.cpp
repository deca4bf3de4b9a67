#include "gui/Window.h"

#include "core/Display.h"
#include "gui/WindowKeeper.h"

#include <gtest/gtest.h>

#include <functional>
#include <memory>
#include <string>

using BGUI::Window;

namespace {

// Writes down its updates and draws, and does what the test asks during an update.
class Probe : public Window {
public:
    Probe(const std::string& name, std::string& log) : log(log) { setName(name); }

    void updateSelf() override
    {
        Window::updateSelf();
        log += getName();
        if (onUpdate)
            onUpdate();
    }
    void draw() override
    {
        log += getName();
        Window::draw();
    }

    std::function<void()> onUpdate;

private:
    std::string& log;
};

// Windows take their sprite frame from it, so it comes before them.
struct Screen {
    Screen()
    {
        BGUI::display.width = 640;
        BGUI::display.height = 480;
    }
};

struct WindowTest : testing::Test {
    WindowTest()
    {
        root.setParentPixSize(640, 480);
        root.setUseVirtCoordDim(true, true);
    }

    std::string update()
    {
        log.clear();
        root.update();
        return log;
    }

    std::string draw()
    {
        log.clear();
        root.draw();
        return log;
    }

    const Screen screen;
    std::string log;
    Window root;
    Probe a{"a", log};
    Probe b{"b", log};
    Probe c{"c", log};
};

}

TEST_F(WindowTest, AlignmentPlacesAWindowFromTheChosenEdge)
{
    struct Case {
        int halign, valign;
        int x, y;
    };
    const Case cases[] = {
        {Window::alignLeft, Window::alignTop, 10, 20},
        {Window::alignRight, Window::alignBottom, 640 - 100 - 10, 480 - 50 - 20},
        {Window::alignCentre, Window::alignCentre, (640 - 100) / 2, (480 - 50) / 2},
        {7, 7, 33, 44}, // free: it stays where it was put
    };

    root.addWindow(&a);
    a.setPixSize(100, 50);
    a.setPixAlPos(10, 20);
    for (const Case& expected : cases) {
        a.setAlign(expected.halign, expected.valign);
        a.setPixPosX(33);
        a.setPixPosY(44);
        root.update();
        EXPECT_EQ(a.getPixPosX(), expected.x) << expected.halign;
        EXPECT_EQ(a.getPixPosY(), expected.y) << expected.valign;
    }
}

// A virtual size or place is a share of the parent's size. The play screen has such a size.
TEST_F(WindowTest, VirtualSizesFollowTheParentAndPixelsStay)
{
    root.addWindow(&a);
    a.addWindow(&b);
    a.setUseVirtCoordDim(true, false);
    a.setVirtWidth(0.5);
    a.setPixHeight(120);
    b.setUseVirtCoordPos(true, false);
    b.setVirtAlPosX(0.25);
    b.setPixAlPosY(30);
    root.update();
    EXPECT_EQ(a.getPixWidth(), 320);
    EXPECT_DOUBLE_EQ(a.getVirtHeight(), 0.25);
    EXPECT_EQ(b.getLeft(), 80);

    root.setParentPixSize(1280, 960);
    root.update();
    EXPECT_EQ(a.getPixWidth(), 640);
    EXPECT_EQ(a.getPixHeight(), 120);
    EXPECT_EQ(b.getLeft(), 160);
    EXPECT_EQ(b.getTop(), 30);
}

// In play, the sprite frame is the part of the level that the camera sees: here 640 units with 0 in the
// middle. The way back always counts a pixel as a unit.
TEST_F(WindowTest, SpriteFrameIsStretchedOverTheWindowButNotOnTheWayBack)
{
    root.addWindow(&a);
    a.setPixSize(640, 480);
    root.update();
    EXPECT_EQ(a.spriteToScreenX(0), 320);
    EXPECT_EQ(a.screenToSpriteX(320), 0);

    a.setPixSize(320, 480);
    root.update();
    EXPECT_EQ(a.spriteToScreenX(0), 160);
    EXPECT_EQ(a.screenToSpriteX(160), -160);
}

TEST_F(WindowTest, NothingDividesByASizeOfZero)
{
    a.setParentPixSize(0, 0);
    a.setPixSize(0, 0);
    a.setSpriteRight(a.getSpriteLeft());
    a.setPixAlPos(10, 10);
    a.update();
    EXPECT_EQ(a.getVirtPosX(), 0);
    EXPECT_EQ(a.curPixToVirtY(5), 0);
    EXPECT_EQ(a.spriteToScreenXDouble(100), a.getLeft());
}

TEST_F(WindowTest, OpacityReachesEveryDescendantInTheSameUpdate)
{
    root.addWindow(&a);
    a.addWindow(&b);
    b.setOpacitySelf(0.5);
    a.setOpacitySelf(0.5);
    root.update();
    EXPECT_DOUBLE_EQ(b.getOpacity(), 0.25);
    a.setOpacitySelf(7);
    root.update();
    EXPECT_DOUBLE_EQ(b.getOpacity(), 0.5);
}

TEST_F(WindowTest, NewChildrenGoBelowThoseThatAreAlwaysOnTop)
{
    Probe top("t", log);
    Probe topmost("T", log);
    top.setAlwaysOnTop(true);
    topmost.setAlwaysOnTop(true);
    for (Window* window : {&a, &top, &topmost, &b})
        root.addWindow(window);
    root.addWindowToBottom(&c);
    EXPECT_EQ(update(), "cabtT"); // from the back to the front
    EXPECT_EQ(c.getParent(), nullptr) << "one added at the bottom moves with its parent";
    EXPECT_EQ(b.getParent(), &root);
}

// A window may ask to be brought to the front while all are being updated.
TEST_F(WindowTest, QueuedMovesWaitForTheEndOfTheUpdate)
{
    for (Window* window : {&a, &b, &c})
        root.addWindow(window);

    root.moveChildToTopMes("a");
    root.moveChildToTopMes("nobody");
    root.moveChildToBottomMes(&c);
    EXPECT_EQ(update(), "abc");
    EXPECT_EQ(update(), "cba");

    root.setVisible(false);
    root.moveChildToTopMes("c");
    EXPECT_EQ(update(), "");
    root.setVisible(true);
    EXPECT_EQ(update(), "cba");
    EXPECT_EQ(update(), "bac");
}

TEST_F(WindowTest, AWindowStandsInOnePlaceOnly)
{
    root.addWindow(&a);
    root.addWindow(&b);
    root.addWindow(&a);
    EXPECT_EQ(update(), "ba");

    b.addWindow(&a);
    EXPECT_EQ(update(), "ba");
    EXPECT_EQ(a.getParent(), &b);
    EXPECT_EQ(root.getChild("a"), nullptr);

    root.removeWindow(&b);
    EXPECT_EQ(b.getParent(), nullptr);
    EXPECT_EQ(update(), "");
}

TEST_F(WindowTest, DrawsWhatWasVisibleAtTheUpdateAndStillIs)
{
    root.addWindow(&a);
    root.addWindow(&b);
    b.setVisible(false);
    update();
    EXPECT_EQ(draw(), "a");

    b.setVisible(true);
    a.setVisible(false);
    EXPECT_EQ(draw(), "");
    update();
    EXPECT_EQ(draw(), "b");

    b.setDrawInNormalHierarchy(false);
    EXPECT_EQ(draw(), "");
}

// Each child that is still there is updated once, whatever the others do to the list.
TEST_F(WindowTest, ChildrenMayBeMovedWhileTheyAreUpdated)
{
    for (Window* window : {&a, &b, &c})
        root.addWindow(window);
    Probe late("l", log);

    a.onUpdate = [&] { root.moveChildToTop(&a); };
    b.onUpdate = [&] { root.moveChildToBottom(&c); };
    c.onUpdate = [&] { root.addWindow(&late); };
    EXPECT_EQ(update(), "abc");
    EXPECT_EQ(update(), "cbal");

    b.onUpdate = c.onUpdate = nullptr;
    root.moveChildToBottom(&a);
    a.onUpdate = [&] {
        root.removeWindow(&b);
        root.removeWindow(&a);
    };
    EXPECT_EQ(update(), "acl");
    EXPECT_EQ(update(), "cl");
}

// A window may delete itself in its update, after it has asked for a child to be moved. The child may have a
// new parent by the time of the move.
TEST_F(WindowTest, ADeletedWindowFetchesNoChildBack)
{
    const BGUI::WindowKeeper keeper;
    auto panel = std::make_unique<Probe>("p", log);
    root.addWindow(panel.get());
    panel->addWindow(&a);
    panel->onUpdate = [&] {
        panel->moveChildToTopMes(&a);
        panel.reset();
        root.addWindow(&a);
    };
    root.update();
    EXPECT_EQ(root.getChild("a"), &a);
}

// Each update and each event has a keeper, which holds on to the memory of windows that are deleted
// meanwhile, since their own functions may still be running.
TEST_F(WindowTest, ADeletedWindowLeavesTheTreeAtOnceAndItsMemoryWithTheLastKeeper)
{
    struct Counted : Window {
        explicit Counted(int& alive) : alive(alive) { ++alive; }
        ~Counted() override { --alive; }
        int& alive;
    };

    int alive = 0;
    {
        const BGUI::WindowKeeper update;
        const BGUI::WindowKeeper eventInside;
        auto parent = std::make_unique<Counted>(alive);
        auto child = std::make_unique<Counted>(alive);
        const BGUI::Watch<Window> watch(parent.get());
        root.addWindow(parent.get());
        parent->addWindow(child.get());
        root.moveChildToTopMes(parent.get());

        parent.reset();
        EXPECT_FALSE(watch);
        EXPECT_EQ(child->getParent(), nullptr);
        root.update();
        child.reset();
        EXPECT_EQ(alive, 2);
    }
    EXPECT_EQ(alive, 0);

    std::make_unique<Counted>(alive).reset();
    EXPECT_EQ(alive, 0) << "it stays, though no update needs it";
}
