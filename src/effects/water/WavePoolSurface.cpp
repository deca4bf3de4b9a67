/*
 * Draws the surface as rows of triangles, from the horizon to the viewer. Each pass calls
 * viewSurface once for the visible columns and the camera difference; pointOn then places a column
 * on a SurfaceLine, and drawRow fills the band between two such lines. Rows that touch share a
 * line, so they join without a gap. All passes fill the same strip, so one begin, add and draw
 * sequence must end before the next starts.
 */
#include "effects/PlayView.h"
#include "effects/water/TileImages.h"
#include "effects/water/WavePool.h"
#include "graphics/SpriteToScreen.h"
#include "platform/drawing/KGraphic.h"

using BGUI::Colour;
using BGUI::Vector2d;

namespace {

constexpr double TRANSER_LEVEL_EXTRA_SIDE = 2000; // world units

// A line along the surface at one distance from the viewer.
struct SurfaceLine {
    double waves;   // how much of the columns' heights shows in it
    double bands;   // its offset from the surface line, in camera differences
    double texture; // its place in the tile, in scaled heights of the tile
    float alpha;
};

// Waves flatten with distance. For a column height of 10 and a camera difference of -20, the
// offsets from the water level are 30 for frontLine, 10, -12.5, -37, -60 and -100 for farBackLine.
// The bands of calmLine and farBackLine must match getPosY4 and getPosY5, since the backdrop joins
// the surface there.
constexpr SurfaceLine frontLine = {1, -1, -0.1, 0.6f};
constexpr SurfaceLine waveLine = {1, 0, 0, 0.75f}; // where the creatures cross the surface
constexpr SurfaceLine firstLine = {0.75, 1, 0.25, 1};
constexpr SurfaceLine secondLine = {0.3, 2, 0.5, 1};
constexpr SurfaceLine calmLine = {0, 3, 1.2, 1};
constexpr SurfaceLine farBackLine = {0, 5, 3, 0};

Colour withAlpha(Colour colour, float alpha)
{
    colour.a = alpha;
    return colour;
}

}

// The band of the surface between two lines.
struct WavePool::Row {
    SurfaceLine nearer;
    SurfaceLine farther;
    bool fadesAtEdges = false;
};

// The columns that one view shows, and where their vertices lie.
struct WavePool::SurfaceView {
    int count() const { return end - first; }

    // An extended edge column moves outward here, but drawRow still takes its texture place from
    // getX, so the tile is stretched across the extension.
    Vector2d pointOn(const SurfaceLine& line, int column) const
    {
        double x = pool.columns.getX(column);
        if (column == 0)
            x -= extension;
        else if (column == pool.columns.count() - 1)
            x += extension;
        return {x, pool.getWaterLevel() + line.waves * pool.columns.getHeight(column) +
                       line.bands * camDiff};
    }

    // One column at or below the top of the screen is enough for false. An empty range gives true,
    // so callers must check the count themselves.
    bool isAboveScreen(const SurfaceLine& line) const
    {
        for (int column = first; column < end; ++column)
            if ((matrix * pointOn(line, column)).y >= 0)
                return false;
        return true;
    }

    // Returns 0 at the edge columns of a pool that fades its edges.
    float fadedOpacity(int column) const
    {
        const bool isEdge = column == 0 || column == pool.columns.count() - 1;
        return isEdge && pool.getFadeEdges() ? 0 : opacity;
    }

    const WavePool& pool;
    const BGUI::Matrix2d& matrix;
    float opacity;
    double camDiff;
    double extension; // of the edge columns, outward
    int first;
    int end;
};

