#include "datamaker/world/LevelBuilder.h"

#include "datamaker/Problems.h"
#include "graphics/images/ImageMap.h"
#include "graphics/images/ImageMaps.h"
#include "world/elements/ElementDecoration.h"
#include "world/elements/ElementGooStart.h"
#include "world/elements/ElementWall.h"
#include "world/elements/ElementWater.h"
#include "world/physics/ShapeDefConPoly.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <numbers>

namespace datamaker {

using BGUI::Vector2d;

namespace {

constexpr double wallThickness = 200; // of solid ground and of the level's edges
constexpr double rootDepth = 16;      // of what stands in the ground, in picture pixels
constexpr double mostRootDepth = 30;  // of many things, which don't stand in line
constexpr double mostLeaning = 20;    // degrees
constexpr double overlap = 2;         // of neighbouring tiles, so that no gap shines through
constexpr double waves = 8;           // of a ground's surface, in picture pixels
constexpr double secondRow = 80;      // of rocks: how much deeper it lies, in picture pixels
constexpr double rockDepth = 30;      // from where on rocks hide the filling
constexpr double wallLength = 128;    // of a solid ground's pieces
constexpr double footWidth = 40;      // to both sides, of what stands on a ground
constexpr double goodFall = 5;        // of that ground
constexpr double placeStep = 20;      // between places that are compared
constexpr double fillSize = 2;        // of what fills a ground: large and calm
constexpr double columnWidth = 40;    // of a ground's filling, in picture pixels
constexpr double columnSlope = 25;    // within one column

bool readBox(Words& words, WorldBox& box)
{
    return words.readNumber(box.left) && words.readNumber(box.top) && words.readNumber(box.right) &&
           words.readNumber(box.bottom);
}

Vector2d turned(Vector2d v, double degrees)
{
    v.rotatePoint(degrees);
    return v;
}

// A drawing with more pixels than units is sharper, but no larger.
BGUI::Cell inArtUnits(const BGUI::Cell& cell)
{
    const auto units = [&cell](int pixels) { return int(std::lround(pixels / cell.scaleFromRaw)); };
    return {0,
            0,
            units(cell.visualWidth),
            units(cell.visualHeight),
            units(cell.cropOffsetX),
            units(cell.cropOffsetY),
            units(cell.origWidth),
            units(cell.origHeight),
            1};
}

}

const LevelBuilder::Command LevelBuilder::commands[] = {
    {"edges", &LevelBuilder::setEdges, false}, {"growth", &LevelBuilder::setGrowth, false},
    {"layer", &LevelBuilder::addLayer, false}, {"colour", &LevelBuilder::setColour},
    {"size", &LevelBuilder::setSize},          {"pass", &LevelBuilder::addPass},
    {"water", &LevelBuilder::addWater},        {"border", &LevelBuilder::addBorder},
    {"start", &LevelBuilder::addStart},        {"ground", &LevelBuilder::setGround},
    {"cover", &LevelBuilder::addCover},        {"rocks", &LevelBuilder::addRocks},
    {"area", &LevelBuilder::addArea},          {"many", &LevelBuilder::addMany},
};

void LevelBuilder::add(const Line& line)
{
    linePlace = line.place;
    const std::size_t knownProblems = problems.lines().size();
    Words words(line);
    const std::string name(words.next());
    const auto* command = std::ranges::find(commands, name, &Command::name);
    const bool isCell = command == std::end(commands);
    const bool isInPlace = frontLayer() >= 0 || !(isCell || command->needsLayer);
    const bool understood =
        isInPlace && (isCell ? addObject(name, words) : (this->*command->run)(words));
    if ((!understood || !words.atEnd()) && problems.lines().size() == knownProblems)
        problems.add(linePlace, notUnderstood);
}

// edges LEFT TOP RIGHT BOTTOM
bool LevelBuilder::setEdges(Words& words)
{
    return readBox(words, level.edges);
}

bool LevelBuilder::setGrowth(Words& words)
{
    return words.readNumber(level.growthRate);
}

// colour RRGGBB [OPACITY]
bool LevelBuilder::setColour(Words& words)
{
    const std::string hex(words.next());
    colour = BGUI::Colour(hex);
    double opacity = 1;
    words.readNumber(opacity);
    colour.a = float(opacity);
    return hex.size() == 6;
}

bool LevelBuilder::setSize(Words& words)
{
    return words.readNumber(size) && size > 0;
}

// layer NAME PARALLAX [horizon]
bool LevelBuilder::addLayer(Words& words)
{
    Layer& layer = level.getElementEngine()->addLayer();
    layer.setName(std::string(words.next()));
    colour = {};
    size = 1;

    double parallax = 1;
    if (!words.readNumber(parallax))
        return false;
    const bool onHorizon = words.take("horizon");
    layer.setParallax(parallax, onHorizon ? 1 : parallax); // the horizon moves with the surface
    layer.setHorizonLocked(onHorizon);
    return true;
}

// What the game draws over the layers so far: the far water, the back water, the front water, or the
// creatures that scripts bring.
bool LevelBuilder::addPass(Words& words)
{
    struct Pass {
        std::string_view name;
        void (Level::*setLayer)(int);
    };
    static constexpr Pass passes[] = {
        {"farwater", &Level::setDrawFarBackWaterAfterLayer},
        {"backwater", &Level::setDrawBackWaterAfterLayer},
        {"frontwater", &Level::setDrawFrontWaterAfterLayer},
        {"creatures", &Level::setCharacterLayerNum},
    };
    const auto* pass = std::ranges::find(passes, words.next(), &Pass::name);
    if (pass == std::end(passes))
        return false;
    (level.*pass->setLayer)(frontLayer());
    return true;
}

// water TYPE [rays]: all below y 0, with the sky above it
bool LevelBuilder::addWater(Words& words)
{
    static constexpr std::string_view types[] = {"tropical", "temperate", "arctic"};
    const auto* type = std::ranges::find(types, words.next());
    if (type == std::end(types))
        return false;

    const auto water = make<ElementWater>({0, 0});
    water->setTopLeft({level.edges.left - wallThickness, 0});
    water->setBottomRight({level.edges.right + wallThickness, level.edges.bottom + wallThickness});
    water->setWaterType(int(type - types));
    water->setDrawSkyBackground(true);
    water->setSkyHeightWorld(-level.edges.top);
    water->setDrawWaterBackground(true);
    water->setWaterDepthWorld(level.edges.bottom);
    water->setDrawBackWater(true);
    water->setDrawFrontWater(true);
    water->setLightRay1(words.take("rays")); // they cover the screen about four times
    water->setDebrisVisible(0, false);       // leaves the near specks, which no haze hides
    water->setDebrisVisible(1, false);
    level.sideScroll = true;
    return true;
}

// border: walls around the level that keep the players in
bool LevelBuilder::addBorder(Words&)
{
    const auto [left, top, right, bottom] = level.edges;
    const auto add = [this](double x1, double y1, double x2, double y2) {
        addWall({{x1, y1}, {x2, y1}, {x2, y2}, {x1, y2}}, ElementWall::edge);
    };
    add(left - wallThickness, top - wallThickness, left, bottom + wallThickness);
    add(right, top - wallThickness, right + wallThickness, bottom + wallThickness);
    add(left, top - wallThickness, right, top);
    add(left, bottom, right, bottom + wallThickness);
    return true;
}

// start CREATURE X Y AREA [single] [first] [second]
bool LevelBuilder::addStart(Words& words)
{
    const std::string creature(words.next());
    Vector2d pos;
    double area = 0;
    if (!words.readNumber(pos.x) || !words.readNumber(pos.y) || !words.readNumber(area))
        return false;

    const auto start = make<ElementGooStart>(pos);
    start->setArea(area);
    int type = 0;
    while (ElementGooStart::convertEntityType(type) != creature)
        if (ElementGooStart::convertEntityType(type++) == "none")
            return false;
    start->setEntityTypeIndex(type);

    start->setSinglePlayer(words.take("single"));
    start->setMultiPlayer1(words.take("first"));
    start->setMultiPlayer2(words.take("second"));
    return true;
}

// ground X Y X Y...: where things stand that follow
bool LevelBuilder::setGround(Words& words)
{
    std::vector<Vector2d> points;
    while (!words.atEnd()) {
        Vector2d& point = points.emplace_back();
        if (!words.readNumber(point.x) || !words.readNumber(point.y))
            return false;
    }
    if (points.size() < 2 || !std::ranges::is_sorted(points, {}, &Vector2d::x))
        return false;
    ground = surface = Ground(points);
    return true;
}

// cover TOP FILL [solid]: the ground itself. It hides the feet of what stands there already.
bool LevelBuilder::addCover(Words& words)
{
    const std::string topName(words.next());
    const std::string fillName(words.next());
    const bool solid = words.take("solid");
    const BGUI::Cell* const top = find(topName);
    if (!top || !find(fillName) || ground.empty())
        return false;

    const double length = top->origWidth * size;
    const double depth = top->origHeight * size;
    fillGround(fillName, depth / 4);

    const double waterside = (top->cropOffsetY + waves) * size; // where the surface lies in it
    for (Vector2d from = ground.start(), to; from.x < ground.right(); from = to) {
        to = ground.along(from, length);
        const double slope = (to - from).getTheta();
        place(topName, (from + to) / 2 + turned({0, depth / 2 - waterside}, slope),
              {.size = 1 + overlap / length, .turn = slope});
    }
    if (solid)
        addGroundWalls();
    return true;
}

// rocks FILL CELL... [solid]: the ground as a heap of rocks. What follows stands on them.
bool LevelBuilder::addRocks(Words& words)
{
    const std::string fillName(words.next());
    std::vector<std::string> cells = readCells(words);
    const bool solid = words.take("solid");
    if (cells.empty() || !find(fillName) || ground.empty())
        return false;

    fillGround(fillName, rockDepth * size);

    // The second row lies deeper, in front of the gaps between the rocks of the first.
    std::vector<Rock> rocks;
    addRow(cells, 0, rocks);
    addRow(cells, secondRow * size, rocks);

    // Each hides the feet of those above it.
    std::ranges::stable_sort(rocks, {}, [](const Rock& rock) { return rock.pos.y; });
    for (Rock& rock : rocks) {
        rock.placing.solid = solid;
        place(rock.cell, rock.pos, rock.placing);
    }
    if (solid)
        addGroundWalls();
    return true;
}

// Rocks side by side along the ground. Where it is steep they lie above each other instead, and turn
// their right side, which is whole, out of the reef.
void LevelBuilder::addRow(std::vector<std::string>& cells, double depth, std::vector<Rock>& rocks)
{
    constexpr double besideNext = 0.7; // of a rock's width; they overlap
    constexpr double aboveNext = 0.45; // of its height
    constexpr double inReef = 0.2;     // of its width, where it is steep
    constexpr double leaning = 0.35;   // of the slope

    for (Vector2d from = ground.start(), to; from.x < ground.right(); from = to) {
        if (rocks.size() % cells.size() == 0)
            std::ranges::shuffle(cells, random);
        const std::string& name = cells[rocks.size() % cells.size()];
        const double rise = std::sin(ground.slopeAt(from.x) * std::numbers::pi / 180);
        const double steepness = std::abs(rise);
        Placing placing{
            .size = between(0.75, 1.1), .flip = rise > between(-0.3, 0.3), .bears = true};

        const BGUI::Cell& cell = *find(name);
        const double width = cell.visualWidth * placing.size * size;
        const double height = cell.visualHeight * placing.size * size;
        to = ground.along(from, std::lerp(besideNext * width, aboveNext * height, steepness));
        const double slope = (to - from).getTheta();
        placing.turn = slope * leaning + between(-5, 5);
        const Vector2d inwards = turned({0, depth + inReef * width * steepness}, slope);
        rocks.push_back({name, (from + to) / 2 + inwards, placing});
    }
}

// Fills what lies below the ground, from so deep under its surface: with narrow columns down to where
// whole pictures fit.
void LevelBuilder::fillGround(const std::string& name, double depth)
{
    const BGUI::Cell& cell = *find(name);
    const double width = cell.origWidth * size * fillSize;
    const double height = cell.origHeight * size * fillSize;
    const double bottom =
        std::max(ground.lowestBetween(ground.left(), ground.right()), level.edges.bottom) +
        wallThickness;

    for (double left = ground.left(), right; left < ground.right(); left = right) {
        right = std::min((std::floor(left / width + 0.001) + 1) * width, ground.right());
        const double whole =
            std::ceil((ground.lowestBetween(left, right) + depth) / height) * height;
        tile(name, left, whole, right, bottom, fillSize);

        for (double from = left, to; from < right; from = to) {
            to = from;
            do
                to = std::min(to + columnWidth * size, right);
            while (to < right &&
                   std::abs(ground.heightAt(to) - ground.heightAt(from)) < columnSlope * size);
            tile(name, from, ground.lowestBetween(from, to) + depth, to + columnWidth * size / 4,
                 whole, fillSize);
        }
    }
}

void LevelBuilder::addGroundWalls()
{
    const Vector2d down(0, wallThickness);
    for (Vector2d from = ground.start(), to; from.x < ground.right(); from = to) {
        to = ground.along(from, wallLength);
        addWall({from, to, to + down, from + down}, ElementWall::everything);
    }
}

// area CELL LEFT TOP RIGHT BOTTOM [solid]
bool LevelBuilder::addArea(Words& words)
{
    const std::string cell(words.next());
    WorldBox box;
    if (!readBox(words, box))
        return false;

    const auto [left, top, right, bottom] = box;
    tile(cell, left, top, right, bottom);
    if (words.take("solid"))
        addWall({{left, top}, {right, top}, {right, bottom}, {left, bottom}},
                ElementWall::everything);
    return true;
}

// Fills an area with pictures. They lie in one grid throughout the layer, so that areas side by side
// go on with the pattern; those at the rim are cut.
void LevelBuilder::tile(const std::string& name, double left, double top, double right,
                        double bottom, double larger)
{
    const BGUI::Cell* const cell = find(name);
    if (!cell || top >= bottom)
        return;

    const double scale = size * larger;
    const double width = cell->origWidth * scale;
    const double height = cell->origHeight * scale;
    const auto cut = [scale](double length) { return std::max(int(length / scale), 0); };
    for (double y = std::floor(top / height) * height; y < bottom; y += height)
        for (double x = std::floor(left / width) * width; x < right; x += width)
            place(name, {x + width / 2, y + height / 2}, {.size = larger + overlap / width})
                ->setClip(cut(left - x), cut(top - y), cut(x + width - right),
                          cut(y + height - bottom));
}

// many COUNT LEFT RIGHT CELL...: a clump on the ground, each a little different
bool LevelBuilder::addMany(Words& words)
{
    double count, left, right;
    if (!words.readNumber(count) || !words.readNumber(left) || !words.readNumber(right) ||
        ground.empty() || count < 1 || right <= left)
        return false;
    std::vector<std::string> cells = readCells(words);
    if (cells.empty())
        return false;

    // Each has an equal share of the ground and stands where that falls least at both sides. They come
    // from the middle outwards: small ones at the sides stand in front, a little lower.
    const double share = (right - left) / count;
    const auto fall = [&](double x) {
        return surface.lowestBetween(x - footWidth * size, x + footWidth * size) -
               surface.heightAt(x);
    };
    std::vector<double> places;
    for (double from = left; from + share / 2 < right; from += share) {
        double place = from + share * between(0.3, 0.7);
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
        // One by one through all cells, in an order that changes: no long rows of the same.
        const std::size_t next = i % cells.size();
        if (next == 0)
            std::ranges::shuffle(cells, random);
        stand(cells[next], places[i],
              std::lerp(rootDepth, mostRootDepth, double(i) / places.size()),
              {.size = between(0.9, 1.1) - 0.35 * fromMiddle(places[i]),
               .turn = between(-6, 6),
               .flip = between(0, 1) < 0.5});
    }
    return true;
}

// CELL X [Y] [size FACTOR] [turn DEGREES] [flip] [solid]; without Y it stands on the ground
bool LevelBuilder::addObject(const std::string& cell, Words& words)
{
    Vector2d pos;
    if (!find(cell) || !words.readNumber(pos.x))
        return false;
    const bool floats = words.readNumber(pos.y);
    Placing placing;
    while (!words.atEnd()) {
        const std::string_view property = words.next();
        if (property == "flip")
            placing.flip = true;
        else if (property == "solid")
            placing.solid = placing.bears = true;
        else if (!(property == "size" && words.readNumber(placing.size)) &&
                 !(property == "turn" && words.readNumber(placing.turn)))
            return false;
    }

    if (floats)
        place(cell, pos, placing);
    else if (!ground.empty())
        stand(cell, pos.x, rootDepth, placing);
    return floats || !ground.empty();
}

void LevelBuilder::stand(const std::string& name, double x, double sunk, const Placing& placing)
{
    const BGUI::Cell* const cell = find(name);
    if (!cell)
        return;

    // On a slope it leans out half as much, and stands deeper, so that no corner of its foot hangs in
    // the water.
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

std::shared_ptr<ElementDecoration> LevelBuilder::place(const std::string& name, const Vector2d& pos,
                                                       const Placing& placing)
{
    const double factor = placing.size * size;
    const auto picture = make<ElementDecoration>(pos);
    picture->setImageName(name);
    picture->setWidth(find(name)->origWidth * factor);
    picture->calcOtherVars();
    picture->setAngle(placing.flip ? -placing.turn : placing.turn); // a flip mirrors the turn too
    picture->setFlipX(placing.flip);
    picture->setColour(colour);

    if (placing.bears)
        for (const BGUI::Outline& corners : outlines(name, pos, placing)) {
            surface.raise(corners);
            if (placing.solid)
                addWall(corners, ElementWall::everything);
        }
    return picture;
}

// Around what is seen of a picture.
std::vector<BGUI::Outline> LevelBuilder::outlines(const std::string& name, const Vector2d& pos,
                                                  const Placing& placing)
{
    std::vector<BGUI::Outline> placed =
        silhouettes.outlinesOf(*BGUI::ImageMaps::instance().getPair(name));
    for (BGUI::Outline& corners : placed) {
        for (Vector2d& corner : corners) {
            corner.x *= placing.flip ? -1 : 1;
            corner = pos + turned(corner * placing.size * size, placing.turn);
        }
    }
    return placed;
}

std::vector<std::string> LevelBuilder::readCells(Words& words)
{
    std::vector<std::string> cells;
    while (!words.atEnd() && words.peek() != "solid")
        if (!find(cells.emplace_back(words.next())))
            return {};
    return cells;
}

double LevelBuilder::between(double low, double high)
{
    return std::uniform_real_distribution(low, high)(random);
}

void LevelBuilder::addWall(const BGUI::Outline& corners, int type)
{
    const auto [left, right] = std::ranges::minmax(corners, {}, &Vector2d::x);
    const auto [top, bottom] = std::ranges::minmax(corners, {}, &Vector2d::y);
    const Vector2d centre((left.x + right.x) / 2, (top.y + bottom.y) / 2);
    const double width = right.x - left.x;

    const auto outline = std::make_shared<ShapeDefConPoly>();
    for (const Vector2d& corner : corners)
        outline->addPoint((corner - centre) / width, true);

    const auto wall = make<ElementWall>(centre);
    wall->setWidth(width);
    wall->setHeight(bottom.y - top.y);
    wall->setWallType(type);
    wall->getShapeDefs()->getShapes().push_back(outline);
}

const BGUI::Cell* LevelBuilder::find(const std::string& name)
{
    const BGUI::ImageMaps& maps = BGUI::ImageMaps::instance();
    if (maps.pairExists(name)) {
        const BGUI::ImageMapCellPair& pair = *maps.getPair(name);
        return &cellsInUnits.try_emplace(name, inArtUnits(*pair.imageMap->getCell(pair.cell)))
                    .first->second;
    }
    problems.add(linePlace,
                 "there is no cell \"" + name + "\": mend the name or draw " + name + ".svg");
    return nullptr;
}

template <class Kind>
std::shared_ptr<Kind> LevelBuilder::make(const Vector2d& pos)
{
    ElementEngine& engine = *level.getElementEngine();
    const auto element = std::make_shared<Kind>();
    element->setPos(pos);
    element->setDrawPriority(engine.getLayer(frontLayer())->createNewFrontPriority());
    engine.addElement(element, frontLayer());
    return element;
}

}
