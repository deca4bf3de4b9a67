/*
 * Builds a look from layers of animated sprites and plays sounds in time with them. The add
 * methods look up a definition by name and append a sprite, and changes of speed or position then
 * go through forEachAnimation() to the layers and the small picture alike. On each update the base
 * class handles the sprites first. After that, the position of one animation, which serves as the
 * clock, is compared with its position at the previous check, and the sounds in between are
 * played.
 */
#include "entities/look/VisualRepAnimations.h"

#include "audio/SoundEffect.h"
#include "audio/SoundEffectSystem.h"
#include "core/math/RandomNumbers.h"
#include "entities/ElementEntity.h"
#include "entities/look/Cells.h"
#include "graphics/sprites/AnimationDefs.h"

#include <algorithm>

using BGUI::Animation;
using BGUI::Sprite;

// Calls `action` with the animation of every sprite that has one, the small picture included.
template <class Action>
void VisualRepAnimations::forEachAnimation(Action action)
{
    forEachSprite([&](Sprite& sprite) {
        if (Animation* const animation = sprite.getAnimation())
            action(*animation);
    });
}

std::unique_ptr<VisualRep> VisualRepAnimations::clone() const
{
    auto copy = std::make_unique<VisualRepAnimations>(*this);
    // The copy's first sound check therefore covers the stretch from 0 to its clock's position,
    // wherever the original had got to.
    copy->lastSoundTimePos = 0;
    return copy;
}

void VisualRepAnimations::addSprite(const std::string& name, const BGUI::Colour& colour, bool lock)
{
    const auto definition = BGUI::AnimationDefs::get(name);
    if (!definition)
        return;

    Sprite& sprite = sprites.emplace_back(spriteOfAnimation(definition));
    sprite.setBlitColour(colour.r, colour.g, colour.b, colour.a);
    sprite.setLockColour(lock);
}

void VisualRepAnimations::addAnimationStartColour(const std::string& name,
                                                  const BGUI::Colour& colour)
{
    addSprite(name, colour, false);
}

void VisualRepAnimations::addAnimationLockColour(const std::string& name,
                                                 const BGUI::Colour& colour)
{
    addSprite(name, colour, true);
}

void VisualRepAnimations::setMiniAnimation(double threshold, const std::string& name)
{
    // The threshold changes even when the name is unknown; a small picture set earlier then stays
    // in use.
    miniThreshold = threshold;
    if (const auto definition = BGUI::AnimationDefs::get(name))
        miniSprite = spriteOfAnimation(definition);
}

void VisualRepAnimations::addSound(const std::string& name, double time)
{
    if (SoundEffect* const effect = SoundEffectSystem::instance().getSoundEffect(name))
        sounds.push_back({effect, time});
}

VisualRepSprites::Extents VisualRepAnimations::getExtentsOf(const Sprite& sprite) const
{
    if (!sprite.getAnimation())
        return {};
    return {sprite.getNaturalExtentX1(), sprite.getNaturalExtentY1(), sprite.getNaturalExtentX2(),
            sprite.getNaturalExtentY2()};
}

void VisualRepAnimations::sortSprites()
{
    // The sort isn't stable and may swap layers of equal priority. Leaving a list alone that is
    // already in order keeps such layers from changing places on a later call.
    if (!std::ranges::is_sorted(sprites, {}, &Sprite::getPriority))
        std::ranges::sort(sprites, {}, &Sprite::getPriority);
}

void VisualRepAnimations::setScaleMultiplier(double multiplier)
{
    forEachAnimation([&](Animation& animation) { animation.setSpeedMult(multiplier); });
}

bool VisualRepAnimations::doneAnimation() const
{
    // Layers without an animation count as done, and so does a rep with no layers at all, so an
    // action can't wait for them for ever. The small picture isn't asked.
    return std::ranges::all_of(sprites, [](const Sprite& sprite) {
        return !sprite.getAnimation() || sprite.getAnimation()->isDone();
    });
}

void VisualRepAnimations::resetAnimation()
{
    forEachAnimation([](Animation& animation) {
        animation = Animation(nullptr, animation.getAnimationDef(), 1);
    });
}

// One time for all, so that the layers stay in step.
void VisualRepAnimations::randomizeAnimPos()
{
    // The last layer that has an animation sets the range of the random time; the lengths of the
    // other layers aren't considered.
    const Animation* last = nullptr;
    for (const Sprite& sprite : sprites)
        if (sprite.getAnimation())
            last = sprite.getAnimation();
    if (!last)
        return;

    const double time = BGUI::randomDouble(0, last->getAnimationDef()->getTime());
    forEachAnimation([&](Animation& animation) { animation.setTimePosition(time); });
}

void VisualRepAnimations::update(ElementEntity& entity)
{
    // Has to come first, so that the sounds are checked against the state that this update leaves
    // behind.
    VisualRepSprites::update(entity);
    updateSounds(entity);
}

void VisualRepAnimations::updateSounds(const ElementEntity& entity)
{
    // The small picture is the clock while it is active, otherwise the first layer is. The other
    // layers have no influence on the sounds.
    const Sprite* const clock = miniActive ? &*miniSprite : getSprite(0);
    if (sounds.empty() || !clock || !clock->getAnimation())
        return;

    const double now = clock->getAnimation()->getTimePosition();
    const double before = std::exchange(lastSoundTimePos, now);
    // A position that went backwards means the animation started over. Going from 0.9 to 0.1 then
    // plays sounds at 0.95 and 0.05, but not one at 0.5.
    const bool hasWrapped = now < before;
    for (const SoundPos& sound : sounds) {
        // The start of the interval is included and the end is not: a sound exactly at the new
        // position waits for the next check, where it is the start, and so isn't played twice.
        const bool isPassed = hasWrapped ? sound.time >= before || sound.time < now
                                         : sound.time >= before && sound.time < now;
        if (isPassed) {
            float volume = 1;
            float pan = 0;
            entity.getVolumePanLoopSound(volume, pan);
            sound.effect->play(volume, pan);
        }
    }
}
