/*
 * Leads a small tree of windows through its calls and deletes some of them from within one call.
 * The middle button reports each call by name to the scene, which compares it with the fatal one
 * and then carries out the fate. After that the play goes on to its end with whatever is left. A
 * counter that all actors share tells how many of them survived.
 */
#include "gui/Transition.h"
#include "gui/buttons/Button.h"
#include "support/PointerTeller.h"
#include "support/Toolkit.h"

#include <gtest/gtest.h>

#include <functional>
#include <memory>
#include <string>

using BGUI::Button;
using BGUI::Transition;
using BGUI::Window;

namespace {

// Tells of every call that reaches it, and goes on with the base afterwards, as screens do.
class Actor : public support::PointerTeller<Button> {
public:
    // The counter belongs to the creator and has to outlive the actor, whose destructor still
    // writes to it.
    explicit Actor(int& alive) : alive(alive) { ++alive; }
    ~Actor() override { --alive; }

    std::function<void(const std::string&)> onCall = [](const std::string&) {};

    void updateSelf() override
    {
        onCall("update");
        Button::updateSelf();
    }
    void draw() override
    {
        onCall("draw");
        Button::draw();
    }
    void drawBetweenWindowAndTransition() override { onCall("drawBetween"); }
    void transitionFinished(bool) override { onCall("transitionFinished"); }
    void messageBecomeVisible() override { onCall("becomeVisible"); }
    void messageBecomeInvisible() override { onCall("becomeInvisible"); }
    void messageActivate() override { onCall("activate"); }
    void messageDeactivate() override { onCall("deactivate"); }
    void messageCallback(BGUI::DEvent& event) override
    {
        onCall("event");
        Button::messageCallback(event);
    }
    void messageMouseMove(int x, int y, int button, bool moved) override
    {
        onCall("move");
        Button::messageMouseMove(x, y, button, moved);
    }

private:
    // Calls that have no method of their own here, such as enter, exit and drop, come in this way
    // and join the same stream of names.
    void tell(const std::string& message) override { onCall(message); }

    int& alive;
};

// A panel with three buttons in a row, the middle one of which has a child. The middle one goes
// through everything that can happen to a window; at one of the calls somebody deletes something.
class Scene : public BGUI::Listener {
public:
    explicit Scene(support::Toolkit& toolkit) : toolkit(toolkit)
    {
        // On the screen the panel covers 0 to 300, the middle button 100 to 200 and its child 100
        // to 150.
        panel = make(toolkit.root(), 0, 300);
        left = make(*panel, 0, 100);
        middle = make(*panel, 100, 100);
        right = make(*panel, 200, 100);
        child = make(*middle, 0, 50);
        // Only the middle button has a listener and a handler, so a call that reaches another
        // actor never counts.
        middle->setListener(this);
        middle->onCall = [this](const std::string& call) { reached(call); };
    }

    void play()
    {
        toolkit.step();
        toolkit.draw();
        // At 170 the pointer is on the middle button but beside its child. At 250 it is on the
        // right neighbour.
        toolkit.hover(170, 10);
        toolkit.click(170, 10);
        toolkit.step();
        toolkit.key(host::Key::a);

        // The middle button is held until it repeats, then dragged away and let go over its
        // neighbour. The second press begins on the neighbour and ends over the middle button,
        // which gives it a drop.
        toolkit.press(170, 10);
        toolkit.step(60); // until it repeats
        toolkit.drag(250, 10);
        toolkit.release(250, 10);
        toolkit.press(250, 10);
        toolkit.release(170, 10);

        // The first transition leaves the button hidden and the second brings it back, so it hears
        // of both changes and of the end of a transition.
        for (const auto type : {Transition::waitOut, Transition::instantIn}) {
            auto transition = std::make_unique<Transition>();
            transition->setType(type);
            transition->setTotalTime(0);
            // The pointer is null here if the middle button has already been deleted.
            toolkit.manager().addTransition(std::move(transition), middle.get());
            toolkit.step(6);
        }
        toolkit.draw();
    }

    void buttonPressed(Button*) override { reached("buttonPressed"); }
    void buttonReleased(Button*) override { reached("buttonReleased"); }
    void buttonRepeat(Button*) override { reached("buttonRepeat"); }
    void buttonDragged(int, int, Button*) override { reached("buttonDragged"); }

