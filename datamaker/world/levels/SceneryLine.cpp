#include "datamaker/world/levels/Scenery.h"

#include "datamaker/world/levels/Plane.h"
#include "world/elements/ElementDecoration.h"
#include "world/elements/ElementWall.h"

#include <cmath>
#include <numbers>

namespace datamaker {

using BGUI::Outline;
using BGUI::Vector2d;

namespace {

// Returns the parts that both lists have in common.
std::vector<Span> sharedSpans(const std::vector<Span>& some, const std::vector<Span>& others)
{
    std::vector<Span> shared;
    for (const Span& a : some)
        for (const Span& b : others)
            if (a.top < b.bottom && b.top < a.bottom)
                shared.push_back({std::max(a.top, b.top), std::min(a.bottom, b.bottom)});
    return shared;
}

}

// line X Y X Y... [smooth] [closed]
bool Scenery::setLine(Words& words)
{
    constexpr double pieceLength = 60; // a smooth line is cut into straight pieces this long

    if (!readPoints(words, line))
        return false;
    const bool smooth = words.take("smooth");
    const bool closed = words.take("closed");

    if (smooth) {
        const BGUI::Path path = pathThrough(line, false, closed);
        const int pieces = int(std::ceil(path.getLength() / pieceLength));
        line.clear();
        for (int i = 0; i < pieces + !closed; ++i)
            line.push_back(path.getPos(double(i) / pieces));
    }
    if (closed)
        line.push_back(line.front());
    return true;
}

// fill CELL [RIM]: fills the line with columns of pictures that stay inside it, at least RIM away from it
bool Scenery::addFill(Words& words)
{
    constexpr double columnWidth = 24;
    constexpr double inside = 0.01;
    constexpr double thinnest = 8; // a flatter piece would show as a bar

    const std::string cell(words.next());
    double rim = 0;
    words.readNumber(rim);
    rim *= size;
    if (!find(cell) || !isLineClosed() || rim < 0)
        return false;

    const WorldBox box = boundsOf({line});
    const auto endOf = [&](double left) { return std::min(left + columnWidth, box.right); };
    const auto column = [&](double left) {
        const auto sides = [&](double beyond) {
            return sharedSpans(spansAt(line, left - beyond), spansAt(line, endOf(left) + beyond));
        };
        std::vector<Span> spans = sharedSpans(sides(-inside), sides(rim - inside));
        for (Span& span : spans)
            span = {span.top + rim, span.bottom - rim};
        std::erase_if(spans, [](const Span& span) { return span.bottom - span.top < thinnest; });
        return spans;
    };
    for (double left = box.left, right; left < box.right; left = right) {
        const std::vector<Span> spans = column(left);
        for (right = endOf(left); right < box.right && column(right) == spans;)
            right = endOf(right);
        for (const Span& span : spans)
            tile(cell, left, span.top, std::min(right + overlap, box.right), span.bottom, fillSize);
    }
    return true;
}

// strip CELL [solid]: lays the picture along the line; it is cut at each corner and continues after it
bool Scenery::addStrip(Words& words)
{
    const std::string name(words.next());
    const BGUI::Cell* const cell = find(name);
    if (!cell || line.empty())
        return false;

    const double beyond = overlap + cell->visualHeight * size / 8;
    layAlong(line, name, 0, beyond, beyond);
    if (words.take("solid"))
        addWallsAlongLine(cell->visualHeight * size, ElementWall::everything);
    return true;
}

// Lays the picture end to end along a way, with its top `above` the way. The picture is cut at each corner
// and continues after it. In a hollow, a piece reaches so far `under` the next one and `over` the one
// before it, which closes the wedge between them; on a crest, as far as their tops need to meet. At a
// sharp corner it ends early instead, so that it does not stick out.
void Scenery::layAlong(const Outline& way, const std::string& name, double above, double under,
                       double over)
{
    const BGUI::Cell& cell = *find(name);
    const double width = cell.origWidth * size;
    const double below = (cell.origHeight / 2.0 - cell.cropOffsetY) * size - above;
    const auto cut = [&](double distance) { return pixelsOf(cell, distance / size); };

    const std::size_t last = way.size() - 1;
    const bool closed = way.front() == way.back();
    const auto beyondCorner = [&](std::size_t i, double inHollow) {
        if (!closed && (i == 0 || i == last))
            return 0.0;
        const Vector2d before = way[i] - way[i == 0 ? last - 1 : i - 1];
        const Vector2d after = way[i == last ? 1 : i + 1] - way[i];
        const double bend = std::remainder(after.getTheta() - before.getTheta(), 360);
        const double radians = bend * std::numbers::pi / 180, ahead = std::cos(radians);
        if (bend > 0)
            return inHollow * std::max(ahead, 0.0);
        const double onCrest = overlap * (2 * ahead - 1);
        return above > 0 ? std::max(onCrest, above * std::tan(-radians / 2)) : onCrest;
    };

    double used = 0; // how much of the current picture's width lies before the corner
    for (std::size_t i = 0; i + 1 < way.size(); ++i) {
        const Vector2d piece = way[i + 1] - way[i];
        const double length = piece.getR(), angle = piece.getTheta();
        const double from = -beyondCorner(i, over);
        const double to = length + beyondCorner(i + 1, under);
        for (double x = from < -used ? -used - width : -used; x < to; x += width)
            place(name, way[i] + turned({x + width / 2, below}, angle),
                  {.size = 1 + overlap / width, .turn = angle})
                ->setClip(cut(from - x), 0, cut(x + width - to), 0);
        used = std::fmod(used + length, width);
    }
}

// boulders CELL... [solid]
bool Scenery::addBoulders(Words& words)
{
    constexpr double besideNext = 0.6; // of a rock's width; they overlap
    constexpr double inwards = 0.25;   // of its height
    constexpr double footWidth = 0.9;  // of its width
    constexpr double smallest = 0.4;   // of its size, in a corner that is too narrow for any rock

    const std::vector<std::string> cells = readCells(words);
    const bool solid = words.take("solid");
    if (cells.empty() || line.empty())
        return false;

    const BGUI::Path path = pathThrough(line, true, false);
    const auto at = [&](double way) {
        const double part = way / path.getLength();
        return path.getPos(isLineClosed() ? part - std::floor(part) : std::clamp(part, 0.0, 1.0));
    };
    for (double way = 0, width; way < path.getLength(); way += besideNext * width) {
        const std::string& name = cells[draft.random() % cells.size()];
        const BGUI::Cell& cell = *find(name);
        Placing placing{.size = draft.between(0.75, 1.1)};
        const double leaning = draft.between(-8, 8);
        placing.flip = draft.between(0, 1) < 0.5;
        placing.solid = solid;

        // The foot of a rock's picture fades out. So it always points into the solid, also under a roof,
        // and a rock that is too large for its place shrinks until its foot no longer leaves the line.
        Vector2d pos;
        const auto holdsFoot = [&](double side) {
            const Vector2d corner(side * footWidth / 2 * cell.visualWidth, cell.visualHeight / 2.0);
            return holds(line, pos + turned(corner * placing.size * size, placing.turn));
        };
        for (;; placing.size *= 0.9) {
            // A rock lies on the straight line between its two sides, so that it also fits on a corner.
            width = cell.visualWidth * placing.size * size;
            const Vector2d from = at(way - besideNext * width / 2);
            const Vector2d to = at(way + besideNext * width / 2);
            const double angle = (to - from).getTheta();
            placing.turn = angle + leaning;
            pos = (from + to) / 2 +
                  turned({0, inwards * cell.visualHeight * placing.size * size}, angle);
            if (!isLineClosed() || placing.size < smallest || (holdsFoot(-1) && holdsFoot(1)))
                break;
        }
        place(name, pos, placing);
    }
    return true;
}

// wall [players|edge]
bool Scenery::addWall(Words& words)
{
    constexpr double thickness = 60; // along an open line

    const int type = words.take("players") ? ElementWall::gooOnly
                     : words.take("edge")  ? ElementWall::edge
                                           : ElementWall::everything;
    if (isLineClosed())
        for (const Outline& piece : convexPieces(line))
            draft.addWall(piece, type);
    else
        addWallsAlongLine(thickness, type);
    return !line.empty();
}

void Scenery::addWallsAlongLine(double thickness, int type)
{
    for (std::size_t i = 0; i + 1 < line.size(); ++i) {
        const Vector2d from = line[i], to = line[i + 1];
        const Vector2d inwards = turned({0, thickness}, (to - from).getTheta());
        draft.addWall({from, to, to + inwards, from + inwards}, type);
    }
}

}
