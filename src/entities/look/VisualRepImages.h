#pragma once

#include "entities/look/VisualRepSprites.h"

// Still images, drawn in the order in which they were added. An unknown name adds nothing.
class VisualRepImages : public VisualRepSprites {
public:
    std::unique_ptr<VisualRep> clone() const override;
    Kind getVisualRepType() const override { return images; }

    void addImage(const std::string& cellName);
    void addImageLockColour(const std::string& cellName, const BGUI::Colour& colour);
    void setMiniImage(double threshold, const std::string& cellName);

private:
    Extents getExtentsOf(const BGUI::Sprite& sprite) const override;
};
