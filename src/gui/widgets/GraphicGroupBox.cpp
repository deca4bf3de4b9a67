/*
 * Draws a panel in layers: a plain filling, then the picture frame, then the children through the
 * base class. The type given to the constructor picks the picture set, the margins and where the
 * filling comes from.
 */
#include "gui/widgets/GraphicGroupBox.h"

namespace BGUI {

GraphicGroupBox::GraphicGroupBox(int type)
{
    const std::string set = type == 0 ? "groupbox_" : "gui_groupbox_";
    frame = {
        .topLeft = CellImage(set + "topleft"),
        .topRight = CellImage(set + "topright"),
        .bottomRight = CellImage(set + "bottomright"),
        .bottomLeft = CellImage(set + "bottomleft"),
        .top = CellImage(set + "top"),
        .right = CellImage(set + "right"),
        .bottom = CellImage(set + "bottom"),
        .left = CellImage(set + "left"),
    };
    if (type == 0) {
        filling = Colour(188 / 255.0f, 168 / 255.0f, 0, 1);
        margins = {14, 14, 14, 14};
    } else {
        // The plain colour stays fully transparent here, so the middle comes from this picture.
        frame.filling = CellImage(set + "fill");
        margins = {10, 10, 10, 10};
    }
}

void GraphicGroupBox::draw()
{
    const ClipRect area = screenRect(*this);
    // Only the inside of the margins is filled: 100 by 60 pixels with margins of 14 leave 72 by
    // 32.
    fillRect({area.left + margins.left, area.top + margins.top, area.right - margins.right,
              area.bottom - margins.bottom},
             faded(filling, getOpacity()));
    frame.draw(area, margins, grey(1, getOpacity()));
    Window::draw();
}

}
