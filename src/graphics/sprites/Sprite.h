#pragma once

#include "core/math/Colour.h"
#include "core/math/Vector2d.h"
#include "graphics/images/ImageMap.h"
#include "graphics/images/ImageMapCellPair.h"
#include "graphics/sprites/Animation.h"
#include "graphics/sprites/CellOrAnimation.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>

class SpriteToScreen;

namespace BGUI {

// The basic drawable of the game: one image cell or a playing flip-book animation at a place in the
// world. Its owner moves it, updates it once a step and draws it for each camera. A copy plays on by
// itself.
class Sprite {
public:
    double angle = 0; // degrees, counter-clockwise; the owner turns the sprite here

    // What it shows. An animation hides the fixed cell while it is there.
    void setImageMap(ImageMap* map) { imageMap = map; }
    void setImageMap(std::string_view name); // none when unknown
    void setCell(int newCell) { cell = newCell; }
    void playAnimation(std::shared_ptr<AnimationDef> definition, double speedMult,
                       AnimationListener* listener);
    void removeCurrentAnimation() { animation.reset(); }
    Animation* getAnimation() { return animation ? &*animation : nullptr; }
    const Animation* getAnimation() const { return animation ? &*animation : nullptr; }

    void setPos(const Vector2d& newPos) { pos = newPos; } // of its centre
    const Vector2d& getPos() const { return pos; }

    // Its size is a width in world units, or the world units of one picture pixel, or, in natural
    // size, one picture pixel for each screen pixel.
    void setWidth(double newWidth) { width = newWidth; }
    double getWidth() const { return width; }
    void setScaleDraw(double scale);
    double getScaleDraw() const { return scaleDraw; }
    void setNaturalSize(bool natural) { naturalSize = natural; }

    void setFlip(bool newFlipX, bool newFlipY);
    bool getFlipX() const { return flipX; }
    bool getFlipY() const { return flipY; }

    // If the colour is locked, only the alpha changes.
    void setBlitColour(float r, float g, float b, float a);
    void getBlitColour(float& r, float& g, float& b, float& a) const;
    void setLockColour(bool lock) { lockColour = lock; }
    bool getLockColour() const { return lockColour; }
    void setAdditiveColour(bool additive) { additiveColour = additive; }
    bool getAdditiveColour() const { return additiveColour; }
    void setShadow(bool on, int offsetX, int offsetY);                     // screen pixels
    void setClipSource(bool on, int left, int top, int right, int bottom); // trims picture pixels

    void getImageMapAndCell(ImageMap*& map, int& cellNum, bool& flippedX, bool& flippedY) const;
    int getLargestSourceWidth() const;
    int getLargestSourceHeight() const;
    int getNaturalExtentX1() const;
    int getNaturalExtentX2() const;
    int getNaturalExtentY1() const;
    int getNaturalExtentY2() const;
    double getAreaCoverage() const;
    double getAnimSpeedMult() const { return animation ? animation->getSpeedMult() : 1; }
    int getPriority() const { return animation ? animation->getPriority() : 0; }

    std::string getOneNeededImage() const;
    void setNeededImages() const;
    void countPairUse(CellPairCounts& counts) const;
    void countPairMaxWidth(CellPairWidths& widths) const;
    CellOrAnimation getCellOrAnimation() const;

    void update();
    void draw(const SpriteToScreen& mapping) const;
    void drawQuickNoAnim(const SpriteToScreen& mapping) const { draw(mapping); }

    // Draws in the given colour. The sprite keeps that colour unless its own is locked.
    void drawForceColour(const SpriteToScreen& mapping, const Colour& forced);
    void drawHighlight(const SpriteToScreen& mapping, float amount);

private:
    struct Offset {
        int x;
        int y;
    };

    // The values for one draw, in screen coordinates.
    struct Look {
        ImageMap* map = nullptr; // null if there is nothing to draw
        int cell = 0;
        float x = 0; // of the pivot
        float y = 0;
        float pivotX = 0; // in the full artwork
        float pivotY = 0;
        float angle = 0;
        float scale = 1;
        float alpha = 1;
        bool flipX = false;
        bool flipY = false;
    };
    Look getLook(const SpriteToScreen& mapping) const;

    const Cell* fixedCell() const; // or none
    const ImageMapCellPair* fixedPair() const;

    Vector2d pos;
    double width = 10;
    bool useScaleDraw = false;
    double scaleDraw = 1;
    bool naturalSize = false;
    int cell = 0;
    bool flipX = false;
    bool flipY = false;
    bool additiveColour = false;
    bool lockColour = false;
    ImageMap* imageMap = nullptr; // not owned
    std::optional<Animation> animation;
    std::optional<Offset> shadow;
    ImageMap::Trim clipSource;
    Colour colour;
};

}
