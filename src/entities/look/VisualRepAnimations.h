/*
 * A look made of animated layers, which inherits the handling of its sprites and small picture
 * from VisualRepSprites and adds playback speed, restart, a test for the end and timed sounds.
 */
#pragma once

#include "entities/look/VisualRepSprites.h"

class SoundEffect;

// Flip-book animations that play together, with sounds at fixed times. An unknown name adds nothing.
class VisualRepAnimations : public VisualRepSprites {
public:
    std::unique_ptr<VisualRep> clone() const override;
    Kind getVisualRepType() const override { return animations; }

    // Uses a default-constructed colour and leaves the colour unlocked.
    void addAnimation(const std::string& name) { addAnimationStartColour(name, {}); }
    void addAnimationStartColour(const std::string& name, const BGUI::Colour& colour);
    void addAnimationLockColour(const std::string& name, const BGUI::Colour& colour);
    void setMiniAnimation(double threshold, const std::string& name);
    void addSound(const std::string& name, double time); // seconds into the animation

    void setScaleMultiplier(double multiplier) override;
    bool doneAnimation() const override;
    void resetAnimation() override;
    void randomizeAnimPos() override;
    void update(ElementEntity& entity) override;

private:
    // The effect belongs to the sound system, not to the rep: clones copy the pointer, and nothing
    // here deletes it.
    struct SoundPos {
        SoundEffect* effect;
        double time;
    };

    template <class Action>
    void forEachAnimation(Action action);
    void addSprite(const std::string& name, const BGUI::Colour& colour, bool lock);
    Extents getExtentsOf(const BGUI::Sprite& sprite) const override;
    void sortSprites() override;
    void updateSounds(const ElementEntity& entity);

    std::vector<SoundPos> sounds;
    // The clock's position at the last check. The next check plays the sounds between this and the
    // new position, then stores the new one.
    double lastSoundTimePos = 0; // seconds into the animation
};