WavePool::SurfaceView WavePool::viewSurface(const SpriteToScreen& mapping,
                                            const TransferLevelInfo& transfer) const
{
    constexpr long long margin = 3; // columns

    // The clamp comes before the cast to int and keeps the range inside the pool. With nearest
    // columns 40 and 100, first is 37 and end 103, one past the last column drawn.
    const auto columnAt = [&](double x, long long offset) {
        return static_cast<int>(
            std::clamp<long long>(columns.nearestIndex(x) + offset, 0, columns.count()));
    };
    return {.pool = *this,
            .matrix = mapping.getMatrix(),
            .opacity = static_cast<float>(mapping.getOpacity()),
            .camDiff = getCamDiff(mapping.getMatrix(), transfer),
            .extension = getTransferLevelExtendEdge(transfer) ? TRANSER_LEVEL_EXTRA_SIDE : 0,
            .first = columnAt(mapping.getSpriteLeft(), -margin),
            .end = columnAt(mapping.getSpriteRight(), margin)};
}

void WavePool::drawBack(const SpriteToScreen& mapping, const TransferLevelInfo& transfer)
{
    const SurfaceView view = viewSurface(mapping, transfer);
    if (settings.drawBackWater) {
        drawRow(view, {calmLine, farBackLine});
        // Seen from below, the band that drawFarBack has already painted takes the place of these
        // layers.
        if (view.camDiff < 0)
            drawBackLayers(mapping, view.camDiff);
    }
    if (!settings.drawFrontWater)
        return;

    drawRow(view, {secondLine, calmLine});
    // Without back water the surface ends at calmLine, and foam marks that rear edge.
    if (!settings.drawBackWater)
        drawFoam(view, true);
    drawRow(view, {firstLine, secondLine});
    drawRow(view, {waveLine, firstLine});
    drawDebris(mapping, WaterDebrisEngine::Depth::middle);
    if (backRays)
        backRays->draw(view.matrix, view.opacity);
}

void WavePool::drawParticles(const SpriteToScreen& mapping) const
{
    // The particles belong between drawBack and drawFront, so that the front water covers them.
    // draw() leaves them out.
    if (!lent)
        return;

    const BGUI::Matrix2d& matrix = mapping.getMatrix();
    const auto opacity = static_cast<float>(mapping.getOpacity());
    lent->blood.draw(matrix, opacity);
    if (!playView || playView->getDrawAirParticles())
        lent->air.draw(matrix, opacity);
    lent->water.draw(matrix, opacity);
    lent->speedDebris.draw(matrix, opacity);
}

void WavePool::drawFront(const SpriteToScreen& mapping, const TransferLevelInfo& transfer)
{
    if (!settings.drawFrontWater)
        return;

    const SurfaceView view = viewSurface(mapping, transfer);
    drawRow(view, {.nearer = frontLine, .farther = waveLine, .fadesAtEdges = true});
    drawDebris(mapping, WaterDebrisEngine::Depth::near);
    if (frontRays)
        frontRays->draw(view.matrix, view.opacity);
    // The tint goes over the front row, the near debris and the rays. The foam comes after it and
    // so keeps its own colour.
    drawColourizeFront(view);
    drawFoam(view, false);
}

void WavePool::draw(const SpriteToScreen& mapping, const TransferLevelInfo& transfer)
{
    drawBack(mapping, transfer);
    drawFront(mapping, transfer);
}

void WavePool::drawRow(const SurfaceView& view, const Row& row)
{
    BGUI::ImageMap* const tile = TileImages::instance().getWaterTile(settings.waterType);
    if (view.count() <= 2 || !strip.begin(tile, view.matrix, 2 * view.count()))
        return;

    const double tileHeight = tile->getGraphic()->getHeight() * textureScale.y;
    for (int column = view.first; column < view.end; ++column) {
        // The place in the tile follows the column's world x, so the pattern stays with the water
        // while the camera moves, and only textureScroll makes it drift.
        const double u = columns.getX(column) * textureScale.x + textureScroll.x;
        const float opacity = row.fadesAtEdges ? view.fadedOpacity(column) : view.opacity;
        for (const SurfaceLine& line : {row.nearer, row.farther})
            strip.add(view.pointOn(line, column), {u, textureScroll.y + line.texture * tileHeight},
                      withAlpha({}, line.alpha * opacity));
    }
    strip.draw();
}

