#pragma once

#include "world/elements/ShapedElement.h"
#include "world/physics/PhysicsBody.h"

#include <memory>
#include <string>

class LevelEntity;

// Solid ground, or an invisible border. It has a body that never moves, and no picture: what the
// player sees there are decorations.
class ElementWall : public ShapedElement {
public:
    // Whom it stops: the players' creatures, everything, or whatever may not leave the level.
    enum WallType : int { gooOnly, everything, edge };

    ElementWall() = default;
    ElementWall(const ElementWall& other); // without a body

    std::string getDebugName() const override { return "Wall"; }
    ElementType getElementType() const override { return ElementType::wall; }

    void setWallType(int type) { wallType = type; }
    int getWallType() const { return wallType; }
    static std::string wallTypeIntToString(int type);            // empty when unknown
    static int wallTypeStringToInt(const std::string& typeName); // everything when unknown

    bool shouldCollideEntity(const LevelEntity& entity) const;

    // Call these after moving or changing the wall: its body does not follow by itself.
    void calcOtherVars() override;
    void setb2world(const std::shared_ptr<b2World>& newWorld) override { world = newWorld; }
    void createB2Body() override;
    void deleteB2Body() { body.reset(); }
    b2Body* getB2Body() const { return body.get(); } // none in the editor

    void readXML(BGUI::XmlElement& element) override;
    void writeXML(BGUI::XmlElement& element) const override;
    void readBinary(BGUI::BinaryFile& file, LevelRecords& records) override;
    void writeBinary(BGUI::BinaryFile& file, LevelRecords& records) const override;

    void draw(const SpriteToScreen& mapping) override; // for developers
    std::shared_ptr<Element> clone() const override;

private:
    void readWallType(const std::string& typeName);

    int wallType = everything;
    std::shared_ptr<b2World> world;
    PhysicsBody body;
};
