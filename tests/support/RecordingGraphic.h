/*
 * Stands in for a picture and keeps a list of drawing calls instead of making pixels. Each drawing
 * method passes its name and arguments to record, which turns them into floats, adds the colour
 * and alpha mode in force and appends a Blit. Setting the colour or mode adds no entry, but shows
 * in the entries that follow. Loading reports success without reading a file, so tests need no
 * images.
 */
#pragma once

#include "platform/drawing/KGraphic.h"

#include <array>
#include <ostream>
#include <string>
#include <vector>

namespace support {

// One call of a picture's drawing operations.
struct Blit {
    std::string operation;
    // Whole numbers are stored as floats too, which is exact up to 16,777,216.
    std::vector<float> values; // the arguments in their order; flags as 0 and 1

    // What was set on the picture at that moment.
    std::array<float, 4> colour{1, 1, 1, 1};
    // These defaults equal those of a new RecordingGraphic, so an expected Blit can leave out
    // colour and mode if the test never set them.
    long alphaMode = 1;

    // Compares colour and mode as well as the arguments, and floats exactly. An expected value
    // should therefore be computed the same way as the drawn one.
    bool operator==(const Blit&) const = default;
};

// GoogleTest finds this through the namespace of Blit and uses it in failure messages. The example
// further down prints as "blitAlphaRect(0 0 64 32 10 20 0 0 ) colour 1 1 1 1 mode 1".
inline std::ostream& operator<<(std::ostream& out, const Blit& blit)
{
    out << blit.operation << '(';
    for (const float value : blit.values)
        out << value << ' ';
    out << ") colour";
    for (const float channel : blit.colour)
        out << ' ' << channel;
    return out << " mode " << blit.alphaMode;
}

// A picture that writes down what is drawn with it, for tests without a screen:
//
//     support::RecordingGraphic picture(64, 32);
//     label.draw(picture);
//     ASSERT_EQ(picture.blits.size(), 1u);
//     EXPECT_EQ(picture.blits[0], (support::Blit{"blitAlphaRect", {0, 0, 64, 32, 10, 20, 0, 0}}));
//
// The shorter forms of KGraphic arrive as the operation that they end in.
class RecordingGraphic : public KGraphic {
public:
    // This size is what the code under test sees, until makePictureFromArray replaces it.
    explicit RecordingGraphic(float width = 256, float height = 256) : width(width), height(height)
    {}

    // Holds the calls in the order they came. Nothing here empties it, so a test that looks at a
    // second drawing has to clear it first.
    std::vector<Blit> blits;

    // Leaves the size alone, so a test that depends on the picture's size has to give it to the
    // constructor.
    bool loadPicture(const std::string&, bool, bool, bool, long,
                     const KGraphicSpliceStruct*) override
    {
        return true;
    }
    bool loadPictureWithMask(const std::string&, const std::string&, bool, bool, long,
                             const KGraphicSpliceStruct*) override
    {
        return true;
    }
    // Here the caller knows the size, so it is taken over. The pixels are ignored.
    bool makePictureFromArray(const unsigned int*, long newWidth, long newHeight, bool, bool, bool,
                              const KGraphicSpliceStruct*) override
    {
        width = static_cast<float>(newWidth);
        height = static_cast<float>(newHeight);
        return true;
    }
    // Size, colour and recorded calls stay as they were.
    void freePicture() override {}

    float getWidth() const override { return width; }
    float getHeight() const override { return height; }
    // The surface is exactly as large as the picture, so there is no padding for texture
    // coordinates to allow for.
    float getSurfaceWidth() const override { return width; }
    float getSurfaceHeight() const override { return height; }

    void setBlitColor(float r, float g, float b, float a) override { colour = {r, g, b, a}; }
    void setAlphaMode(long mode) override { alphaMode = mode; }
    // This and the next two settings leave no trace, so a test can't check them through the
    // recorded calls.
    void allowTextureWrap(long) override {}
    void setTextureQuality(bool) override {}
    void generateMipMaps(bool) override {}

