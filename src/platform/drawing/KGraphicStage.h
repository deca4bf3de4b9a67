#pragma once

#include "host/drawing/RenderQueue.h"
#include "host/drawing/RenderTarget.h"
#include "host/drawing/Texture.h"
#include "platform/drawing/KGraphic.h"
#include "platform/drawing/KStageColour.h"

#include <array>
#include <deque>
#include <memory>

// A change of the clip rectangle, in design points: origin bottom left, y up.
struct KStageClip {
    bool enabled = false;
    float x = 0;
    float y = 0;
    float width = 0;
    float height = 0;

    bool operator==(const KStageClip&) const = default;
    void doAction() const; // when the queue reaches it
};

// Pictures on the host: each blit becomes one command of the frame's queue, which copies what it is
// given. The class also keeps what all pictures share: the window's size, the world matrix, the clips
// and the order of the frame's commands.
class KGraphicStage final : public KGraphic {
public:
    bool loadPicture(const std::string& file, bool use32Bit, bool useAlpha, bool, long spliceCount,
                     const KGraphicSpliceStruct* splices) override;
    bool loadPictureWithMask(const std::string& colourFile, const std::string& maskFile,
                             bool use32Bit, bool, long spliceCount,
                             const KGraphicSpliceStruct* splices) override;
    bool makePictureFromArray(const unsigned int* pixels, long width, long height, bool,
                              bool bleedEdges, bool, const KGraphicSpliceStruct* splices) override;
    void freePicture() override { adopt(nullptr); }

    float getWidth() const override { return surfaceWidth; }
    float getHeight() const override { return surfaceHeight; }
    float getSurfaceWidth() const override { return surfaceWidth; }
    float getSurfaceHeight() const override { return surfaceHeight; }

    void setBlitColor(float r, float g, float b, float a) override;
    void setAlphaMode(long mode) override;
    void allowTextureWrap(long mode) override;
    void setTextureQuality(bool smooth) override;
    void generateMipMaps(bool on) override;
    void setColorKey(bool enable, unsigned char r, unsigned char g, unsigned char b) override;

    // Between begin and end all pictures draw into this one instead of the window, at any time of
    // the frame. A target can only be read back; it can't be drawn itself.
    bool makeRenderTarget(long width, long height, bool, bool, bool) override;
    void beginRenderToTarget() override;
    void endRenderToTarget() override;
    void getPixels(unsigned int*& pixels) override; // premultiplied; the caller deletes the array

    void blitAlphaRect(float sx1, float sy1, float sx2, float sy2, int destX, int destY, bool flipX,
                       bool flipY) override;

    void blitAlphaRectFxF(float sx1, float sy1, float sx2, float sy2, float destX, float destY,
                          float angle, float zoom, float blend, bool flipX, bool flipY, float cx,
                          float cy) override;
    void blitAlphaRectFxFScale2(float sx1, float sy1, float sx2, float sy2, float destX,
                                float destY, float angle, float zoomX, float zoomY, float blend,
                                bool flipX, bool flipY, float cx, float cy) override;

    void stretchAlphaRect(float sx1, float sy1, float sx2, float sy2, float dx1, float dy1,
                          float dx2, float dy2, float blend, float angle, bool flipX, bool flipY,
                          float cx, float cy) override;

    void blitArbitraryQuad(float sx1, float sy1, float sx2, float sy2, float sx3, float sy3,
                           float sx4, float sy4, float dx1, float dy1, float dx2, float dy2,
                           float dx3, float dy3, float dx4, float dy4) override;

    void blitAlphaRectFxFMat(float sx1, float sy1, float sx2, float sy2, float m11, float m12,
                             float m13, float m21, float m22, float m23, float blend) override;
    void blitAlphaRectFxFMat(float sx1, float sy1, float sx2, float sy2, float m11, float m12,
                             float m13, float m21, float m22, float m23, float blend,
                             const float* topLeft, const float* topRight, const float* bottomLeft,
                             const float* bottomRight) override;
    void blitAlphaQuadFxFMat(float sx1, float sy1, float sx2, float sy2, float m11, float m12,
                             float m13, float m21, float m22, float m23, float x1, float y1,
                             float x2, float y2, float x3, float y3, float x4, float y4, float r,
                             float g, float b, float a) override;
    void blitTriStripMat(const KVertexList* list, float m11, float m12, float m13, float m21,
                         float m22, float m23) override;

