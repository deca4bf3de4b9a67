/*
 * Saves levels as an XML file and a binary file, loads them again and compares, then checks that
 * damaged files and failed saves are reported. A test builds a level in memory with makeLevel and
 * add, saves it, and loads it into another Level, for the editor or for play. The describe
 * functions turn each element into text, so two levels can be compared layer by layer, whatever
 * the order within a layer. Tests of damage write changed bytes over the saved files, and start
 * from a pair that loads.
 */
#include "ReefFolder.h"
#include "support/Bytes.h"
#include "support/FullDisk.h"
#include "support/LevelModules.h"
#include "support/LogCapture.h"
#include "world/DefinedAreaEngine.h"
#include "world/ElementEngine.h"
#include "world/Level.h"
#include "world/PathEngine.h"
#include "world/elements/ElementDecoration.h"
#include "world/elements/ElementGooStart.h"
#include "world/elements/ElementWall.h"
#include "world/elements/ElementWater.h"
#include "world/physics/ShapeDefConPoly.h"

#include <gtest/gtest.h>

#include <random>
#include <set>
#include <sstream>

using BGUI::Vector2d;
using support::Fish;
using support::LevelModules;

namespace {

// Must stand before the functions that print positions: it isn't in the namespace of Vector2d, so
// a lookup by argument wouldn't find it.
std::ostream& operator<<(std::ostream& out, const Vector2d& v)
{
    return out << '(' << v.x << ", " << v.y << ')';
}

// Sums up each shape by its type, its top edge when unrotated and its area. The corners aren't
// listed, so two shapes that agree in these three count as equal.
void describe(std::ostream& out, const ShapeDefs& shapes)
{
    for (const auto& shape : shapes.getShapes())
        out << ' ' << shape->getTypeName() << shape->getEdgesRotatedCoords(0, false).top
            << shape->getArea();
    out << (shapes.getSmallShape() ? " small" : "");
}

// In play, the elements of a level get this much more priority than their files say.
constexpr int gapInPlay = 1000;

// All that a file keeps of an element.
std::string describe(const Element& element, int priorityGap)
{
    // The stream keeps its default of six significant digits, so tiny rounding differences after a
    // load don't show. Values in the tests need to be short enough to come through whole, as
    // 100.25 is.
    std::ostringstream out;
    // Taking the gap off makes levels for play and for the editor comparable: a priority of 1007
    // with a gap of 1000 prints as 7, just as it was saved.
    out << element.getDebugName() << element.getPos() << element.getWidth() << 'x'
        << element.getHeight() << " turned " << element.getAngle() << " priority "
        << element.getDrawPriority() - priorityGap << ' ';
    switch (element.getElementType()) {
    case ElementType::entity:
        // The cast is unchecked, so it holds only while each entity that gets here is a Fish.
        out << static_cast<const Fish&>(element).kind;
        break;
    case ElementType::wall: {
        const auto& wall = static_cast<const ElementWall&>(element);
        out << wall.getWallType();
        describe(out, *wall.getShapeDefs());
        break;
    }
    case ElementType::definedArea: {
        const auto& area = static_cast<const ElementDefinedArea&>(element);
        out << area.getName();
        describe(out, *area.getShapeDefs());
        break;
    }
    case ElementType::path:
        out << static_cast<const ElementPath&>(element).getName()
            << static_cast<const ElementPath&>(element).getPathString();
        break;
    case ElementType::decoration: {
        const auto& decoration = static_cast<const ElementDecoration&>(element);
        // A decoration shows either a picture or an animation, and both names go into the text
        // along with the type. Of the clipping, only left and bottom are compared.
        const CellOrAnimation shown = decoration.getCellOrAnimation();
        out << shown.getType() << shown.getCellPairName() << shown.getAnimationDefName()
            << decoration.getFlipX() << decoration.getFlipY() << decoration.getClipLeft()
            << decoration.getClipBottom() << decoration.getColour().getIntRepresentation();
        break;
    }
    case ElementType::water: {
        const auto& water = static_cast<const ElementWater&>(element);
        out << water.getName() << water.getWorldTopLeft() << water.getWorldBottomRight()
            << water.getWaterType() << water.getDrawFrontWater() << water.getWaveSize();
        break;
    }
    case ElementType::gooStart: {
        const auto& start = static_cast<const ElementGooStart&>(element);
        out << start.getArea() << start.getEntityTypeIndex() << start.getSinglePlayer()
            << start.getMultiPlayer2();
        break;
    }
    case ElementType::position:
        break;
    }
    return out.str();
}

using Description = std::vector<std::multiset<std::string>>; // of each layer

// The vector keeps the order of the layers, so an element that lands in the wrong layer is
// noticed. Within a layer the order is ignored, but a multiset still counts doubles, so a lost or
// repeated element shows.
Description describe(const Level& level, int priorityGap)
{
    Description description;
    for (int i = 0; i < level.getElementEngine()->getNumLayers(); ++i) {
        Layer::Elements all;
        level.getElementEngine()->getLayer(i)->getAllElements(all);
        std::multiset<std::string>& layer = description.emplace_back();
        for (const auto& element : all)
            layer.insert(describe(*element, priorityGap));
    }
    return description;
}

class LevelFilesTest : public testing::Test {
protected:
    LevelFilesTest()
    {
        data.write(levels + "others.txt", ""); // so that the folder is there
    }

