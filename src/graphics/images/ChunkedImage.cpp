/*
 * Builds a large image from one or more ImageMaps, either by reading a description of source
 * rectangles and their destinations or by wrapping a single picture as one cell. Both loaders fill
 * chunks, in which cell number i of a map belongs to destinations[i]. The draws go through
 * forEachCell, which sets the colour and the cell before it hands the map to the drawing step.
 */
#include "graphics/images/ChunkedImage.h"

#include "core/files/XmlDocument.h"

namespace BGUI {

void ChunkedImage::loadXML(const std::string& folder, const std::string& name)
{
    chunks.clear();

    XmlDocument document;
    if (!document.loadFile(folder + name + ".xml"))
        return;
    XmlElement root = document.getRoot();
    root.queryIntAttribute("width", width);
    root.queryIntAttribute("height", height);

    while (XmlElement file = root.iterateChildren("file")) {
        std::string picture;
        if (file.queryStringAttribute("name", picture) != 0)
            continue;

        // The settings must come before loadAllGraphics, which passes them to the picture it
        // creates. If that load fails the chunk is still kept, and its draws do nothing.
        Chunk chunk{std::make_unique<ImageMap>(folder, picture), {}};
        chunk.imageMap->setUseHalfResolution(useHalfResolution);
        chunk.imageMap->setUseMipMaps(false);
        chunk.imageMap->loadAllGraphics();
        while (XmlElement piece = file.iterateChildren("chunk"))
            readPiece(piece, chunk);
        chunks.push_back(std::move(chunk));
    }
}

void ChunkedImage::readPiece(const XmlElement& piece, Chunk& chunk)
{
    int x1 = 0, y1 = 0, x2 = 0, y2 = 0;
    DstPoint destination;
    // A piece with an unreadable attribute is dropped before either list grows, which keeps cell
    // numbers and destinations in step.
    if (piece.queryIntAttribute("srcX1", x1) != 0 || piece.queryIntAttribute("srcY1", y1) != 0 ||
        piece.queryIntAttribute("srcX2", x2) != 0 || piece.queryIntAttribute("srcY2", y2) != 0 ||
        piece.queryIntAttribute("dstX", destination.x) != 0 ||
        piece.queryIntAttribute("dstY", destination.y) != 0)
        return;
    // With no crop, the cell's artwork size is the piece's own size, which blitAlphaRectSize
    // relies on.
    chunk.imageMap->addCell(x1, y1, x2, y2, 0, 0, x2 - x1, y2 - y1, 1);
    chunk.destinations.push_back(destination);
}

void ChunkedImage::loadNonChunked(const std::string& folder, const std::string& name)
{
    chunks.clear();
    width = 0;
    height = 0;

    Chunk chunk{std::make_unique<ImageMap>(folder, name), {DstPoint{}}};
    chunk.imageMap->setUseMipMaps(false);
    chunk.imageMap->loadAllGraphics();
    if (!chunk.imageMap->getLoaded())
        return;
    // The picture's size is known only after loading. The one cell added here pairs with the one
    // destination at (0, 0) given above.
    chunk.imageMap->calcWidthHeight();
    chunk.imageMap->addFullImageCell();
    width = chunk.imageMap->getWidth();
    height = chunk.imageMap->getHeight();
    chunks.push_back(std::move(chunk));
}

template <class Draw>
void ChunkedImage::forEachCell(Draw draw)
{
    for (Chunk& chunk : chunks) {
        ImageMap& map = *chunk.imageMap;
        map.setBlitColour(colour.r, colour.g, colour.b, colour.a);
        for (std::size_t i = 0; i < chunk.destinations.size(); ++i) {
            map.setCell(static_cast<int>(i));
            draw(map, chunk.destinations[i]);
        }
    }
}

void ChunkedImage::blitAlphaRect(int x, int y)
{
    forEachCell([&](ImageMap& map, const DstPoint& at) { map.blitAlphaRect(x + at.x, y + at.y); });
}

void ChunkedImage::blitAlphaRectFx(int x, int y, float blend)
{
    forEachCell([&](ImageMap& map, const DstPoint& at) {
        map.blitAlphaRectFx(x + at.x, y + at.y, 0, 1, blend);
    });
}

void ChunkedImage::blitAlphaRectSize(int x, int y, int w, int h, float blend)
{
    if (width <= 0 || height <= 0)
        return;
    // For an 800 pixel wide image drawn 400 wide, sx is 0.5, and a piece at 200 that is 100 wide
    // covers x + 100 to x + 150. Fractions are kept, so neighbouring pieces meet at the same edge.
    const double sx = static_cast<double>(w) / width;
    const double sy = static_cast<double>(h) / height;
    forEachCell([&](ImageMap& map, const DstPoint& at) {
        const double left = x + sx * at.x;
        const double top = y + sy * at.y;
        map.stretchAlphaRect(left, top, left + sx * map.getCellWidth(),
                             top + sy * map.getCellHeight(), 0, blend);
    });
}

}
