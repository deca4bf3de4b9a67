#pragma once

#include "core/math/Path.h"
#include "world/elements/BoxElement.h"

#include <string>

// A named route through a level, for creatures and for the arrows that teach the player. Its control
// points are in world coordinates; the box is only the handle by which it is moved.
class ElementPath : public BoxElement {
public:
    std::string getDebugName() const override { return "Path"; }
    ElementType getElementType() const override { return ElementType::path; }

    void setName(const std::string& newName) { name = newName; }
    const std::string& getName() const { return name; }
    BGUI::Path& getPath() { return path; }
    const BGUI::Path& getPath() const { return path; }
    std::string getPathString() const { return path.getPathString(); } // source lines

    // The route follows the handle in these.
    void setPos(const BGUI::Vector2d& newPos) override;
    void scaleFromCurrent(double factor) override;
    void rotateFromCurrent(double degrees) override;

    void setPosLeavePathUnchanged(const BGUI::Vector2d& newPos) { pos = newPos; }

    void readXML(BGUI::XmlElement& element) override;
    void writeXML(BGUI::XmlElement& element) const override;
    void readBinary(BGUI::BinaryFile& file, LevelRecords& records) override;
    void writeBinary(BGUI::BinaryFile& file, LevelRecords& records) const override;

    void draw(const SpriteToScreen& mapping) override; // for developers
    void drawSelected(const SpriteToScreen& mapping) override;
    std::shared_ptr<Element> clone() const override;

private:
    template <class Change>
    void changePoints(const Change& change);
    void drawPath(const SpriteToScreen& mapping, const BGUI::Colour& colour);

    std::string name;
    BGUI::Path path;
};
