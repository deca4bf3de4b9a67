/*
 * Checks what creature definitions read from and write to their geometry files, and how meals are
 * counted by kind and kept in a profile. The geometry tests register a definition under a name,
 * put a file in the assets folder or let the table write one, then look at what the definition has
 * become. The tests of the totals register two kinds of prey, open a profile, and delete the
 * singletons to imitate a restart. Both groups work on shared instances, so the order of
 * registering, opening and deleting matters.
 */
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

// The fixture registers no definition called "unknown", so reading has to pass over the first
// entry and still reach the second. The empty collisionshapes element takes away the shape that
// the fish had before.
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
        // The folder is made below the data path, while writeAtomic and read get the name without
        // that path. Members are initialised before this body runs, so folder, defs and fish can
        // be used here although they are declared further down.
        std::filesystem::create_directories(folders.data.path() + folder);
        defs.addDef(fish);
    }

    // A failed ASSERT leaves only this helper and not the test that called it, so the test runs on
    // with whatever file was there before.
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

// The game counts meals with addEatenEntities. Only tests call addEntities.
class TotalsTest : public EntityTest {
protected:
    TotalsTest()
    {
        // Kinds are numbered in the order in which they are added, which tunaKind and crabKind
        // below rely on. The small tuna joins the kind that exists already, while "misspelt" names
        // none, so the stray stays without a kind.
        kinds.addAndSetEaten("tuna", tuna);
        kinds.addAndSetEaten("crab", ball());
        kinds.setEaten("tuna", smallTuna);
        kinds.setEaten("misspelt", stray);
        kinds.initDefs();
    }
    ~TotalsTest() override { endProfiles(); }

    // Deleting the instances makes the next openProfile() start from what is on disk. The
    // destructor does it too, so that no counts reach the next test.
    static void endProfiles()
    {
        TotalEntitiesEaten::deleteInstance();
        LevelProgress::deleteInstance();
        MidLevelProgress::deleteInstance();
        Profiles::deleteInstance();
    }
    // The totals are fetched anew after a profile has become active. With a profile open, a second
    // call leaves the counts as they are.
    static TotalEntitiesEaten& openProfile()
    {
        TotalEntitiesEaten::instance();
        Profiles::instance().makeSureAProfileIsActive();
        return TotalEntitiesEaten::instance();
    }

    static constexpr int tunaKind = 0, crabKind = 1;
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
    EXPECT_TRUE(fish->getCollisionShapes().getShapes().empty()) << "its old shape stays";
    constexpr double width = 100, aspectRatio = 0.5, coverage = 0.4;
    // A width of 100 gives a height of 100 * 0.5 = 50, and 0.4 of that rectangle is an area of
    // 2000.
    EXPECT_DOUBLE_EQ(fish->widthToArea(width), width * (width * aspectRatio) * coverage);
    constexpr double frameWidth = 0.5 + 0.5, frameHeight = 0.1 + 0.15;
    // The frame is 1 wide and 0.25 high, so its ratio is 0.25. The "ar" of the file is 0.5, so a
    // frame that was ignored would show here.
    EXPECT_DOUBLE_EQ(fish->getReticleAspectRatio(), frameHeight / frameWidth);
    EXPECT_EQ(fish->getMouthEntryPos(), Vector2d(0.4, 0));
    EXPECT_EQ(fish->getShadowType(), ElementEntity::selfShadow);
}

TEST_F(DefinitionsTest, TheGeometryFileReadsTheSameAfterTheEditorHasWrittenIt)
{
    write(".xml", wholeFile);
    ASSERT_TRUE(defs.readIntersectionsXML());
    addCircle(fish->getMouthShapes(), {0.4, 0}, 0.1);
    addBox(fish->getHelperArrowShapes(), {0, 0, 1, 1});
    ASSERT_TRUE(defs.writeIntersectionsXML());
    const std::string written = read(".xml");

    // The second round starts from a definition without mouth or arrow shapes. What reading loses
    // is therefore missing from the second file, and the texts differ.
    defs.addDef(ball("fish")); // takes the place of the other, and has none of this
    ASSERT_TRUE(defs.readIntersectionsXML() && defs.writeIntersectionsXML());
    EXPECT_EQ(read(".xml"), written);
}

// A variant has the geometry of its base.
TEST_F(DefinitionsTest, TheEditorWritesNoGeometryOfVariants)
{
    const Entity variant = fish->cloneEntity();
    variant->setName("fish_variant", false);
    // This flag marks the geometry as borrowed.
    variant->setUseOthersInterVars(true);
    defs.addDef(variant);
    ASSERT_TRUE(defs.writeIntersectionsXML());
    EXPECT_EQ(read(".xml").find("variant"), std::string::npos);
}

// The bits of an eaten creature start from this softer outline.
TEST_F(DefinitionsTest, ReadingTheGeometryCutsTheCornersOffTheOutline)
{
    addBox(fish->getHelperArrowShapes(), {0, 0, 1, 1});
    ASSERT_TRUE(defs.writeIntersectionsXML() && defs.readIntersectionsXML());
    constexpr double cut = 0.2; // off both ends of each side
    // Each side of length 1 keeps 1 - 2 * 0.2 = 0.6, and each corner becomes a diagonal of 0.2 *
    // sqrt(2), about 0.283. The four together make about 3.53.
    EXPECT_NEAR(fish->getRoundedHelperOutlineLength(), 4 * (1 - 2 * cut + cut * std::sqrt(2)),
                1e-9);
}

