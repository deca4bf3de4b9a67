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
#include <set>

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

bool opensItsMouth(const ElementEntity& entity)
{
    std::vector<ImageBoneLink*> links;
    if (entity.getSwimBiteAnim() && entity.getSkeleton())
        entity.getSkeleton()->getCellVector(links);
    return std::ranges::any_of(
        links, [](const ImageBoneLink* link) { return link->cellName.ends_with("_mouth"); });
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
    const std::string misplaced = findMisplacedPart(entity.getSkeleton());
    need(misplaced.empty(), misplaced + " behind the part that hides it");
    if (const int slot = entity.getMoveAnimSlot(); skeleton) {
        need(entity.getColour() == BGUI::Colour(), "a white tint, which keeps its colours");
        need(moves(*skeleton, slot), std::string("motion in ") + BoneAnimations::getAnimName(slot));
        need(slot != AnimationSlot::idle || entity.getStaticBody() ||
                 entity.getUseOthersInterVars(),
             "an animation for moving, or a static body");
    }
    const bool swims = skeleton && entity.getSwimBiteAnim() && !entity.isPlayer();
    need(!swims || entity.getDirectedTravel() || entity.getName().starts_with("jellyfish"),
         "directedTravel, so that it swims head first");
    const bool hasABack = !entity.getName().starts_with("plankton");
    need(entity.getSidescrollAnimation() || !entity.getDirectedTravel() || !hasABack,
         "sideView, so that it doesn't swim to the left on its back");
    return missing;
}

// One row of a page: an entity that moves, with its mouth closed and open, or at two moments if it has
// no mouth; at rest under its shapes; and as small as it gets in play.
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
            for (std::size_t i = 0; i < corners.size(); ++i) {
                const Vector2d& next = corners[(i + 1) % corners.size()];
                for (const Vector2d& point : {corners[i], (corners[i] + next) / 2})
                    pointsInShapes.push_back((point * 0.9 + middle * 0.1) * large);
            }
        }

        pose(0.25, false);
        drawAt(column * 0.5, large);
        pose(opensItsMouth(entity) ? 0.25 : 0.65, true);
        drawAt(column * 1.5, large);
    }

    // Returns the middle of one of its pictures on the page.
    Vector2d middleOf(int picture) const
    {
        return corner + Vector2d((picture + 0.5) * column, height / 2 + 6);
    }

    ElementEntity entity;
    std::vector<Vector2d> pointsInShapes; // near the corners and edges, from its middle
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

// Returns the middle of all that changes when the mouth opens, in widths from the middle of the entity.
Vector2d findMouth(support::HeadlessEngine& screen, const Row& row)
{
    Vector2d sum;
    int count = 0;
    for (int y = -Row::height / 2 + 20; y < Row::height / 2 - 6; ++y)
        for (int x = -Row::column / 2; x < Row::column / 2; ++x) {
            const Vector2d closed = row.middleOf(0) + Vector2d(x, y);
            const Vector2d open = row.middleOf(1) + Vector2d(x, y);
            if (screen.pixel(int(closed.x), int(closed.y)) ==
                screen.pixel(int(open.x), int(open.y)))
                continue;
            sum += Vector2d(x, y);
            ++count;
        }
    return sum / (std::max(count, 1) * row.large);
}

// What one pose of an entity looks like on a page.
struct Figure {
    int width = 0;
    int gaps = 0;      // columns and rows of pixels without a part of it, between others with one
    double crumbs = 0; // the share of its pixels in about the colour of its crumbs
    BGUI::Colour mean;
};

// Returns whether one colour is about as bright as the other, and not of the opposite hue.
bool areAlike(const BGUI::Colour& one, const BGUI::Colour& other)
{
    const auto greyOf = [](const BGUI::Colour& colour) {
        return (colour.r + colour.g + colour.b) / 3;
    };
    const float grey = greyOf(one), otherGrey = greyOf(other);
    const float likeness = (one.r - grey) * (other.r - otherGrey) +
                           (one.g - grey) * (other.g - otherGrey) +
                           (one.b - grey) * (other.b - otherGrey);
    return std::abs(grey - otherGrey) < 0.5 && likeness > -0.015;
}

Figure measure(const host::Image& page, const Vector2d& corner, const BGUI::Colour& crumbs)
{
    constexpr int title = 18;
    const std::uint8_t* const water = &page.pixels[(page.width - 1) * std::size_t(4)];
    std::set<int> columns, rows;
    int count = 0, coloured = 0;
    std::array<float, 3> sum = {};
    for (int y = int(corner.y) + title; y < int(corner.y) + Row::height; ++y)
        for (int x = int(corner.x); x < int(corner.x) + Row::column; ++x) {
            const std::uint8_t* const pixel = &page.pixels[(std::size_t(y) * page.width + x) * 4];
            if (std::equal(pixel, pixel + 3, water))
                continue;
            columns.insert(x);
            rows.insert(y);
            ++count;
            for (const int channel : {0, 1, 2})
                sum[channel] += float(pixel[channel]) / 255;
            coloured += std::hypot(pixel[0] - 255 * crumbs.r, pixel[1] - 255 * crumbs.g,
                                   pixel[2] - 255 * crumbs.b) < 66;
        }
    if (count == 0)
        return {};
    const int width = *columns.rbegin() - *columns.begin() + 1;
    const int height = *rows.rbegin() - *rows.begin() + 1;
    return {width,
            width - int(columns.size()) + height - int(rows.size()),
            double(coloured) / count,
            {sum[0] / float(count), sum[1] / float(count), sum[2] / float(count), 1}};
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

TEST_F(Cast, PicturesAreWholeFaceAheadAndFitTheirShapes)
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
            const auto countFits = [&](int x, int y) {
                return std::ranges::count_if(row.pointsInShapes, [&](const Vector2d& point) {
                    return isOnPicture(row.middleOf(2) + Vector2d(x * point.x, y * point.y));
                });
            };
            EXPECT_GT(countFits(1, 1), 0.4 * std::ssize(row.pointsInShapes));
            if (!row.entity.getWavyImage()) { // plants sway to both sides
                EXPECT_LE(countFits(-1, 1), countFits(1, 1) + 1)
                    << "faces backwards, or its shapes do";
            }
            EXPECT_LE(countFits(1, -1), countFits(1, 1) + 1) << "is upside down, or its shapes are";
            for (const int pose : {0, 1}) {
                const Figure figure =
                    measure(toolkit.headless.frame(), row.corner + Vector2d(pose * Row::column, 0),
                            row.entity.getFinalEffectColour());
                EXPECT_GT(figure.width, 0.5 * row.large);
                EXPECT_LT(figure.width, 1.03 * row.large) << "sticks out of its own size";
                EXPECT_EQ(figure.gaps, 0) << "a part has come off";
                EXPECT_GT(figure.crumbs, row.entity.getSkeleton() ? 0.05 : 0.02)
                    << "its crumbs have another colour; its row in src/catalogue/bases says which";
                EXPECT_TRUE(areAlike(row.entity.getFinalEffectColour(), figure.mean))
                    << "its crumbs only match its outline";
            }
            if (opensItsMouth(row.entity)) {
                const Vector2d mouth =
                    findMouth(toolkit.headless, row) - row.entity.getMouthEntryPos();
                EXPECT_LT(mouth.getR(), 0.15) << "eats elsewhere than at its mouth";
                EXPECT_GT(mouth.y, -0.03) << "is upside down: its lower jaw rises";
            }
        }
    }
}
