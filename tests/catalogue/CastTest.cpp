// Tests of the game's own data: every definition has what it needs to be seen, touched and heard.
// With MORVIMARINE_PICTURES set to a folder, they leave a page for each theme of pictures there.

#include "catalogue/Catalogue.h"
#include "catalogue/CatalogueFixture.h"
#include "effects/particles/AirBubbleEmitter.h"
#include "graphics/Shapes.h"
#include "graphics/SpriteToScreen.h"
#include "graphics/images/ImageMap.h"
#include "graphics/images/ImageMaps.h"
#include "graphics/skeleton/BoneAnimationsPlaying.h"
#include "graphics/text/Fonts.h"
#include "world/physics/ShapeDefs.h"

#include <gtest/gtest.h>

#include <list>
#include <numeric>

using BGUI::Vector2d;

namespace {

constexpr int pageWidth = 1600;
constexpr int pageHeight = 1200;

class Cast : public CatalogueFixture {
protected:
    Cast() : CatalogueFixture({pageWidth, pageHeight}) { buildCatalogue(defs); }
};

bool moves(const Skeleton& skeleton, int slot)
{
    std::vector<SkeletonBone*> bones;
    std::vector<ImageBoneLink*> links;
    skeleton.getBoneVector(bones);
    skeleton.getCellVector(links);
    return std::ranges::any_of(
               bones,
               [=](auto* bone) { return bone->getBoneAnimations()[slot].getNumFrames() > 1; }) ||
           std::ranges::any_of(
               links, [=](auto* link) { return link->animations[slot].getNumFrames() > 1; });
}

std::vector<std::string> bonesNeededBy(const ElementEntity& entity)
{
    std::vector<std::string> bones;
    if (entity.getEntityEyeball())
        bones.push_back("eyeball");
    if (entity.getBloodyMouth())
        bones.insert(bones.end(), {"jaw_blood_top_1", "jaw_blood_top_2", "jaw_blood_bottom_1",
                                   "jaw_blood_bottom_2"});
    if (const AirBubbleEmitter* const bubbles = entity.getAirBubbleEmitter())
        if (!bubbles->getEmitBoneName().empty())
            bones.push_back(bubbles->getEmitBoneName());
    return bones;
}

bool usesItsMouth(const ElementEntity& entity)
{
    return std::ranges::any_of(
        entity.getEntityReactions().getRules(ContactKind::mouth),
        [](const EntityReaction& rule) { return rule.effect > EntityReaction::slide; });
}

// Returns whether prey goes in where the mouth is drawn, if a picture of its own shows that.
bool eatsWhereItsMouthIs(const ElementEntity& entity)
{
    std::vector<ImageBoneLink*> links;
    if (entity.getSkeleton())
        entity.getSkeleton()->getCellVector(links);
    const auto mouth = std::ranges::find_if(
        links, [](const ImageBoneLink* link) { return link->cellName.ends_with("_mouth"); });
    if (mouth == links.end() || !(*mouth)->pair)
        return true;

    const BGUI::Cell& cell = *(*mouth)->pair->imageMap->getCell((*mouth)->pair->cell);
    const Vector2d corner(cell.cropOffsetX - cell.origWidth / 2.0,
                          cell.cropOffsetY - cell.origHeight / 2.0);
    const WorldBox shown = WorldBox::around(corner, 0).joinedWith(
        WorldBox::around(corner + Vector2d(cell.visualWidth, cell.visualHeight), 0));
    const double width = entity.getNaturalWidth() * cell.scaleFromRaw;
    return shown.overlaps(WorldBox::around(entity.getMouthEntryPos() * width, 0.08 * width));
}

// Returns the picture that lies before one that should hide it, or an empty text.
std::string findMisplacedPart(const std::shared_ptr<Skeleton>& skeleton)
{
    constexpr std::pair<const char*, const char*> order[] = {
        {"far", "body"},      {"far", "torso"},    {"mouth", "jaw"},
        {"rower", "hull"},    {"paddler", "hull"}, {"hull", "wheel"},
        {"tentacle", "body"}, {"thread", "bell"},  {"body", "shell"},
    };
    SkeletonState state(skeleton);
    std::vector<std::string> parts;
    for (const ImageBoneLinkState* link : state.getOrderedBoneLinks())
        parts.push_back(link->getLink().cellName);
    for (const auto& [behind, before] : order) {
        const auto isBefore = [=](const std::string& part) {
            return part.find(before) != part.npos;
        };
        for (auto part = std::ranges::find_if(parts, isBefore); part != parts.end(); ++part)
            if (part->find(behind) != part->npos)
                return *part;
    }
    return "";
}

BGUI::CellPairCounts cellsOf(const ElementEntity& entity)
{
    BGUI::CellPairCounts cells;
    entity.countPairUse(cells);
    return cells;
}

// Returns the names of what a definition lacks, or an empty text.
std::string missingIn(const ElementEntity& entity)
{
    std::string missing;
    const auto need = [&missing](bool isThere, const std::string& what) {
        missing += isThere ? "" : what + "; ";
    };
    need(!cellsOf(entity).empty(), "a look");
    need(!entity.getCollisionShapes().getShapes().empty(), "collision shapes");
    need(!entity.getHelperArrowShapes().getShapes().empty(), "an outline");
    if (entity.getEatenEntityIndex() >= 0) {
        need(!entity.getDisplayName().empty(), "a display name");
        need(entity.getEatenSound(), "a last word");
    }
    if (usesItsMouth(entity)) {
        need(!entity.getMouthShapes().getShapes().empty(), "a mouth shape");
        need(entity.getMouthEntryPos() != entity.getStomachPos(), "a throat");
        if (entity.getSwimBiteAnim() && entity.getDirectedTravel())
            need(entity.getMouthShapes().getEdges(0, false).front >
                     entity.getCollisionShapes().getEdges(0, false).front,
                 "a mouth that reaches its prey before the body pushes it away");
    }

    const Skeleton* const skeleton = entity.getSkeleton().get();
    for (const std::string& bone : bonesNeededBy(entity))
        need(skeleton && skeleton->getBone(bone), "the bone " + bone);
    need(eatsWhereItsMouthIs(entity), "a throat that begins at its mouth");
    need(findMisplacedPart(entity.getSkeleton()).empty(),
         findMisplacedPart(entity.getSkeleton()) + " further behind");
    if (const int slot = entity.getMoveAnimSlot(); skeleton)
        need(moves(*skeleton, slot), std::string("motion in ") + BoneAnimations::getAnimName(slot));
    return missing;
}

// One row of a page: an entity at two moments of its movement, the second with its mouth open; at
// rest under its shapes; and as small as it gets in play.
class Row {
public:
    static constexpr int width = pageWidth / 2;
    static constexpr int height = 200;
    static constexpr int perPage = 2 * pageHeight / height;

