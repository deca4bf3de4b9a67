#include "EntityTest.h"

#include "core/files/Pathnames.h"
#include "entities/definitions/EatenEntityDefs.h"
#include "entities/definitions/ElementEntityDefs.h"
#include "entities/definitions/EntityAICategories.h"
#include "entities/definitions/TotalEntitiesEaten.h"
#include "host/Files.h"
#include "profile/LevelProgress.h"
#include "profile/MidLevelProgress.h"
#include "profile/Profiles.h"

#include <filesystem>

namespace {

constexpr const char* wholeFile = R"(<entityintersections>
  <entitydef name="unknown" natwidth="1"/>
  <entitydef name="fish" coverage="0.4" natwidth="300" natheight="150" ar="0.5" natdiam="335"
      stomachx="0.1" mouthentryx="0.4" overret="true" retleft="-0.5" rettop="-0.1" retright="0.5"
      retbottom="0.15" shadowtype="self" shadoffy="0.2">
    <collisionshapes/>
  </entitydef>
</entityintersections>)";

class DefinitionsTest : public EntityTest {
protected:
    DefinitionsTest()
    {
        std::filesystem::create_directories(folders.data.path() + folder);
        defs.addDef(fish);
    }

    void write(const char* extension, const std::string& content)
    {
        ASSERT_TRUE(host::files::writeAtomic(folder + "entityintersections" + extension, content));
    }
    std::string read(const char* extension)
    {
        return host::files::read(folder + "entityintersections" + extension);
    }

    const std::string folder = BGUI::Pathnames::instance().getEditableAssets();
    ElementEntityDefs& defs = ElementEntityDefs::instance();
    const Entity fish = ball("fish");
};

class TotalsTest : public EntityTest {
protected:
    TotalsTest()
    {
        kinds.addAndSetEaten("tuna", tuna);
        kinds.addAndSetEaten("crab", ball());
        kinds.setEaten("tuna", smallTuna);
        kinds.setEaten("misspelt", stray);
        kinds.initDefs();
    }
    ~TotalsTest() override { endProfiles(); }

    static void endProfiles()
    {
        TotalEntitiesEaten::deleteInstance();
        LevelProgress::deleteInstance();
        MidLevelProgress::deleteInstance();
        Profiles::deleteInstance();
    }
    static TotalEntitiesEaten& openProfile()
    {
        TotalEntitiesEaten::instance();
        Profiles::instance().makeSureAProfileIsActive();
        return TotalEntitiesEaten::instance();
    }

    EatenEntityDefs& kinds = EatenEntityDefs::instance();
    const Entity tuna = ball();
    const Entity smallTuna = ball();
    const Entity stray = ball();
};

}

TEST_F(DefinitionsTest, TheGeometryFileGivesCreaturesTheirSizeMouthAndShadow)
{
    write(".xml", wholeFile);
    ASSERT_TRUE(defs.readIntersectionsXML());
    EXPECT_TRUE(fish->getCollisionShapes().getShapes().empty());
    EXPECT_DOUBLE_EQ(fish->widthToArea(100), 2000);
    EXPECT_DOUBLE_EQ(fish->getReticleAspectRatio(), 0.25);
    EXPECT_EQ(fish->getMouthEntryPos(), Vector2d(0.4, 0));
    EXPECT_EQ(fish->getShadowType(), ElementEntity::selfShadow);
}

TEST_F(DefinitionsTest, TheGeometryFileIsWrittenBackWithoutVariantsAndReadsTheSame)
{
    write(".xml", wholeFile);
    ASSERT_TRUE(defs.readIntersectionsXML());
    addCircle(fish->getMouthShapes(), {0.4, 0}, 0.1);
    addBox(fish->getHelperArrowShapes(), {0, 0, 1, 1});
    const Entity variant = fish->cloneEntity();
    variant->setName("fish_variant", false);
    variant->setUseOthersInterVars(true);
    defs.addDef(variant);
    ASSERT_TRUE(defs.writeIntersectionsXML());
    const std::string first = read(".xml");
    EXPECT_EQ(first.find("variant"), std::string::npos);

    const Entity fresh = ball("fish");
    defs.addDef(fresh);
    ASSERT_TRUE(defs.readIntersectionsXML() && defs.writeIntersectionsXML());
    EXPECT_EQ(read(".xml"), first);

    // The outline is a square of 1, whose corners are cut off at 0.2.
    EXPECT_NEAR(fresh->getRoundedHelperOutlineLength(), 4 * (0.6 + 0.2 * std::sqrt(2)), 1e-9);
}

