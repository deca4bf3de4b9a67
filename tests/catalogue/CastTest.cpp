// Tests of the game's own data: every definition has what it needs to be seen, touched and heard.
// With MORVIMARINE_PICTURES set to a folder, they leave pages with the whole cast there.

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
#include <map>
#include <numeric>

using BGUI::Vector2d;

namespace {

constexpr int pageWidth = 1600;
constexpr int pageHeight = 1200;

class Cast : public CatalogueFixture {
protected:
    // Each test constructs the fixture and so builds the catalogue anew. What is logged meanwhile
    // is what EveryDefinitionHasAllThatItNames looks at.
    Cast() : CatalogueFixture({pageWidth, pageHeight}) { buildCatalogue(defs); }
};

// A bone or a picture moves if it has more than one frame in the slot; a single frame is only a
// pose. The slot is used as an index without a check, so it has to be one of the animations.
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

// Lists only bones for features that the entity has. Bubbles with an empty bone name don't need
// one.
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

// Compares by order: the effects of a contact that need a mouth have to come after slide among the
// values of EntityReaction.
bool usesItsMouth(const ElementEntity& entity)
{
    return std::ranges::any_of(
        entity.getEntityReactions().getRules(ContactKind::mouth),
        [](const EntityReaction& rule) { return rule.effect > EntityReaction::slide; });
}

// Returns the names of the pictures of a skeleton, from back to front.
std::vector<std::string> partsOf(const std::shared_ptr<Skeleton>& skeleton)
{
    SkeletonState state(skeleton);
    std::vector<std::string> parts;
    for (const ImageBoneLinkState* link : state.getOrderedBoneLinks())
        parts.push_back(link->getLink().cellName);
    return parts;
}

// Both are needed: an animation for biting and a picture whose name ends in "_mouth". Without a
// skeleton the list stays empty and the answer is no. The second picture of a Row and
// findMouthError() depend on the same answer.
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
    // Collects instead of stopping at the first gap, so one run of the test names everything that
    // a definition lacks.
    const auto need = [&missing](bool isThere, const std::string& what) {
        missing += isThere ? "" : what + "; ";
    };
    need(!cellsOf(entity).empty(), "a look");
    need(!entity.getCollisionShapes().getShapes().empty(), "collision shapes");
    need(!entity.getHelperArrowShapes().getShapes().empty(), "an outline for crumbs to fly from");
    // A negative index frees a definition from having a name to show and a sound for being eaten.
    if (entity.getEatenEntityIndex() >= 0) {
        need(!entity.getDisplayName().empty(), "a display name");
        need(entity.getEatenSound(), "a sound for when it is eaten");
    }
    if (usesItsMouth(entity)) {
        need(!entity.getMouthShapes().getShapes().empty(), "a mouth shape");
        // With both at the same place, what is swallowed would have no path to move along.
        need(entity.getMouthEntryPos() != entity.getStomachPos(), "a way from mouth to stomach");
        if (entity.getSwimBiteAnim() && entity.getDirectedTravel())
            need(entity.getMouthShapes().getEdges(0, false).front >
                     entity.getCollisionShapes().getEdges(0, false).front,
                 "a mouth that reaches its prey before the body pushes it away");
    }

    const Skeleton* const skeleton = entity.getSkeleton().get();
    // If there is no skeleton, the check stops before getBone() and every needed bone is reported.
    for (const std::string& bone : bonesNeededBy(entity))
        need(skeleton && skeleton->getBone(bone), "the bone " + bone);
    // The slot is looked at only if there is a skeleton, so a definition without one doesn't have
    // to move.
    if (const int slot = entity.getMoveAnimSlot(); skeleton)
        need(moves(*skeleton, slot), std::string("motion in ") + BoneAnimations::getAnimName(slot));
    return missing;
}

// One row of a page: an entity that moves, with its mouth closed and open, or at two moments if it has
// no mouth; at rest under its shapes; and as small as it gets in play.
class Row {
public:
    static constexpr int width = pageWidth / 2;
    static constexpr int height = 200;
    // Two columns of 1200 / 200 = 6 rows, so 12 entities.
    static constexpr int perPage = 2 * pageHeight / height;

