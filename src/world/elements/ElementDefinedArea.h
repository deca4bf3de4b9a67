#pragma once

#include "world/elements/ShapedElement.h"

#include <string>

class MultiLevel;

// A named region of a level. Creatures roam in it, and scripts ask for places in it.
class ElementDefinedArea : public ShapedElement {
public:
    std::string getDebugName() const override { return "DefinedArea"; }
    ElementType getElementType() const override { return ElementType::definedArea; }

    void setName(const std::string& newName) { name = newName; }
    const std::string& getName() const { return name; }

    BGUI::Vector2d getRandomPoint() const; // the position when there are no shapes

    // Converts the area from the coordinates of the sub-level that play has left. The height is
    // unchanged.
    void convertOldToCurrent(const MultiLevel& levels);

    void readXML(BGUI::XmlElement& element) override;
    void writeXML(BGUI::XmlElement& element) const override;
    void readBinary(BGUI::BinaryFile& file, LevelRecords& records) override;
    void writeBinary(BGUI::BinaryFile& file, LevelRecords& records) const override;

    void draw(const SpriteToScreen& mapping) override; // for developers
    std::shared_ptr<Element> clone() const override;

private:
    std::string name;
};
