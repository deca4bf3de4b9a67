#pragma once

#include "core/math/Colour.h"
#include "core/math/Vector2d.h"

#include <memory>
#include <string>

namespace BGUI {
class Sprite;
}
class ElementEntity;
class SpriteToScreen;

// One of the alternative looks of an entity, which shows at most one of them at a time: a movement
// rep chosen by its speed, or an action rep that plays once. Definitions written as scripts use them.
class VisualRep {
public:
    enum Type { movement, attack, spin, turn };
    enum Kind { animations, images, goo };

    virtual ~VisualRep() = default;
    virtual std::unique_ptr<VisualRep> clone() const = 0;
    virtual Kind getVisualRepType() const = 0;
    bool isGooRep() const { return getVisualRepType() == goo; }

    void setType(int newType) { type = newType; }
    int getType() const { return type; }

    // Move speeds are in entity widths a second. The bounds include both ends.
    void setMoveSpeedBounds(double least, double most);
    bool inMoveSpeedBounds(double speed) const;
    // While on, animations play at the move speed over `normalSpeed`, within the two multipliers.
    void setScaleToMoveSpeed(bool on, double normalSpeed, double leastMultiplier,
                             double mostMultiplier);
    void setMoveSpeed(double speed);
    virtual void setScaleMultiplier(double multiplier) {}

    virtual std::string getOneNeededImage() const = 0;
    virtual void setNeededImages() const = 0;

    // These apply to the rep's sprites; see BGUI::Sprite.
    virtual void setPos(const BGUI::Vector2d& pos) = 0;
    virtual void setAngle(double degrees) = 0;
    virtual void setClipSource(bool on, int left, int top, int right, int bottom) = 0;
    virtual void setFlip(bool flipX, bool flipY) = 0;
    virtual void setWidth(double width) = 0;
    virtual void setScaleDraw(double scale) = 0;
    virtual void setBlitColour(float r, float g, float b, float a) = 0;
    virtual void setNaturalSize(bool natural) = 0;
    // Chooses between the full and the small picture for that entity width, unless `keep` is set.
    virtual void setMiniVars(double width, bool keep) {}

    virtual double getLargestSourceWidth() const = 0;
    virtual double getLargestSourceHeight() const = 0;
    virtual int getNaturalExtentX1() const = 0;
    virtual int getNaturalExtentX2() const = 0;
    virtual int getNaturalExtentY1() const = 0;
    virtual int getNaturalExtentY2() const = 0;

    virtual bool doneAnimation() const { return false; }
    virtual void resetAnimation() {}
    virtual void randomizeAnimPos() {}
    virtual void update(ElementEntity& entity) = 0;
    virtual void updateDontAnim(ElementEntity& entity) {} // places the pictures only

    virtual void draw(const SpriteToScreen& mapping) = 0;
    virtual void drawForceAllColour(const SpriteToScreen& mapping, const BGUI::Colour& colour,
                                    const BGUI::Vector2d& offset) = 0; // for the shadow

protected:
    VisualRep() = default;
    VisualRep(const VisualRep&) = default;
    VisualRep& operator=(const VisualRep&) = default;

    static void drawShadowOf(BGUI::Sprite& sprite, const SpriteToScreen& mapping,
                             const BGUI::Colour& colour, const BGUI::Vector2d& offset);

private:
    int type = movement;
    double moveSpeedMin = 0;
    double moveSpeedMax = 100000000;
    bool scaleToMoveSpeed = false;
    double normalMoveSpeed = 1;
    double minScaleMultiplier = 0.0001;
    double maxScaleMultiplier = 10000;
};
