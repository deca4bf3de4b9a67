#pragma once

#include "entities/look/VisualRep.h"
#include "graphics/sprites/Sprite.h"

#include <array>

// The look of a blob: a slowly spinning body, a head that turns the way the entity travels, and
// blinking eyes that watch the target of the player's helper arrow.
class VisualRepGoo : public VisualRep {
public:
    VisualRepGoo();

    std::unique_ptr<VisualRep> clone() const override; // a new blob with the same speed settings
    Kind getVisualRepType() const override { return goo; }

    void setOneEye() { pose.oneEye = true; }
    void copyInto(const VisualRepGoo& other) { pose = other.pose; } // takes over its pose
    double getHeadAngle() const { return pose.headAngle; }
    double getPupilAngle(int eye) const { return pose.pupilAngles[eye]; } // against the head

    std::string getOneNeededImage() const override;
    void setNeededImages() const override;

    void setPos(const BGUI::Vector2d& newPos) override { pos = newPos; }
    void setAngle(double) override {} // the blob turns by itself
    void setClipSource(bool on, int left, int top, int right, int bottom) override;
    void setFlip(bool flipX, bool flipY) override;
    void setWidth(double width) override;
    void setScaleDraw(double scale) override;
    void setBlitColour(float r, float g, float b, float a) override;
    void setNaturalSize(bool natural) override;

    double getLargestSourceWidth() const override { return sprites[body].getLargestSourceWidth(); }
    double getLargestSourceHeight() const override
    {
        return sprites[body].getLargestSourceHeight();
    }
    int getNaturalExtentX1() const override { return sprites[body].getNaturalExtentX1(); }
    int getNaturalExtentX2() const override { return sprites[body].getNaturalExtentX2(); }
    int getNaturalExtentY1() const override { return sprites[body].getNaturalExtentY1(); }
    int getNaturalExtentY2() const override { return sprites[body].getNaturalExtentY2(); }

    void setScaleMultiplier(double multiplier) override;
    void randomizeAnimPos() override;
    void update(ElementEntity& entity) override { updateAnimPos(entity, true); }
    void updateDontAnim(ElementEntity& entity) override { updateAnimPos(entity, false); }

    void draw(const SpriteToScreen& mapping) override;
    void drawForceAllColour(const SpriteToScreen& mapping, const BGUI::Colour& colour,
                            const BGUI::Vector2d& offset) override;

private:
    // The sprites in drawing order. Each of the last three is followed by that of the second eye.
    enum Piece { body, head, eye, pupil = eye + 2, eyelid = pupil + 2, pieceCount = eyelid + 2 };
    // These take the colour of the entity and cast a shadow.
    static constexpr int skinPieces[] = {body, head, eyelid, eyelid + 1};

    struct Pose {
        bool oneEye = false;
        double bodyAngle = 0; // degrees
        double targetHeadAngle = 0;
        double headAngle = 0;
        double headTurnSpeed = 0;
        std::array<double, 2> pupilAngles = {};
    };

    void updateAnimPos(const ElementEntity& entity, bool animate);
    void followTravel(const BGUI::Vector2d& velocity);
    void turnHead();
    BGUI::Vector2d getEyeOffset(int index, double width) const;
    BGUI::Vector2d onHead(BGUI::Vector2d offset) const;
    void lookAt(const BGUI::Vector2d& target);
    void updateEyelids(bool animate);

    std::array<BGUI::Sprite, pieceCount> sprites;
    std::shared_ptr<BGUI::AnimationDef> eyelidAnimation;
    BGUI::Vector2d pos;
    Pose pose;
    std::array<BGUI::Vector2d, 10> recentHeadings; // a ring of unit vectors
    std::size_t headingCount = 0;                  // of all that were ever added
    double blinkTimer = 0;                         // seconds
    double blinkInterval;
};
