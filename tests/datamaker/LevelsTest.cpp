/*
 * Builds levels from short descriptions, loads them with the game's own classes and checks what
 * players would meet there. The fixture provides four pictures, three kinds of creatures and a
 * sub-level "reefa"; a test changes the description, calls one of the make functions, and looks at
 * the loaded level or at the one fault in `problems`. makeReef() and makeSea() expect a build
 * without faults and then load it, while make() only builds. The definitions of creatures and the
 * image maps are shared instances, so they are dropped or ended between uses. Three tests of
 * Ground need no files at all.
 */
#include "datamaker/GameDataFolder.h"

#include "datamaker/Makers.h"
#include "datamaker/world/levels/Ground.h"
#include "datamaker/world/levels/Plane.h"
#include "entities/ElementEntity.h"
#include "entities/EntityEmitter.h"
#include "entities/control/ControllerRecords.h"
#include "entities/definitions/ElementEntityDefs.h"
#include "graphics/images/ImageMaps.h"
#include "host/drawing/Image.h"
#include "support/AssetRoot.h"
#include "support/EndServices.h"
#include "world/DefinedAreaEngine.h"
#include "world/ElementEngine.h"
#include "world/Level.h"
#include "world/LevelServices.h"
#include "world/MultiLevel.h"
#include "world/PathEngine.h"
#include "world/elements/ElementDecoration.h"
#include "world/elements/ElementGooStart.h"
#include "world/elements/ElementPath.h"
#include "world/elements/ElementWall.h"
#include "world/physics/ShapeDefConPoly.h"

#include <algorithm>

namespace datamaker {
namespace {

const std::string madeLevels = "game/editabledirect/levels/";

const std::string reef = R"(# A reef.
edges   -500 -200 500 400
growth  0.2
layer   far 0.5 horizon
coral   -20 30 size 2 flip turn 90
pass    farwater
layer   near 1
water   arctic
ground  -500 100  0 200  500 100
cover   sand sand solid
coral   0
rock    100 50 solid
creatures
start   goldfish -200 20 300
until   5000
)";

// Cells of 64 x 64 pixels: "sand" is full, "rock" is a smaller square, "coral" lacks its lower half, and
// "arch" has a gate of 32 pixels in it.
class Levels : public GameDataFolder {
protected:
    Levels()
    {
        // write() starts in the source folder, so "../data" leads to the target folder, where the
        // picture maker would have put this map. Its cells must agree with the pixels painted
        // below. Coral is cut to 32 of its 64 rows, so its visible lower edge is the middle of the
        // whole picture.
        write("../data/game/built/graphics/imagemaps.xml", R"(<imagemaps>
            <imagemap name="all" width="256" height="64">
            <cell name="sand" x1="0" y1="0" x2="64" y2="64"/>
            <cell name="rock" x1="64" y1="0" x2="128" y2="64"/>
            <cell name="arch" x1="192" y1="0" x2="256" y2="64"/>
            <cell name="coral" x1="128" y1="0" x2="192" y2="32" cropoffsetx="0" cropoffsety="0"
                  origwidth="64" origheight="64"/></imagemap></imagemaps>)");
        // Four bytes for each pixel, all 255 at first. The loop then changes only the fourth, the
        // opacity.
        host::Image sheet{256, 64, 4, std::vector<std::uint8_t>(256 * 64 * 4, 255)};
        for (int i = 0; i < 256 * 64; ++i) {
            // The pixels follow each other row by row: number 300 has x = 44 and y = 1.
            const int x = i % 256, y = i / 256;
            // What remains of the rock is a square of 32 x 32 in the middle of its cell, from x =
            // 80 to 111 and y = 16 to 47.
            const bool aroundRock = x >= 64 && x < 128 && (x < 80 || x >= 112 || y < 16 || y >= 48);
            const bool inGate = x >= 208 && x < 240 && y >= 32;
            sheet.pixels[i * 4 + 3] = aroundRock || inGate ? 0 : 255;
        }
        host::savePng(sheet, (data / "game/built/graphics/all.png").string());

        write("levels/reef.txt", "length 0.3\nsublevels reefa\n");
        write("levels/sublevels/reefa.txt", reef);

        ElementEntity& goldfish = define("goldfish");
        // The goldfish is the player and eats what is smaller. Herrings do nothing to others, and
        // pikes hurt whomever they touch with their mouths, which makes them the biters of the
        // tests below.
        goldfish.setPlayer(true);
        goldfish.addEntityReactionAllEntities(Condition::smaller, EntityReaction::eat,
                                              ContactKind::mouth);
        define("herring");
        define("pike").addEntityReactionAllEntities(Condition::all, EntityReaction::damage,
                                                    ContactKind::mouth);
    }
    ~Levels() override
    {
        // The services are cleared before the definitions that they point to can go.
        levelServices = {};
        support::endServices();
    }

    // A square that steers, and is weightless in the water.
    static ElementEntity& define(const std::string& name)
    {
        // Corners are counted in widths from the middle. As the square fills its whole box, a
        // creature's width is the root of its area: 2500 makes it 50 wide.
        const auto square = std::make_shared<ShapeDefConPoly>();
        for (const BGUI::Vector2d& corner : cornersOf({-0.5, -0.5, 0.5, 0.5}))
            square->addPoint(corner, true);
        const auto entity = std::make_shared<ElementEntity>();
        entity->setName(name, true);
        entity->setAreaCoverage(1);
        entity->getCollisionShapes().getShapes().push_back(square);
        entity->setDirectedTravel(true);
        entity->addCenterGravBuoy(1000, 0);
        ElementEntityDefs::instance().addDef(entity);
        return *entity;
    }

    // Makes the sub-level "reefa" of these lines in open water, and loads it.
    const Level& makeSea(const std::string& lines)
    {
        // The water begins at y = 0 and reaches down to 1000, and y above the surface is negative.
        // The goldfish starts at 0 100, a place that tests of distance rely on. No "until" is
        // given, so the sub-level ends at the usual area.
        write("levels/sublevels/reefa.txt",
              "edges -2000 -500 2000 1000\ngrowth 0.1\ncreatures\nstart goldfish 0 100\n" + lines);
        return makeReef();
    }