    // The level comes without layers: a test that builds a level adds them, while loading makes
    // them from the file. The engine learns here whether it is edited, and load is told again, so
    // a test passes the same value to both.
    static std::unique_ptr<Level> makeLevel(bool editing)
    {
        auto level = std::make_unique<Level>();
        auto engine = std::make_unique<ElementEngine>(nullptr);
        engine->setEditing(editing);
        level->setElementEngine(std::move(engine));
        return level;
    }

    // The layer must exist already. Each element gets the next priority in front, so the first
    // three in a new layer have 0, 1 and 2. Returning the real kind lets the caller set what only
    // that kind has.
    template <class Kind>
    static std::shared_ptr<Kind> add(Level& level, int layer, const Vector2d& pos)
    {
        const auto element = std::make_shared<Kind>();
        element->setPos(pos);
        element->setDrawPriority(
            level.getElementEngine()->getLayer(layer)->createNewFrontPriority());
        level.getElementEngine()->addElement(element, layer);
        return element;
    }

    // Saves a level "zoo" with these creatures.
    [[nodiscard]] static bool saveZoo(std::initializer_list<const char*> kinds)
    {
        const std::unique_ptr<Level> made = makeLevel(true);
        made->getElementEngine()->addLayer();
        for (const char* const kind : kinds)
            add<Fish>(*made, 0, {10, 10})->kind = kind;
        return made->save("zoo");
    }

