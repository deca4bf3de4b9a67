#pragma once

#include "gui/widgets/CellImage.h"
#include "gui/widgets/GroupBox.h"

namespace BGUI {

// A panel with a frame of pictures.
class GraphicGroupBox : public GroupBox {
public:
    explicit GraphicGroupBox(int type); // 0 the game's frame with a plain filling; else the tools'

    void draw() override;

private:
    FrameImage frame;
    Colour filling{0, 0, 0, 0}; // where the frame has no picture for it
    FrameImage::Margins margins;
};

}