    // Makes the sub-level "reefa" as it is described, and loads it.
    const Level& makeReef()
    {
        make();
        // Comparing the lists prints the faults if there are some, which none() would not.
        EXPECT_EQ(problems.lines(), std::vector<std::string>());
        // This ends the level of an earlier call, so a reference from makeReef() or makeSea()
        // holds only until the next one.
        played = std::make_unique<MultiLevel>(nullptr);
        played->setEditing(true);
        // ASSERT_TRUE returns without a value, which a function with a result can't do. The
        // exception fails the test instead.
        if (!played->load("reef"))
            throw std::runtime_error("the level does not load");
        return *played->getLevel(0);
    }

    // Makes and loads a journey through "reefa", which ends at the usual area, "reefb", which begins
    // where that one ended, and "reefc", which has a beginning of its own.
    void makeJourney()
    {
        // The later sub-levels and their list must be written first, since makeSea() at the end
        // writes "reefa" and builds them all together.
        write("levels/sublevels/reefb.txt", reef + "previous 70\n");
        write("levels/sublevels/reefc.txt", reef + "previous none\nuntil 2 specials\n");
        write("levels/reef.txt", "sublevels reefa reefb reefc\nspecials 3\nmusic calm\n");
        // The music named in the list has to be a function of this script, or the build would
        // report a fault.
        write("scripts/levelmusic.lua", "function calm() end\n");
        makeSea("");
    }

    static std::vector<ElementEntity::Pointer> castOf(const Level& level)
    {
        // Returns the creatures in the order in which they are drawn. The tests take this for the
        // order of their lines, so cast[0] comes from the first line that places one. Decorations
        // and walls are left out.
        Layer::Elements all;
        level.getElementEngine()->getAllElements(all);
        std::ranges::sort(all, {}, &Element::getDrawPriority);
        std::vector<ElementEntity::Pointer> cast;
        for (const auto& element : all)
            if (const auto entity = elementEntityOf(element))
                cast.push_back(entity);
        return cast;
    }

    void make()
    {
        // The next use reads the map of this test's folder, and not one kept from before.
        BGUI::ImageMaps::deleteInstance();
        problems = {};
        makeLevels(gamedata, data, problems);
        levelServices.entities = &ElementEntityDefs::instance();
    }

    // The last one of this type in a layer.
    template <class Kind>
    static const Kind& last(const Level& level, int layer, ElementType type, int fromBehind = 0)
    {
        // `fromBehind` counts back from the element drawn last: 0 is that one, 1 the one before
        // it. The layer must have more than `fromBehind` elements of the type, and `Kind` must be
        // the class that belongs to `type`, as the cast doesn't check it.
        Layer::Elements all;
        level.getElementEngine()->getLayer(layer)->getAllElements(all);
        std::erase_if(all, [&](const auto& element) { return element->getElementType() != type; });
        std::ranges::sort(all, {}, [](const auto& element) { return element->getDrawPriority(); });
        return static_cast<const Kind&>(*all[all.size() - 1 - fromBehind]);
    }

    // Whether a wall reaches here.
    static bool isSolid(const Level& level, const BGUI::Vector2d& point)
    {
        // This compares with the box around each wall, and not with its exact shape. A point
        // beside a slanted side may therefore count as solid.
        Layer::Elements all;
        level.getElementEngine()->getAllElements(all);
        return std::ranges::any_of(all, [&](const auto& element) {
            return element->getElementType() == ElementType::wall &&
                   element->getExtentX1() < point.x && element->getExtentX2() > point.x &&
                   element->getExtentY1() < point.y && element->getExtentY2() > point.y;
        });
    }

