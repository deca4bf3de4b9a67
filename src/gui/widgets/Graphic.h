#pragma once

#include "gui/Window.h"
#include "gui/widgets/CellImage.h"

namespace BGUI {

// One picture: as large as it is, or stretched when the window was given a size. Without a picture the
// children aren't drawn either.
class Graphic : public Window {
public:
    void setGraphic(ImageMap* map, int cell);
    void setCellPair(const ImageMapCellPair* pair); // or none
    void setColour(float r, float g, float b, float a) { tint = Colour(r, g, b, a); }
    ImageMap* getImageMap() const { return image.getImageMap(); }
    int getCell() const { return image.getCell(); } // -1 without a picture

    void calcNaturalDimensions();

    void updateSelf() override;
    void draw() override;

private:
    CellImage image{nullptr, -1};
    Colour tint;
};

}
