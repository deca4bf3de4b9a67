/*
 * Keeps the name of a picture apart from the picture itself, so that nothing is loaded before
 * loadChunkedImage is called, and draws the picture under the window's children.
 */
#include "gui/widgets/ChunkedImageWindow.h"

namespace BGUI {

void ChunkedImageWindow::setChunkedImageName(const std::string& newFolder,
                                             const std::string& newName)
{
    setPicture(newFolder, newName, true);
}

void ChunkedImageWindow::setNonChunkedName(const std::string& newFolder, const std::string& newName)
{
    setPicture(newFolder, newName, false);
}

void ChunkedImageWindow::setPicture(const std::string& newFolder, const std::string& newName,
                                    bool chunked)
{
    // loadChunkedImage does nothing while a picture is there, so the old one must go or the new
    // name would have no effect.
    unloadChunkedImage();
    folder = newFolder;
    name = newName;
    isChunked = chunked;
}

void ChunkedImageWindow::setStretchSize(int width, int height)
{
    stretchSize = {width, height};
}

void ChunkedImageWindow::loadChunkedImage()
{
    if (image)
        return;

    image.emplace();
    image->setUseHalfResolution(useHalfResolution);
    if (isChunked)
        image->loadXML(folder, name);
    else
        image->loadNonChunked(folder, name);
    horizontal.setPixSize(image->getWidth());
    vertical.setPixSize(image->getHeight());
    naturalSize = true;
}

void ChunkedImageWindow::draw()
{
    if (!image)
        return;

    // The stretch size changes only the drawing; setStretchSize leaves the window's own size
    // alone.
    if (stretchSize)
        image->blitAlphaRectSize(getLeft(), getTop(), stretchSize->width, stretchSize->height,
                                 getOpacity());
    else
        image->blitAlphaRectFx(getLeft(), getTop(), getOpacity());
    Window::draw();
}

}
