#pragma once

#include "platform/KList.h"
#include "platform/drawing/KGraphicSpliceStruct.h"

#include <cmath>
#include <string>

class KVertexList;
enum class eTesselAlphaOp : int;

// A picture: one texture, and how it is drawn. Load it once, draw it many times a frame.
//
// Source rectangles are pixels of the picture, destinations are screen pixels with y down, angles are
// degrees, counter-clockwise on the screen, and colours run from 0 to 1. Pictures appear in the order
// of the calls.
//
// `blitAlphaRectFx`, `blitAlphaRectFxF` and the forms that end in them ignore the window's world
// matrix; everything else follows it.
class KGraphic : public KObjectListable {
public:
    // Loading. The trailing arguments are not supported on this platform; leave them at their
    // defaults.
    virtual bool loadPicture(const std::string& file, bool use32Bit = true, bool useAlpha = true,
                             bool = false, long spliceCount = 0,
                             const KGraphicSpliceStruct* splices = nullptr) = 0;

    // The mask's brightness is the picture's alpha. Both files must have the same size.
    virtual bool loadPictureWithMask(const std::string& colourFile, const std::string& maskFile,
                                     bool use32Bit = true, bool = false, long spliceCount = 0,
                                     const KGraphicSpliceStruct* splices = nullptr) = 0;

    // Rows from top to bottom, bytes red, green, blue, alpha, colour premultiplied. The array is
    // copied.
    virtual bool makePictureFromArray(const unsigned int* pixels, long width, long height,
                                      bool = true, bool bleedEdges = true, bool = false,
                                      const KGraphicSpliceStruct* splices = nullptr) = 0;
    virtual void freePicture() = 0;

    virtual float getWidth() const = 0; // 0 without a texture
    virtual float getHeight() const = 0;
    virtual float getSurfaceWidth() const = 0;
    virtual float getSurfaceHeight() const = 0;

    // How it is drawn. Filters and wrapping belong to the texture: pictures of one file share them.
    virtual void setBlitColor(float r, float g, float b, float a) = 0;
    virtual void setAlphaMode(long mode) = 0;     // 0 additive, 1 normal
    virtual void allowTextureWrap(long mode) = 0; // 0 clamp, 1 repeat, 2 mirrored repeat
    virtual void setTextureQuality(bool smooth) = 0;
    virtual void generateMipMaps(bool on) = 0;
    virtual void setColorKey(bool enable, unsigned char r, unsigned char g, unsigned char b) {}

    // Draws the source rectangle with its top left at the destination.
    virtual void blitAlphaRect(float sx1, float sy1, float sx2, float sy2, int destX, int destY,
                               bool flipX, bool flipY) = 0;

    // The same, turned and zoomed about the rectangle's middle plus (cx, cy).
    virtual void blitAlphaRectFxF(float sx1, float sy1, float sx2, float sy2, float destX,
                                  float destY, float angle, float zoom, float blend, bool flipX,
                                  bool flipY, float cx, float cy) = 0;
    virtual void blitAlphaRectFxFScale2(float sx1, float sy1, float sx2, float sy2, float destX,
                                        float destY, float angle, float zoomX, float zoomY,
                                        float blend, bool flipX, bool flipY, float cx,
                                        float cy) = 0;

    // Stretches the source over the destination rectangle. The angle and the centre have no effect.
    virtual void stretchAlphaRect(float sx1, float sy1, float sx2, float sy2, float dx1, float dy1,
                                  float dx2, float dy2, float blend, float angle, bool flipX,
                                  bool flipY, float cx, float cy) = 0;

    // Draws four source points onto four destination points, clockwise from the top left.
    virtual void blitArbitraryQuad(float sx1, float sy1, float sx2, float sy2, float sx3, float sy3,
                                   float sx4, float sy4, float dx1, float dy1, float dx2, float dy2,
                                   float dx3, float dy3, float dx4, float dy4) = 0;

    // These draw through a matrix that maps a local point (x, y) to (m11 x + m12 y + m13, m21 x +
    // m22 y + m23). The rectangle's top left is the local origin, and a quad's corners go clockwise
    // from the top left. For the rectangles, `blend` only decides whether they are drawn: pass 1.
    // The second form takes a colour (r, g, b, a) for each corner; the third uses only the colour's
    // alpha.
    virtual void blitAlphaRectFxFMat(float sx1, float sy1, float sx2, float sy2, float m11,
                                     float m12, float m13, float m21, float m22, float m23,
                                     float blend) = 0;
    virtual void blitAlphaRectFxFMat(float sx1, float sy1, float sx2, float sy2, float m11,
                                     float m12, float m13, float m21, float m22, float m23,
                                     float blend, const float* topLeft, const float* topRight,
                                     const float* bottomLeft, const float* bottomRight) = 0;
    virtual void blitAlphaQuadFxFMat(float sx1, float sy1, float sx2, float sy2, float m11,
                                     float m12, float m13, float m21, float m22, float m23,
                                     float x1, float y1, float x2, float y2, float x3, float y3,
                                     float x4, float y4, float r, float g, float b, float a) = 0;
    virtual void blitTriStripMat(const KVertexList* list, float m11, float m12, float m13,
                                 float m21, float m22, float m23) = 0;