    // Something of every kind, in the second of three layers; decorations in all.
    static std::unique_ptr<Level> makeRichLevel()
    {
        std::unique_ptr<Level> level = makeLevel(true);
        for (int i = 0; i < 3; ++i)
            level->getElementEngine()->addLayer();

        const auto circle = std::make_shared<ShapeDefCircle>();
        circle->setRadius(0.4);
        const auto triangle = std::make_shared<ShapeDefConPoly>();
        for (const Vector2d& corner : {Vector2d(0, -0.5), Vector2d(0.5, 0.5), Vector2d(-0.5, 0.5)})
            triangle->addPoint(corner, true);

        const auto wall = add<ElementWall>(*level, 1, {300, 400});
        wall->setWallType(ElementWall::edge);
        wall->setWidth(200);
        wall->getShapeDefs()->getShapes() = {circle, triangle};
        // Only the wall gets a small shape, so both cases, with and without one, go through the
        // files. It is made after the shapes are set, since it is derived from them.
        wall->getShapeDefs()->generateSmallScale();
        const auto area = add<ElementDefinedArea>(*level, 1, {-50.5, 60});
        area->setName("lagoon");
        // The same triangle object as in the wall. The comparison looks at the values of shapes,
        // so a loaded level may have two separate ones.
        area->getShapeDefs()->getShapes() = {triangle};
        const auto path = add<ElementPath>(*level, 1, {10, 20});
        path->setName("round trip");
        path->getPath().addPoint({{0, 0}, {5, 0}, {5, 0}});
        path->getPath().addPoint({{100, 50}, {5, 0}, {5, 0}});
        add<Fish>(*level, 1, {700, -80})->kind = "herring";
        add<Fish>(*level, 1, {-700, 80})->kind = "herring";
        const auto water = add<ElementWater>(*level, 1, {0, 500});
        water->setName("bay");
        water->setTopLeft({-1000, -20});
        water->setBottomRight({1000, 900});
        water->setWaterType(2);
        const auto start = add<ElementGooStart>(*level, 1, {1, 2});
        start->setArea(400);
        start->calcOtherVars();
        start->setEntityTypeIndex(1);
        start->setMultiPlayer2(true);

        // Each layer gets three pictures and one animation, so there are 12 decorations in all, 3
        // of them weeds. The height of the pictures is 0, 10 or 20 by layer, which tells the
        // layers apart. The two corals of a layer differ in nothing but their priority.
        for (int layer = 0; layer < 3; ++layer) {
            const char* const cells[] = {"rock", "coral", "coral"};
            for (const char* cell : cells)
                add<ElementDecoration>(*level, layer, {100.25, layer * 10.0})->setImageName(cell);
            const auto weed = add<ElementDecoration>(*level, layer, {-100, 5});
            weed->setAnimationName("weed");
            weed->setAngle(12.5);
            weed->setFlipY(true);
            weed->setClip(1, 2, 3, 4);
            weed->setColour({1, 0, 0.2f, 1});
        }
        return level;
    }

    std::string file(const std::string& name) const { return host::files::read(levels + name); }

    // Takes in what is logged during a test, so that messages can be counted by their text.
    const support::LogCapture quiet;
    // The names "pearl" and "kelp" must stay unknown here, or the test of missing pictures and
    // animations would find nothing missing.
    const ReefFolder data;
    LevelModules modules;
    const std::string levels = "game/editabledirect/levels/";
};

}

TEST_F(LevelFilesTest, EverythingComesBack)
{
    const std::unique_ptr<Level> made = makeRichLevel();
    made->sideScroll = true;
    // The water level comes back as a whole number, -120, while the left edge below keeps its
    // half.
    made->waterLevel = -120.4;
    made->edges = {-3000.5, -1000, 3000, 2000};
    made->growthRate = 0.25;
    made->setCharacterLayerNum(2);
    made->setDrawBackWaterAfterLayer(1);
    Layer& layer = *made->getElementEngine()->getLayer(2);
    layer.setName("front & centre");
    layer.setSortedDraw(false);
    layer.setDrawAbove(true);
    layer.setParallax(1.5, 0.75);
    layer.setHorizonLocked(true);
    ASSERT_TRUE(made->save("bay"));
    EXPECT_EQ(made->getFilename(), "bay");

    // Both rounds read the same pair of files. The editor goes first because the modules belong to
    // the fixture and aren't reset between rounds: its check that nothing was offered to scripts
    // needs a list that play hasn't filled yet.
    for (const bool editing : {true, false}) {
        SCOPED_TRACE(editing ? "for the editor" : "for play");
        const std::unique_ptr<Level> level = makeLevel(editing);
        ASSERT_TRUE(level->load("bay", editing));
        EXPECT_EQ(describe(*level, editing ? 0 : gapInPlay), describe(*made, 0));

        EXPECT_TRUE(level->sideScroll);
        EXPECT_EQ(level->waterLevel, -120);
        EXPECT_EQ(level->edges.left, -3000.5);
        EXPECT_EQ(level->edges.top, -1000);
        EXPECT_EQ(level->edges.right, 3000);
        EXPECT_EQ(level->edges.bottom, 2000);
        EXPECT_EQ(level->growthRate, 0.25);
        EXPECT_EQ(level->getCharacterLayerNum(), 2);
        EXPECT_EQ(level->getDrawFarBackWaterAfterLayer(), 3);
        EXPECT_EQ(level->getDrawBackWaterAfterLayer(), 1);

        const Layer& front = *level->getElementEngine()->getLayer(2);
        EXPECT_EQ(front.getName(), "front & centre");
        EXPECT_FALSE(front.getSortedDraw());
        EXPECT_TRUE(front.getDrawAbove());
        EXPECT_EQ(front.getParallaxX(), 1.5);
        EXPECT_EQ(front.getParallaxY(), 0.75);
        EXPECT_TRUE(front.getHorizonLocked());

        EXPECT_EQ(level->getGooStarts().size(), 1u);
        EXPECT_NE(level->getPathEngine()->getPath("round trip"), nullptr);
        EXPECT_NE(level->getDefinedAreaEngine()->getDefinedArea("lagoon"), nullptr);
        // One pool for the one water element, in the editor as in play. The cast relies on the
        // fixture's modules having supplied the wave engine.
        EXPECT_EQ(static_cast<LevelModules::Water*>(level->getWaveEngine())->pools, 1);
        EXPECT_EQ(level->getElementEngine()->getB2World()->GetBodyCount(), editing ? 0 : 3);
        EXPECT_EQ(modules.offeredToScripts.size(), editing ? 0u : 2u);
    }
}