    void drawLine(float x1, float y1, float x2, float y2, float r, float g, float b,
                  float a) override;
    void drawRect(float x1, float y1, float x2, float y2, float r, float g, float b,
                  float a) override;
    void drawArbitraryQuad(float x1, float y1, float x2, float y2, float x3, float y3, float x4,
                           float y4, float r, float g, float b, float a) override;
    void drawArbitraryQuad(float x1, float y1, float x2, float y2, float x3, float y3, float x4,
                           float y4, float r1, float g1, float b1, float a1, float r2, float g2,
                           float b2, float a2, float r3, float g3, float b3, float a3, float r4,
                           float g4, float b4, float a4) override;

    // Copies a rectangle of an array of pixels into another one, `pitch` pixels a row. With bled edges
    // a clear pixel takes the colour of an opaque neighbour, so that filtering shows no dark rim.
    struct PixelArea {
        long x1, y1, x2, y2; // of the source; x2 and y2 are exclusive
        long destX, destY;
    };
    void preparePixels(const unsigned int* source, long width, long height,
                       unsigned int* destination, long pitch, const PixelArea& area) const;
    void preparePixelsWithMask(const unsigned int* source, const unsigned int* mask, long width,
                               long height, unsigned int* destination, long pitch,
                               const PixelArea& area) const; // the mask's green is the alpha

    // The rest is shared by all pictures. In each frame the scene sets the queue, and resets the
    // drawing order and the clips.
    static inline host::RenderQueue* stageRenderer = nullptr;
    static void resetStageTrianglesPools() { globalZOrder = firstZOrder; }
    static void resetStageCommandClipPools() { firstUnusedCommandClip = 0; }

    static void setup(int windowWidth, int windowHeight); // once there is a GL context
    static void cleanup();
    static inline int windowWidth = 0;
    static inline int windowHeight = 0;

    // Clips what is drawn from here on.
    static void queueClip(const KStageClip& clip);

    // The transform of all that follows the world matrix, in design points. The world matrix itself
    // is the lowest entry.
    static host::Transform& getCurrentMatrix() { return stageMatrixStack[posInStageMatrixStack]; }
    static void pushStageMatrix(); // a copy of the current one
    static void popStageMatrix();
    static inline int posInStageMatrixStack = 0;

private:
    static constexpr long maxSide = 8192; // the same limit as in the host's decoder
    static constexpr int firstZOrder = -5000;
    static inline int globalZOrder = firstZOrder; // of the next command
    static inline std::array<host::Transform, 50> stageMatrixStack;
    static inline std::deque<KStageClip> commandClips; // queued commands point to them
    static inline std::size_t firstUnusedCommandClip = 0;
    static inline std::shared_ptr<host::Texture> stageWhiteTexture2d; // of the plain shapes

    KStageColour tint(float blend) const { return blend == 1 ? fullColor : faded(blend); }
    KStageColour faded(float blend) const; // the blit colour with that much of its alpha
    void renderRect(float sx1, float sy1, float sx2, float sy2, float left, float top, float right,
                    float bottom, KStageColour topLeft, KStageColour topRight,
                    KStageColour bottomLeft, KStageColour bottomRight,
                    const host::Transform& transform) const;
    void renderTurned(float sx1, float sy1, float sx2, float sy2, float destX, float destY,
                      float angle, float zoomX, float zoomY, float blend, bool flipX, bool flipY,
                      float cx, float cy, bool inWorld) const;
    static void drawShape(const host::Vertex (&corners)[4]);
    static void submit(const host::Texture* texture, host::Blend blending,
                       const host::Vertex (&corners)[4], const host::Transform& transform);

    bool adopt(std::shared_ptr<host::Texture> loaded); // replaces the current texture
    void applyParameters();

    template <class Alpha>
    void bleed(const unsigned int* source, long width, long height, unsigned int* destination,
               long pitch, const PixelArea& area, Alpha alpha) const;

    struct Target {
        explicit Target(host::Size size) : size(size), framebuffer(size) {}

        host::Size size;
        host::RenderTarget framebuffer;
        host::RenderQueue queue;
        // Of the window, while the target takes its place.
        host::RenderQueue* windowRenderer = nullptr;
        host::Size windowSize;
    };

    std::unique_ptr<Target> target;
    std::shared_ptr<host::Texture> texture;
    float surfaceWidth = 0;
    float surfaceHeight = 0;
    std::array<float, 4> blitColor{1, 1, 1, 1};
    KStageColour fullColor{1, 1, 1, 1};
    long alphaMode = 1;
    host::Blend blending = host::Blend::premultiplied;
    long wrapMode = 0;
    host::Wrap wrap = host::Wrap::clamp;
    bool isSmooth = true;
    bool mipMaps = false;
    bool bleedEdges = false;
    bool colorKeyEnabled = false;
    unsigned int colorKey = 0; // in the order of the pixels
};