    const support::AssetRoot root{data.string()}; // the makers turn to their own data
    std::unique_ptr<MultiLevel> played;
};

TEST_F(Levels, areReadByTheGameAsDescribed)
{
    const Level& level = makeReef();
    EXPECT_EQ(level.triggerArea, 5000);
    // An area of 300 is the root of 300, or 17.32 pixels, wide. A length of 0.3 m then makes
    // 0.01732 m for each pixel.
    EXPECT_NEAR(level.getMeterPerPix(), 0.3 / std::sqrt(300), 1e-6)
        << "the player doesn't begin with the length of 0.3 m";
    EXPECT_EQ(level.edges.bottom, 400);
    EXPECT_EQ(level.growthRate, 0.2);
    // "pass farwater" stands after the pictures of the layer "far", which has the number 0.
    EXPECT_EQ(level.getDrawFarBackWaterAfterLayer(), 0);
    EXPECT_EQ(level.getElementEngine()->getLayer(level.getCharacterLayerNum())->getName(),
              "creatures");
    EXPECT_TRUE(level.getElementEngine()->getLayer(0)->getHorizonLocked());
}

TEST_F(Levels, showTheirPicturesAsDescribed)
{
    const Level& level = makeReef();
    const auto& distant = last<ElementDecoration>(level, 0, ElementType::decoration);
    EXPECT_EQ(distant.getWidth(), 2 * 64);
    EXPECT_EQ(distant.getAngle(), -90) << "the flip doesn't mirror its angle";
    EXPECT_TRUE(distant.getFlipX());

    // The rock is drawn last in this layer, so the coral is the one before it. Its visible part
    // ends at the middle of its picture, which puts its position close to the ground's height of
    // 200. If the whole picture stood there, its position would be 32 higher.
    const auto& coral = last<ElementDecoration>(level, 1, ElementType::decoration, 1);
    EXPECT_NEAR(coral.getPos().y, 200, 20) << "its visible part doesn't stand on the ground";
    EXPECT_GT(coral.getPos().y, 200);
}

TEST_F(Levels, haveWallsThatAreNoLargerThanTheirPictures)
{
    // The rock's cell is 64 pixels wide, but only 32 of them are visible, and the wall has to
    // follow those.
    const auto& aroundRock = last<ElementWall>(makeReef(), 1, ElementType::wall);
    EXPECT_NEAR(aroundRock.getPos().x, 100, 1);
    EXPECT_NEAR(aroundRock.getWidth(), 32, 2);
}

// The reef names a start for a goldfish only. A second player begins as its partner.
TEST_F(Levels, haveAStartForOnePlayerAndOneForThePartner)
{
    const auto& starts = makeReef().getGooStarts();
    ASSERT_EQ(starts.size(), 2u);
    for (const auto& start : starts) {
        EXPECT_EQ(start->getEntityTypeString(), start->getMultiPlayer2() ? "dolphin" : "goldfish");
        EXPECT_EQ(start->getSinglePlayer(), !start->getMultiPlayer2());
    }
}

TEST_F(Levels, haveWallsWherePicturesAreSeenAndThingsStandOnThem)
{
    // At four times its size, the arch covers x from -128 to 128 and y from -328 to -72. Its gate
    // is the part from x = -64 to 64 below y = -200. The three points checked for the arch lie in
    // its left post, above the gate and inside it.
    write("levels/sublevels/reefa.txt", R"(edges -500 -200 500 800
layer  near 1
arch   0 -200 size 4 solid
size   4
ground -500 400  500 400
rocks  sand rock solid
size   1
coral  0
start  shark 400 0
)");
    make();
    ASSERT_TRUE(problems.none()) << problems.lines()[0];
    // This hides the fixture's member of the same name. Unlike there, the level is loaded without
    // editing.
    MultiLevel played(nullptr);
    ASSERT_TRUE(played.load("reef"));
    const Level& level = *played.getLevel(0);

    EXPECT_TRUE(isSolid(level, {-100, -150}));
    EXPECT_TRUE(isSolid(level, {0, -250}));
    EXPECT_FALSE(isSolid(level, {0, -150})) << "the gate is closed";

    // The coral stands on the rocks, and its position is its visible lower edge, so it tells how
    // high the rocks reach. The ground's line alone would put it at about 400.
    const double foot = last<ElementDecoration>(level, 0, ElementType::decoration).getPos().y;
    EXPECT_LT(foot, 380) << "rocks don't rise above their ground";
    EXPECT_TRUE(isSolid(level, {0, foot}));
    EXPECT_FALSE(isSolid(level, {0, foot - 40}));
    // The lower edge is at 800, so this point tells whether the wall goes down all the way.
    EXPECT_TRUE(isSolid(level, {0, 790})) << "the ground is hollow";
}

// Whoever is pressed onto upright sides that meet at the surface sinks in between them.
TEST_F(Levels, letTheWallsOfTheGroundMeetBelowItsSurface)
{
    const Level& level = makeSea("ground -2000 300  -600 900  300 350  600 800  2000 700\n"
                                 "cover  sand sand solid\n");
    // The same points as in the description, to ask for the height of the surface at any place
    // between them.
    const Ground ground({{-2000, 300}, {-600, 900}, {300, 350}, {600, 800}, {2000, 700}});

    Layer::Elements walls;
    level.getElementEngine()->getAllElements(walls);
    std::erase_if(walls, [](const auto& e) { return e->getElementType() != ElementType::wall; });
    std::ranges::sort(walls, {}, [](const auto& wall) { return wall->getExtentX1(); });
    ASSERT_GT(walls.size(), 30u);
    // The walls are sorted by their left sides, so neighbours must overlap by more than 30.
    for (std::size_t i = 1; i < walls.size(); ++i)
        EXPECT_GT(walls[i - 1]->getExtentX2(), walls[i]->getExtentX1() + 30);

    for (const auto& element : walls) {
        const auto& wall = static_cast<const ElementWall&>(*element);
        for (const BGUI::Vector2d& corner : wall.getShapeDefs()->getShapes()[0]->getCorners()) {
            // Corners are counted in widths from the wall's middle, so they have to be multiplied
            // by its width first.
            const BGUI::Vector2d place = wall.getPos() + corner * wall.getWidth();
            // Corners at -0.5 or 0.5 belong to the upright ends, where two walls meet. These must
            // lie more than 5 below the surface, while others may reach up to 1 above it.
            const bool isEnd = std::abs(std::abs(corner.x) - 0.5) < 0.01;
            EXPECT_GT(place.y, ground.heightAt(place.x) + (isEnd ? 5 : -1)) << "at " << place.x;
        }
    }
}

TEST_F(Levels, keepFillingAndBouldersInsideTheirLine)
{
    // Both shapes have parts only 40 to 60 across, less than a rock's picture of 64 pixels.
    // Whatever is placed without regard to the outline sticks out there.
    struct Case {
        const char* name;
        BGUI::Outline corners;
    } const cases[] = {
        {"a ledge thinner than its boulders", cornersOf({0, 200, 600, 240})},
        {"a pillar under a cap",
         {{0, 200},
          {300, 200},
          {300, 260},
          {180, 260},
          {180, 600},
          {120, 600},
          {120, 260},
          {0, 260}}},
    };
    for (const auto& [name, corners] : cases) {
        SCOPED_TRACE(name);
        std::string points;
        for (const BGUI::Vector2d& corner : corners)
            points += std::to_string(corner.x) + " " + std::to_string(corner.y) + " ";
        const Level& level = makeSea("line " + points + "closed\nfill sand 12\nboulders rock\n");

        Layer::Elements all;
        level.getElementEngine()->getAllElements(all);
        int filled = 0, boulders = 0;
        for (const auto& element : all) {
            if (element->getElementType() != ElementType::decoration)
                continue;
            const auto& picture = static_cast<const ElementDecoration&>(*element);
            const double size = picture.getWidth();
            if (picture.getCellOrAnimation().getCellPairName() == "sand") {
                // Tiles overlap by a little, so not all of the rim stays free.
                const double pixel = size / 64, reach = size / 2 + 8;
                const WorldBox withRim = {picture.getClipLeft() * pixel - reach,
                                          picture.getClipTop() * pixel - reach,
                                          reach - picture.getClipRight() * pixel,
                                          reach - picture.getClipBottom() * pixel};
                for (const BGUI::Vector2d& corner : cornersOf(withRim))
                    EXPECT_TRUE(holds(corners, picture.getPos() + corner)) << "filling";
                ++filled;
            } else {
                // A flipped picture has its angle mirrored, so the sign is turned back before the
                // middle of its lower edge is worked out.
                const double turn = picture.getFlipX() ? -picture.getAngle() : picture.getAngle();
                EXPECT_TRUE(holds(corners, picture.getPos() + turned({0, size / 2}, turn)))
                    << "foot";
                ++boulders;
            }
        }
        // Without these, a level that has no filling or boulders would pass.
        EXPECT_GT(filled, 0);
        EXPECT_GT(boulders, 10);
    }
}

TEST_F(Levels, letNoStripStickOutAtASharpCorner)
{
    Layer::Elements all;
    makeSea("line 0 200 544 200 544 744 0 744 closed\nstrip sand\n")
        .getElementEngine()
        ->getAllElements(all);
    int pieces = 0;
    for (const auto& element : all) {
        if (element->getElementType() != ElementType::decoration)
            continue;
        const auto& piece = static_cast<const ElementDecoration&>(*element);
        const double size = piece.getWidth(), pixel = size / 64;
        // These are the two visible ends on the middle line of a piece. With a size of 64 and 20
        // clipped on the right, they are at -32 and 12, and are then turned with the piece.
        for (const double end :
             {piece.getClipLeft() * pixel - size / 2, size / 2 - piece.getClipRight() * pixel})
            EXPECT_TRUE(holds(cornersOf({0, 200, 544, 744}),
                              piece.getPos() + turned({end, 0}, piece.getAngle())));
        ++pieces;
    }
    EXPECT_GT(pieces, 30);
}

TEST_F(Levels, sprinkleLargeAndSmallPicturesOnOneLine)
{
    Layer::Elements all;
    makeSea("sprinkle 60 50 50 rock\n").getElementEngine()->getAllElements(all);
    std::vector<double> sizes, feet;
    for (const auto& element : all)
        if (element->getElementType() == ElementType::decoration) {
            sizes.push_back(static_cast<const ElementDecoration&>(*element).getWidth());
            // The position is the middle, so half the size leads down to the foot. Large rocks
            // have their middles higher up than small ones, yet all must share one foot line.
            feet.push_back(element->getPos().y + sizes.back() / 2);
        }
    ASSERT_GT(sizes.size(), 5u);
    EXPECT_GT(std::ranges::max(sizes), std::ranges::min(sizes) * 1.2);
    EXPECT_NEAR(std::ranges::max(feet), std::ranges::min(feet), 0.1);
}

// Such steps lead from one rock of a heap to the next, and from one wall of the ground to the next.
TEST(Ground, isFollowedDownACliffInEvenSteps)
{
    constexpr double apart = 110;
    // The part between 300 and 360 falls by 310, which is the cliff. Steps of equal width would be
    // far longer there than elsewhere.
    const Ground ground({{0, 0}, {300, 60}, {360, 370}, {600, 1030}});
    for (BGUI::Vector2d from = ground.start(), to; from.x < ground.right(); from = to) {
        to = ground.along(from, apart);
        EXPECT_NEAR(to.y, ground.heightAt(to.x), 0.1);
        // The straight distance between two steps is what stays equal, not the distance in x.
        EXPECT_NEAR((to - from).getR(), apart, 0.1);
        // The loop ends only by getting ahead, so a step that stands still must stop the test.
        ASSERT_GT(to.x, from.x);
    }
}

TEST(Ground, isDrawnWhereItsWallsAreHoweverGentleItIs)
{
    const Ground ground({{-3000, 940}, {-1000, 1000}, {1000, 940}, {1200, 700}, {4000, 760}});
    constexpr double unit = 32;
    const BGUI::Outline corners = ground.outline(unit);
    // Each side must be a multiple of 32 long. The remainder is taken to the nearest multiple, so
    // 95.95 gives -0.05 and passes like 96.05. The last side isn't checked, as it ends where the
    // ground does.
    for (std::size_t i = 2; i < corners.size(); ++i)
        EXPECT_NEAR(std::remainder((corners[i - 1] - corners[i - 2]).getR(), unit), 0, 0.1)
            << "a pebble is cut at " << corners[i - 1].x;
    for (std::size_t i = 1; i < corners.size(); ++i)
        for (double way = 0; way <= 1; way += 0.125) {
            const BGUI::Vector2d drawn = corners[i - 1] + (corners[i] - corners[i - 1]) * way;
            EXPECT_NEAR(drawn.y, ground.heightAt(drawn.x), 5) << "at " << drawn.x;
        }
}

TEST(Ground, isCutOffWhereABankRisesAboveIt)
{
    const Ground bed({{-1000, 500}, {1000, 500}});
    // The west bank falls by 2 for each unit of x, from 0 at -1000, and so meets the bed's height
    // of 500 at -750. The east bank mirrors it. A smaller y is higher, so the banks rise above the
    // bed outside of these two places.
    const Ground west({{-1000, 0}, {-500, 1000}}), east({{500, 1000}, {1000, 0}});
    const std::vector<Ground> parts = bed.partsOutside({west, east});
    ASSERT_EQ(parts.size(), 1u);
    EXPECT_NEAR(parts[0].left(), -750, 20);
    EXPECT_NEAR(parts[0].right(), 750, 20);

    // At 600 this bank lies below the bed and cuts nothing off.
    const std::vector<Ground> whole = bed.partsOutside({Ground({{-1000, 600}, {1000, 600}})});
    ASSERT_EQ(whole.size(), 1u);
    EXPECT_EQ(whole[0].left(), -1000);
    EXPECT_EQ(whole[0].right(), 1000);
}

TEST_F(Levels, forgetWhatIsNoLongerDescribed)
{
    // The first build makes the file that the second has to remove, as its source is gone by then.
    // read() returns an empty text for a file that doesn't exist.
    make();
    std::filesystem::remove(gamedata / "levels/sublevels/reefa.txt");
    write("levels/sublevels/reefb.txt", reef);
    make();
    EXPECT_TRUE(onlyFaultIsIn("reef.txt:2")) << "the lost sub-level isn't reported";
    EXPECT_EQ(read(madeLevels + "reefa.xml"), "");
}

TEST_F(Levels, areMadeAgainOnlyWhenTheirSourcesChange)
{
    write("levels/settings/pond.txt", "growth 0.3\n");
    write("levels/sublevels/reefb.txt", reef + "setting pond\n");
    make();
    // The text "old" marks the made files. Where it is still found after the next build, the
    // sub-level wasn't made again.
    for (const std::string name : {"reefa.bin", "reefb.bin"})
        write("../data/" + madeLevels + name, "old");

    // Only "reefb" uses this setting, so "reefa" must be left alone.
    write("levels/settings/pond.txt", "growth 0.4\n");
    make();
    EXPECT_EQ(read(madeLevels + "reefa.bin"), "old");
    EXPECT_NE(read(madeLevels + "reefb.bin"), "old");

    // Writing this file makes even a sub-level out of date whose own description is unchanged.
    write("../data/made-animations", "");
    make();
    EXPECT_NE(read(madeLevels + "reefa.bin"), "old")
        << "it isn't made again, though an animation may have another size now";
}

TEST_F(Levels, thatTheEditorSavedAreTakenAsTheyAre)
{
    make();
    // Made files serve as those of the editor here. They are used once in a finished list and once
    // beside a sub-level that is still described by text.
    write("levels/sublevels/saved.xml", read(madeLevels + "reefa.xml"));
    write("levels/sublevels/saved.bin", read(madeLevels + "reefa.bin"));
    write("levels/whole.xml", R"(<multilevel><level name="saved"/></multilevel>)");
    write("levels/mixed.txt", "sublevels reefa saved\n");
    make();
    EXPECT_TRUE(problems.none());
    EXPECT_TRUE(MultiLevel(nullptr).load("whole"));
    EXPECT_TRUE(MultiLevel(nullptr).load("mixed"));
}

TEST_F(Levels, joinSoThatThePlayerArrivesWithTheSizeOfTheNextStart)
{
    constexpr double usualEnd = 12500, nextStart = 300;
    makeJourney();

    // The area at which "reefa" ends must become the 300 with which the goldfish starts in
    // "reefb".
    EXPECT_NEAR(played->convertLevelArea(usualEnd, 0, 1), nextStart, 0.1);
    // "previous 70" puts the origin of the sub-level before at x = 70 in this one.
    EXPECT_EQ(played->convertLevelPoint({}, 0, 1), BGUI::Vector2d(70, 0));
    EXPECT_FALSE(played->getLevel(1)->goToStart);
}

TEST_F(Levels, withABeginningOfTheirOwnKeepWhatComesAlongOutOfSight)
{
    makeJourney();

    EXPECT_TRUE(played->getLevel(2)->goToStart);
    // The deepest place of "reefb" must still land more than 1000 above the upper edge of "reefc",
    // so that everything higher up in it does as well.
    const double seabed = played->getLevel(1)->edges.bottom;
    EXPECT_LT(played->convertLevelPoint({0, seabed}, 1, 2).y, played->getLevel(2)->edges.top - 1000)
        << "what comes along arrives in sight of the start";
}

TEST_F(Levels, haveTheSpecialsAndTheMusicOfTheirDescription)
{
    makeJourney();

    // "until 2 specials" sets what ends this sub-level, while "specials 3" in the list counts for
    // the whole level.
    EXPECT_EQ(played->getLevel(2)->triggerSpecial, 2);
    EXPECT_EQ(played->getNumSpecialEntities(), 3);
    EXPECT_EQ(played->getMusicLevelFunction(), "calm");
}

// A wall stands in this sea, and both players' starts are far from it.
constexpr const char* crowdedSea = R"(partner goldfish -1500 500
tiles sand 500 300 1500 900 solid
area all -1900 -400 1900 900
40 herring r1 in all
20 pike r3 in all
)";