// So weeds of a kind sway in step, and only one of them takes time.
TEST_F(LevelFilesTest, DecorationsShareTheirAnimationsInPlay)
{
    ASSERT_TRUE(makeRichLevel()->save("bay"));
    const std::unique_ptr<Level> level = makeLevel(false);
    ASSERT_TRUE(level->load("bay", false));

    // Sprites are told apart by their address, so decorations that share one add a single entry,
    // while users counts each of them.
    std::set<const BGUI::Sprite*> sprites;
    int users = 0;
    ElementEngine::Elements all;
    level->getElementEngine()->getAllElements(all);
    for (const auto& element : all) {
        if (element->getElementType() != ElementType::decoration)
            continue;
        const auto& decoration = static_cast<const ElementDecoration&>(*element);
        if (decoration.getCentralAnimUpdate()) {
            sprites.insert(decoration.getSprite().get());
            ++users;
        }
    }
    EXPECT_EQ(users, 3);
    // Must hold before the first sprite is used below: an empty set has none to point to.
    ASSERT_EQ(sprites.size(), 1u);
    const double before = (*sprites.begin())->getAnimation()->getTimePosition();
    // One update must move the shared animation by a single time step. If each of the three weeds
    // moved it, it would advance by three.
    level->getElementEngine()->update({});
    EXPECT_NEAR((*sprites.begin())->getAnimation()->getTimePosition() - before, BGUI::Timer::dt,
                1e-9);
}

TEST_F(LevelFilesTest, DecorationsHaveAnimationsOfTheirOwnInTheEditor)
{
    ASSERT_TRUE(makeRichLevel()->save("bay"));
    const std::unique_ptr<Level> level = makeLevel(true);
    ASSERT_TRUE(level->load("bay", true));
    ElementEngine::Elements all;
    level->getElementEngine()->getAllElements(all);
    int decorations = 0;
    for (const auto& element : all)
        if (element->getElementType() == ElementType::decoration) {
            EXPECT_FALSE(static_cast<const ElementDecoration&>(*element).getCentralAnimUpdate());
            ++decorations;
        }
    // Three layers with four decorations each. Without this count, the test would also pass if the
    // loop had met no decoration.
    EXPECT_EQ(decorations, 12);
}

