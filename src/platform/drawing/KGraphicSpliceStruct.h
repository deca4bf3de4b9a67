#pragma once

// One piece of a picture that is larger than a texture: where it lies in the picture, and where on
// which texture.
struct KGraphicSpliceStruct {
    float x1 = 0; // pixels of the picture; x2 and y2 are exclusive
    float y1 = 0;
    float x2 = 0;
    float y2 = 0;
    long textureIndex = 0;
    float destX = 0;
    float destY = 0;

    bool operator==(const KGraphicSpliceStruct&) const = default;
};