    // Even numbers go to the left half of the page, odd ones to the right: number 5 has its corner
    // at (800, 400). The large width is the greatest that fits both ways: with an aspect ratio
    // (height by width) of 1 it is 180, and with 0.5 it is 233, limited by the column.
    Row(const ElementEntity& definition, int index)
        : entity(definition),
          corner(index % 2 * width, index / 2 * height),
          large(std::min(column - 10.0, (height - 20) / entity.getAspectRatio()))
    {
        screen.setToScreen();
        entity.initializeSkeletonState();
    }

    // The order counts. The entity is first drawn at rest, before pose() changes it, and the large
    // picture comes after the small one, because the shapes and the line to the stomach are drawn
    // at its current place and width.
    void draw()
    {
        BGUI::Font& font = *BGUI::Fonts::instance().getFont(BGUI::FontSlot::tiny);
        font.setColour(1, 1, 1, 1);
        font.drawStringFromLeft(entity.getName(), int(corner.x) + 4, int(corner.y) + 2);

        // Makes the longer side 40 pixels: with an aspect ratio of 2 the width is 20 and the
        // height 40.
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
            // Shape corners are in widths of the entity. Each point is moved 30 percent of the way
            // to the middle of its shape, so a shape may stick out a little without failing: a
            // corner 0.5 from the middle is tested at 0.35.
            for (const Vector2d& point : corners)
                pointsInShapes.push_back(entity.getPos() + (point * 0.7 + middle * 0.3) * large);
        }

        pose(0.25, false);
        drawAt(column * 0.5, large);
        // When the mouth opens, the moment stays the same as in the first picture, so the two
        // differ only by the mouth, which findMouthError() needs. Without such a mouth, another
        // moment shows the motion.
        pose(opensItsMouth(entity) ? 0.25 : 0.65, true);
        drawAt(column * 1.5, large);
    }

    // Returns the middle of one of its pictures on the page.
    Vector2d middleOf(int picture) const
    {
        // Has to agree with where draw() and drawAt() put the pictures: 0 is at 0.5 columns, 1 at
        // 1.5 columns, each 6 pixels below the middle of the row.
        return corner + Vector2d((picture + 0.5) * column, height / 2 + 6);
    }

    // A copy, so posing and resizing leave the definition as it is. It has to be declared before
    // large, whose initial value uses its aspect ratio.
    ElementEntity entity;
    // On the page: one near each corner of the collision shapes.
    std::vector<Vector2d> pointsInShapes;
    const Vector2d corner;
    const double large; // the width at which it is drawn

    static constexpr int column = 243;

private:
    static constexpr double small = 40;

    // Puts the open mouth over the motion of the chosen moment, then updates the skeleton, so that
    // the next drawing shows both. Nothing here ends the override again, so the closed mouth has
    // to be posed first.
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

    // Place and width are set before calcOtherVars() and the drawing. They stay set afterwards,
    // which draw() uses for the shapes.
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

// What is seen of a definition on its page.
struct Figure {
    std::string name;
    double shapesOnPicture; // the share of the corners of its collision shapes
    bool isWhole;           // without a gap between its parts
    double crumbs;          // the share of its pixels in about the colour of its crumbs
    double mouthError;      // widths from where its mouth opens to where it eats
};

class CastPictures : public Cast {
protected:
    // Drawing takes some seconds, so the tests of one process share the results.
    const std::vector<Figure>& figures()
    {
        // Filled by the first test that asks, with the fixture of that test. Later tests have
        // other fixtures, so a Figure may hold only plain values and no pointer into the
        // definitions or the toolkit.
        static const std::vector<Figure> all = drawAll();
        EXPECT_FALSE(all.empty());
        return all;
    }

private:
    // Draws all bases, those with pictures from the same sheet side by side.
    std::vector<Figure> drawAll()
    {
        // With the game as large as the page, a position in a Row is also the pixel that is read
        // back.
        Options::instance().setGameWidth(pageWidth);
        Options::instance().setGameHeight(pageHeight);

        std::multimap<std::string, ElementEntity*> bySheet;
        for (const auto& [name, definition] : defs.getDefs()) {
            const BGUI::CellPairCounts cells = cellsOf(*definition);
            // The second condition also guards cells.begin() below, which an empty collection
            // doesn't have.
            if (definition->getUseOthersInterVars() || cells.empty())
                continue;
            bySheet.emplace(cells.begin()->first->imageMap->getFilename(), definition.get());
            // Only marks the pictures. They are loaded together after the loop, which has to
            // happen before the wavy images are made and before anything is drawn.
            definition->setNeededImages();
        }
        BGUI::ImageMaps::instance().loadUnloadNeeded();
        defs.initializeWavyImages();

        std::vector<Figure> drawn;
        // A list builds each row in place and never moves it, which suits the constant members of
        // Row.
        std::list<Row> page;
        for (const auto& [sheet, member] : bySheet) {
            page.emplace_back(*member, int(page.size()));
            // Draws when 12 rows are there or the last member has been added; without the second
            // condition a page that isn't full would be lost.
            if (page.size() == Row::perPage || member == bySheet.rbegin()->second) {
                drawPage(page, "cast" + std::to_string(drawn.size() / Row::perPage + 1));
                // The figures are measured on the pixels of the current frame, so this has to be
                // done before the next page is drawn. The page number above also counts on it:
                // with 12 figures stored, the next page is "cast2".
                for (const Row& row : page)
                    drawn.push_back({.name = row.entity.getName(),
                                     .shapesOnPicture = findShapesOnPicture(row),
                                     .isWhole = isWhole(row, 0) && isWhole(row, 1),
                                     .crumbs = findCrumbs(row),
                                     .mouthError = findMouthError(row)});
                page.clear();
            }
        }
        return drawn;
    }