    Row(const ElementEntity& definition, int index)
        : entity(definition),
          corner(index % 2 * width, index / 2 * height),
          large(std::min(column - 10.0, (height - 20) / entity.getAspectRatio()))
    {
        screen.setToScreen();
        entity.initializeSkeletonState();
    }

    void draw()
    {
        BGUI::Font& font = *BGUI::Fonts::instance().getFont(BGUI::FontSlot::tiny);
        font.setColour(1, 1, 1, 1);
        font.drawStringFromLeft(entity.getName(), int(corner.x) + 4, int(corner.y) + 2);

        drawAt(column * 3 + 35, small / std::max(entity.getAspectRatio(), 1.0));
        drawAt(column * 2.5, large);
        drawShapes(entity.getCollisionShapes(), {1, 1, 1, 1});
        drawShapes(entity.getMouthShapes(), {1, 0.1, 0.1, 1});
        const Vector2d entry = entity.getMouthEntryWorldPos(), end = entity.getStomachWorldPos();
        BGUI::Shapes::instance().drawLine(&screen, entry.x, entry.y, end.x, end.y, 1, 1, 0, 1);
        for (const auto& shape : entity.getCollisionShapes().getShapes()) {
            const BGUI::Outline corners = shape->getCorners();
            const Vector2d middle = std::accumulate(corners.begin(), corners.end(), Vector2d()) /
                                    double(corners.size());
            for (const Vector2d& point : corners)
                pointsInShapes.push_back(entity.getPos() + (point * 0.7 + middle * 0.3) * large);
        }

        pose(0.25, false);
        drawAt(column * 0.5, large);
        pose(0.65, true);
        drawAt(column * 1.5, large);
    }

    ElementEntity entity;
    std::vector<Vector2d>
        pointsInShapes; // on the page: one near each corner of the collision shapes
    const Vector2d corner;
    const double large; // the width at which it is drawn

    static constexpr int column = 243;

private:
    static constexpr double small = 40;

    void pose(double moment, bool bites)
    {
        entity.setAnim(entity.getMoveAnimSlot(), 1, moment, true);
        if (BoneAnimationsPlaying* const playing = entity.getBoneAnimationsPlaying();
            playing && bites && entity.getSwimBiteAnim()) {
            playing->playOverrideAnim(AnimationSlot::mouthOpenWide, 1, true);
            playing->blendInOverride(0);
        }
        entity.updateSkeleton();
    }

    void drawAt(double x, double entityWidth)
    {
        entity.setPos(corner + Vector2d(x, height / 2 + 6));
        entity.setWidth(entityWidth);
        entity.calcOtherVars();
        entity.drawBase(screen);
    }

    void drawShapes(const ShapeDefs& shapes, const BGUI::Colour& colour) const
    {
        for (const auto& shape : shapes.getShapes())
            shape->draw(screen, entity.getPos(), 0, entity.getWidth(), false, colour, false);
    }

