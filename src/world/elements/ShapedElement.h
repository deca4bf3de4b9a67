#pragma once

#include "world/elements/BoxElement.h"
#include "world/physics/ShapeDefs.h"

#include <memory>

namespace BGUI {
class Colour;
}

// A box element that covers some shapes. They lie around its position and are measured in its
// widths, so they move and grow with it. Its height does not affect them.
class ShapedElement : public BoxElement {
public:
    // Never null. The level editor changes the shapes in place; a copy has its own shapes.
    const std::shared_ptr<ShapeDefs>& getShapeDefs() const { return shapes; }

protected:
    ShapedElement() = default;
    ShapedElement(const ShapedElement& other);
    ShapedElement& operator=(const ShapedElement&) = delete;

    void readShapes(BGUI::XmlElement& element);
    void writeShapes(BGUI::XmlElement& element) const;
    void readShapes(BGUI::BinaryFile& file);
    void writeShapes(BGUI::BinaryFile& file) const;

    void drawShapes(const SpriteToScreen& mapping, const BGUI::Colour& colour) const;

private:
    std::shared_ptr<ShapeDefs> shapes = std::make_shared<ShapeDefs>();
};
