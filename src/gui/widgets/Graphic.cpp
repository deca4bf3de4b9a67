/*
 * Shows one picture as a window, either at the picture's own size or stretched over the window's
 * rectangle.
 */
#include "gui/widgets/Graphic.h"

#include "gui/widgets/WidgetDrawing.h"

namespace BGUI {

void Graphic::setGraphic(ImageMap* map, int cell)
{
    image = CellImage(map, cell);
    calcNaturalDimensions();
}

void Graphic::setCellPair(const ImageMapCellPair* pair)
{
    image = pair ? CellImage(pair) : CellImage(nullptr, -1);
    calcNaturalDimensions();
}

void Graphic::calcNaturalDimensions()
{
    // A window with a size of its own keeps it, and without a picture the last size stays.
    if (!naturalSize || !getImageMap())
        return;
    horizontal.setPixSize(image.getWidth());
    vertical.setPixSize(image.getHeight());
}

void Graphic::updateSelf()
{
    Window::updateSelf();
    // Repeated in each update, so the window's size follows the picture while naturalSize holds.
    calcNaturalDimensions();
}

void Graphic::draw()
{
    if (!getImageMap())
        return;

    if (naturalSize)
        image.draw(getLeft(), getTop(), faded(tint, getOpacity()));
    else
        image.drawStretched(screenRect(*this), faded(tint, getOpacity()));
    Window::draw();
}

}