// The foam is a cell of a sheet and can't repeat by itself, so its strip starts the cell again every
// few columns with a second pair of vertices.
void WavePool::drawFoam(const SurfaceView& view, bool back)
{
    constexpr int columnsPerRepeat = 10;

    const auto [map, cell] = foamCell.select();
    // Counts the second pairs too: 25 columns need 25 + 24 / 10 = 27 pairs, as the cell starts
    // again at the 11th and the 21st.
    const int pairs = view.count() + (view.count() - 1) / columnsPerRepeat;
    if (pairs < 2 || !strip.begin(map, view.matrix, 2 * pairs))
        return;

    const SurfaceLine& line = back ? calmLine : frontLine;
    const double above = back ? 1.5 : 4;
    const double below = back ? 2.5 : 4;
    const float alpha = back ? 0.4f : 0.75f;

    int step = 0;
    for (int column = view.first; column < view.end; ++column, ++step) {
        const Vector2d point = view.pointOn(line, column);
        const Colour colour = withAlpha({}, alpha * view.fadedOpacity(column));
        const auto addPair = [&, &cell = *cell] {
            const double u =
                cell.x1 + static_cast<double>(step) * cell.origWidth / columnsPerRepeat;
            strip.add({point.x, point.y - above}, Vector2d(u, cell.y1), colour);
            strip.add({point.x, point.y + below}, Vector2d(u, cell.y2), colour);
        };
        addPair();
        if (step == columnsPerRepeat) {
            // addPair reads step by reference. Resetting it between the two calls puts the second
            // pair at the same point but at the left edge of the cell, so the jump back has no
            // width.
            step = 0;
            addPair();
        }
    }
    strip.draw();
}

void WavePool::drawColourizeFront(const SurfaceView& view)
{
    const Colour& tint = getLook().tint;
    const double bottom = getBottomRight().y - (settings.fadeEdges ? WaveColumns::spacing : 0);

    // Without waves in view, one wide quad shows the same as many thin ones, and is painted faster.
    const bool isOneQuad = !settings.fadeEdges && view.isAboveScreen(frontLine);
    // A stride of count - 1 visits just the first and last columns, which makes the four vertices
    // of one quad. With a single column it would be 0 and the loop would not end, so the count is
    // checked first. Fading edges need the thin quads, as opacity changes between neighbouring
    // columns.
    const int stride = isOneQuad ? view.count() - 1 : 1;

    BGUI::ImageMap& white = TileImages::instance().getWhiteTile();
    if (view.count() > 2 && strip.begin(&white, view.matrix, isOneQuad ? 4 : 2 * view.count())) {
        for (int column = view.first; column < view.end; column += stride) {
            const Vector2d top = view.pointOn(frontLine, column);
            const Colour colour = withAlpha(tint, tint.a * view.fadedOpacity(column));
            strip.add(top, {0, 0}, colour);
            strip.add({top.x, bottom}, {0, 1}, colour);
        }
        strip.draw();
    }
    if (settings.fadeEdges)
        drawTintBottomEdge(view, tint);
}

void WavePool::drawTintBottomEdge(const SurfaceView& view, const Colour& tint)
{
    // Fills the last spacing above the bottom, which drawColourizeFront leaves free when edges
    // fade. It spans the whole pool, not just the view: columns 0 and last are transparent, 1 and
    // last - 1 carry the full tint, and the lower vertices fade to nothing.
    const int last = columns.count() - 1;
    if (last < 2 || !strip.begin(&TileImages::instance().getWhiteTile(), view.matrix, 8))
        return;

    const double bottom = getBottomRight().y;
    for (const int column : {0, 1, last - 1, last}) {
        const double x = columns.getX(column);
        strip.add({x, bottom - WaveColumns::spacing}, {0, 0},
                  withAlpha(tint, tint.a * view.fadedOpacity(column)));
        strip.add({x, bottom}, {0, 1}, withAlpha(tint, 0));
    }
    strip.draw();
}
