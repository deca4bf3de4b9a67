#pragma once

#include "core/Display.h"
#include "core/math/Colour.h"
#include "graphics/images/ImageMap.h"

#include <memory>
#include <string>
#include <vector>

namespace BGUI {

class XmlElement;

// Where one cell of a chunk picture goes in the whole image.
struct DstPoint {
    int x = 0;
    int y = 0;
};

// A large picture, such as a comic page, put together from pieces of several smaller picture files,
// or one plain picture outside the image-map registry. A picture that is missing draws nothing.
class ChunkedImage {
public:
    // Each load replaces what the image held. The description is folder + name + ".xml".
    void loadXML(const std::string& folder, const std::string& name);
    void loadNonChunked(const std::string& folder, const std::string& name);
    void setUseHalfResolution(bool half) { useHalfResolution = half; } // for the next loadXML

    bool isImageLoaded() const { return !chunks.empty(); }
    int getWidth() const { return width; }
    int getHeight() const { return height; }

    void setBlitColour(float r, float g, float b, float a) { colour = Colour(r, g, b, a); }

    void blitAlphaRect(int x, int y);
    void blitAlphaRectFx(int x, int y, float blend);
    void blitAlphaRectSize(int x, int y, int w, int h, float blend); // stretched onto w by h

    // Stretched between two points given in a window's sprite coordinates.
    template <class Window>
    void blitAlphaRectSizeSprite(double x1, double y1, double x2, double y2, const Window& window)
    {
        const int left = window.spriteToScreenX(x1);
        const int top = window.spriteToScreenY(y1);
        blitAlphaRectSize(left, top, window.spriteToScreenX(x2) - left,
                          window.spriteToScreenY(y2) - top, 1);
    }

private:
    // One picture file and the places of its cells.
    struct Chunk {
        std::unique_ptr<ImageMap> imageMap;
        std::vector<DstPoint> destinations;
    };

    static void readPiece(const XmlElement& piece, Chunk& chunk);
    template <class Draw>
    void forEachCell(Draw draw);

    std::vector<Chunk> chunks;
    int width = 0;
    int height = 0;
    Colour colour;
    bool useHalfResolution = display.isHalfSize;
};

}