    void blitAlphaRect(float sx1, float sy1, float sx2, float sy2, int destX, int destY, bool flipX,
                       bool flipY) override
    {
        // Positions and flags become floats in the list: a call at 10, 20 that is flipped only in
        // x ends in 10, 20, 1, 0.
        record("blitAlphaRect", sx1, sy1, sx2, sy2, destX, destY, flipX, flipY);
    }
    void blitAlphaRectFxF(float sx1, float sy1, float sx2, float sy2, float destX, float destY,
                          float angle, float zoom, float blend, bool flipX, bool flipY, float cx,
                          float cy) override
    {
        record("blitAlphaRectFxF", sx1, sy1, sx2, sy2, destX, destY, angle, zoom, blend, flipX,
               flipY, cx, cy);
    }
    void blitAlphaRectFxFScale2(float sx1, float sy1, float sx2, float sy2, float destX,
                                float destY, float angle, float zoomX, float zoomY, float blend,
                                bool flipX, bool flipY, float cx, float cy) override
    {
        record("blitAlphaRectFxFScale2", sx1, sy1, sx2, sy2, destX, destY, angle, zoomX, zoomY,
               blend, flipX, flipY, cx, cy);
    }
    void stretchAlphaRect(float sx1, float sy1, float sx2, float sy2, float dx1, float dy1,
                          float dx2, float dy2, float blend, float angle, bool flipX, bool flipY,
                          float cx, float cy) override
    {
        record("stretchAlphaRect", sx1, sy1, sx2, sy2, dx1, dy1, dx2, dy2, blend, angle, flipX,
               flipY, cx, cy);
    }
    void blitArbitraryQuad(float sx1, float sy1, float sx2, float sy2, float sx3, float sy3,
                           float sx4, float sy4, float dx1, float dy1, float dx2, float dy2,
                           float dx3, float dy3, float dx4, float dy4) override
    {
        record("blitArbitraryQuad", sx1, sy1, sx2, sy2, sx3, sy3, sx4, sy4, dx1, dy1, dx2, dy2, dx3,
               dy3, dx4, dy4);
    }
    void blitAlphaRectFxFMat(float sx1, float sy1, float sx2, float sy2, float m11, float m12,
                             float m13, float m21, float m22, float m23, float blend) override
    {
        record("blitAlphaRectFxFMat", sx1, sy1, sx2, sy2, m11, m12, m13, m21, m22, m23, blend);
    }
    void blitAlphaQuadFxFMat(float sx1, float sy1, float sx2, float sy2, float m11, float m12,
                             float m13, float m21, float m22, float m23, float x1, float y1,
                             float x2, float y2, float x3, float y3, float x4, float y4, float r,
                             float g, float b, float a) override
    {
        record("blitAlphaQuadFxFMat", sx1, sy1, sx2, sy2, m11, m12, m13, m21, m22, m23, x1, y1, x2,
               y2, x3, y3, x4, y4, r, g, b, a);
    }
    // The colour given here lands among the values. The entry's own colour is still the one from
    // setBlitColor, and the same goes for the other shapes that take a colour.
    void drawLine(float x1, float y1, float x2, float y2, float r, float g, float b,
                  float a) override
    {
        record("drawLine", x1, y1, x2, y2, r, g, b, a);
    }
    void drawRect(float x1, float y1, float x2, float y2, float r, float g, float b,
                  float a) override
    {
        record("drawRect", x1, y1, x2, y2, r, g, b, a);
    }
    void drawArbitraryQuad(float x1, float y1, float x2, float y2, float x3, float y3, float x4,
                           float y4, float r, float g, float b, float a) override
    {
        record("drawArbitraryQuad", x1, y1, x2, y2, x3, y3, x4, y4, r, g, b, a);
    }
    // Has the same operation name as the form with one colour. The number of values tells them
    // apart: 8 coordinates and 4 channels make 12, while 4 colours make 24.
    void drawArbitraryQuad(float x1, float y1, float x2, float y2, float x3, float y3, float x4,
                           float y4, float r1, float g1, float b1, float a1, float r2, float g2,
                           float b2, float a2, float r3, float g3, float b3, float a3, float r4,
                           float g4, float b4, float a4) override
    {
        record("drawArbitraryQuad", x1, y1, x2, y2, x3, y3, x4, y4, r1, g1, b1, a1, r2, g2, b2, a2,
               r3, g3, b3, a3, r4, g4, b4, a4);
    }
    void blitAlphaRectFxFMat(float sx1, float sy1, float sx2, float sy2, float m11, float m12,
                             float m13, float m21, float m22, float m23, float blend,
                             const float* topLeft, const float* topRight, const float* bottomLeft,
                             const float* bottomRight) override
    {
        record("blitAlphaRectFxFMat", sx1, sy1, sx2, sy2, m11, m12, m13, m21, m22, m23, blend);
        // Each pointer has to lead to four floats. They are copied behind the 11 values just
        // recorded, which makes 27, so the caller may reuse its arrays afterwards.
        for (const float* corner : {topLeft, topRight, bottomLeft, bottomRight})
            blits.back().values.insert(blits.back().values.end(), corner, corner + 4);
    }
    // The vertices are left out, so two strips drawn with the same matrix give equal entries.
    void blitTriStripMat(const KVertexList*, float m11, float m12, float m13, float m21, float m22,
                         float m23) override
    {
        record("blitTriStripMat", m11, m12, m13, m21, m22, m23);
    }

private:
    void record(const char* operation, auto... values)
    {
        // The casts are needed because braces don't allow an int or bool variable to narrow to
        // float. Colour and mode are copied, so later changes don't alter earlier entries.
        blits.push_back({operation, {static_cast<float>(values)...}, colour, alphaMode});
    }

    float width;
    float height;
    // Has to keep the same defaults as Blit, or expected entries without a colour would no longer
    // match.
    std::array<float, 4> colour{1, 1, 1, 1};
    long alphaMode = 1;
};

}
