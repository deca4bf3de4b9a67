/*
 * Looks up an entity's sound effects by name and plays them with a volume and pan worked out from
 * its distance to the nearest player and its size. The setters keep plain pointers into the sound
 * system, and setNeededSounds marks whatever they stored as needed. One-shot sounds pass through
 * playSound, while loops are kept going by repeated calls of updateLoopSound. Each loop has a
 * voice number that is handed back on the next play call and reset to noVoice when the loop ends.
 */
#include "entities/ElementEntity.h"

#include "audio/EntityGooSounds.h"
#include "audio/SoundEffect.h"
#include "audio/SoundEffectLoop.h"
#include "audio/SoundEffectSystem.h"
#include "entities/EntityHost.h"
#include "entities/look/TalkingAnim.h"
#include "graphics/skeleton/SkeletonState.h"
#include "graphics/skeleton/TriggerCallback.h"
#include "profile/DeveloperSwitches.h"

#include <algorithm>

namespace {

// A sound is at full volume up to this distance from the nearest player.
constexpr double soundReach = 200;
constexpr double loudSoundReach = 300; // of splashes and loops

SoundEffect* findEffect(const std::string& name)
{
    return SoundEffectSystem::instance().getSoundEffect(name);
}

// Returns 0 up to an area of 20 x 20, and 1 from a square whose side is longer by `range`.
float largeness(double area, double range)
{
    // With a range of 50, an area of 2025 has a side of 45 and gives (45 - 20) / 50 = 0.5.
    return static_cast<float>(std::clamp((std::sqrt(area) - 20) / range, 0.0, 1.0));
}

}

void ElementEntity::setEatenSound(const std::string& name)
{
    sounds.eaten = findEffect(name);
}

void ElementEntity::setEaten2Sound(const std::string& name)
{
    sounds.eaten2 = findEffect(name);
}

void ElementEntity::setNormalDeathSound(const std::string& name)
{
    sounds.normalDeath = findEffect(name);
}

void ElementEntity::setAttackSound(const std::string& name)
{
    sounds.attack = findEffect(name);
}

void ElementEntity::setDamageSound(const std::string& name)
{
    sounds.damage = findEffect(name);
}

void ElementEntity::setLoopSound(const std::string& name)
{
    // Must come before the pointer changes: stopLoopSound talks to the loop that sounds.loop
    // points to, so later the old voice number would go to the new loop.
    stopLoopSound();
    sounds.loop = SoundEffectSystem::instance().getSoundEffectLoop(name);
}

void ElementEntity::setFirstLoopSound(const std::string& name)
{
    stopFirstLoopSound();
    sounds.firstLoop = SoundEffectSystem::instance().getSoundEffectLoop(name);
}

void ElementEntity::findBiteSounds()
{
    sounds.puffInAir = findEffect("puff");
    sounds.puffAtSurface = findEffect("shortwaterpuff");
    sounds.puffUnderwater = findEffect("shortunderwaterpuff");
}

void ElementEntity::addTriggerSound(const std::string& soundName, double volume)
{
    // Runs first because the callback is attached to skeletonState. An entity that still has none
    // afterwards gets no trigger sound.
    initializeSkeletonState();
    if (!skeletonState)
        return;

    const auto callback = std::make_shared<TriggerCallback>();
    callback->setPlaySoundTrigger(soundName, volume);
    skeletonState->setTriggerCallback(callback);
}

bool ElementEntity::setNeededSounds()
{
    // The |= below evaluates its right side even when the flag is already true, so every stored
    // sound is marked. A short-circuiting || would stop marking after the first new one.
    bool isAnyNew = false;
    for (SoundEffect* sound :
         {sounds.eaten, sounds.eaten2, sounds.normalDeath, sounds.attack, sounds.damage,
          sounds.puffInAir, sounds.puffAtSurface, sounds.puffUnderwater})
        isAnyNew |= sound && sound->setNeeded(true);
    for (SoundEffectLoop* loop : {sounds.loop, sounds.firstLoop})
        isAnyNew |= loop && loop->setNeeded(true);
    return isAnyNew;
}

float ElementEntity::getSoundSizeMultiplier() const
{
    // The floor of 0.3 keeps small entities audible. A side of 45 gives 0.3 + 0.7 * 0.5 = 0.65,
    // and a side of 70 or more gives 1.
    return 0.3f + 0.7f * largeness(size.actualArea, 50);
}

float ElementEntity::getSoundSizeMultiplierSplash() const
{
    return 0.5f + 0.5f * largeness(size.actualArea, 50);
}

float ElementEntity::getSoundSizeMultiplierLoopSound() const
{
    // Has no floor, unlike the other two: up to a side of 20 the loop is silent, and it needs a
    // side of 150 for full volume.
    return largeness(size.actualArea, 130);
}