    std::string fatalCall;
    std::function<void(Scene&)> fate;
    int alive = 0;
    // Each actor is owned here and not by its parent window. They are declared after the counter,
    // so they are destroyed before it, children ahead of their parents.
    std::unique_ptr<Actor> panel, left, middle, right, child;

private:
    std::unique_ptr<Actor> make(Window& parent, int x, int width)
    {
        auto actor = std::make_unique<Actor>(alive);
        actor->setPixSize(width, 100);
        actor->setPixAlPosX(x);
        parent.addWindow(actor.get());
        return actor;
    }

    void reached(const std::string& call)
    {
        // The fate is taken out of its member before it runs. Calls that the deletion itself
        // causes can't start it again, and an empty member later proves that it ran.
        if (call == fatalCall && fate)
            std::exchange(fate, nullptr)(*this);
    }

    support::Toolkit& toolkit;
};

}

TEST(Lifetimes, AnyWindowMayBeDeletedFromAnyCall)
{
    // Each name has to match a string that reaches the scene, or the test fails because the call
    // never came.
    const char* const calls[] = {
        "update",
        "draw",
        "drawBetween",
        "move",
        "enter",
        "exit",
        "press",
        "drag",
        "release",
        "out",
        "drop",
        "activate",
        "deactivate",
        "event",
        "becomeVisible",
        "becomeInvisible",
        "buttonPressed",
        "buttonReleased",
        "transitionFinished",
        "buttonRepeat",
        "buttonDragged",
    };
    const struct {
        const char* name;
        std::function<void(Scene&)> happens;
        // How many of the five actors are left. Deleting the parent also leaves 4, as its children
        // have owners of their own.
        int left;
    } fates[] = {
        {"itself", [](Scene& scene) { scene.middle.reset(); }, 4},
        {"its parent", [](Scene& scene) { scene.panel.reset(); }, 4},
        {"its child", [](Scene& scene) { scene.child.reset(); }, 4},
        {"the next one", [](Scene& scene) { scene.right.reset(); }, 4},
        {"the one before", [](Scene& scene) { scene.left.reset(); }, 4},
        {"all, from the top",
         [](Scene& scene) {
             // A parent goes before its children here, and after them in the next fate. Both
             // orders have to work.
             scene.panel.reset();
             scene.left.reset();
             scene.middle.reset();
             scene.right.reset();
             scene.child.reset();
         },
         0},
        {"all, from the bottom",
         [](Scene& scene) {
             scene.child.reset();
             scene.middle.reset();
             scene.right.reset();
             scene.left.reset();
             scene.panel.reset();
         },
         0},
    };

    support::Toolkit toolkit;
    for (const char* call : calls)
        for (const auto& fate : fates) {
            SCOPED_TRACE(std::string("in ") + call + " goes " + fate.name);
            // Each of the 21 calls meets each of the 7 fates in a fresh scene, which makes 147
            // runs on one toolkit.
            Scene scene(toolkit);
            scene.fatalCall = call;
            scene.fate = fate.happens;
            scene.play();
            EXPECT_FALSE(scene.fate) << "the call never came";
            EXPECT_EQ(scene.alive, fate.left);
        }
}

// Its own members go with it, and what they delete goes too.
TEST(Lifetimes, AScreenThatOwnsItsWidgetsMayDeleteItselfFromOneOfThem)
{
    struct Dialog : Window, BGUI::Listener {
        explicit Dialog(std::unique_ptr<Dialog>& owner, int& alive) : owner(owner), button(alive)
        {
            setPixSize(100, 100);
            addWindow(&button);
            button.setListener(this);
        }
        // This deletes the dialog and, as its member, the very button whose release is being
        // handled.
        void buttonReleased(Button*) override { owner.reset(); }

        std::unique_ptr<Dialog>& owner;
        Actor button;
    };

    support::Toolkit toolkit;
    int alive = 0;
    std::unique_ptr<Dialog> dialog;
    // The constructor only keeps a reference to the pointer, which is still empty at that time and
    // is filled when the dialog is complete.
    dialog = std::make_unique<Dialog>(dialog, alive);
    toolkit.root().addWindow(dialog.get());
    toolkit.step();
    toolkit.click(20, 20);
    EXPECT_EQ(dialog, nullptr);
    EXPECT_EQ(alive, 0);
}
