/*
 * Saves and loads a skeleton as XML or binary, either whole or as its differences from a base
 * skeleton. Whole skeletons leave the work to the root bone, which must exist when writing. For
 * differences, the writers compare the two lists of bones by position, while the readers find
 * bones by name and change only those, so the skeleton must already have the base's bones.
 */
#include "graphics/skeleton/Skeleton.h"

namespace {

std::vector<SkeletonBone*> bonesOf(const Skeleton& skeleton)
{
    std::vector<SkeletonBone*> bones;
    skeleton.getBoneVector(bones);
    return bones;
}

}

void Skeleton::readXML(BGUI::XmlElement& element)
{
    element.queryStringAttribute("name", name);
    // Without a bone element the present root stays; otherwise a new tree replaces it.
    if (BGUI::XmlElement child = element.iterateChildren("bone")) {
        root = std::make_unique<SkeletonBone>();
        root->readXML(child);
    }
}

void Skeleton::writeXML(BGUI::XmlElement& element) const
{
    element.setAttribute("name", name);
    BGUI::XmlElement child("bone");
    root->writeXML(child);
    element.insertEndChild(child);
}

void Skeleton::readBinary(BGUI::BinaryFile& file)
{
    name = file.readString();
    root = std::make_unique<SkeletonBone>();
    root->readBinary(file);
}

void Skeleton::writeBinary(BGUI::BinaryFile& file) const
{
    file.writeString(name);
    root->writeBinary(file);
}

void Skeleton::readDiffXML(BGUI::XmlElement& element)
{
    while (const BGUI::XmlElement child = element.iterateChildren()) {
        std::string boneName;
        child.queryStringAttribute("name", boneName);
        // Every bone of that name gets the change; a name that isn't found is passed over.
        for (SkeletonBone* bone : bonesOf(*this))
            if (bone->getName() == boneName)
                bone->readDiffBoneXML(child);
    }
}

void Skeleton::writeDiffXML(const Skeleton& base, BGUI::XmlElement& element) const
{
    element.setAttribute("name", name);
    const std::vector<SkeletonBone*> bones = bonesOf(*this);
    const std::vector<SkeletonBone*> baseBones = bonesOf(base);
    // Bones are paired by index, which means nothing when the counts differ, so then only the name
    // is written.
    if (bones.size() != baseBones.size())
        return;

    for (std::size_t i = 0; i < bones.size(); ++i)
        if (!bones[i]->attributesEqual(*baseBones[i])) {
            BGUI::XmlElement child("diffbone");
            bones[i]->writeDiffBoneXML(child);
            element.insertEndChild(child);
        }
}

void Skeleton::readDiffBinary(BGUI::BinaryFile& file)
{
    file.readString(); // the name
    if (!file.readBoolean())
        return;

    const int count = file.readCount(sizeof(int));
    for (int i = 0; i < count; ++i) {
        if (!file.readBoolean())
            continue;
        const std::string boneName = file.readString();
        const float first = file.readFloat();
        const float second = file.readFloat();
        // Checked before the values are used, so a failed read changes no bone. Bones handled
        // earlier in the loop keep their new values.
        if (file.hasFailed())
            return;
        for (SkeletonBone* bone : bonesOf(*this))
            if (bone->getName() == boneName)
                bone->setBaseValues(first, second);
    }
}

void Skeleton::writeDiffBinary(const Skeleton& base, BGUI::BinaryFile& file) const
{
    const std::vector<SkeletonBone*> bones = bonesOf(*this);
    const std::vector<SkeletonBone*> baseBones = bonesOf(base);
    const bool isComparable = bones.size() == baseBones.size();
    file.writeString(name);
    file.writeBoolean(isComparable);
    if (!isComparable)
        return;

    file.writeInt(static_cast<int>(bones.size()));
    // Only a changed bone's flag is followed by data. With three bones of which the second
    // differs, the loop writes false, true, that bone's data, false.
    for (std::size_t i = 0; i < bones.size(); ++i) {
        const bool hasChanged = !bones[i]->attributesEqual(*baseBones[i]);
        file.writeBoolean(hasChanged);
        if (hasChanged)
            bones[i]->writeDiffBoneBinary(file);
    }
}
