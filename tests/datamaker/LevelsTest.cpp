#include "datamaker/GameDataFolder.h"

#include "datamaker/Makers.h"
#include "graphics/images/ImageMaps.h"
#include "host/Image.h"
#include "support/AssetRoot.h"
#include "world/ElementEngine.h"
#include "world/Level.h"
#include "world/MultiLevel.h"
#include "world/elements/ElementDecoration.h"
#include "world/elements/ElementGooStart.h"
#include "world/elements/ElementWall.h"

#include <algorithm>

namespace datamaker {
namespace {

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
start   goldfish 10 20 300 single second
pass    creatures
)";

// Cells of 64 x 64 pixels: "sand" is full, "rock" is a smaller square, "coral" lacks its lower half, and
// "arch" has a gate of 32 pixels in it.
class Levels : public GameDataFolder {
protected:
    Levels()
    {
        write("../data/game/built/graphics/imagemaps.xml", R"(<imagemaps>
            <imagemap name="all" width="256" height="64">
            <cell name="sand" x1="0" y1="0" x2="64" y2="64"/>
            <cell name="rock" x1="64" y1="0" x2="128" y2="64"/>
            <cell name="arch" x1="192" y1="0" x2="256" y2="64"/>
            <cell name="coral" x1="128" y1="0" x2="192" y2="32" cropoffsetx="0" cropoffsety="0"
                  origwidth="64" origheight="64"/></imagemap></imagemaps>)");
        host::Image sheet{256, 64, 4, std::vector<std::uint8_t>(256 * 64 * 4, 255)};
        for (int i = 0; i < 256 * 64; ++i) {
            const int x = i % 256, y = i / 256;
            const bool aroundRock = x >= 64 && x < 128 && (x < 80 || x >= 112 || y < 16 || y >= 48);
            const bool inGate = x >= 208 && x < 240 && y >= 32;
            sheet.pixels[i * 4 + 3] = aroundRock || inGate ? 0 : 255;
        }
        host::savePng(sheet, (data / "game/built/graphics/all.png").string());

        write("levels/reef.txt", "sublevel reefa 0.01 5000 -10 20\n");
        write("levels/sublevels/reefa.txt", reef);
    }
    ~Levels() override { BGUI::ImageMaps::deleteInstance(); }

    void make()
    {
        BGUI::ImageMaps::deleteInstance();
        problems = {};
        makeLevels(gamedata, data, problems);
    }

    // The last one of this type in a layer.
    template <class Kind>
    static const Kind& last(const Level& level, int layer, ElementType type, int fromBehind = 0)
    {
        Layer::Elements all;
        level.getElementEngine()->getLayer(layer)->getAllElements(all);
        std::erase_if(all, [&](const auto& element) { return element->getElementType() != type; });
        std::ranges::sort(all, {}, [](const auto& element) { return element->getDrawPriority(); });
        return static_cast<const Kind&>(*all[all.size() - 1 - fromBehind]);
    }

    // Whether a wall reaches here.
    static bool isSolid(const Level& level, const BGUI::Vector2d& point)
    {
        Layer::Elements all;
        level.getElementEngine()->getAllElements(all);
        return std::ranges::any_of(all, [&](const auto& element) {
            return element->getElementType() == ElementType::wall &&
                   element->getExtentX1() < point.x && element->getExtentX2() > point.x &&
                   element->getExtentY1() < point.y && element->getExtentY2() > point.y;
        });
    }

