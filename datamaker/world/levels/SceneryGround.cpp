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

// Players see what lies beyond a level's edges while they move on to the next sub-level.
constexpr double beyondEnds = 1500; // how far a cover goes on beyond the ground's ends
constexpr double belowBottom = 600; // how far a filling reaches below the level

// These lengths are scaled with the layer's pictures, except `wallLength` and `placeStep`. A cover's picture
// has waves of its own, and nothing on the surface may hang above their troughs.
constexpr double waves = 16;       // from the top of a cover's picture down to the surface
constexpr double rockDepth = 30;   // from the surface of a heap of rocks down to the filling
constexpr double secondRow = 80;   // how much deeper the second row of rocks lies
constexpr double columnWidth = 40; // the least width of the columns that fill a ground
constexpr double columnSlope = 25; // the most that the surface rises or falls in one column
constexpr double wallLength = 128; // the length of the walls along a solid ground

// Each picture of a clump looks for a place where the ground is level to both sides.
constexpr double footWidth = 40;   // how far it looks to each side
constexpr double goodFall = 5;     // another place must be more level by this much to be taken
constexpr double placeStep = 20;   // the distance between the places that it compares
constexpr double outerSink = 14;   // how much deeper the outermost pictures stand in the ground
constexpr double mostLeaning = 20; // degrees

}

// ground X Y X Y...
bool Scenery::setGround(Words& words)
{
    std::vector<Vector2d> points;
    if (!readPoints(words, points))
        return false;
    if (!std::ranges::is_sorted(points, {}, &Vector2d::x))
        return words.refuse("needs its points from left to right");
    ground = surface = Ground(points);
    return true;
}

// hills TOP BOTTOM APART: tops and valleys by turns
bool Scenery::setHills(Words& words)
{
    double top, bottom, apart;
    if (!words.readNumber(top) || !words.readNumber(bottom) || !words.readNumber(apart) ||
        apart < 1)
        return false;

    const WorldBox box = visibleBox();
    std::vector<Vector2d> points;
    for (double x = box.left - draft.between(0.2, 1.5) * apart;
         points.empty() || points.back().x < box.right + Draft::wallThickness;
         x += apart * draft.between(0.6, 1.4)) {
        const double depth = points.size() % 2 ? draft.between(0, 0.5) : draft.between(0.6, 1);
        points.emplace_back(x, std::lerp(top, bottom, depth));
    }
    ground = surface = Ground(points);
    return true;
}

// cover TOP FILL [solid]: draws the ground, which hides the feet of what stands there already. It is not
// drawn inside a bank that rises above it.
bool Scenery::addCover(Words& words)
{
    const std::string topName(words.next());
    const std::string fillName(words.next());
    const bool solid = words.take("solid");
    const BGUI::Cell* const top = find(topName);
    if (!top || !find(fillName) || ground.empty())
        return false;

    // The picture is cut at bends. Its pebbles lie between such cuts, and its lower part fades into the
    // filling.
    const double betweenCuts = top->origWidth * size / 8;
    const double depth = top->origHeight * size;
    const auto drawGround = [&](const Ground& whole) {
        for (const Ground& part : whole.partsOutside(covered)) {
            fillBelow(part, fillName, depth / 8);
            layAlong(part.outline(betweenCuts), topName, waves * size, depth / 10, overlap);
        }
        covered.push_back(whole);
    };
    drawGround(ground);

    // It goes on level beyond its ends.
    const WorldBox box = visibleBox();
    const double left = ground.left(), right = ground.right();
    if (left <= box.left)
        drawGround(Ground({{left - beyondEnds, ground.heightAt(left)}, ground.start()}));
    if (right >= box.right)
        drawGround(Ground(
            {{right, ground.heightAt(right)}, {right + beyondEnds, ground.heightAt(right)}}));
    if (solid)
        addGroundWalls();
    return true;
}

// rocks FILL CELL... [solid]: draws the ground as a heap of rocks, on which later pictures stand
bool Scenery::addRocks(Words& words)
{
    const std::string fillName(words.next());
    std::vector<std::string> cells = readCells(words);
    const bool solid = words.take("solid");
    if (cells.empty() || !find(fillName) || ground.empty())
        return false;

    fillBelow(ground, fillName, rockDepth * size);

    // The second row lies deeper, in front of the gaps between the rocks of the first.
    std::vector<Rock> rocks;
    addRow(cells, 0, rocks);
    addRow(cells, secondRow * size, rocks);

    // A lower rock is drawn later, so that it hides the feet of the rocks above it.
    std::ranges::stable_sort(rocks, {}, [](const Rock& rock) { return rock.pos.y; });
    for (Rock& rock : rocks) {
        rock.placing.solid = solid;
        place(rock.cell, rock.pos, rock.placing);
    }
    if (solid)
        addGroundWalls();
    return true;
}

