/*
 * Each meal restarts a clock and, if its name differs from the shown one, swaps in a new display
 * copy of the creature. The panel then slides in, unless it is already in or on its way. The
 * update advances the clock and the animation, both of which stand still during a pause, and
 * starts the slide out when the time is up. Without a creature nothing is updated or drawn.
 */
#include "play/hud/EatenDisplay.h"

#include "core/time/Timer.h"
#include "entities/ElementEntity.h"
#include "gui/HandOver.h"
#include "gui/Manager.h"
#include "play/GameWindow.h"

using BGUI::Manager;
using BGUI::Transition;

namespace {

constexpr double slideSeconds = 0.2;

}

EatenDisplay::EatenDisplay(const GameWindow& play) : play(play)
{
    setName("eatendisplay");
    setVisible(false);
    setPixSize(200, panel.left.getHeight());
    setAlign(alignRight, alignTop);
    setPosition(false);

    name.setPixSize(170, 37);
    name.setAlign(alignRight, alignCentre);
    name.setPixAlPos(4, 0);
    name.label.setFont(BGUI::FontSlot::smaller);
    name.setDrawInNormalHierarchy(false); // it goes over the picture
    addWindow(&name);
}

void EatenDisplay::setPosition(bool isPauseButtonShown)
{
    setPixAlPos(Manager::getInGameSafeRight() + (isPauseButtonShown ? 130 : 92),
                Manager::getInGameSafeTop());
}

void EatenDisplay::setEatenEntity(const ElementEntity& eaten)
{
    shownTime = 0;
    if (!shown || shown->getName() != eaten.getName())
        show(eaten);
    if (shown)
        slideIn();
}

void EatenDisplay::show(const ElementEntity& eaten)
{
    std::shared_ptr<ElementEntity> copy = copyForDisplay(eaten);
    // The creature shown before stays, with its clock restarted. On a first meal there is none, so
    // the panel does not slide in.
    if (!copy)
        return;

    shown = std::move(copy);
    shown->playDefaultDrawToScreenAnim();
    shown->setColour(eaten.getColour());
    name.label.setText(eaten.getDisplayName());
    // A text 100 pixels wide gives a panel of 150 and a name box of 118.
    setPixWidth(name.label.getTextWidth() + 50);
    name.setPixWidth(name.label.getTextWidth() + 18);
}

void EatenDisplay::slideIn()
{
    Transition* running = getTransition();
    // A running transition decides by its direction, since a panel that is sliding out may still
    // be visible.
    if (running ? running->isIn() : isVisible())
        return;

    auto in = makeTransition(Transition::slideIn, slideSeconds, Transition::opacityIn);
    if (!running || running->isDone()) {
        setTransition(std::move(in));
        return;
    }
    // A slide out under way is left to finish, and the slide in is queued behind it.
    running->setNextTransition(std::move(in));
    running->setNextWindow(this);
}

void EatenDisplay::hide()
{
    if (getTransition())
        getTransition()->setNextWindow(nullptr);
    setTransition(nullptr);
    setVisible(false);
    shown.reset();
}

void EatenDisplay::updateSelf()
{
    constexpr double secondsShown = 4;

    Window::updateSelf();
    if (play.isPaused() || !shown)
        return;

    shown->updateAnimOrWavyImage(true);
    shownTime += BGUI::Timer::dt;
    // The clock stays past its limit during the slide, so the transition check keeps the slide
    // from starting again each frame.
    if (shownTime > secondsShown && !getTransition() && isVisible())
        startTransition(*this, Transition::slideOut, slideSeconds, Transition::opacityOut);
    rocking.update();
}

void EatenDisplay::draw()
{
    if (play.getNumCameras() > 1 || !shown)
        return;

    panel.draw(getLeft(), getRight(), getTop(), BGUI::grey(1, getOpacity()));
    shown->drawToScreen(BGUI::Vector2d(getLeft() + 20, getTop() + 18), rocking.getAngle(),
                        MAX_DISP_SIZE, getOpacity(), false);
    name.draw();
}