TEST_F(LevelFilesTest, MissingValuesKeepTheirDefaults)
{
    // The unknown element "stranger" must be passed over without failing the load, and the start
    // position has an x but no y.
    data.write(levels + "plain.xml",
               R"(<level edgeleft="-300"><elementengine><layer><goostart x="3" priority="5"/>
        <stranger/></layer></elementengine></level>)");
    support::Bytes bytes;
    // Version 0, no picture names and one layer, followed by six empty groups for that layer. The
    // number of layers has to agree with the XML file.
    bytes.integer(0).integer(0).integer(1);
    for (int group = 0; group < 6; ++group)
        bytes.integer(0);
    data.write(levels + "plain.bin", bytes.text);

    const std::unique_ptr<Level> level = makeLevel(false);
    ASSERT_TRUE(level->load("plain", false));
    EXPECT_EQ(level->waterLevel, 0);
    // Compared with a new Level rather than a number, so the test still holds when the default
    // changes.
    EXPECT_EQ(level->growthRate, Level().growthRate);
    EXPECT_EQ(level->edges.left, -300);
    // Only the left edge is in the file; the others must keep their defaults one by one.
    EXPECT_EQ(level->edges.right, 2000);
    EXPECT_EQ(level->getCharacterLayerNum(), 0) << "creatures swim in a layer that isn't there";
    const Layer& layer = *level->getElementEngine()->getLayer(0);
    EXPECT_EQ(layer.getName(), "Unnamed Layer");
    EXPECT_TRUE(layer.getSortedDraw());
    EXPECT_EQ(layer.getParallaxY(), 1);
    ASSERT_EQ(level->getGooStarts().size(), 1u);
    // The gap is added to the priority from the file: 5 + 1000 = 1005.
    EXPECT_EQ(level->getGooStarts()[0]->getDrawPriority(), 5 + gapInPlay);
}

TEST_F(LevelFilesTest, NamesEachMissingPictureAndAnimationOnce)
{
    std::unique_ptr<Level> made = makeLevel(true);
    made->getElementEngine()->addLayer();
    for (int i = 0; i < 2; ++i) {
        add<ElementDecoration>(*made, 0, {})->setAnimationName("kelp");
        add<ElementDecoration>(*made, 0, {})->setImageName("coral");
    }
    ASSERT_TRUE(made->save("reef"));
    std::string binary = file("reef.bin");
    // Both names have five letters, so the rest of the binary file keeps its place and only the
    // name is wrong. If "coral" weren't found, replace would throw and end the test.
    binary.replace(binary.find("coral"), 5, "pearl");
    data.write(levels + "reef.bin", binary);

    const std::unique_ptr<Level> level = makeLevel(true);
    // A missing picture or animation doesn't make the load fail. The level is usable, and
    // isComplete tells that something is lacking.
    EXPECT_TRUE(level->load("reef", true));
    EXPECT_FALSE(level->isComplete());
    EXPECT_EQ(quiet.count("there is no picture \"pearl\""), 1);
    EXPECT_EQ(quiet.count("there is no animation \"kelp\""), 1);
}

TEST_F(LevelFilesTest, UnknownEntitiesAreLeftOut)
{
    ASSERT_TRUE(saveZoo({"herring", "unicorn", "herring"}));

    const std::unique_ptr<Level> level = makeLevel(true);
    EXPECT_TRUE(level->load("zoo", true));
    ElementEngine::Elements all;
    level->getElementEngine()->getAllEntities(all);
    ASSERT_EQ(all.size(), 2u);
    // The three creatures were saved with priorities 0, 1 and 2. The unicorn had 1, so the second
    // herring must still have 2 and not move up.
    EXPECT_EQ(all[1]->getDrawPriority(), 2) << "the place of the one that was left out is taken";
    EXPECT_EQ(quiet.count("unicorn"), 1);
}

TEST_F(LevelFilesTest, CreaturesAreMadeReadyStepByStep)
{
    ASSERT_TRUE(saveZoo({"herring"}));

    const std::unique_ptr<Level> level = makeLevel(true);
    EXPECT_TRUE(level->load("zoo", true));
    ElementEngine::Elements all;
    level->getElementEngine()->getAllEntities(all);
    ASSERT_EQ(all.size(), 1u);
    const Fish& herring = static_cast<const Fish&>(*all[0]);
    // Each step leaves its word in this text, so a step that is skipped, repeated or out of order
    // makes it differ.
    EXPECT_EQ(herring.made, "animated read judged added ");
    EXPECT_EQ(herring.level, level.get());
}