TEST_F(Levels, scatterCreaturesInOpenWaterAndKeepBitersFromTheStart)
{
    constexpr double safeDistance = 799;

    const auto cast = castOf(makeSea(crowdedSea));
    ASSERT_EQ(cast.size(), 60u);
    for (const auto& creature : cast) {
        const BGUI::Vector2d pos = creature->getPos();
        EXPECT_GT(pos.y, 0) << "in the air";
        // The box is 1 smaller on each side, so a creature may touch the wall but not reach into
        // it.
        EXPECT_FALSE(
            WorldBox::around(pos, creature->getWidth() / 2 - 1).overlaps({500, 300, 1500, 900}))
            << "in the wall";

        if (creature->getName() == "pike") {
            // The first place is the goldfish's start from makeSea(), the second that of the
            // partner.
            EXPECT_GT((pos - BGUI::Vector2d(0, 100)).getR(), safeDistance);
            EXPECT_GT((pos - BGUI::Vector2d(-1500, 500)).getR(), safeDistance);
            EXPECT_NEAR(creature->getActualArea(), 2550, 256);
        }
    }
}

TEST_F(Levels, keepScatteredCreaturesInPlaceUntilTheirSeedChanges)
{
    // Each call builds the level anew and returns the place of the creature drawn last, one of the
    // pikes. Equal places therefore mean that the scattering repeats itself, even when a line
    // before it shifts the numbers of the others.
    const auto lastPlace = [&](const std::string& before) {
        return castOf(makeSea(before + crowdedSea)).back()->getPos();
    };
    const BGUI::Vector2d place = lastPlace("");
    EXPECT_EQ(lastPlace("coral 0 0\n"), place) << "another line has moved them";
    EXPECT_NE(lastPlace("seed 2\n"), place);
}

