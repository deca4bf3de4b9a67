#pragma once

#include "core/math/Colour.h"
#include "graphics/sprites/CellOrAnimation.h"
#include "graphics/sprites/Sprite.h"
#include "world/elements/Element.h"

#include <memory>
#include <string>

// A picture in a level and nothing more: an image cell or a flip-book animation. It never updates. In
// play the element engine gives one sprite to all that show the same animation and advances that one,
// so they play in step.
class ElementDecoration : public Element {
public:
    std::string getDebugName() const override;
    ElementType getElementType() const override { return ElementType::decoration; }
    UpdateType getUpdateType() const override { return UpdateType::never; }

    // Gives the decoration a sprite of its own, and keeps its size. An unknown picture shows
    // nothing. The name of an animation that is unknown, or deleted later, is saved all the same.
    void setCellOrAnimation(const CellOrAnimation& shown);
    void setImageName(const std::string& cellPairName);
    void setImagePair(const BGUI::ImageMapCellPair* pair);
    void setAnimationName(const std::string& animationDefName);
    CellOrAnimation getCellOrAnimation() const;
    bool hasImage() const { return sprite != nullptr; }
    const BGUI::ImageMapCellPair* getImagePair() const { return nullptr; } // the sprite has it

    // For the element engine, as above.
    void setSprite(const std::shared_ptr<BGUI::Sprite>& newSprite);
    const std::shared_ptr<BGUI::Sprite>& getSprite() const { return sprite; }
    void setCentralAnimUpdate(bool isShared) { centralAnimUpdate = isShared; }
    bool getCentralAnimUpdate() const { return centralAnimUpdate; }

    BGUI::Vector2d getPos() const override { return pos; }
    void setPos(const BGUI::Vector2d& newPos) override { pos = newPos; }
    double getAngle() const override { return angle; }
    void setAngle(double degrees) override { angle = degrees; }
    void rotateFromCurrent(double degrees) override { angle += degrees; }

    // calcOtherVars then computes the height from the width and the picture's proportions, and the
    // radius from both.
    void setWidth(double newWidth) { width = newWidth; }
    void setNaturalWidth(); // a world unit for each picture pixel
    void scaleFromCurrent(double factor) override { width *= factor; }
    void calcOtherVars() override;
    double getWidth() const override { return width; }
    double getHeight() const override { return height; }

    double getExtentX1() const override { return pos.x - radius; }
    double getExtentX2() const override { return pos.x + radius; }
    double getExtentY1() const override { return pos.y - radius; }
    double getExtentY2() const override { return pos.y + radius; }
    double getDiameter() const override { return 2 * radius; }

    // Pixels cut away from each side of the picture. Opposite clips that add up to more than the
    // picture are ignored.
    void setClip(int left, int top, int right, int bottom);
    int getClipLeft() const { return clip.left; }
    int getClipTop() const { return clip.top; }
    int getClipRight() const { return clip.right; }
    int getClipBottom() const { return clip.bottom; }

    void setFlipX(bool flip) { flipX = flip; }
    void setFlipY(bool flip) { flipY = flip; }
    bool getFlipX() const { return flipX; }
    bool getFlipY() const { return flipY; }
    void setColour(const BGUI::Colour& newColour) { colour = newColour; }
    const BGUI::Colour& getColour() const { return colour; }

    void update() override {}
    void draw(const SpriteToScreen& mapping) override;

    void setNeededImages() override;
    void countPairUse(BGUI::CellPairCounts& counts) const override;
    void countPairMaxWidth(BGUI::CellPairWidths& widths) const override;

    void readXML(BGUI::XmlElement& element) override;
    void writeXML(BGUI::XmlElement& element) const override;
    void readBinary(BGUI::BinaryFile& file, LevelRecords& records) override;
    void writeBinary(BGUI::BinaryFile& file, LevelRecords& records) const override;

    std::shared_ptr<Element> clone() const override;

private:
    template <class Self, class Attributes>
    static void describe(Self& self, const Attributes& attributes);
    void setOwnSprite(const std::shared_ptr<BGUI::Sprite>& newSprite);
    void fitClip();
    void calcRadius();
    void readPicture(BGUI::BinaryFile& file, LevelRecords& records);
    void writePicture(BGUI::BinaryFile& file, LevelRecords& records) const;

    BGUI::Vector2d pos;
    std::shared_ptr<BGUI::Sprite> sprite; // none without a picture
    std::string animationName;            // kept while no animation has that name
    bool centralAnimUpdate = false; // the sprite is shared, and advanced by the element engine
    double angle = 0;
    bool flipX = false;
    bool flipY = false;
    BGUI::ImageMap::Trim clip;
    BGUI::Colour colour;
    double width = 50;
    double height = 50;
    double radius = 35.355;
};