// A safeguard: the game has its catalogue before it loads any level.
TEST_F(LevelFilesTest, ALevelWithCreaturesNeedsTheCatalogueOfThem)
{
    // Saved while the catalogue is still there, so that loading is the only step that lacks it.
    ASSERT_TRUE(saveZoo({"herring"}));
    levelServices.entities = nullptr;
    EXPECT_FALSE(makeLevel(true)->load("zoo", true));
}

TEST_F(LevelFilesTest, DamageIsAlwaysReported)
{
    ASSERT_TRUE(makeRichLevel()->save("bay"));
    const std::string xml = file("bay.xml");
    const std::string binary = file("bay.bin");
    // The same level takes all the failed loads, so anything one of them leaves behind would
    // disturb the next, or the good load at the end.
    const std::unique_ptr<Level> level = makeLevel(false);
    // A failed load must return false and also leave the level empty: no layers, no start
    // positions and no bodies in its world.
    const auto expectFailure = [&] {
        EXPECT_FALSE(level->load("bay", false));
        EXPECT_EQ(level->getElementEngine()->getNumLayers(), 0) << "half a level is left";
        EXPECT_TRUE(level->getGooStarts().empty());
        EXPECT_EQ(level->getElementEngine()->getB2World()->GetBodyCount(), 0);
    };

    // Tries each length from an empty file to one that lacks just its last byte. Wherever the data
    // ends, the reader has to notice it.
    for (std::size_t length = 0; length < binary.size(); ++length) {
        SCOPED_TRACE("binary file cut at " + std::to_string(length));
        data.write(levels + "bay.bin", binary.substr(0, length));
        expectFailure();
    }
    // One byte too many is damage as well: the file must end where its contents do.
    data.write(levels + "bay.bin", binary + '\0');
    expectFailure();

    // The binary file is whole again before the XML file is cut, so each failure from here on is
    // due to the XML file.
    data.write(levels + "bay.bin", binary);
    // The loop ends before the last bracket because a cut behind it takes away only what follows
    // the closing tag, which leaves the XML complete.
    for (std::size_t length = 0; length < xml.rfind('>'); ++length) {
        SCOPED_TRACE("XML file cut at " + std::to_string(length));
        data.write(levels + "bay.xml", xml.substr(0, length));
        expectFailure();
    }
    host::files::remove(levels + "bay.xml");
    expectFailure();

    data.write(levels + "bay.xml", xml);
    EXPECT_TRUE(level->load("bay", false)) << "something is left of the failures";
    EXPECT_EQ(describe(*level, gapInPlay), describe(*makeRichLevel(), 0));
}

// The binary file says how many things of each kind follow.
TEST_F(LevelFilesTest, WrongCountsAreReported)
{
    data.write(levels + "one.xml", "<level><elementengine><layer/></elementengine></level>");
    support::Bytes bytes;
    // Where each count starts in the file, noted just before it is written. The version fills
    // bytes 0 to 3, so the first position is 4.
    std::vector<std::size_t> counts;
    const auto count = [&](int value) {
        counts.push_back(bytes.text.size());
        bytes.integer(value);
    };
    bytes.integer(0); // version
    count(1);
    bytes.name("coral");
    count(1); // layers
    for (int group = 0; group < 3; ++group)
        count(0);
    count(2);
    for (int i = 0; i < 2; ++i)
        bytes.name("herring").integer(10).integer(10).integer(1);
    count(0);
    count(0);
    data.write(levels + "one.bin", bytes.text);
    // The undamaged file must load, or the failures below would prove nothing about the counts.
    ASSERT_TRUE(makeLevel(false)->load("one", false));

    // Eight counts with six wrong values each make 48 loads. The true counts are 0, 1 and 2, so
    // none of the wild values is right by chance. The huge ones would be costly if space were set
    // aside before a count is checked.
    for (const std::size_t position : counts)
        for (const int wild : {-1, 3, 100, 1'000'000, std::numeric_limits<int>::max(),
                               std::numeric_limits<int>::min()}) {
            SCOPED_TRACE(std::to_string(wild) + " at " + std::to_string(position));
            // Starts from the good file each time, so exactly one count is wrong. A count takes
            // four bytes, and replacing four by four leaves everything behind it in place.
            std::string damaged = bytes.text;
            damaged.replace(position, 4, support::Bytes().integer(wild).text);
            data.write(levels + "one.bin", damaged);
            EXPECT_FALSE(makeLevel(false)->load("one", false));
        }
}