TEST_F(Levels, offerTheShareOfFoodThatIsAskedFor)
{
    // Players grow here from 2805 to 5170 by eating 23650. Twice as much is 20 herrings of 2365.
    EXPECT_EQ(castOf(makeSea("2x herring 2365 from -900 300 to 900 300\n")).size(), 20u);
    // The build also leaves notes for the author, which must name the same share.
    EXPECT_NE(read("levelnotes/reefa.food").find("20 new meals,  2.0 times"), std::string::npos);
}

// The game counts speeds in widths. The areas of 2500 and 100 make widths of 50 and 10.
TEST_F(Levels, giveCreaturesTheirSpeedsInTheirOwnWidths)
{
    const auto cast = castOf(makeSea("path lane 900 300  -900 300\n"
                                     "1 herring 2500 along lane  follow speed 100\n"
                                     "1 herring 100 at 0 200  throw 50 -20\n"));
    ASSERT_EQ(cast.size(), 2u);
    EXPECT_DOUBLE_EQ(cast[0]->getContVarPathFollow()->maxSpeed, 100 / 50);
    EXPECT_DOUBLE_EQ(cast[1]->getInitialVelX(), 50 / 10);
}

TEST_F(Levels, letCreaturesFaceTheWayOfTheirPathWithTheirBacksUp)
{
    const auto cast = castOf(makeSea("path lane 900 300  -900 300\n"
                                     "2 herring 2500 along lane  follow\n"));
    ASSERT_EQ(cast.size(), 2u);
    EXPECT_NEAR(cast[1]->getPos().x, -900, 3) << "they aren't spread along the whole path";
    // The path leads to the left, which turns the creature by 180 degrees and would leave it
    // upside down without this flip.
    EXPECT_TRUE(cast[1]->getFlipY()) << "it swims on its back";
}

