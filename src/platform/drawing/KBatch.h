/*
 * Offers the full interface of a batch with empty bodies, so that drawing code builds without
 * special cases and learns from the allocation results that it has to draw another way. The class
 * adds no data of its own, so no call affects a later one.
 */
#pragma once

#include "platform/KList.h"
#include "platform/drawing/KMatrix.h"

class KGraphic;

// A batch of quads of one picture. This platform has none and draws each blit by itself: a batch
// never gets its buffer, and callers then draw through the picture.
class KBatch : public KObjectListable {
public:
    // Callers must check this result: if they go on regardless, their blits vanish without an
    // error.
    bool allocateBuffer(long quads) { return false; }
    bool allocateVertexBuffer(long vertices, long indices) { return false; }
    void freeBuffer() {}
    // There is no buffer to lose, so a caller that polls this never has a reason to allocate
    // again.
    bool isBufferLost() { return false; }

    void beginBatch(KGraphic* picture) {}
    // Null even between beginBatch and endBatch, so the result must not be used unchecked.
    KGraphic* getKGraphic() { return nullptr; }
    void endBatch() {}

    void drawTriangle(float x1, float y1, float x2, float y2, float x3, float y3, float r, float g,
                      float b, float a)
    {}
    void drawRect(float x1, float y1, float x2, float y2, float r, float g, float b, float a) {}
    void blitAlphaRect(float sx1, float sy1, float sx2, float sy2, float destX, float destY,
                       bool flipX, bool flipY)
    {}
    void blitAlphaRectFx(float sx1, float sy1, float sx2, float sy2, float destX, float destY,
                         float angle, float zoom, float blend, bool flipX, bool flipY, float cx,
                         float cy)
    {}
    void blitAlphaRectFxScale2(float sx1, float sy1, float sx2, float sy2, float destX, float destY,
                               float angle, float zoomX, float zoomY, float blend, bool flipX,
                               bool flipY, float cx, float cy)
    {}
    void blitFastRectFxF(float sx1, float sy1, float sx2, float sy2, float, float, float, float,
                         float, float)
    {}
    void blitArbitraryQuad(float sx1, float sy1, float sx2, float sy2, float sx3, float sy3,
                           float sx4, float sy4, float dx1, float dy1, float dx2, float dy2,
                           float dx3, float dy3, float dx4, float dy4)
    {}
    // These accept any number of arguments of any copyable type, so the compiler won't notice a
    // wrong count.
    void blitPerspectiveTriangle(auto... values) {}      // 18 of them
    void blitPerspectiveTriangleLit(auto... values) {}   // 21
    void blitPerspectiveTriangleColor(auto... values) {} // 27

    void lock3dBuffer() {}
    // The vertex is discarded, so blit3dBuffer draws nothing for any range.
    void set3dVertex(long vertex, KVector3 position, KVector3 normal, KVector2 source) {}
    void unlock3dBuffer() {}
    void blit3dBuffer(long first, long count, KGraphic* picture) {}
};