    SpriteToScreen screen;
};

// What one pose of an entity looks like on a page.
struct Figure {
    int width = 0;
    double wholeness = 0; // the share of its pixels that hang together
    double crumbs = 0;    // the share in about the colour of its crumbs
};

Figure measure(const host::Image& page, const Vector2d& corner, const BGUI::Colour& crumbs)
{
    constexpr int title = 18, columns = Row::column, rows = Row::height - title;
    const std::uint8_t* const water = &page.pixels[(page.width - 1) * std::size_t(4)];
    const auto at = [&](int place) {
        const int x = int(corner.x) + place % columns, y = int(corner.y) + title + place / columns;
        return &page.pixels[(std::size_t(y) * page.width + x) * 4];
    };

    std::vector<int> todo;
    std::vector<bool> isNew(columns * rows);
    int count = 0, coloured = 0, left = columns, right = 0;
    for (int place = 0; place < columns * rows; ++place) {
        const std::uint8_t* const pixel = at(place);
        isNew[place] = !std::equal(pixel, pixel + 3, water);
        if (!isNew[place])
            continue;
        ++count;
        left = std::min(left, place % columns);
        right = std::max(right, place % columns + 1);
        coloured += std::abs(pixel[0] - 255 * crumbs.r) < 60 &&
                    std::abs(pixel[1] - 255 * crumbs.g) < 60 &&
                    std::abs(pixel[2] - 255 * crumbs.b) < 60;
    }

    int largestPiece = 0;
    for (int start = 0; start < columns * rows; ++start) {
        int piece = 0;
        const auto visit = [&](int place) {
            if (place < 0 || place >= columns * rows || !isNew[place])
                return;
            isNew[place] = false;
            todo.push_back(place);
            ++piece;
        };
        visit(start);
        while (!todo.empty()) {
            const int place = todo.back();
            todo.pop_back();
            for (const int step : {-1, 1, -columns, columns})
                visit(place + step);
        }
        largestPiece = std::max(largestPiece, piece);
    }
    return {right - left, double(largestPiece) / count, double(coloured) / count};
}

}

TEST_F(Cast, EveryDefinitionHasAllThatItNames)
{
    // The registries log every unknown skeleton, cell, sound and text that is asked for.
    for (const support::LogCapture::Line& line : log.lines)
        EXPECT_LT(line.priority, host::LogPriority::warning) << line.tag << ": " << line.text;

    ASSERT_FALSE(defs.getDefs().empty());
    for (const auto& [name, definition] : defs.getDefs())
        EXPECT_EQ(missingIn(*definition), "") << name;
}

TEST_F(Cast, ShapesLieOnThePictures)
{
    Options::instance().setGameWidth(pageWidth);
    Options::instance().setGameHeight(pageHeight);

    // The bases, by the sheet of their pictures; a full page goes on as "NAME+".
    std::map<std::string, std::vector<ElementEntity*>> pages;
    for (const auto& [name, definition] : defs.getDefs()) {
        const BGUI::CellPairCounts cells = cellsOf(*definition);
        if (definition->getUseOthersInterVars() || cells.empty())
            continue;
        std::string page = "cast_" + cells.begin()->first->imageMap->getFilename();
        while (pages[page].size() == Row::perPage)
            page += "+";
        pages[page].push_back(definition.get());
        definition->setNeededImages();
    }
    BGUI::ImageMaps::instance().loadUnloadNeeded();
    defs.initializeWavyImages();

    for (const auto& [page, members] : pages) {
        std::list<Row> rows;
        for (const ElementEntity* member : members)
            rows.emplace_back(*member, int(rows.size()));
        support::drawFrame(toolkit.headless, [&] {
            BGUI::Shapes::instance().drawFillRect(nullptr, 0, 0, pageWidth, pageHeight, 0.2, 0.6,
                                                  0.8, 1);
            for (Row& row : rows)
                row.draw();
        });
        toolkit.headless.keepPicture(page);

        const support::Pixel water = toolkit.headless.pixel(pageWidth - 1, 0);
        const auto isOnPicture = [&](const Vector2d& point) {
            return toolkit.headless.pixel(int(point.x), int(point.y)) != water;
        };
        for (const Row& row : rows) {
            SCOPED_TRACE(row.entity.getName());
            EXPECT_GT(std::ranges::count_if(row.pointsInShapes, isOnPicture),
                      std::ssize(row.pointsInShapes) / 2);
            for (const int pose : {0, 1}) {
                const Figure figure =
                    measure(toolkit.headless.frame(), row.corner + Vector2d(pose * Row::column, 0),
                            row.entity.getFinalEffectColour());
                EXPECT_GT(figure.width, 0.5 * row.large);
                EXPECT_LT(figure.width, 1.03 * row.large) << "sticks out of its own size";
                EXPECT_GT(figure.wholeness, 0.95) << "a part has come off";
                EXPECT_GT(figure.crumbs, 0.02) << "its crumbs have another colour";
            }
        }
    }
}
