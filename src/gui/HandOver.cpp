/*
 * Replaces one screen by another with transitions. handOver builds the entering and leaving
 * effects from one description, starts them together or queues the entering one behind the leaving
 * one, and switches at once which screen is always active. The version that takes a name looks the
 * screen up in the manager first.
 */
#include "gui/HandOver.h"

#include "gui/Manager.h"
#include "gui/Window.h"
#include "host/Log.h"

#include <cmath>
#include <memory>

using BGUI::Transition;
using BGUI::Window;

std::unique_ptr<Transition> makeTransition(Transition::Type type, double seconds,
                                           Transition::Type secondType, double angle)
{
    auto transition = std::make_unique<Transition>();
    transition->setType(type);
    transition->setType2(secondType);
    transition->setAngle(angle);
    transition->setTotalTime(seconds);
    return transition;
}

Window* findScreen(const std::string& name)
{
    Window* screen = BGUI::Manager::instance().getChild(name);
    if (!screen)
        host::log(host::LogPriority::warning, "screens", "there is no screen \"" + name + "\"");
    return screen;
}

void handOver(Window& leaving, Window& next, const HandOver& effects)
{
    std::unique_ptr<Transition> in;
    // An inSeconds of 0 or less falls back to the common duration. Entering from the opposite side
    // turns the angle by half a circle: 270 + 180 = 450, which fmod brings to 90.
    if (effects.in != HandOver::stays)
        in = makeTransition(effects.in, effects.inSeconds > 0 ? effects.inSeconds : effects.seconds,
                            effects.secondIn,
                            std::fmod(effects.angle + (effects.isInFromOpposite ? 180 : 0), 360));
    if (effects.out != HandOver::stays) {
        auto out = makeTransition(effects.out, effects.seconds, effects.secondOut, effects.angle);
        // The entering effect moves into the leaving one, which empties `in`, so that it isn't
        // started a second time below.
        if (!effects.isTogether) {
            out->setNextTransition(std::move(in));
            out->setNextWindow(&next);
        }
        leaving.setTransition(std::move(out));
    }
    // Still set when both effects run together, or when the leaving screen has no effect to wait
    // for.
    if (in) // not queued behind the leaving screen
        next.setTransition(std::move(in));

    leaving.setAlwaysActive(false);
    next.setAlwaysActive(true);
    if (effects.onTop != HandOver::unchanged)
        BGUI::Manager::instance().moveChildToTopMes(effects.onTop == HandOver::next ? &next
                                                                                    : &leaving);
}

Window* handOver(Window& leaving, const std::string& next, const HandOver& effects)
{
    // With an unknown name the leaving screen stays as it is, and the caller gets null.
    Window* screen = findScreen(next);
    if (screen)
        handOver(leaving, *screen, effects);
    return screen;
}

void startTransition(Window& window, Transition::Type type, double seconds,
                     Transition::Type secondType, double angle)
{
    // Sets only the transition; unlike handOver, it does not touch the active flags or the
    // stacking order.
    window.setTransition(makeTransition(type, seconds, secondType, angle));
}
