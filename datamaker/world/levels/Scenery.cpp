/*
 * Turns the lines of a sub-level into pictures on the current layer, with walls where a line asks
 * for them. A line is either a command or the name of a cell to place. Colour, size and sink are
 * state that holds for the lines after them until the next layer begins. Names are checked when a
 * line is read, and the code that places a picture relies on that. Pictures are measured in the
 * units of their drawing, and only clipping goes back to pixels.
 */
#include "datamaker/world/levels/Scenery.h"

#include "datamaker/world/levels/Plane.h"
#include "graphics/images/ImageMap.h"
#include "graphics/images/ImageMaps.h"
#include "graphics/sprites/AnimationDefs.h"
#include "world/elements/ElementDecoration.h"
#include "world/elements/ElementWall.h"

#include <cmath>

namespace datamaker {

using BGUI::Vector2d;

namespace {

// Returns the cell of that name, or the first cell of the animation of that name, or null.
const BGUI::ImageMapCellPair* pairOf(const std::string& name)
{
    // An animation comes before an image of the same name, as it does when the picture is placed.
    const auto animation = BGUI::AnimationDefs::get(name);
    if (animation && animation->getNumFrames() > 0)
        return animation->getFrame(0)->pair;
    const BGUI::ImageMaps& maps = BGUI::ImageMaps::instance();
    return maps.pairExists(name) ? maps.getPair(name) : nullptr;
}

// Converts a cell's measures from pixels to the units of its drawing. A drawing with more pixels than
// units is sharper, but not larger.
BGUI::Cell inArtUnits(const BGUI::Cell& cell)
{
    // At 2 pixels per unit, 300 pixels become 150 units. The scale stays in the cell, because
    // clipping needs it to convert back.
    const auto units = [&cell](int pixels) { return int(std::lround(pixels / cell.scaleFromRaw)); };
    return {0,
            0,
            units(cell.visualWidth),
            units(cell.visualHeight),
            units(cell.cropOffsetX),
            units(cell.cropOffsetY),
            units(cell.origWidth),
            units(cell.origHeight),
            cell.scaleFromRaw};
}

}

// Resets what holds for one layer only. The ground, the surface and the line stay, so a later
// layer can still use them.
void Scenery::beginLayer()
{
    colour = {};
    size = 1;
    sink = usualSink;
    covered.clear();
}

bool Scenery::read(const std::string& name, Words& words)
{
    static constexpr Command<Scenery> commands[] = {
        {"colour", &Scenery::setColour},     {"size", &Scenery::setSize},
        {"sink", &Scenery::setSink},         {"tiles", &Scenery::addTiles},
        {"sprinkle", &Scenery::addSprinkle}, {"ground", &Scenery::setGround},
        {"hills", &Scenery::setHills},       {"cover", &Scenery::addCover},
        {"rocks", &Scenery::addRocks},       {"many", &Scenery::addMany},
        {"clumps", &Scenery::addClumps},     {"line", &Scenery::setLine},
        {"fill", &Scenery::addFill},         {"strip", &Scenery::addStrip},
        {"boulders", &Scenery::addBoulders}, {"wall", &Scenery::addWall},
    };
    // Commands are looked up first, so a cell with the name of a command cannot be placed by its
    // name.
    const auto* const command = findNamed(commands, name);
    return command ? (this->*command->run)(words) : addObject(name, words);
}

// colour RRGGBB [OPACITY]
bool Scenery::setColour(Words& words)
{
    if (!readColour(words, colour))
        return false;
    double opacity = 1;
    // The result is ignored because the opacity may be left out.
    words.readNumber(opacity);
    colour.a = float(opacity);
    return true;
}

bool Scenery::setSize(Words& words)
{
    return words.readNumber(size) && size > 0;
}

// sink DEPTH
bool Scenery::setSink(Words& words)
{
    return words.readNumber(sink);
}

// tiles CELL LEFT TOP RIGHT BOTTOM [solid]
bool Scenery::addTiles(Words& words)
{
    const std::string cell(words.next());
    WorldBox box;
    if (!find(cell) || !readBox(words, box))
        return false;

    tile(cell, box.left, box.top, box.right, box.bottom);
    // One wall covers the whole rectangle, however many pictures fill it.
    if (words.take("solid"))
        draft.addWall(cornersOf(box), ElementWall::everything);
    return true;
}

// sprinkle APART TOP BOTTOM CELL...
bool Scenery::addSprinkle(Words& words)
{
    double apart, top, bottom;
    // The loop below advances by at least 0.6 times this distance, so zero or less would never
    // end.
    if (!words.readNumber(apart) || !words.readNumber(top) || !words.readNumber(bottom) ||
        apart < 1)
        return false;
    const std::vector<std::string> cells = readCells(words);
    if (cells.empty())
        return false;

    constexpr double smallest = 0.75, largest = 1.15;
    const WorldBox box = visibleBox();
    // The first picture is shifted by up to one distance, and the steps vary: with 100 they are 60
    // to 140.
    for (double x = box.left + draft.between(0, apart); x < box.right;
         x += apart * draft.between(0.6, 1.4)) {
        const Placing placing{.size = draft.between(smallest, largest),
                              .flip = draft.between(0, 1) < 0.5};
        const double middle = draft.between(top, bottom);
        const std::string& name = cells[draft.random() % cells.size()];
        // A larger picture has its foot where the smallest would have it, such as on the horizon.
        const double higher = (placing.size - smallest) * size * find(name)->origHeight / 2;
        place(name, {x, middle - higher}, placing);
    }
    return true;
}

// CELL X [Y] [size FACTOR] [turn DEGREES] [flip] [solid]; without Y it stands on the ground
bool Scenery::addObject(const std::string& cell, Words& words)
{
    Vector2d pos;
    if (!find(cell) || !words.readNumber(pos.x))
        return false;
    // Whether there is a second number decides between a fixed place and one on the ground.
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
        stand(cell, pos.x, sink, placing);
    // Without Y there must be a ground to stand on, or else the line is wrong.
    return floats || !ground.empty();
}

// Fills a rectangle with pictures and cuts off what lies outside. All pictures of a layer lie in one
// grid, so the pattern continues from one rectangle to the next.
void Scenery::tile(const std::string& name, double left, double top, double right, double bottom,
                   double larger)
{
    const BGUI::Cell* const cell = find(name);
    if (!cell || top >= bottom)
        return;

    const double scale = size * larger;
    const double width = cell->origWidth * scale;
    const double height = cell->origHeight * scale;
    // Converts a length in the level to pixels of the image. Tiles that do not stick out give
    // negative lengths, which become 0 and cut nothing.
    const auto cut = [&](double length) { return pixelsOf(*cell, length / scale); };
    for (double y = std::floor(top / height) * height; y < bottom; y += height)
        for (double x = std::floor(left / width) * width; x < right; x += width)
            place(name, {x + width / 2, y + height / 2}, {.size = larger + overlap / width})
                ->setClip(cut(left - x), cut(top - y), cut(x + width - right),
                          cut(y + height - bottom));
}

// Makes one picture with its middle at the position, and its walls if it has any. The name must
// have passed find() before, because the cell is used here without a check.
std::shared_ptr<ElementDecoration> Scenery::place(const std::string& name, const Vector2d& pos,
                                                  const Placing& placing)
{
    const double factor = placing.size * size;
    const auto picture = draft.make<ElementDecoration>(pos);
    if (BGUI::AnimationDefs::get(name))
        picture->setAnimationName(name);
    else
        picture->setImageName(name);
    picture->setWidth(find(name)->origWidth * factor);
    picture->calcOtherVars();
    picture->setAngle(placing.flip ? -placing.turn : placing.turn); // a flip mirrors the turn too
    picture->setFlipX(placing.flip);
    picture->setColour(colour);

    if (placing.bears || placing.solid)
        for (const BGUI::Outline& corners : outlines(name, pos, placing)) {
            // Raising the surface lets later pictures stand on this one, even if it gets no walls.
            if (placing.bears)
                surface.raise(corners);
            if (placing.solid)
                draft.addWall(corners, ElementWall::everything);
        }
    return picture;
}

// Returns the outlines of a picture's visible part at its place in the level.
std::vector<BGUI::Outline> Scenery::outlines(const std::string& name, const Vector2d& pos,
                                             const Placing& placing)
{
    std::vector<BGUI::Outline> placed = silhouettes.outlinesOf(*pairOf(name));
    for (BGUI::Outline& corners : placed) {
        for (Vector2d& corner : corners) {
            // The order matters: mirror, scale, turn, then move. As the mirroring comes first, the
            // turn needs no change of sign here, unlike the angle of the picture. Unturned, the
            // corner (10, 0) flipped at size 2 around (100, 50) lands at (80, 50).
            corner.x *= placing.flip ? -1 : 1;
            corner = pos + turned(corner * placing.size * size, placing.turn);
        }
    }
    return placed;
}

int Scenery::pixelsOf(const BGUI::Cell& cell, double units)
{
    // Reverses the conversion to units: 50 units at 2 pixels per unit are 100 pixels. Fractions
    // are cut off.
    return std::max(int(units * cell.scaleFromRaw), 0);
}

WorldBox Scenery::visibleBox() const
{
    constexpr Vector2d halfView(1200, 700); // half of the widest screen's view, zoomed out

    const Layer& layer = *draft.level.getElementEngine()->getLayer(draft.frontLayer());
    const double x = layer.getParallaxX(), y = layer.getParallaxY();
    // The camera's middle stays half a view inside the edges, and the layer moves by its parallax.
    // With a left edge of -3000 and a parallax of 0.5, the middle gets to -1800, which is -900 in
    // the layer, and the view begins at -2100. This is -1500 less 600, as computed here. Above a
    // parallax of 1 nothing is added.
    const Vector2d beyond(std::max(1 - x, 0.0) * halfView.x, std::max(1 - y, 0.0) * halfView.y);
    const WorldBox& edges = draft.level.edges;
    return {edges.left * x - beyond.x, edges.top * y - beyond.y, edges.right * x + beyond.x,
            edges.bottom * y + beyond.y};
}

const BGUI::Cell* Scenery::find(const std::string& name)
{
    if (const BGUI::ImageMapCellPair* pair = pairOf(name)) {
        // A map does not move its entries when others are added, so the pointers handed out
        // earlier stay valid.
        return &cellsInUnits.try_emplace(name, inArtUnits(*pair->imageMap->getCell(pair->cell)))
                    .first->second;
    }
    draft.fail("there is no word or cell \"" + name + "\": mend the name or draw " + name + ".svg");
    return nullptr;
}

std::vector<std::string> Scenery::readCells(Words& words)
{
    std::vector<std::string> cells;
    // The word "solid" is left unread, so that the caller can take it.
    while (!words.atEnd() && words.peek() != "solid")
        if (!find(cells.emplace_back(words.next())))
            return {};
    return cells;
}

}