TEST_F(Levels, numberTheNamesOfSeveralCreaturesForScripts)
{
    const auto cast = castOf(makeSea("2 herring 100 from 0 200 to 300 200  name fish special\n"));
    ASSERT_EQ(cast.size(), 2u);
    // The number is added to the name because the line makes two of them.
    EXPECT_EQ(cast[1]->getScriptableName(), "fish2");
    EXPECT_EQ(cast[1]->getSpecial(), 1);
}

TEST_F(Levels, haveEmittersThatMakeWhatIsDescribed)
{
    const auto cast = castOf(
        makeSea("emit herring 100..400 in 0 200 300 280  throw 50 -20 every 1..2 most 7  roam\n"));
    ASSERT_EQ(cast.size(), 1u);
    const EntityEmitter::Settings& emitter = cast[0]->getEntityEmitter()->settings;
    EXPECT_EQ(emitter.maxSizeMult, 2); // an area of 400 is twice as wide as one of 100
    EXPECT_EQ(emitter.emitMaxPeriod, 2);
    EXPECT_EQ(emitter.maxEntities, 7);
    EXPECT_TRUE(played->getLevel(0)->getDefinedAreaEngine()->getDefinedArea(
        cast[0]->getContVarRandomArea()->definedAreaName))
        << "there is no area in which its creatures could roam";
}

TEST_F(Levels, canKeepACreatureOnItsHeadingAndInItsSubLevel)
{
    const auto cast = castOf(makeSea("1 herring 100 at 5 500  head 45 carry 0\n"));
    ASSERT_EQ(cast.size(), 1u);
    // The heading is kept as it was given, and "carry 0" becomes the 0 below.
    EXPECT_EQ(cast[0]->getContVarMoveDirection()->direction, 45);
    EXPECT_EQ(cast[0]->getTransferLevels(), 0);
}

// Creatures that keep coming should swim in from outside the picture, and not get stuck on their way.
TEST_F(Levels, letEmittedCreaturesComeFromWhereTheyFindTheirWay)
{
    // This must agree with the area "home" in the text. The wall at x = 800 stands to the right of
    // it and divides the sea.
    constexpr WorldBox home = {-1200, 300, -800, 600};
    const Level& sea = makeSea(R"(line 800 -400  800 1100
wall
area home -1200 300 -800 600
emit herring 1000 in home  roam
emit herring 4000 in home  roam
emit herring 1000 in home  throw 0 50
path lane -1500 -300  500 -300
emit herring 1000 along lane  follow dry
emit herring 1000 along lane  throw 50 0 follow dry
area banks 260 300 560 600  1000 300 1300 600
emit herring 1000 in banks
emit herring 1000 at 0 500  roam home
)");
    // The emitters in the order of their lines.
    enum { small = 1, large, thrown, following, thrownAndFollowing, betweenBanks, atOnePlace };
    // Returns 300 random places from the area that the build made for an emitter, or none if it
    // made no such area. The numbers begin with 1, and so does the enum. Each call draws new
    // places.
    const auto placesOf = [&](int emitter) {
        const auto area =
            sea.getDefinedAreaEngine()->getDefinedArea("reefa_emitter" + std::to_string(emitter));
        std::vector<BGUI::Vector2d> places;
        for (int i = 0; area && i < 300; ++i)
            places.push_back(area->getRandomPoint());
        return places;
    };

    for (const BGUI::Vector2d& place : placesOf(small)) {
        EXPECT_GT(place.y, 0) << "in the air";
        EXPECT_LT(place.x, 800) << "behind the wall";
    }
    // The left edge of this sea is at -2000, so these places can't be seen.
    const auto isOutside = [](const BGUI::Vector2d& place) { return place.x < -2000; };
    EXPECT_TRUE(std::ranges::any_of(placesOf(small), isOutside));

    // Home ends at -800, so this begins at x = 100, still in front of the wall.
    const auto isFar = [](const BGUI::Vector2d& place) { return place.x > home.right + 900; };
    EXPECT_TRUE(std::ranges::any_of(placesOf(small), isFar))
        << "the smallest player gets no food elsewhere";
    // The areas of 1000 and 4000 are what sets the two emitters apart, as their lines are
    // otherwise the same.
    EXPECT_FALSE(std::ranges::any_of(placesOf(large), isFar))
        << "a large one comes from too far away";

    const auto isHome = [&](const BGUI::Vector2d& place) { return home.holds(place); };
    EXPECT_TRUE(std::ranges::all_of(placesOf(thrown), isHome))
        << "one that doesn't swim by itself comes from elsewhere";
    ASSERT_FALSE(placesOf(following).empty());
    // The lane runs level at y = -300, so the distance from it shows in y alone.
    for (const BGUI::Vector2d& place : placesOf(following))
        EXPECT_NEAR(place.y, -300, 62) << "it would cross other lanes";
    ASSERT_FALSE(placesOf(thrownAndFollowing).empty());
    for (const BGUI::Vector2d& place : placesOf(thrownAndFollowing))
        EXPECT_NEAR(place.y, -300, 2) << "it is thrown beside the lane";
    // The two banks lie on either side of the wall at 800, so no way leads from one to the other.
    // The emitter must still get places.
    EXPECT_FALSE(placesOf(betweenBanks).empty()) << "the wall between two banks is in their way";
    EXPECT_TRUE(placesOf(atOnePlace).empty()) << "this one leaves its place";
}