TEST_F(DefinitionsTest, SizesThatCannotBeLeaveTheDefinitions)
{
    write(".xml", R"(<a><entitydef name="fish" coverage="0" natwidth="-4" natheight="25" ar="-1"
                                   overret="true"/></a>)");
    ASSERT_TRUE(defs.readIntersectionsXML());
    EXPECT_EQ(fish->getNaturalWidth(), 50);
    EXPECT_EQ(fish->areaToWidth(100), 10);
    EXPECT_EQ(fish->getReticleAspectRatio(), 0.5);
}

TEST_F(DefinitionsTest, TheBinaryFileIsTakenWholeOrNotAtAll)
{
    fish->setNaturalWidth(300);
    ASSERT_TRUE(defs.writeIntersectionsBinary());
    const std::string whole = read(".bin");

    for (std::size_t length = 0; length <= whole.size(); ++length) {
        const Entity fresh = ball("fish");
        defs.addDef(fresh);
        write(".bin", whole.substr(0, length));
        const bool isWhole = length == whole.size();
        EXPECT_EQ(defs.readIntersectionsBinary(), isWhole) << length;
        EXPECT_EQ(fresh->getNaturalWidth(), isWhole ? 300 : 50) << length;
        EXPECT_EQ(fresh->getCollisionShapes().getShapes().size(), 1u) << length;
    }
}

// By their categories, creatures know whom to hunt and whom to flee from.
TEST_F(DefinitionsTest, ANameThatIsAddedTwiceResolvesToItsFirstCategory)
{
    const Entity second = ball("fish");
    EXPECT_NE(second->getAICategory(), fish->getAICategory());
    second->setNameCustomAICategory("trout", "fish");
    EXPECT_EQ(second->getAICategory(), fish->getAICategory());
    EXPECT_EQ(EntityAICategories::instance().getCategoryFromName("trout"), -1);
}

TEST_F(TotalsTest, TheGalleryShowsACopyOfEachKind)
{
    EXPECT_NE(kinds.getDef(0)->getDef(), tuna);
    EXPECT_EQ(kinds.getDef(1)->getDef()->getEatenEntityIndex(), 1);
}

TEST_F(TotalsTest, VariantsCountAsTheirKindAndTotalsSurviveARestart)
{
    TotalEntitiesEaten& totals = openProfile();
    totals.addEntities(*smallTuna, 2);
    totals.addEntities(*stray, 100);
    const std::array tunaAndFourCrabs = {EatenCount{0, 1}, EatenCount{1, 4}};
    EXPECT_EQ(totals.addEatenEntities(tunaAndFourCrabs), 5);
    EXPECT_EQ(totals.getNumEatenSpecificType("tuna"), 3);
    EXPECT_EQ(totals.getGalleryEatenNumProfile().at("tuna").count, 0);

    endProfiles();
    EXPECT_EQ(openProfile().getTotalEntitiesEaten(), 7);
    EXPECT_EQ(openProfile().getGalleryEatenNumProfile().at("crab").count, 4);
}

TEST_F(TotalsTest, AFileWithOddEntriesLoadsWhatItCan)
{
    folders.writePrefs("otherea.xml", R"(<a><eatenentity name="yeti" num="5"/><eatenentity num="6"/>
        <eatenentity name="tuna" num="2147483647"/><eatenentity name="crab" num="x"/></a>)");
    TotalEntitiesEaten& totals = TotalEntitiesEaten::instance();
    totals.init("", "other");
    totals.addEntities(*tuna, 1);

    EXPECT_EQ(totals.getEatenNumProfile().size(), 2u);
    EXPECT_EQ(totals.getNumEatenSpecificType("crab"), 0);
    EXPECT_EQ(totals.getTotalEntitiesEaten(), 2147483647);
}