    void drawPage(std::list<Row>& page, const std::string& name)
    {
        support::drawFrame(toolkit.headless, [&] {
            // The background comes first and in a single colour, since isOnPicture() takes
            // everything that differs from it for a picture.
            BGUI::Shapes::instance().drawFillRect(nullptr, 0, 0, pageWidth, pageHeight, 0.2, 0.6,
                                                  0.8, 1);
            for (Row& row : page)
                row.draw();
        });
        toolkit.headless.keepPicture(name);
    }

    double findShapesOnPicture(const Row& row)
    {
        const auto hits = std::ranges::count_if(
            row.pointsInShapes, [&](const Vector2d& point) { return isOnPicture(point); });
        // Without any points this is 0 / 0, which isn't greater than 0.5 either, so the test fails
        // for such a row.
        return double(hits) / double(row.pointsInShapes.size());
    }

    // Returns whether no column and no line of pixels between its ends is empty.
    bool isWhole(const Row& row, int picture)
    {
        std::string columns(Row::column, ' '), lines(Row::height, ' ');
        const Vector2d corner = row.middleOf(picture) - Vector2d(Row::column, Row::height) / 2;
        forEachPixelOf(row, picture, [&](const Vector2d& pos) {
            columns[int(pos.x - corner.x)] = lines[int(pos.y - corner.y)] = '#';
        });
        return std::ranges::all_of(std::array{columns, lines}, [](const std::string& filled) {
            // The first blank after the first mark has to lie behind the last mark. In "  ## # "
            // the blank is at 4 and the last mark at 5, so there is a gap. Without a blank, npos
            // is greater than any place; without a mark, both sides are npos and the picture
            // doesn't count as whole.
            return filled.find(' ', filled.find('#')) > filled.rfind('#');
        });
    }

    double findCrumbs(const Row& row)
    {
        const BGUI::Colour crumbs = row.entity.getFinalEffectColour();
        int count = 0, alike = 0;
        forEachPixelOf(row, 0, [&](const Vector2d& pos) {
            const support::Pixel colour = pixel(pos);
            ++count;
            // The distance between two colours, with red, green and blue from 0 to 255; below 80
            // they count as alike. The background isn't visited, so it doesn't lower the share.
            alike += std::hypot(colour[0] - 255 * crumbs.r, colour[1] - 255 * crumbs.g,
                                colour[2] - 255 * crumbs.b) < 80;
        });
        return double(alike) / std::max(count, 1);
    }

    // The mouth is in the middle of what differs between the pictures with it closed and open.
    double findMouthError(const Row& row)
    {
        // Without a mouth that opens, the two pictures show different moments, and their
        // difference would say nothing about a mouth.
        if (!opensItsMouth(row.entity))
            return 0;
        const Vector2d toOpen = row.middleOf(1) - row.middleOf(0);
        Vector2d sum;
        int count = 0;
        // Only pixels of the closed picture are compared, each with the one at the same place in
        // the open picture, a column further right.
        forEachPixelOf(row, 0, [&](const Vector2d& pos) {
            if (pixel(pos) != pixel(pos + toOpen)) {
                sum += pos - row.middleOf(0);
                ++count;
            }
        });
        // The average distance in pixels, divided by the drawn width, gives the same unit as
        // getMouthEntryPos(): 70 pixels at a width of 200 are 0.35. If nothing differs, the mouth
        // is taken to be in the middle.
        const Vector2d mouth = sum / (std::max(count, 1) * row.large);
        return (mouth - row.entity.getMouthEntryPos()).getR();
    }