TEST_F(LevelFilesTest, SurvivesAnyByte)
{
    ASSERT_TRUE(makeRichLevel()->save("bay"));
    const std::string binary = file("bay.bin");
    // A fixed seed gives the same damage in each run, so a failure can be repeated.
    std::mt19937 random(11);
    for (int i = 0; i < 2000; ++i) {
        std::string damaged = binary;
        // Changes one to four bytes. About half of them become random values, the others 0x7f, the
        // greatest value of a signed byte.
        for (int changes = 1 + random() % 4; changes > 0; --changes)
            damaged[random() % damaged.size()] = static_cast<char>(random() % 2 ? random() : 0x7f);
        data.write(levels + "bay.bin", damaged);
        const std::unique_ptr<Level> level = makeLevel(false);
        // Loading may succeed or fail, since some changes still give a valid file. What loads is
        // updated once, so that odd values are also put to use. The test expects no result, only
        // that nothing crashes.
        if (level->load("bay", false))
            level->getElementEngine()->update({});
    }
}

// A level is two files, which only fit each other.
TEST_F(LevelFilesTest, AFullDiskIsReportedAndLeavesBothOldFiles)
{
    const std::unique_ptr<Level> level = makeRichLevel();
    ASSERT_TRUE(level->save("bay"));
    const std::string before = file("bay.bin");

    // The extra 100 bytes leave room for the new layer name, so that the XML file still fits.
    const auto roomForTheXmlFileOnly = file("bay.xml").size() + 100;
    {
        // The limit holds only within this block; the files are read and loaded again after it.
        const support::FullDisk full(roomForTheXmlFileOnly);
        level->getElementEngine()->getLayer(0)->setName("renamed");
        EXPECT_FALSE(level->save("bay"));
    }
    EXPECT_EQ(file("bay.bin"), before);
    // Loading proves that the two files on the disk still belong together, which comparing the
    // binary file alone wouldn't show.
    EXPECT_TRUE(makeLevel(true)->load("bay", true));
    EXPECT_EQ(file("bay.xml").find("renamed"), std::string::npos) << "the XML file is a new one";

    // A hundred empty layers are long in the XML file, but only six counts each in the binary one.
    for (int i = 0; i < 100; ++i)
        level->getElementEngine()->addLayer();
    // A hundred layers with six counts of four bytes each add 2400 bytes to the binary file, which
    // is exactly what it gets on top of its old size.
    const auto roomForTheBinaryFileOnly = before.size() + 100 * 6 * sizeof(std::int32_t);
    {
        const support::FullDisk full(roomForTheBinaryFileOnly);
        EXPECT_FALSE(level->save("bay"));
    }
    // The level in memory now has 103 layers, but the pair from the first save must still be there
    // and load.
    EXPECT_TRUE(makeLevel(true)->load("bay", true));
}

TEST_F(LevelFilesTest, ALevelThatCannotBeSavedKeepsItsName)
{
    const std::unique_ptr<Level> level = makeRichLevel();
    ASSERT_TRUE(level->save("bay"));
    // The path leads through folders that don't exist, so no file can be opened. The level takes
    // on a new name only when its save succeeds.
    EXPECT_FALSE(level->save("no/such/../../../../../../place"));
    EXPECT_EQ(level->getFilename(), "bay");
}
