#pragma once

#include "core/math/Matrix2d.h"

#include <string>
#include <vector>

namespace BGUI {
struct ImageMapCellPair;
}
class ElementEntity;
class ImageBoneLinkState;

struct BloodyMouthPart {
    std::string drawAfterBone; // the smear lies right above this bone's picture
    std::string positionBone;  // and moves with this bone
    const BGUI::ImageMapCellPair* cell = nullptr;
};

// Blood on a creature's jaws and teeth. It shows after a meal and washes off under water, the
// faster the faster the creature swims.
class BloodyMouth {
public:
    void setTopAndBottom(const std::string& topBone, const std::string& bottomBone,
                         const std::string& topCellName, const std::string& bottomCellName);
    void addPiece(const std::string& drawAfterBone, const std::string& positionBone,
                  const std::string& cellName);

    void eatenBloodArea(double area) { bloodArea += area; }
    void convertBloodArea(double scale) { bloodArea *= scale * scale; } // to another sub-level
    void update(const ElementEntity& entity);
    double getBloodiness() const { return bloodiness; }

    // Draws the smears that belong right above `link`. `links` are all links of the skeleton.
    void boneJustDrawn(const std::vector<ImageBoneLinkState*>& links,
                       const BGUI::Matrix2df& entityToScreen, const ImageBoneLinkState& link,
                       float opacity) const;

private:
    BloodyMouthPart top;
    BloodyMouthPart bottom;
    std::vector<BloodyMouthPart> pieces;
    double bloodArea = 0;  // square sprite units
    double bloodiness = 0; // the opacity of the smears
};
