/*
 * Keeps a list of shapes for a box element and carries it through copying, XML and binary storage,
 * and drawing.
 */
#include "world/elements/ShapedElement.h"

#include "core/files/BinaryFile.h"
#include "core/files/XmlElement.h"

// The member initializer has already made a new ShapeDefs here, and each shape is cloned into it,
// so editing the copy leaves the original alone.
ShapedElement::ShapedElement(const ShapedElement& other) : BoxElement(other)
{
    for (const std::shared_ptr<ShapeDef>& shape : other.shapes->getShapes())
        shapes->getShapes().push_back(shape->clone());
}

void ShapedElement::readShapes(BGUI::XmlElement& element)
{
    element.resetIterateChildren();
    if (BGUI::XmlElement child = element.iterateChildren("shapes"))
        shapes->readXML(child, true);
}

void ShapedElement::writeShapes(BGUI::XmlElement& element) const
{
    BGUI::XmlElement child("shapes");
    shapes->writeXML(child);
    element.insertEndChild(child);
}

// The stored flag is true if there are no shapes.
void ShapedElement::readShapes(BGUI::BinaryFile& file)
{
    if (file.readUnsignedChar() == 0)
        shapes->readBinary(file, true);
}

void ShapedElement::writeShapes(BGUI::BinaryFile& file) const
{
    // Written as 0 even for an empty list, so readShapes goes on to readBinary for whatever this
    // method writes.
    file.writeUnsignedChar(0);
    shapes->writeBinary(file);
}

void ShapedElement::drawShapes(const SpriteToScreen& mapping, const BGUI::Colour& colour) const
{
    for (const std::shared_ptr<ShapeDef>& shape : shapes->getShapes())
        shape->draw(mapping, pos, getAngle(), getWidth(), false, colour, true);
}
