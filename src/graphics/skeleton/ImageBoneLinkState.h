#pragma once

#include "core/math/Matrix2d.h"
#include "graphics/skeleton/ImageBoneLink.h"

class SkeletonBoneState;

// One cell of a posed skeleton. It is drawn through its bone's skin transform.
class ImageBoneLinkState {
public:
    ImageBoneLinkState(ImageBoneLink& link, const SkeletonBoneState& boneState)
        : link(&link),
          boneState(&boneState)
    {}

    ImageBoneLink& getLink() const { return *link; }
    const SkeletonBoneState& getBoneState() const { return *boneState; }
    const BGUI::Matrix2df& getTransform() const { return transform; } // of the cell, on its bone

    // Each takes a tint and a scale and recomputes the transform. The rest pose is white at scale 1.
    void updateAnim(int slot, float time);
    void updateAnimBlend(const ImageBoneLinkState& from, int slot, float time, float ratio);
    void combine(const ImageBoneLinkState& a, const ImageBoneLinkState& b, float ratio);
    void copyPositioning(const ImageBoneLinkState& other);
    void computeTransform(); // also after the editor moved the link

    // With the matrix that takes the skeleton's space to the screen. The colour multiplies the tint.
    void drawFromBone(const BGUI::Matrix2df& m, float opacity) const;
    void drawFromBone(const BGUI::Matrix2df& m, const BGUI::Colour& colour, float opacity) const;
    void drawCellFromBone(
        const BGUI::Matrix2df& m, const BGUI::ImageMapCellPair* other,
        float opacity) const; // drawn instead of the link's own cell; null draws nothing

    // With the matrix that takes the bone's space to the screen.
    void draw(const BGUI::Matrix2df& m, float opacity) const;
    void draw(const BGUI::Matrix2df& m, const BGUI::Colour& colour, float opacity) const;

    // For the editor.
    BGUI::Vector2d getCenter() const; // of the cell, in the skeleton's space
    bool contains(int x, int y, const BGUI::Matrix2df& m);
    void drawSelector(const BGUI::Matrix2df& m) const;

private:
    void drawCell(const BGUI::ImageMapCellPair* pair, const BGUI::Matrix2df& m,
                  const CornerColours& colours, float opacity) const;

    ImageBoneLink* link;
    const SkeletonBoneState* boneState;
    BGUI::Matrix2df transform;
    CornerColours corners;
    BGUI::Vector2df scale = {1, 1};
};