// Lays rocks side by side along the ground. Where the ground is steep they lie above each other instead,
// and are flipped so that the right side of their pictures, which is drawn whole, points outwards.
void Scenery::addRow(std::vector<std::string>& cells, double depth, std::vector<Rock>& rocks)
{
    constexpr double besideNext = 0.7; // of a rock's width; they overlap
    constexpr double aboveNext = 0.45; // of its height
    constexpr double inReef = 0.2;     // of its width that lies in the reef where that is steep
    constexpr double leaning = 0.35;   // the share of the slope by which a rock is turned
    constexpr double smallest = 0.3;   // of a rock's size, on the tip of a narrow heap

    for (Vector2d from = ground.start(), to; from.x < ground.right(); from = to) {
        if (rocks.size() % cells.size() == 0)
            std::ranges::shuffle(cells, draft.random);
        const std::string& name = cells[rocks.size() % cells.size()];
        const double rise = std::sin(ground.slopeAt(from.x) * std::numbers::pi / 180);
        const double steepness = std::abs(rise);
        Placing placing{.size = draft.between(0.75, 1.1),
                        .flip = rise > draft.between(-0.3, 0.3),
                        .bears = true};

        // The foot of a rock fades out, so none is wider than the heap is at its foot.
        const BGUI::Cell& cell = *find(name);
        const double full = cell.visualWidth * placing.size * size;
        const double foot = from.y + depth + cell.visualHeight * placing.size * size / 2;
        const double left = ground.sideAt(foot, from.x, -full);
        const double right = ground.sideAt(foot, from.x, full);
        placing.size *= std::clamp(0.85 * (right - left) / full, smallest, 1.0);

        const double width = cell.visualWidth * placing.size * size;
        const double height = cell.visualHeight * placing.size * size;
        to = ground.along(from, std::lerp(besideNext * width, aboveNext * height, steepness));
        if (to.x > ground.right())
            to = {ground.right(), ground.heightAt(ground.right())};
        const double slope = (to - from).getTheta();
        placing.turn = slope * leaning + draft.between(-5, 5);
        Vector2d pos = (from + to) / 2 + turned({0, depth + inReef * width * steepness}, slope);
        const double middle = (left + right) / 2;
        if (right - left < full)
            pos.x = std::clamp(pos.x, std::min(from.x, middle), std::max(from.x, middle));
        rocks.push_back({name, pos, placing});
    }
}

// Fills the space below a surface, beginning `depth` under it. Narrow columns follow the surface, and
// whole pictures fill the rest.
void Scenery::fillBelow(const Ground& above, const std::string& name, double depth)
{
    const BGUI::Cell& cell = *find(name);
    const double width = cell.origWidth * size * fillSize;
    const double height = cell.origHeight * size * fillSize;
    const double bottom =
        std::max(above.lowestBetween(above.left(), above.right()), visibleBox().bottom) +
        belowBottom;

    for (double left = above.left(), right; left < above.right(); left = right) {
        right = std::min((std::floor(left / width + 0.001) + 1) * width, above.right());
        const double whole =
            std::ceil((above.lowestBetween(left, right) + depth) / height) * height;
        tile(name, left, whole, right, bottom, fillSize);

        for (double from = left, to; from < right; from = to) {
            to = from;
            do
                to = std::min(to + columnWidth * size, right);
            while (to < right &&
                   std::abs(above.heightAt(to) - above.heightAt(from)) < columnSlope * size);
            tile(name, from, above.lowestBetween(from, to) + depth, to + overlap, whole, fillSize);
        }
    }
}