TEST_F(DefinitionsTest, ImpossibleSizesInTheGeometryFileAreIgnored)
{
    write(".xml", R"(<a><entitydef name="fish" coverage="0" natwidth="-4" natheight="25" ar="-1"
                                   overret="true"/></a>)");
    ASSERT_TRUE(defs.readIntersectionsXML());
    EXPECT_EQ(fish->getNaturalWidth(), 50) << "it has a width that can't be";
    // An area of 100 gives a width of 10 only if the aspect ratio and the coverage still multiply
    // to 1.
    EXPECT_EQ(fish->areaToWidth(10 * 10), 10) << "it has a shape or a coverage that can't be";
    EXPECT_EQ(fish->getReticleAspectRatio(), 25.0 / 50) << "the height, which can be, is ignored";
}

// Only definitions written as scripts read their geometry from this file.
TEST_F(DefinitionsTest, ABinaryGeometryFileThatIsCutShortChangesNothing)
{
    const int usualWidth = fish->getNaturalWidth();
    fish->setNaturalWidth(300);
    ASSERT_TRUE(defs.writeIntersectionsBinary());
    const std::string whole = read(".bin");

    // The last length is the whole file, so the loop also proves that the uncut one is read. Each
    // turn registers a fresh fish, or a value taken over in one turn could hide in the next.
    for (std::size_t length = 0; length <= whole.size(); ++length) {
        const Entity fresh = ball("fish");
        defs.addDef(fresh);
        write(".bin", whole.substr(0, length));
        const bool isWhole = length == whole.size();
        EXPECT_EQ(defs.readIntersectionsBinary(), isWhole) << length;
        EXPECT_EQ(fresh->getNaturalWidth(), isWhole ? 300 : usualWidth) << length;
        EXPECT_EQ(fresh->getCollisionShapes().getShapes().size(), 1u) << length;
    }
}

// By their categories, creatures know whom to hunt and whom to flee from. All players' creatures share one.
TEST_F(DefinitionsTest, ACreatureCanShareTheCategoryOfAnother)
{
    const Entity second = ball("fish");
    // Two definitions of the same name still have different categories until one is told to share.
    EXPECT_NE(second->getAICategory(), fish->getAICategory());
    second->setNameCustomAICategory("trout", "fish");
    EXPECT_EQ(second->getAICategory(), fish->getAICategory()) << "who hunts fish ignores a trout";
    EXPECT_EQ(EntityAICategories::instance().getCategoryFromName("trout"), -1)
        << "trouts are a category of their own, too";
}

// The gallery changes the size and the pose of what it shows.
TEST_F(TotalsTest, TheGalleryShowsACopyOfEachKind)
{
    EXPECT_NE(kinds.getDef(tunaKind)->getDef(), tuna) << "it shows the definition itself";
    EXPECT_EQ(kinds.getDef(crabKind)->getDef()->getEatenEntityIndex(), crabKind);
}

TEST_F(TotalsTest, AMealCountsForItsKindInWhateverFormItIsEaten)
{
    TotalEntitiesEaten& totals = openProfile();
    totals.addEntities(*tuna, 1);
    totals.addEntities(*smallTuna, 2);
    // These 100 must be in neither the sum of the tuna nor the total.
    totals.addEntities(*stray, 100); // has no kind
    EXPECT_EQ(totals.getNumEatenSpecificType("tuna"), 1 + 2);
    EXPECT_EQ(totals.getTotalEntitiesEaten(), 1 + 2);
}

TEST_F(TotalsTest, TheMealsOfALevelAreAddedAndKeptAfterARestart)
{
    const std::array meals = {EatenCount{tunaKind, 1}, EatenCount{crabKind, 4}};
    EXPECT_EQ(openProfile().addEatenEntities(meals), 1 + 4);
    // From here on, the counts can come only from what was saved.
    endProfiles();
    EXPECT_EQ(openProfile().getNumEatenSpecificType("tuna"), 1);
    EXPECT_EQ(openProfile().getNumEatenSpecificType("crab"), 4);
}

// The gallery takes only the kinds from this copy. The numbers that it shows are the totals themselves.
TEST_F(TotalsTest, TheCopyForTheGalleryStaysAsItIsUntilTheNextOne)
{
    TotalEntitiesEaten& totals = openProfile();
    totals.addEntities(*tuna, 3);
    // at() throws if the name is missing, so a kind that was never eaten needs an entry with the
    // count 0.
    EXPECT_EQ(totals.getGalleryEatenNumProfile().at("tuna").count, 0);
    totals.copyActiveToGallery();
    EXPECT_EQ(totals.getGalleryEatenNumProfile().at("tuna").count, 3);

    endProfiles();
    EXPECT_EQ(openProfile().getGalleryEatenNumProfile().at("tuna").count, 3)
        << "it is empty after a restart";
}

TEST_F(TotalsTest, AFileWithOddEntriesLoadsWhatItCan)
{
    // Of the four entries, "yeti" is no kind, the second has no name and the crab's number can't
    // be read. The tuna already has the largest 32-bit int, so one more must leave the count and
    // the total there instead of overflowing.
    folders.writePrefs("otherea.xml", R"(<a><eatenentity name="yeti" num="5"/><eatenentity num="6"/>
        <eatenentity name="tuna" num="2147483647"/><eatenentity name="crab" num="x"/></a>)");
    TotalEntitiesEaten& totals = TotalEntitiesEaten::instance();
    totals.init("", "other");
    totals.addEntities(*tuna, 1);

    EXPECT_EQ(totals.getEatenNumProfile().size(), 2u);
    EXPECT_EQ(totals.getNumEatenSpecificType("crab"), 0);
    EXPECT_EQ(totals.getTotalEntitiesEaten(), 2147483647);
}
