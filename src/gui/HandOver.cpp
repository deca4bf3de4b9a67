#include "gui/HandOver.h"

#include "gui/Manager.h"
#include "gui/Window.h"
#include "host/Log.h"

#include <memory>

using BGUI::Transition;
using BGUI::Window;

namespace {

std::unique_ptr<Transition> makeTransition(int type, int secondType, const HandOver& effects)
{
    auto transition = std::make_unique<Transition>();
    transition->setType(type);
    transition->setType2(secondType);
    transition->setAngle(effects.angle);
    transition->setTotalTime(effects.seconds);
    return transition;
}

}

Window* findScreen(const std::string& name)
{
    Window* screen = BGUI::Manager::instance().getChild(name);
    if (!screen)
        host::log(host::LogPriority::warning, "screens", "there is no screen \"" + name + "\"");
    return screen;
}

Window* handOver(Window& leaving, const std::string& next, const HandOver& effects)
{
    Window* screen = findScreen(next);
    if (!screen)
        return nullptr;

    std::unique_ptr<Transition> in = makeTransition(effects.in, effects.secondIn, effects);
    if (effects.out != HandOver::stays) {
        std::unique_ptr<Transition> out = makeTransition(effects.out, 0, effects);
        if (!effects.isTogether) {
            out->setNextTransition(std::move(in));
            out->setNextWindow(screen);
        }
        leaving.setTransition(std::move(out));
    }
    if (in) // it has nothing to wait for
        screen->setTransition(std::move(in));

    leaving.setAlwaysActive(false);
    screen->setAlwaysActive(true);
    return screen;
}
