/*
 * Animates one goldfish, a private clone of the "goldfish" entity definition. `load` makes the
 * clone and fetches its sounds and images; from then on `update` advances the gaze, the bobbing
 * and the entity's own animation, and `draw` places the result relative to a window. `creature` is
 * the shared state: while it is null, after `unload` or without a definition, the other methods
 * return at once.
 */
#include "online/promotion/TalkingGoldfish.h"

#include "audio/EntityGooSounds.h"
#include "audio/SoundEffectSystem.h"
#include "core/math/RandomNumbers.h"
#include "core/time/Timer.h"
#include "entities/ElementEntity.h"
#include "entities/definitions/ElementEntityDefs.h"
#include "entities/look/EntityEyeball.h"
#include "entities/look/TalkingAnim.h"
#include "graphics/images/ImageMaps.h"
#include "gui/Window.h"
#include "online/promotion/PromotionLayout.h"

#include <cmath>

using namespace BGUI;

void TalkingGoldfish::load()
{
    const auto definition = ElementEntityDefs::instance().getDef("goldfish");
    if (!definition)
        return;

    creature = definition->cloneEntity();
    creature->initializeAnimatingEntity();
    if (EntityGooSounds* voice = creature->getEntityGooSounds())
        voice->setGoldfishSounds(*creature);
    // The needed sounds and images are marked first and loaded afterwards, so the marking calls
    // have to stay ahead of the loading ones.
    if (creature->setNeededSounds())
        SoundEffectSystem::instance().loadNeeded();
    creature->setNeededImages();
    ImageMaps::instance().loadUnloadNeeded();
}

void TalkingGoldfish::speak()
{
    EntityGooSounds* voice = creature ? creature->getEntityGooSounds() : nullptr;
    if (!voice)
        return;
    if (randomInt(0, 2) == 1)
        voice->playYumYumSound(true);
    else
        voice->playVictorySound();
}

void TalkingGoldfish::update()
{
    if (!creature)
        return;

    // The new target is chosen before the eye is updated, so that the eye follows it in the same
    // step.
    lookAround();
    bob();
    creature->playAnim(0, 1, true);
    if (TalkingAnim* mouth = creature->getTalkingAnim())
        mouth->update();
    if (EntityEyeball* eye = creature->getEntityEyeball())
        eye->updateRandomLook(*creature, lookTarget);
    creature->updateBite(0);
    creature->updateAnimOrWavyImage(true);
}

void TalkingGoldfish::lookAround()
{
    lookTime += Timer::dt;
    // The first target is replaced after 2 seconds, the later ones after a random 1 to 3 seconds.
    if (lookTime <= lookInterval)
        return;
    lookTarget = {randomDouble(0, 1000), randomDouble(-1000, 1000)};
    lookTime = 0;
    lookInterval = randomDouble(1, 3);
}

void TalkingGoldfish::bob()
{
    constexpr double acceleration = 10;
    constexpr double damping = 0.98; // of each step
    constexpr double amplitude = 5;

    // The push has a constant strength and only its direction changes. Damping works once for each
    // call and not by time, so the speed depends on the frame rate: at 60 steps a second it levels
    // off near 49 * 10 / 60, about 8 pixels a second.
    bobSpeed = (bobSpeed + (bobRising ? acceleration : -acceleration) * Timer::dt) * damping;
    bobOffset += bobSpeed * Timer::dt;
    // The direction is set only outside the limits: at 5.1 the push turns negative, at -5.1
    // positive. Between them it keeps its direction, which carries the fish from one side to the
    // other. It overshoots a little, since its speed has to be used up first.
    if (std::abs(bobOffset) > amplitude)
        bobRising = bobOffset < 0;
}

void TalkingGoldfish::draw(const Window& screen) const
{
    constexpr double angle = 5;
    constexpr double width = 350;

    if (!creature)
        return;
    // The bobbing is in pixels of the design, so it is added before the conversion. The window's
    // corner and opacity make the fish move and fade with its window.
    const Vector2d point = PromotionLayout::convertPosition(260, 255 + bobOffset);
    creature->drawToScreen({screen.getLeft() + point.x, screen.getTop() + point.y}, angle,
                           width * PromotionLayout::getScale(), screen.getOpacity(), false);
}