void Scenery::addGroundWalls()
{
    constexpr double under = 8; // how far a wall's ends lie below the surface

    // The ground goes on level beyond its ends.
    Outline corners = {ground.start() - Vector2d(wallLength, 0), ground.start()};
    while (corners.end()[-2].x < ground.right())
        corners.push_back(ground.along(corners.back(), wallLength));

    // Each wall goes on inside its neighbours. If they met in upright sides, these would push whoever is
    // pressed onto them sideways instead of out, and he would sink in.
    const auto endInside = [](const Vector2d& from, const Vector2d& corner, const Vector2d& next) {
        const Vector2d middle = (corner + next) / 2;
        const double slope = (corner.y - from.y) / (corner.x - from.x);
        const double straightOn = corner.y + slope * (middle.x - corner.x);
        return Vector2d(middle.x, std::max(middle.y, straightOn) + under);
    };

    // The walls reach down to the bottom, so that no creature is placed in a hollow below them.
    const double lowest = ground.lowestBetween(ground.left(), ground.right());
    const double bottom = std::max(lowest, draft.level.edges.bottom) + Draft::wallThickness;
    for (std::size_t i = 1; i + 2 < corners.size(); ++i) {
        const Vector2d &from = corners[i], &to = corners[i + 1];
        const Vector2d left = endInside(to, from, corners[i - 1]);
        const Vector2d right = endInside(from, to, corners[i + 2]);
        // The ends of a steep wall may lie still deeper.
        const double foot = std::max({bottom, left.y + under, right.y + under});
        draft.addWall({left, from, to, right, {right.x, foot}, {left.x, foot}},
                      ElementWall::everything);
    }
}

// many COUNT LEFT RIGHT CELL...: a clump of pictures on the ground, each a little different
bool Scenery::addMany(Words& words)
{
    double count, left, right;
    if (!words.readNumber(count) || !words.readNumber(left) || !words.readNumber(right) ||
        ground.empty() || count < 1)
        return false;
    if (right <= left)
        return words.refuse("needs a left smaller than its right");
    std::vector<std::string> cells = readCells(words);
    if (cells.empty())
        return false;

    addClump(count, left, right, cells);
    return true;
}

// clumps APART COUNT CELL...
bool Scenery::addClumps(Words& words)
{
    constexpr double widthOfEach = 55;

    double apart, count;
    if (!words.readNumber(apart) || !words.readNumber(count) || ground.empty() || apart < 1 ||
        count < 1)
        return false;
    std::vector<std::string> cells = readCells(words);
    if (cells.empty())
        return false;

    const double width = count * widthOfEach * size;
    for (double x = ground.left() + draft.between(0, apart / 2); x + width < ground.right();
         x += apart * draft.between(0.6, 1.4))
        addClump(count, x, x + width, cells);
    return true;
}

void Scenery::addClump(double count, double left, double right, std::vector<std::string>& cells)
{
    // Each picture has an equal share of the ground and stands where its share is most level. The
    // pictures are added from the middle outwards, so that the small ones at the sides stand in front.
    const double share = (right - left) / count;
    const auto fall = [&](double x) {
        return surface.lowestBetween(x - footWidth * size, x + footWidth * size) -
               surface.heightAt(x);
    };
    std::vector<double> places;
    for (double from = left; from + share / 2 < right; from += share) {
        double place = from + share * draft.between(0.3, 0.7);
        for (double x = from + share * 0.1; x < from + share * 0.9; x += placeStep)
            if (fall(x) < fall(place) - goodFall * size)
                place = x;
        places.push_back(place);
    }
    const auto fromMiddle = [&](double x) {
        return std::abs(2 * x - left - right) / (right - left);
    };
    std::ranges::sort(places, {}, fromMiddle);

    for (std::size_t i = 0; i < places.size(); ++i) {
        // Every cell is used once before the cells are shuffled and used again, so that the same
        // picture never stands in a long row.
        const std::size_t next = i % cells.size();
        if (next == 0)
            std::ranges::shuffle(cells, draft.random);
        stand(cells[next], places[i], sink + outerSink * double(i) / places.size(),
              {.size = draft.between(0.9, 1.1) - 0.35 * fromMiddle(places[i]),
               .turn = draft.between(-6, 6),
               .flip = draft.between(0, 1) < 0.5});
    }
}

void Scenery::stand(const std::string& name, double x, double sunk, const Placing& placing)
{
    const BGUI::Cell* const cell = find(name);
    if (!cell)
        return;

    // On a slope the picture is turned by half the slope. It also stands deeper, so that no corner of
    // its foot hangs in the water.
    const double factor = placing.size * size;
    const double reach = cell->visualWidth * factor / 4;
    const Vector2d slope(2 * reach, surface.heightAt(x + reach) - surface.heightAt(x - reach));
    const double foot = cell->cropOffsetY + cell->visualHeight - cell->origHeight / 2.0;
    Placing leaning = placing;
    leaning.turn += std::clamp(slope.getTheta() / 2, -mostLeaning, mostLeaning);
    place(name,
          Vector2d(x, surface.heightAt(x) + std::abs(slope.y) / 4) +
              turned({0, (sunk - foot) * factor}, leaning.turn),
          leaning);
}

}
