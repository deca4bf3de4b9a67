/*
 * Holds a cell's place on its bone and its animations, and moves them to and from XML and binary
 * files. Files hold the cell's name; both readers pass it through setCell, which looks up the pair
 * that drawing uses.
 */
#include "graphics/skeleton/ImageBoneLink.h"

#include "graphics/images/ImageMaps.h"

// The owner stays null, because the copy is not yet in a bone's list; whoever puts it there has to
// set it. The pair is shared, not looked up again.
ImageBoneLink::ImageBoneLink(const ImageBoneLink& other)
    : pair(other.pair),
      cellName(other.cellName),
      angle(other.angle),
      translation(other.translation),
      drawPriority(other.drawPriority),
      animations(other.animations)
{}

// The name is kept even if no pair is found, so saving the skeleton doesn't lose it. Use this
// rather than writing cellName, or pair keeps pointing to the old cell.
void ImageBoneLink::setCell(const std::string& name)
{
    cellName = name;
    pair = BGUI::ImageMaps::instance().getPair(name);
}

void ImageBoneLink::setNeededImages() const
{
    if (pair)
        pair->imageMap->setNeeded(true);
}

// The cell, its animations and the owner stay this link's own.
void ImageBoneLink::copyPositioning(const ImageBoneLink& other)
{
    angle = other.angle;
    translation = other.translation;
    drawPriority = other.drawPriority;
}

void ImageBoneLink::readXML(BGUI::XmlElement& element)
{
    std::string name;
    element.queryStringAttribute("name", name);
    setCell(name);
    element.queryFloatAttribute("angle", angle);
    element.queryFloatAttribute("translatex", translation.x);
    element.queryFloatAttribute("translatey", translation.y);
    element.queryIntAttribute("drawpriority", drawPriority);
    if (BGUI::XmlElement child = element.iterateChildren("cellanimations"))
        animations.readXML(child);
}

void ImageBoneLink::writeXML(BGUI::XmlElement& element) const
{
    element.setAttribute("name", cellName);
    element.setFloatAttribute("angle", angle);
    element.setFloatAttribute("translatex", translation.x);
    element.setFloatAttribute("translatey", translation.y);
    element.setAttribute("drawpriority", drawPriority);
    BGUI::XmlElement child("cellanimations");
    animations.writeXML(child);
    element.insertEndChild(child);
}

// Fields have no names in this format, so their order must be the same as in writeBinary.
void ImageBoneLink::readBinary(BGUI::BinaryFile& file)
{
    setCell(file.readString());
    angle = file.readFloat();
    translation.x = file.readFloat();
    translation.y = file.readFloat();
    drawPriority = file.readInt();
    animations.readBinary(file);
}

void ImageBoneLink::writeBinary(BGUI::BinaryFile& file) const
{
    file.writeString(cellName);
    file.writeFloat(angle);
    file.writeFloat(translation.x);
    file.writeFloat(translation.y);
    file.writeInt(drawPriority);
    animations.writeBinary(file);
}
