/*
 * Scales an upright box, saves and loads it as XML or binary, and draws it. Both forms hold the
 * same four numbers, the centre and the two sides, for subclasses to put into their own records.
 */
#include "world/elements/BoxElement.h"

#include "core/files/BinaryFile.h"
#include "core/files/XmlElement.h"
#include "graphics/Shapes.h"

void BoxElement::scaleFromCurrent(double factor)
{
    // Goes through the virtual setWidth, so a subclass that overrides it also handles scaling.
    setWidth(width * factor);
    setHeight(height * factor);
}

void BoxElement::readBox(const BGUI::XmlElement& element)
{
    // Set first, so that a missing attribute gives these values and not the object's earlier ones.
    pos = {0, 0};
    width = 10;
    height = 10;
    element.queryDoubleAttribute("posx", pos.x);
    element.queryDoubleAttribute("posy", pos.y);
    element.queryDoubleAttribute("width", width);
    element.queryDoubleAttribute("height", height);
}

void BoxElement::writeBox(BGUI::XmlElement& element) const
{
    element.setDoubleAttribute("posx", pos.x);
    element.setDoubleAttribute("posy", pos.y);
    element.setDoubleAttribute("width", width);
    element.setDoubleAttribute("height", height);
}

void BoxElement::readBox(BGUI::BinaryFile& file)
{
    // The values have no names in the file, so the order must match writeBox.
    pos.x = file.readDouble();
    pos.y = file.readDouble();
    width = file.readDouble();
    height = file.readDouble();
}

void BoxElement::writeBox(BGUI::BinaryFile& file) const
{
    file.writeDouble(pos.x);
    file.writeDouble(pos.y);
    file.writeDouble(width);
    file.writeDouble(height);
}

void BoxElement::drawBox(const SpriteToScreen& mapping, double alpha) const
{
    BGUI::Shapes::instance().drawFillRect(&mapping, getExtentX1(), getExtentY1(), getExtentX2(),
                                          getExtentY2(), 0.5, 0.5, 0.5, alpha);
}
