#pragma once

#include "core/files/BinaryFile.h"
#include "core/files/XmlElement.h"

#include <string>
#include <string_view>
#include <vector>

class Skeleton;
class SkeletonBone;

// Says which bones of a skeleton follow the normal animation and which the override, for one
// animation slot. Bones are stored by name, so that the sets stay valid in a copy of the skeleton.
class AnimationOverride {
public:
    // Nothing happens when the skeleton has no such bone.
    void addNormalBone(const std::string& name, const Skeleton& skeleton);
    void addOverrideBone(const std::string& name, const Skeleton& skeleton);

    // Adds those of the other set that this skeleton has.
    void copyPositioning(const Skeleton& skeleton, const AnimationOverride& other);

    bool isNormalBone(std::string_view name) const;
    bool isOverrideBone(std::string_view name) const;

    // These sets are not stored in files.
    void readXML(const BGUI::XmlElement&) {}
    void writeXML(BGUI::XmlElement&) const {}
    void readBinary(BGUI::BinaryFile&) {}
    void writeBinary(BGUI::BinaryFile&) const {}

private:
    std::vector<std::string> normalBones;
    std::vector<std::string> overrideBones;
};