// Elsewhere, the game could put a creature on the lane's other side, where all others come towards it.
TEST_F(Levels, placeFollowersWhereTheGameFindsTheirSideOfANarrowLane)
{
    const auto cast =
        castOf(makeSea(R"(path lane -1900 200  1900 200  1900 280  -1900 280 straight loop
18 herring 400 along lane  follow
)"));
    ASSERT_EQ(cast.size(), 18u);
    // The path is taken from the loaded level, so the creatures are compared with what the game
    // itself would follow.
    const BGUI::Path& lane = played->getLevel(0)->getPathEngine()->getPath("lane")->getPath();
    for (std::size_t i = 0; i < cast.size(); ++i) {
        const BGUI::Vector2d pos = cast[i]->getPos();
        // This finds the closest place on the lane and measures the way to it. The two sides of
        // the loop are only 80 apart, so a creature has to be close to one of them.
        EXPECT_LT((lane.getPos(lane.findClosestPosOnPath(pos, true, 0)) - pos).getR(), 50) << pos.x;
        // The remainder joins the last creature to the first, because the lane is a loop.
        EXPECT_GT((cast[(i + 1) % cast.size()]->getPos() - pos).getR(), 50) << pos.x;
    }
}

// Authors can define words of their own, with values, repetitions and sums.
TEST_F(Levels, unfoldWordsThatTheirAuthorsDefine)
{
    // "row" gets x = 2000/4 = 500 and a count of 3. $i begins with 0, so the herrings are put at
    // 500, 600 and 700 and named fish0 to fish2.
    const auto cast = castOf(makeSea(R"(define row x count
    repeat $count
        1 herring 1600 at $x+$i*100 300 name fish$i
    end
end
row $right/4 3
)"));
    ASSERT_EQ(cast.size(), 3u);
    EXPECT_EQ(cast[2]->getScriptableName(), "fish2");
    EXPECT_EQ(cast[2]->getPos().x, 2000 / 4 + 2 * 100);
}

TEST_F(Levels, stackThingsOnWallsAndOnEachOther)
{
    constexpr double side = 40, topOfTheWall = 600; // an area of 1600 is 40 x 40
    const auto cast = castOf(makeSea("line 200 600  800 600  800 700  500 650  200 700 closed\n"
                                     "wall\n"
                                     "1 herring 1600 stacked 500\n"
                                     "1 herring 1600 stacked 502\n"
                                     "1 herring 1600 stacked 504\n"));
    ASSERT_EQ(cast.size(), 3u);
    // Two squares and half of its own lie between the wall and the middle of the third: 600 - 100
    // = 500.
    EXPECT_NEAR(cast[2]->getPos().y, topOfTheWall - 2.5 * side, 4);
}

TEST_F(Levels, refuseSpecialsThatPlayersHaveNoWayTo)
{
    // The reef ends at -200 above and 400 below, so a line from -300 to 500 closes it from top to
    // bottom. The island's line begins at -40 and leaves a way over it. The fence stops players
    // alone, which is enough to refuse. In the last case the special follows its path to the open
    // side, where it can be met.
    struct Case {
        const char* name;
        const char* lines;
        bool isRefused;
    } const cases[] = {
        {"behind a wall", "line 200 -300  200 500\nwall\n2 herring r1 at 400 50", true},
        {"behind a fence", "line 200 -300  200 500\nwall players\n2 herring r1 at 400 50", true},
        {"behind an island", "line 200 -40  200 500\nwall\n2 herring r1 at 400 50", false},
        {"on the deck of a sealed wreck", "line -600 -90  600 -90\nwall\n2 herring r1 ground 0",
         true},
        {"behind a wall that it swims through",
         "line 200 -300  200 500\nwall\npath out 400 50  0 50\n2 herring r1 along out 0 follow",
         false},
    };
    for (const auto& [name, lines, isRefused] : cases) {
        // " special" is added to the last line of each case, the one with the herring.
        write("levels/sublevels/reefa.txt", reef + lines + " special\n");
        make();
        // The cases have different numbers of lines, so the line isn't named here. Together with
        // the next check, this demands one fault or none, and no others beside it.
        EXPECT_EQ(onlyFaultIsIn("reefa.txt:"), isRefused) << name;
        EXPECT_EQ(problems.none(), !isRefused) << name;
    }
}

TEST_F(Levels, refuseToLetCreaturesRoamOnBothSidesOfAWall)
{
    // The herring's area goes from 400 200 to 1600 800. The first two walls stand inside it, one
    // from the middle downwards and one across its whole width. The others touch its left side or
    // stay 20 below it.
    struct Case {
        const char* name;
        const char* wall;
        bool isRefused;
    } const cases[] = {
        {"a rock that rises into the area", "1000 500  1000 900", true},
        {"a ledge from side to side", "400 500  1600 500", true},
        {"a rock at the edge", "400 300  400 900", false},
        {"a rock below", "1000 820  1000 900", false},
    };
    for (const auto& [name, wall, isRefused] : cases) {
        write("levels/sublevels/reefa.txt",
              "edges -2000 -500 2000 1000\ngrowth 0.1\ncreatures\nstart goldfish 0 100\nline " +
                  std::string(wall) + "\nwall\n1 herring r1 in 400 200 1600 800  roam\n");
        make();
        EXPECT_EQ(onlyFaultIsIn("reefa.txt:7"), isRefused) << name;
        EXPECT_EQ(problems.none(), !isRefused) << name;
    }
}

TEST_F(Levels, refuseSwimmersWhereThereIsNoWater)
{
    // The edges are at -500 and 500, yet a swimmer may be put a little beyond them: 690 is
    // accepted and 710 is not. An emitter further out is accepted if it throws its creatures
    // inwards, while a heading inwards isn't enough. "dry" allows a place above the surface.
    constexpr std::pair<const char*, bool> cases[] = {
        {"1 herring r1 at 0 -50", true},
        {"1 herring r1 at 0 -50 dry", false},
        {"1 herring r1 at 690 50", false},
        {"1 herring r1 at 710 50", true},
        {"emit herring 200 at 710 50", true},
        {"emit herring 200 at -710 50 head 0", true},
        {"emit herring 200 at 710 50 throw -300 0", false},
        {"1 herring r1 afloat 710", true},
    };
    for (const auto& [line, isRefused] : cases) {
        write("levels/sublevels/reefa.txt", reef + line);
        make();
        EXPECT_EQ(onlyFaultIsIn("reefa.txt:16: puts a swimmer outside the water"), isRefused)
            << line;
        EXPECT_EQ(problems.none(), !isRefused) << line;
    }
}

// Each of these lines follows the 15 right ones of the reef.
TEST_F(Levels, nameTheLineThatStopsTheBuild)
{
    // Each of these must lead to one fault at its own line. A second one that merely follows from
    // it fails the test as well, so the build has to go on quietly after a mistake.
    const char* faults[] = {
        "kelp 0 0", // no such picture
        "coral",
        "coral 5 5 size big",
        "coral 5 5 red",
        "edges 1 2 3",
        "layer",
        "pass water",
        "water salty",
        "start crab 0 0 100",
        "ground 0 100",
        "ground 0 100 -50 100", // from right to left
        "ground 0 100 50 100 90",
        "cover sand kelp",
        "rocks sand",
        "rocks sand rock kelp",
        "tiles kelp 0 0 64 64",
        "many 3 0 100",
        "many 3 0 100 kelp",
        "many 3 100 0 coral", // from right to left
        "colour red",
        "colour ff00zz",
        "coral (5 5",
        "setting moon",
        "repeat 3", // without an end
        "coral $nothing 0",
        "until soon",
        "fill sand",
        "start goldfish 100 50", // in the rock
        "1 kraken r1 at 0 50",
        "1 herring r7 at 0 50",        // the largest size is r6
        "2 herring 100...200 at 0 50", // a dot too many
        "2 herring $right...200 at 0 50",
        "1 herring r1 at 100 50", // in the rock
        "1 herring r1 in nowhere",
        "1 herring r1 at 0 50 roam nowhere",
        "1 herring r1 at 0 50 follow nowhere",
        "1 herring r1 at 0 50 quickly",
        "1 herring r1 ground 900",                       // beyond the ground
        "2x herring r6 at 0 50",                         // comes to none at all
        "1 pike r6 in -300 20 -100 90",                  // a biter, near the start
        "1 herring r1 in -300 20 -200 90 roam",          // without room to swim
        "emit herring 100..200 in -300 20 -250 90 roam", // without room to swim
        "emit herring 200..400 at 0 50", // it would fill up with those that are larger than 300
        "emit herring 200 at 0 50 every 100", // too seldom
    };
    for (const char* fault : faults) {
        // The text of the reef ends with a line break, so the fault becomes a line of its own.
        write("levels/sublevels/reefa.txt", reef + fault);
        make();
        EXPECT_TRUE(onlyFaultIsIn("reefa.txt:16")) << fault;
    }
}

TEST_F(Levels, refuseBoatsThatShouldRoamUnderWater)
{
    write("levels/sublevels/reefa.txt",
          reef + "area deep -400 20 400 90\n1 herring 100 afloat 0 roam deep\n");
    make();
    EXPECT_TRUE(onlyFaultIsIn("reefa.txt:17"));
}

TEST_F(Levels, refusePicturesBeforeTheFirstLayer)
{
    // "edges" needs no layer, but the coral in the second line does.
    write("levels/sublevels/reefa.txt", "edges -500 -200 500 400\ncoral 0 0\n");
    make();
    EXPECT_TRUE(onlyFaultIsIn("reefa.txt:2"));
}

TEST_F(Levels, tellTheAuthorWhatIsWrongWithALine)
{
    // These are parts of the messages that authors read, so a change of their wording has to be
    // made here too.
    const std::pair<std::string, std::string> misfits[] = {
        {"1 herring r1 at 0 50 roam", "reefa.txt:16: leaves out the area"},
        {"1 herring r1 at 0 50 follow", "reefa.txt:16: leaves out the path"},
        {"1 goldfish r1 at 0 50", "reefa.txt:16: would follow the player's finger"},
    };
    for (const auto& [line, message] : misfits) {
        write("levels/sublevels/reefa.txt", reef + line);
        make();
        EXPECT_TRUE(onlyFaultIsIn(message)) << line;
    }
}

// One slip can make many lines of a shared landscape wrong.
TEST_F(Levels, reportASlipOnceAndWhereTheAuthorMadeIt)
{
    // The shared ground depends on the edges and on the depth. A slip in one of them could bring
    // up further faults in this file, but the author must be sent to the line in "reefa" alone.
    write("levels/settings/pond.txt",
          "default depth 50\nlayer near 1\nground $left $depth $right $depth\n");
    // In the last slip, "1O" has a letter in place of the zero. The misspelt "dpeth" must be
    // refused because nothing gives it a default, unlike "depth".
    const std::pair<std::string, std::string> slips[] = {
        {"edge -500 -200 500 400", "reefa.txt:1: must say \"edges"},
        {"edges -500 -200 500", "reefa.txt:1: cannot be read, because something is missing"},
        {"edges 500 -200 -500 400", "reefa.txt:1: needs a left smaller than its right"},
        {"edges -500 -200 500 400\ngrwth 0.2", "reefa.txt:2: \"grwth\""},
        {"edges -500 -200 500 400\nset dpeth 100", "reefa.txt:2: sets \"dpeth\""},
        {"edges -500 -200 500 400\nlayer far 1\nground 0 1O 100 20",
         "reefa.txt:3: cannot be read at \"1O\""},
    };
    for (const auto& [lines, message] : slips) {
        // The setting comes after the slip, so the slip keeps the number 1, 2 or 3 that its
        // message names.
        write("levels/sublevels/reefa.txt", lines + "\nsetting pond\nstart goldfish 0 50\n");
        make();
        EXPECT_TRUE(onlyFaultIsIn(message)) << lines;
    }
}

TEST_F(Levels, refuseWhatIsUnknownInTheListOfSubLevels)
{
    for (const char* fault : {"sublevels atoll", "music none", "starved none", "length -1"}) {
        // The first line is right, so the fault must be found in the second, whichever word it
        // begins with.
        write("levels/reef.txt", "sublevels reefa\n" + std::string(fault));
        make();
        EXPECT_TRUE(onlyFaultIsIn("reef.txt:2")) << fault;
    }
}

TEST_F(Levels, refuseScriptsThatShowAnUnknownText)
{
    write("strings/english.txt", "known Hello\n");
    // The name in the first line is put together while the script runs, so the build can't look it
    // up and must not complain. In the second line, "known" is in the list of texts and "unknown"
    // is not.
    write("scripts/tips.lua", "getString(\"known\" .. 1)\nshowTip(\"known\", \"unknown\")\n");
    make();
    EXPECT_TRUE(onlyFaultIsIn("tips.lua:2"));
}

}
}