void ElementEntity::getVolumePanHelper(double fullVolumeDistance, float sizeMultiplier,
                                       float& volume, float& pan) const
{
    // Only the horizontal offset pans: 250 to the right gives 0.5, and 500 or more gives 1.
    constexpr double fullPanDistance = 500;

    // Without a host the ear lies at the entity itself, which gives a distance of 0, no fall-off
    // and a centred pan.
    const BGUI::Vector2d ear = entityHost ? entityHost->getClosestGooPos(getPos()) : getPos();
    const BGUI::Vector2d way = getPos() - ear;
    // The max holds nearness at 1 inside the full-volume distance and also prevents a division by
    // 0. Outside, volume falls with the inverse of the distance: with 200, a sound 800 away plays
    // at 0.25.
    const double nearness = fullVolumeDistance / std::max(way.getR(), fullVolumeDistance);
    volume = static_cast<float>(nearness) * sizeMultiplier;
    pan = static_cast<float>(std::clamp(way.x / fullPanDistance, -1.0, 1.0));
}

void ElementEntity::getVolumePan(float& volume, float& pan) const
{
    // A player skips the size factor, so it is heard fully even while small.
    getVolumePanHelper(soundReach, isPlayer() ? 1 : getSoundSizeMultiplier(), volume, pan);
}

void ElementEntity::getVolumePanSplash(float& volume, float& pan) const
{
    getVolumePanHelper(loudSoundReach, getSoundSizeMultiplierSplash(), volume, pan);
}

void ElementEntity::getVolumePanLoopSound(float& volume, float& pan) const
{
    getVolumePanHelper(loudSoundReach, isPlayer() ? 1 : getSoundSizeMultiplierLoopSound(), volume,
                       pan);
}

void ElementEntity::playSound(SoundEffect* sound, float volumeFactor) const
{
    if (!sound)
        return;

    float volume = 1;
    float pan = 0;
    getVolumePan(volume, pan);
    // The clamp is needed because volumeFactor may exceed 1.
    sound->play(std::clamp(volume * volumeFactor, 0.0f, 1.0f), pan);
}

void ElementEntity::playEatenSound()
{
    if (developerSwitches.personify || developerSwitches.felinify)
        return;

    // An entity with gooSounds leaves the choice to them. Its own two effects and their volume
    // modifiers then play no part.
    if (gooSounds) {
        gooSounds->playEatenSound();
    } else {
        playSound(sounds.eaten, sounds.eatenVolumeMod);
        playSound(sounds.eaten2, sounds.eaten2VolumeMod);
    }
}

void ElementEntity::playDamageSound()
{
    if (gooSounds)
        gooSounds->playDamageSound();
    else
        playSound(sounds.damage);
}

// The sound comes from the prey's place, and is the wetter the deeper that lies.
void ElementEntity::playBiteSound(const ElementEntity& prey) const
{
    const bool hasWater = entityHost && entityHost->getDrawAirParticles();
    // With a radius of 30, a depth of -40 gives the dry puff, 0 the surface puff and 40 the
    // underwater one. The effects are the eater's, but playSound is called on the prey, so the
    // prey's size counts too.
    if (!hasWater || prey.getDistanceUnderwater() < -prey.getRadius())
        prey.playSound(sounds.puffInAir, 0.7f);
    else if (prey.getDistanceUnderwater() > prey.getRadius())
        prey.playSound(sounds.puffUnderwater, 0.9f);
    else
        prey.playSound(sounds.puffAtSurface, 0.7f);
}

void ElementEntity::updateLoopSound()
{
    if (life.dead || !sounds.loop)
        return;

    float volume = 1;
    float pan = 0;
    getVolumePanLoopSound(volume, pan);
    // The previous voice number goes into play and the returned one replaces it, so the result
    // must be kept. Whichever loop is not wanted in this mode is stopped, which makes the sound
    // change over when firstMode flips.
    if (sounds.firstLoop && firstMode) {
        firstLoopVoice = sounds.firstLoop->play(volume, pan, firstLoopVoice, *this);
        stopLoopSound();
    } else {
        loopVoice = sounds.loop->play(volume, pan, loopVoice, *this);
        stopFirstLoopSound();
    }
}

void ElementEntity::stopLoopSound()
{
    // The exchange resets the member before stop begins, since arguments are evaluated first. Code
    // that reads loopVoice during that call already sees noVoice.
    if (sounds.loop && loopVoice >= 0)
        sounds.loop->stop(std::exchange(loopVoice, SoundEffectLoop::noVoice), *this);
}

void ElementEntity::stopFirstLoopSound()
{
    if (sounds.firstLoop && firstLoopVoice >= 0)
        sounds.firstLoop->stop(std::exchange(firstLoopVoice, SoundEffectLoop::noVoice), *this);
}

void ElementEntity::stopLoopSounds()
{
    stopFirstLoopSound();
    stopLoopSound();
}

void ElementEntity::loopSoundStopped(SoundEffectLoop& loop)
{
    // Two separate tests rather than an else, so that both voices are reset if both pointers refer
    // to the same loop.
    if (&loop == sounds.firstLoop)
        firstLoopVoice = SoundEffectLoop::noVoice;
    if (&loop == sounds.loop)
        loopVoice = SoundEffectLoop::noVoice;
}

void ElementEntity::animateSoundSample(const SoundSample& sample)
{
    if (talkingAnim)
        talkingAnim->animateSoundSample(&sample);
}
