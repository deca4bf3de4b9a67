/*
 * Reads and writes a bone with its animations, cells and child bones, as XML or binary, and in a
 * short form with just its name and two base values. What the two values mean depends on
 * translationOnly, so that flag has to be known before they are read. The full readers attach each
 * new bone or link to its owner before filling it, and recurse for the children. The binary form
 * has no field names, so its reader and writer must keep exactly the same order.
 */
#include "graphics/skeleton/SkeletonBone.h"

// Reads only the attributes for the kind of bone this already is, so translationOnly must be set
// beforehand.
void SkeletonBone::readDiffBoneXML(const BGUI::XmlElement& element)
{
    if (translationOnly) {
        element.queryFloatAttribute("translationx", baseTranslation.x);
        element.queryFloatAttribute("translationy", baseTranslation.y);
    } else {
        element.queryFloatAttribute("baseangle", baseAngle);
        element.queryFloatAttribute("baselength", baseLength);
    }
}

void SkeletonBone::writeBaseValuesXML(BGUI::XmlElement& element) const
{
    const auto [first, second] = getBaseValues();
    element.setFloatAttribute(translationOnly ? "translationx" : "baseangle", first);
    element.setFloatAttribute(translationOnly ? "translationy" : "baselength", second);
}

void SkeletonBone::writeDiffBoneXML(BGUI::XmlElement& element) const
{
    element.setAttribute("name", name);
    writeBaseValuesXML(element);
}

void SkeletonBone::writeDiffBoneBinary(BGUI::BinaryFile& file) const
{
    // The record doesn't say which kind of bone it is from; a reader needs the matching bone to
    // tell an angle and length from an x and y.
    const auto [first, second] = getBaseValues();
    file.writeString(name);
    file.writeFloat(first);
    file.writeFloat(second);
}

void SkeletonBone::readXML(BGUI::XmlElement& element)
{
    element.queryStringAttribute("name", name);
    element.queryBoolAttribute("translationonly", translationOnly);
    // Has to follow translationonly, which decides which two attributes are looked up.
    readDiffBoneXML(element);
    element.queryBoolAttribute("trigger", trigger);

    if (BGUI::XmlElement child = element.iterateChildren("animations"))
        animations.readXML(child);

    // Iteration keeps its place in the element, so it starts again for each kind of child.
    element.resetIterateChildren();
    BGUI::XmlElement cells = element.iterateChildren("cells");
    while (BGUI::XmlElement child = cells.iterateChildren("ibl"))
        addCell(std::make_unique<ImageBoneLink>()).readXML(child);

    element.resetIterateChildren();
    while (BGUI::XmlElement child = element.iterateChildren("bone"))
        addBone(std::make_unique<SkeletonBone>()).readXML(child);
}

void SkeletonBone::writeXML(BGUI::XmlElement& element) const
{
    element.setAttribute("name", name);
    element.setBoolAttribute("translationonly", translationOnly);
    writeBaseValuesXML(element);
    element.setBoolAttribute("trigger", trigger);

    BGUI::XmlElement animationsElement("animations");
    animations.writeXML(animationsElement);
    element.insertEndChild(animationsElement);

    // Written even when the bone has no cells.
    BGUI::XmlElement cells("cells");
    for (const auto& link : links) {
        BGUI::XmlElement child("ibl");
        link->writeXML(child);
        cells.insertEndChild(child);
    }
    element.insertEndChild(cells);

    for (const auto& bone : children) {
        BGUI::XmlElement child("bone");
        bone->writeXML(child);
        element.insertEndChild(child);
    }
}

void SkeletonBone::readBinary(BGUI::BinaryFile& file)
{
    // The depth is counted through the parents, which works because addBone links a child before
    // it is read. A bone at depth 100 is still read; one at 101 fails the file.
    if (getDepth() > deepest) {
        file.setFailed();
        return;
    }
    name = file.readString();
    trigger = file.readBoolean();
    translationOnly = file.readBoolean();
    // Read in two statements because C++ doesn't fix the order in which function arguments are
    // evaluated, and the values could be swapped.
    const float first = file.readFloat();
    const float second = file.readFloat();
    setBaseValues(first, second);
    animations.readBinary(file);

    const int numLinks = file.readCount(ImageBoneLink::leastBytes);
    // A failure anywhere below ends the loops on every level. The bones read so far stay in the
    // tree, so the caller has to check the file before using it.
    for (int i = 0; i < numLinks && !file.hasFailed(); ++i)
        addCell(std::make_unique<ImageBoneLink>()).readBinary(file);

    const int numChildren = file.readCount(leastBytes);
    for (int i = 0; i < numChildren && !file.hasFailed(); ++i)
        addBone(std::make_unique<SkeletonBone>()).readBinary(file);
}

void SkeletonBone::writeBinary(BGUI::BinaryFile& file) const
{
    if (getDepth() > deepest) { // no reader would take the file
        file.setFailed();
        return;
    }
    // A change to this order, or to a field's type, needs the same change in readBinary.
    const auto [first, second] = getBaseValues();
    file.writeString(name);
    file.writeBoolean(trigger);
    file.writeBoolean(translationOnly);
    file.writeFloat(first);
    file.writeFloat(second);
    animations.writeBinary(file);

    file.writeInt(getNumCells());
    for (const auto& link : links)
        link->writeBinary(file);

    file.writeInt(static_cast<int>(children.size()));
    for (const auto& child : children)
        child->writeBinary(file);
}