    // Visits the pixels of one of its pictures, on the page.
    void forEachPixelOf(const Row& row, int picture, const auto& visit)
    {
        // Leaves out the top of the row, where the name is written and would be taken for a part
        // of the picture, and ends with the last line of the row, before the next one begins.
        for (int y = -Row::height / 2 + 20; y < Row::height / 2 - 6; ++y)
            for (int x = -Row::column / 2; x < Row::column / 2; ++x)
                if (const Vector2d pos = row.middleOf(picture) + Vector2d(x, y); isOnPicture(pos))
                    visit(pos);
    }

    bool isOnPicture(const Vector2d& pos)
    {
        // The top right pixel of the page serves as a sample of the background. The small picture
        // at the right is centred 36 pixels from the edge and at most 40 wide, so it doesn't reach
        // there.
        return pixel(pos) != toolkit.headless.pixel(pageWidth - 1, 0);
    }

    support::Pixel pixel(const Vector2d& pos)
    {
        return toolkit.headless.pixel(int(pos.x), int(pos.y));
    }
};

}

TEST_F(Cast, EveryDefinitionHasAllThatItNames)
{
    // The registries log every unknown skeleton, cell, sound and text that is asked for.
    for (const support::LogCapture::Line& line : log.lines)
        EXPECT_LT(line.priority, host::LogPriority::warning) << line.tag << ": " << line.text;
}

TEST_F(Cast, EveryDefinitionHasAllThatItNeeds)
{
    // Without any definitions the loop would pass without having tested anything.
    ASSERT_FALSE(defs.getDefs().empty());
    for (const auto& [name, definition] : defs.getDefs()) {
        const std::string missing = missingIn(*definition);
        EXPECT_TRUE(missing.empty()) << name << " lacks " << missing;
    }
}

TEST_F(Cast, FarLimbsRowersAndMouthsAreDrawnBehindWhatHidesThem)
{
    // In each pair, parts with the first word in their names have to be drawn before parts with
    // the second.
    constexpr std::pair<const char*, const char*> order[] = {
        {"far", "body"},     {"far", "torso"}, {"rower", "hull"},
        {"paddler", "hull"}, {"mouth", "jaw"}, {"body", "shell"},
    };
    const auto isNamed = [](const char* word) {
        return [=](const std::string& part) { return part.find(word) != part.npos; };
    };
    for (const auto& [name, definition] : defs.getDefs()) {
        const std::vector<std::string> parts = partsOf(definition->getSkeleton());
        for (const auto& [behind, before] : order) {
            // Parts are sorted from back to front, so from the first cover on, nothing may follow
            // that belongs behind it: "far_leg", "body" passes, "body", "far_leg" doesn't. Without
            // a cover the range is empty and passes. The cover itself is in the range, so no name
            // may contain both words.
            const auto cover = std::ranges::find_if(parts, isNamed(before));
            EXPECT_TRUE(std::none_of(cover, parts.end(), isNamed(behind)))
                << name << ": \"" << behind << "\" lies over \"" << before << '"';
        }
    }
}

TEST_F(CastPictures, ShapesLieOnThePictures)
{
    for (const Figure& figure : figures())
        EXPECT_GT(figure.shapesOnPicture, 0.5) << figure.name << " is touched beside its picture";
}

TEST_F(CastPictures, NobodyLosesAPartWhenItMoves)
{
    for (const Figure& figure : figures())
        EXPECT_TRUE(figure.isWhole) << figure.name << " comes apart";
}

TEST_F(CastPictures, EveryoneEatsWhereItsMouthOpens)
{
    // In widths of the entity. Those whose mouth doesn't open have an error of 0 and pass.
    for (const Figure& figure : figures())
        EXPECT_LT(figure.mouthError, 0.2) << figure.name << " eats beside its mouth";
}

TEST_F(CastPictures, CrumbsHaveAColourOfWhoWasEaten)
{
    // 2 percent of the pixels are enough, so the crumbs may have the colour of a small part.
    for (const Figure& figure : figures())
        EXPECT_GT(figure.crumbs, 0.02) << figure.name << " leaves crumbs of another colour";
}
