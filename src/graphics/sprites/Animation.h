#pragma once

#include "graphics/sprites/AnimationDef.h"

#include <memory>
#include <utility>

namespace BGUI {

class Animation;

// Is told when an animation that doesn't loop has reached its end.
class AnimationListener {
public:
    virtual void animationDone(Animation* animation) {}

protected:
    ~AnimationListener() = default;
};

// One playing instance of a definition, advanced by the game step. A copy plays on by itself from the
// same position.
class Animation {
public:
    Animation(AnimationListener* listener, std::shared_ptr<AnimationDef> definition,
              double speedMult);

    void update();

    void play(); // from the definition's time offset; a finished animation stays finished
    void stop() { playing = false; }
    bool isPlaying() const { return playing; }
    bool isDone() const { return done || definition->getNumFrames() == 0; }

    void setTimePosition(double seconds);
    double getTimePosition() const { return timePosition; }
    void setSpeedMult(double mult) { speedMult = mult; }
    double getSpeedMult() const { return speedMult; }

    // Of the current frame.
    ImageMap* getImageMap() const { return definition->getImageMap(frameIndex); }
    int getCellNum() const;
    bool getFlipX() const;
    bool getFlipY() const;
    int getPriority() const;
    AnimationVars getCurrentVars() const;

    const std::shared_ptr<AnimationDef>& getAnimationDef() const { return definition; }
    void setNeededImages() const { definition->setNeededImages(); }

    // Copies the other animation's time position. Returns false if their timing differs.
    bool matchTimingWith(const Animation& other);

private:
    const AnimationFrame* currentFrame() const
    {
        return std::as_const(*definition).getFrame(frameIndex);
    }
    void findFrame();
    void finish();

    std::shared_ptr<AnimationDef> definition; // never none
    AnimationListener* listener;              // not owned; may be null
    double timePosition = 0;                  // seconds into the current pass
    double frameStart = 0;
    int frameIndex = 0;
    double speedMult;
    bool done = false;
    bool playing = true;
};

}
