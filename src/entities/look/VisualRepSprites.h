#pragma once

#include "entities/look/VisualRep.h"
#include "graphics/sprites/Sprite.h"

#include <optional>
#include <span>
#include <vector>

// The common part of the reps that draw a set of sprites over each other, or one small picture in
// their place while the entity is small.
class VisualRepSprites : public VisualRep {
public:
    BGUI::Sprite* getSprite(int index); // null outside the set
    int getNumSprites() const { return static_cast<int>(sprites.size()); }

    std::string getOneNeededImage() const override;
    void setNeededImages() const override;

    void setPos(const BGUI::Vector2d& pos) override;
    void setAngle(double degrees) override;
    void setClipSource(bool on, int left, int top, int right, int bottom) override;
    void setFlip(bool flipX, bool flipY) override;
    void setWidth(double width) override;
    void setScaleDraw(double scale) override;
    void setBlitColour(float r, float g, float b, float a) override;
    void setNaturalSize(bool natural) override;
    void setMiniVars(double width, bool keep) override;

    // Of the set, without the small picture. An empty set reaches from 10000 to -10000.
    double getLargestSourceWidth() const override;
    double getLargestSourceHeight() const override;
    int getNaturalExtentX1() const override { return getNaturalExtents().x1; }
    int getNaturalExtentX2() const override { return getNaturalExtents().x2; }
    int getNaturalExtentY1() const override { return getNaturalExtents().y1; }
    int getNaturalExtentY2() const override { return getNaturalExtents().y2; }

    void update(ElementEntity& entity) override;
    void draw(const SpriteToScreen& mapping) override;
    void drawForceAllColour(const SpriteToScreen& mapping, const BGUI::Colour& colour,
                            const BGUI::Vector2d& offset) override;

protected:
    struct Extents {
        int x1 = 10000;
        int y1 = 10000;
        int x2 = -10000;
        int y2 = -10000;
    };
    virtual Extents getExtentsOf(const BGUI::Sprite& sprite) const = 0;
    virtual void sortSprites() {} // before they are drawn

    // Calls `action` for the set and then for the small picture.
    template <class Action>
    void forEachSprite(Action action)
    {
        for (BGUI::Sprite& sprite : sprites)
            action(sprite);
        if (miniSprite)
            action(*miniSprite);
    }

    std::vector<BGUI::Sprite> sprites;
    std::optional<BGUI::Sprite> miniSprite;
    double miniThreshold = 0; // the small picture shows up to this entity width
    bool miniActive = false;

private:
    Extents getNaturalExtents() const;
    std::span<BGUI::Sprite> getShownSprites();
};