    // Plain colour, without the picture. Corners go clockwise from the top left.
    virtual void drawLine(float x1, float y1, float x2, float y2, float r, float g, float b,
                          float a) = 0; // one pixel wide
    virtual void drawRect(float x1, float y1, float x2, float y2, float r, float g, float b,
                          float a) = 0; // filled
    virtual void drawArbitraryQuad(float x1, float y1, float x2, float y2, float x3, float y3,
                                   float x4, float y4, float r, float g, float b, float a) = 0;
    virtual void drawArbitraryQuad(float x1, float y1, float x2, float y2, float x3, float y3,
                                   float x4, float y4, float r1, float g1, float b1, float a1,
                                   float r2, float g2, float b2, float a2, float r3, float g3,
                                   float b3, float a3, float r4, float g4, float b4, float a4) = 0;

    // Further forms of the above.
    void blitRect(float sx1, float sy1, float sx2, float sy2, int destX, int destY, bool flipX,
                  bool flipY)
    {
        blitAlphaRect(sx1, sy1, sx2, sy2, destX, destY, flipX, flipY);
    }
    void blitAlphaRectFx(float sx1, float sy1, float sx2, float sy2, int destX, int destY,
                         float angle, float zoom, float blend, bool flipX, bool flipY, float cx,
                         float cy)
    {
        blitAlphaRectFxF(sx1, sy1, sx2, sy2, static_cast<float>(destX), static_cast<float>(destY),
                         angle, zoom, blend, flipX, flipY, cx, cy);
    }
    void blitRectFx(float sx1, float sy1, float sx2, float sy2, int destX, int destY, float angle,
                    float zoom, bool flipX, bool flipY, float cx, float cy)
    {
        blitAlphaRectFx(sx1, sy1, sx2, sy2, destX, destY, angle, zoom, 1, flipX, flipY, cx, cy);
    }

    // These three place the picture on whole pixels, towards zero.
    void blitRectFxF(float sx1, float sy1, float sx2, float sy2, float destX, float destY,
                     float angle, float zoom, bool flipX, bool flipY, float cx, float cy)
    {
        blitAlphaRectFxF(sx1, sy1, sx2, sy2, std::trunc(destX), std::trunc(destY), angle, zoom, 1,
                         flipX, flipY, cx, cy);
    }
    void blitRectF(float sx1, float sy1, float sx2, float sy2, float destX, float destY, bool flipX,
                   bool flipY)
    {
        blitRectFxF(sx1, sy1, sx2, sy2, destX, destY, 0, 1, flipX, flipY, 0, 0);
    }
    void blitAlphaRectF(float sx1, float sy1, float sx2, float sy2, float destX, float destY,
                        bool flipX, bool flipY)
    {
        blitRectF(sx1, sy1, sx2, sy2, destX, destY, flipX, flipY);
    }

    // Pictures are never cut into splices here: each is one texture.
    virtual bool isSpliced() const { return false; }
    void blitSplicedAlphaRectFx(float sx1, float sy1, float sx2, float sy2, int destX, int destY,
                                float angle, float zoom, float blend, bool flipX, bool flipY,
                                float cx, float cy)
    {
        blitAlphaRectFx(sx1, sy1, sx2, sy2, destX, destY, angle, zoom, blend, flipX, flipY, cx, cy);
    }
    void blitSplicedAlphaRectFxF(float sx1, float sy1, float sx2, float sy2, float destX,
                                 float destY, float angle, float zoom, float blend, bool flipX,
                                 bool flipY, float cx, float cy)
    {
        blitAlphaRectFxF(sx1, sy1, sx2, sy2, std::trunc(destX), std::trunc(destY), angle, zoom,
                         blend, flipX, flipY, cx, cy);
    }
    void blitSplicedRectFx(float, float, float, float, int, int, float, float, bool, bool, float,
                           float)
    {}
    void blitSplicedRectFxF(float, float, float, float, float, float, float, float, bool, bool,
                            float, float)
    {}

    // These are not supported on this platform.
    virtual void setTextureColorPriority(bool on) {}
    virtual void setHalfResolution(bool on) {}
    virtual void setAlphaOp(eTesselAlphaOp colour, eTesselAlphaOp alpha) {}
    virtual bool loadPictureFromPtr(const char* name, const unsigned char* data, long size, bool,
                                    bool, bool, long, const KGraphicSpliceStruct*)
    {
        return false;
    }
    virtual bool loadPictureWithMaskFromPtr(const char* name, const unsigned char* data, long size,
                                            const char* maskName, const unsigned char* maskData,
                                            long maskSize, bool, bool, long,
                                            const KGraphicSpliceStruct*)
    {
        return false;
    }
    virtual void pollArray() {} // the texture needs no second upload
    virtual bool makeRenderTarget(long width, long height, bool, bool, bool) { return false; }
    virtual void clearRenderTarget() {}
    virtual void beginRenderToTarget() {}
    virtual void endRenderToTarget() {}
    virtual bool isRenderTargetLost() { return false; }
    virtual bool grabBackBuffer(void (*callback)(long, long, int*, int*, int*), bool,
                                const KGraphicSpliceStruct*)
    {
        return false;
    }
    virtual bool savePicture(const char* file, long format) { return false; }
    virtual void getPixels(unsigned int*& pixels) {} // leaves the pointer as it is
    virtual void plotPixel(float x, float y, float r, float g, float b, float a) {}
    virtual void blitAlphaRectMaskedF(float, float, float, float, KGraphic* mask, float, float,
                                      float, float, float, float, float, float, bool, bool)
    {}
    virtual float get3dUDivider() { return 1; }
    virtual float get3dVDivider() { return 1; }
};
