/*
 * Turns world points into one textured strip of triangles in screen space. A successful begin
 * keeps the graphic and the matrix and restarts the vertex counter; add converts each point at
 * once and fills the next vertex, so it should be called as often as begin was told; draw then
 * sends the list.
 */
#include "effects/water/TriangleStrip.h"

#include "graphics/images/ImageMap.h"
#include "platform/KTSL.h"
#include "platform/drawing/KGraphic.h"
#include "platform/drawing/KVertexList.h"

// Defined here because the unique_ptr needs the complete KVertexList to destroy it.
TriangleStrip::TriangleStrip() = default;
TriangleStrip::~TriangleStrip() = default;

bool TriangleStrip::begin(BGUI::ImageMap* picture, const BGUI::Matrix2d& worldToScreen,
                          int vertexCount)
{
    if (!picture || !picture->canDraw())
        return false;
    if (!list)
        list = KTSL::createKVertexList();
    if (!list)
        return false;

    picture->setNormalBlending();
    list->setNumVertices(vertexCount);
    graphic = picture->getGraphic();
    toScreen = worldToScreen;
    added = 0;
    return true;
}

void TriangleStrip::add(const BGUI::Vector2d& point, const BGUI::Vector2d& source,
                        const BGUI::Colour& colour)
{
    const BGUI::Vector2df onScreen = toScreen * point;
    list->setVertexPos(added, onScreen.x, onScreen.y);
    list->setSource(added, graphic, static_cast<float>(source.x), static_cast<float>(source.y));
    list->setColour(added, colour.r, colour.g, colour.b, colour.a);
    ++added;
}

void TriangleStrip::draw()
{
    // An identity transform, since add has already put the vertices on the screen.
    graphic->blitTriStripMat(list.get(), 1, 0, 0, 0, 1, 0);
}
