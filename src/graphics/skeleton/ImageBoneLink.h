#pragma once

#include "graphics/skeleton/CellAnimation.h"

#include <string>

class SkeletonBone;

namespace BGUI {

struct ImageMapCellPair;

}

// One cell that hangs on a bone. The skeleton editor reads and writes the fields directly.
struct ImageBoneLink {
    ImageBoneLink() = default;
    ImageBoneLink(const ImageBoneLink& other); // without the owner
    ImageBoneLink& operator=(const ImageBoneLink&) = delete;

    void setCell(const std::string& name);
    void setNeededImages() const;
    void copyPositioning(const ImageBoneLink& other); // angle, translation and draw priority

    static constexpr std::size_t leastBytes = 24; // in a binary file
    void readXML(BGUI::XmlElement& element);
    void writeXML(BGUI::XmlElement& element) const;
    void readBinary(BGUI::BinaryFile& file);
    void writeBinary(BGUI::BinaryFile& file) const;

    const BGUI::ImageMapCellPair* pair = nullptr; // draws nothing when the name is unknown
    std::string cellName;                         // what files hold
    SkeletonBone* owner = nullptr;                // the bone whose list holds this link
    float angle = 0;                              // degrees, against the bone
    BGUI::Vector2df translation;
    int drawPriority = -1; // among all links of the skeleton, lowest first
    CellAnimations animations;
};