    const support::AssetRoot root{data.string()}; // the makers turn to their own data
};

TEST_F(Levels, areReadByTheGameAsDescribed)
{
    make();
    ASSERT_TRUE(problems.none()) << problems.lines()[0];

    MultiLevel played(nullptr);
    ASSERT_TRUE(played.load("reef"));
    const Level& level = *played.getLevel(0);
    EXPECT_EQ(level.triggerArea, 5000);
    EXPECT_DOUBLE_EQ(level.getMeterPerPix(), 0.01);
    EXPECT_EQ(level.edges.bottom, 400);
    EXPECT_EQ(level.growthRate, 0.2);
    EXPECT_EQ(level.getDrawFarBackWaterAfterLayer(), 0);
    EXPECT_EQ(level.getCharacterLayerNum(), 1);
    EXPECT_TRUE(level.getElementEngine()->getLayer(0)->getHorizonLocked());

    const auto& distant = last<ElementDecoration>(level, 0, ElementType::decoration);
    EXPECT_EQ(distant.getWidth(), 128);
    EXPECT_EQ(distant.getAngle(), -90) << "a flip mirrors it";
    EXPECT_TRUE(distant.getFlipX());

    const auto& coral = last<ElementDecoration>(level, 1, ElementType::decoration, 1);
    EXPECT_NEAR(coral.getPos().y, 200, 20) << "its visible part stands on the ground";
    EXPECT_GT(coral.getPos().y, 200);

    const auto& aroundRock = last<ElementWall>(level, 1, ElementType::wall);
    EXPECT_NEAR(aroundRock.getPos().x, 100, 1);
    EXPECT_NEAR(aroundRock.getWidth(), 32, 2) << "only what can be seen is solid";

    ASSERT_EQ(level.getGooStarts().size(), 1u);
    EXPECT_EQ(level.getGooStarts()[0]->getEntityTypeString(), "goldfish");
    EXPECT_FALSE(level.getGooStarts()[0]->getMultiPlayer1());
}

TEST_F(Levels, haveWallsWherePicturesAreSeenAndThingsStandOnThem)
{
    write("levels/sublevels/reefa.txt", R"(edges -500 -200 500 800
layer  near 1
arch   0 -200 size 4 solid
size   4
ground -500 400  500 400
rocks  sand rock solid
size   1
coral  0
)");
    make();
    ASSERT_TRUE(problems.none()) << problems.lines()[0];
    MultiLevel played(nullptr);
    ASSERT_TRUE(played.load("reef"));
    const Level& level = *played.getLevel(0);

    EXPECT_TRUE(isSolid(level, {-100, -150}));
    EXPECT_TRUE(isSolid(level, {0, -250}));
    EXPECT_FALSE(isSolid(level, {0, -150})) << "one can swim through the gate";

    const double foot = last<ElementDecoration>(level, 0, ElementType::decoration).getPos().y;
    EXPECT_LT(foot, 380) << "rocks rise above their ground";
    EXPECT_TRUE(isSolid(level, {0, foot}));
    EXPECT_FALSE(isSolid(level, {0, foot - 40}));
}

TEST_F(Levels, forgetWhatIsNoLongerDescribed)
{
    make();
    std::filesystem::remove(gamedata / "levels/sublevels/reefa.txt");
    write("levels/sublevels/reefb.txt", reef);
    make();
    EXPECT_TRUE(onlyFaultIsIn("reef.txt:1")) << "it has lost its sub-level";
}

TEST_F(Levels, namesTheLineThatStopsTheBuild)
{
    const char* faults[] = {
        "kelp 0 0",
        "coral",
        "coral 5 5 size big",
        "coral 5 5 red",
        "edges 1 2 3",
        "layer",
        "pass water",
        "water salty",
        "start crab 0 0 100",
        "ground 0 100",
        "ground 0 100 -50 100",
        "ground 0 100 50 100 90",
        "cover sand kelp",
        "rocks sand",
        "rocks sand rock kelp",
        "area kelp 0 0 64 64",
        "many 3 0 100",
        "many 3 0 100 kelp",
        "many 3 100 0 coral",
        "colour red",
    };
    for (const char* fault : faults) {
        write("levels/sublevels/reefa.txt", reef + fault);
        make();
        EXPECT_TRUE(onlyFaultIsIn("reefa.txt:15")) << fault;
    }

    write("levels/sublevels/reefa.txt", "coral 0 0\n");
    make();
    EXPECT_TRUE(onlyFaultIsIn("reefa.txt:1")) << "before the first layer";

    write("levels/sublevels/reefa.txt", reef);
    write("levels/reef.txt", "sublevel atoll 0.01 5000 0 0\n");
    make();
    EXPECT_TRUE(onlyFaultIsIn("reef.txt:1"));
}

}
}
