/*
 * Drives the level editor through its own menus and dialogs, then checks two things: what the
 * level files hold, and whether the editor still regards something as unsaved. Tests often read a
 * file's bytes before a step and compare them after it. The editor starts with a new level that
 * already counts as unsaved, so leaving or loading raises a question unless a test saves first. A
 * second fixture adds a saved level with an animated decoration, for tests that delete or rename
 * its animation. The last tests run Lua commands over the level files and look for their lines in
 * the log.
 */
#include "editor/EditorTest.h"
#include "editor/LevelReports.h"
#include "graphics/images/ImageMaps.h"
#include "graphics/sprites/AnimationDefs.h"
#include "support/FullDisk.h"
#include "world/elements/ElementDecoration.h"

namespace {

// The helpers go through the same dialogs as an author. They rely on the unsaved state in which
// the editor starts, so a saveAs before them changes which windows appear.
class FilesTest : public EditorTest {
protected:
    // Takes the key of a localised text, not the label itself, so the tests don't depend on the
    // wording of the buttons.
    void answer(const char* key) { hit(BGUI::localText(key)); }

    // Whether a message is open that names this level or file.
    bool isTold(const std::string& name) { return message().find(name) != std::string::npos; }

    // Needs something unsaved, or the first Save button doesn't appear. The second one belongs to
    // the dialog that asks for a name. What comes next differs by test (the main menu, a refusal
    // or a question about replacing), so the callers check that themselves.
    void leaveAs(const std::string& name)
    {
        menu("File", "Exit");
        hit("Save");
        fill("Filename", name);
        hit("Save");
    }

    // Leaves the editor with an unsaved change, and comes back.
    void giveUpAChange()
    {
        menu("Layers", "Add Layer");
        menu("File", "Exit");
        hit("Don't Save");
        // A fatal assertion ends this helper but not the test that called it, whose own checks
        // still run.
        ASSERT_TRUE(waitFor(ScreenName::mainMenu));
        openEditor(ScreenName::levelEditor);
        EXPECT_FALSE(editor().needClosingSaveWindow()) << "the change is still there";
    }

    // Writes a level that holds one fish and one entity of a definition that doesn't exist.
    static void writeLevelWithStranger()
    {
        support::TestLevel level("odd");
        level.addSubLevel("odd1");
        level.addEntity(fish, {0, 300}, 500);
        // Renaming the entity after it was added leaves a name without a definition. The fish
        // before it stays valid, so the level can be loaded in part. The entities end up in the
        // files of "odd1", which the tests compare.
        level.addEntity(fish, {0, 400}, 500).setName("stranger", false);
        level.save();
    }

    // Describes a level's files as they are, without the steps that follow loading. Only the order
    // of the draw priorities counts, because the editor makes equal ones distinct.
    static std::vector<std::string> contentOfFiles(const std::string& name)
    {
        const std::string path = levelFiles::levelFolder() + name;
        const std::unique_ptr<Level> level = levelFiles::makeEmpty();
        // A level consists of two files, and both must be readable. If the XML fails, the binary
        // isn't tried.
        EXPECT_TRUE(level->readNewXML(path + ".xml") && level->readBinary(path + ".bin"));

        const ElementEngine& engine = *level->getElementEngine();
        // The numbering starts again at 0 in each layer. Priorities 3, 3 and 8 become 0, 1 and 2,
        // just as 3, 4 and 8 would, so a save that separates equal ones makes no difference here.
        for (int i = 0; i < engine.getNumLayers(); ++i)
            for (int place = 0; const auto& element : inDrawOrder(*engine.getLayer(i)))
                element->setDrawPriority(place++);
        return contentOf(*level);
    }

    // Every edit of an element replaces it by a copy, which must not lose anything either.
    void replaceAllByCopies()
    {
        // The edit itself does nothing, so whatever differs after a later save was lost in
        // copying. Each element is listed with the index of its layer, which the command needs to
        // find it.
        Selection all;
        for (int i = 0; i < editor().getNumLayers(); ++i)
            for (const auto& element : inDrawOrder(*editor().getLayer(i)))
                all.push_back({element, i});
        EXPECT_TRUE(history().run<CommandChangeElements>(editor(), all, [](Element&) {}));
    }
};

TEST_F(FilesTest, LeavingSavesUnderTheGivenName)
{
    // No edit is needed first, because the new level already counts as unsaved.
    leaveAs("mine");
    EXPECT_TRUE(waitFor(ScreenName::mainMenu));
    EXPECT_TRUE(levelFiles::load("mine")->isComplete());
}

TEST_F(FilesTest, ANameInAnotherFolderIsRefused)
{
    // The name would lead out of the level folder. The refusal has to name it, and the editor must
    // stay open so that the level isn't lost.
    leaveAs("../outside");
    EXPECT_TRUE(isTold("../outside"));
    hit("Ok");
    EXPECT_TRUE(editor().isVisible());
}

TEST_F(FilesTest, TheEditorStaysOpenIfTheDiskIsFull)
{
    // The disk stays full until this object is destroyed, here at the end of the test. The level
    // to be replaced exists already, hence the question before the failure.
    const support::FullDisk full;
    leaveAs("sink1part1_0");
    answer("yes"); // to replacing that level
    EXPECT_TRUE(isTold("sink1part1_0"));
    hit("Ok");
    // A failed save must not clear the unsaved state, or the next exit would drop the level
    // without asking.
    EXPECT_TRUE(editor().isVisible() && editor().needClosingSaveWindow());
}

TEST_F(FilesTest, TheEditorStaysOpenIfAnotherLevelShallNotBeReplaced)
{
    // Read before the dialog opens, so that even a partial overwrite would show in the comparison.
    const std::string other = levelFile("sink1part1_0.bin");
    leaveAs("sink1part1_0");
    answer("no");
    EXPECT_EQ(levelFile("sink1part1_0.bin"), other);
    EXPECT_TRUE(editor().isVisible() && editor().needClosingSaveWindow());
}

TEST_F(FilesTest, ChangesThatAreGivenUpAtTheExitAreGone)
{
    // Gives the level a name and a file to which the editor can return. The layer added afterwards
    // is not in that file, so one layer is left.
    saveAs("mine");
    giveUpAChange();
    EXPECT_EQ(editor().getLevel()->getFilename(), "mine");
    EXPECT_EQ(editor().getNumLayers(), 1);
}

TEST_F(FilesTest, AfterANewLevelIsGivenUpTheEditorStartsWithTheFirstLevelOfTheGame)
{
    giveUpAChange();
    EXPECT_EQ(editor().getMultiLevel()->getFilename(), "sink1part1");
}

TEST_F(FilesTest, SavingWaitsForAName)
{
    menu("File", "Save Level As...");
    // With no name typed yet, Enter must leave the dialog open. The same dialog then takes the
    // name, and the second Enter saves.
    key(Key::enter);
    EXPECT_TRUE(findShown("savelevel"));
    type("mine");
    key(Key::enter);
    EXPECT_TRUE(levelFiles::exists(levelFiles::levelFolder(), "mine"));
}

TEST_F(FilesTest, TheDialogsStartWithTheNameOfTheOpenLevel)
{
    saveAs("mine");
    menu("File", "Save Level As...");
    type("2"); // after that name
    key(Key::enter);
    EXPECT_TRUE(levelFiles::exists(levelFiles::levelFolder(), "mine2"));
    menu("File", "Load Level...");
    EXPECT_EQ(shown<BGUI::ListBox>("files").getSelectedString(), "mine2");
}

TEST_F(FilesTest, TheListOfLevelsIsInOrderAndHasEachOnce)
{
    saveAs("mine");
    // The second opening would reveal a list that is filled again without being emptied. The
    // strict comparison of neighbouring rows checks order and uniqueness together: "mine" after
    // "mine" fails as much as "pond" before "mine".
    for (int times = 0; times < 2; ++times) {
        menu("File", "Load Level...");
        const auto& list = shown<BGUI::ListBox>("files");
        EXPECT_GE(list.getItem("mine"), 0);
        for (int row = 1; row < list.getNumItems(); ++row)
            EXPECT_LT(list.getString(row - 1), list.getString(row));
        hit("Cancel");
    }
}

TEST_F(FilesTest, ClosingTheWindowIsHeldBackWhileSomethingIsUnsaved)
{
    // The request comes without any edit, since the new level is unsaved from the start. The
    // engine must go on running while the question is open.
    headless.engine.requestClose();
    step(2);
    EXPECT_FALSE(headless.engine.isEnding());
    hit("closinglevelsave", "Cancel");

    saveAs("mine");
    EXPECT_FALSE(editor().holdBackClose());
}

TEST_F(FilesTest, SelectingIsNoChangeToBeSaved)
{
    addFish({});
    saveAs("mine");
    tool("Select");
    // The box runs around the middle of the screen, where the fish is. Without the check of the
    // selection's size, a stroke that missed it would pass the test unnoticed.
    stroke(300, 300, 700, 500);
    ASSERT_EQ(selection().size(), 1);
    EXPECT_FALSE(editor().needClosingSaveWindow());
}

TEST_F(FilesTest, ALevelIsLoadedEvenIfNoneIsOpen)
{
    writeLevel("pond", 1);
    // A new multi-level has no sub-levels, so afterwards no level is open. The question about
    // saving concerns the level with which the editor started.
    menu("File", "New MultiLevel");
    hit("Don't Save");
    menu("File", "Load Level...");
    pickRow("files", "pond_0");
    hit("Load");
    EXPECT_EQ(editor().getLevel()->getFilename(), "pond_0");
}

TEST_F(FilesTest, AMultiLevelIsLoadedFromItsList)
{
    writeLevel("pond", 1);
    saveAs("mine"); // or the editor asks whether to save
    menu("File", "Load MultiLevel...");
    pickRow("files", "pond");
    hit("Load");
    EXPECT_TRUE(editor().getMultiLevel()) << "it isn't loaded";
}

TEST_F(FilesTest, ANewLevelAsksWhetherToSaveTheOpenOne)
{
    menu("File", "New Level");
    EXPECT_TRUE(findShown("closinglevelsave"));
}

TEST_F(FilesTest, LoadingAsksWhetherToSaveEvenAnotherSubLevel)
{
    openPond(2);
    // The fish goes into the first sub-level, and then the second becomes the current one. The
    // question must depend on the edits of both, not just on those of the level in view.
    addFish({});
    editor().setCurrentLevelIndex(1);
    menu("File", "Load Level...");
    pickRow("files", "pond_1");
    hit("Load");
    EXPECT_TRUE(findShown("closinglevelsave"));
}

TEST_F(FilesTest, TheSelectionEndsWithAChangeToAnotherSubLevel)
{
    openPond(2);
    addFish({});
    editor().setCurrentLevelIndex(1);
    EXPECT_TRUE(selection().empty());
}

TEST_F(FilesTest, LoadingAMistypedNameKeepsTheOpenLevel)
{
    saveAs("mine");
    menu("File", "Load Level...");
    fill("Filename", "mien");
    hit("Load");
    EXPECT_TRUE(isTold("mien"));
    // The failed load must come to nothing before the open level is replaced.
    EXPECT_EQ(editor().getLevel()->getFilename(), "mine");
}

// All places of a level in a multi-level share its elements, but each has a trigger area of its own.
TEST_F(FilesTest, ASubLevelThatIsUsedSeveralTimesKeepsTheEditsOfAllItsPlaces)
{
    saveAs("shared");
    menu("File", "New MultiLevel");
    // The places get the areas 0, 1 and 2, so that each can be recognised after the switches and
    // the removal.
    for (int place = 0; place < 3; ++place) {
        editor().addSubLevel("shared");
        editor().getMultiLevel()->getLevel(place)->triggerArea = place;
    }
    // Adds one fish through place 1 and one through place 0. As the places share their elements,
    // both fish belong to the same level, which is why two are expected after loading.
    for (const int place : {1, 0}) {
        editor().setCurrentLevelIndex(place);
        EXPECT_EQ(editor().getLevel()->triggerArea, place) << "the area of another place";
        addFish({});
    }
    EXPECT_FALSE(editor().wouldLoseEdits(0)) << "it warns, but the other places keep the fish";
    // The remaining places move up by one: the areas 1 and 2 are now found at 0 and 1.
    editor().removeSubLevel(0);
    saveAs("pond");

    editor().loadMultiLevel("pond");
    EXPECT_EQ(countElements(), 2) << "a fish is lost";
    for (const int place : {0, 1}) // which were 1 and 2 before the removal
        EXPECT_EQ(editor().getMultiLevel()->getLevel(place)->triggerArea, place + 1);
}

TEST_F(FilesTest, ASubLevelThatIsSavedByItselfHasNoEditsToLose)
{
    openPond(1);
    addFish({});
    EXPECT_TRUE(editor().wouldLoseEdits(0));
    menu("File", "Save Level");
    EXPECT_FALSE(editor().wouldLoseEdits(0));
}

TEST_F(FilesTest, SavingASubLevelDoesNotSaveItsMultiLevel)
{
    openPond(1);
    addFish({});
    // Now two things are unsaved, the sub-level and the list that holds it. Saving the level
    // settles the first, and the second must still raise the question.
    editor().setMultiLevelChanged(); // as by its dialogs
    menu("File", "Save Level");
    EXPECT_TRUE(editor().needClosingSaveWindow());
}

TEST_F(FilesTest, AFailedSaveChangesNothingOfAMultiLevel)
{
    openPond(2);
    addFish({});
    editor().setCurrentLevelIndex(1);
    // The first sub-level has one fish and would fit on the small disk, the second has a hundred
    // and doesn't. A save that wrote them one after the other would leave a new first file beside
    // an old second one.
    for (int i = 0; i < 100; ++i)
        addFish({});
    const std::string before = levelFile("pond_0.bin");
    {
        // The inner scope ends the shortage, so the second save below has room again.
        const support::FullDisk full(4000); // too small for a hundred fish
        control('S');
    }
    EXPECT_TRUE(isTold("pond"));
    EXPECT_EQ(levelFile("pond_0.bin"), before) << "although the disk has room for it";
    EXPECT_TRUE(editor().wouldLoseEdits(0));
    hit("Ok");
    // The edits must have survived the failure, because this save writes them without any further
    // change.
    control('S');
    EXPECT_NE(levelFile("pond_0.bin"), before);
    EXPECT_FALSE(editor().wouldLoseEdits(0));
}

TEST_F(FilesTest, AnIncompleteLevelIsNeverWrittenBackWithoutAsking)
{
    writeLevelWithStranger();
    const std::string original = levelFile("odd1.bin");
    editor().loadMultiLevel("odd");
    step(2);
    EXPECT_TRUE(isTold("odd"));
    hit("Ok");

    // Neither a save without an edit nor one whose question is answered with no may alter the
    // file, since the stranger's data would be lost from it.
    control('S');
    addFish({});
    control('S');
    answer("no");
    EXPECT_EQ(levelFile("odd1.bin"), original);

    control('S');
    answer("yes");
    // The fish makes the bytes differ once the author agrees, and after that nothing is left to
    // save.
    EXPECT_NE(levelFile("odd1.bin"), original);
    EXPECT_FALSE(editor().needClosingSaveWindow());
}

// A saved level with a decoration, whose animation an author then deletes or renames.
class AnimatedDecorationTest : public FilesTest {
protected:
    // Runs after the base fixture has opened the editor. Each test therefore starts with the
    // decoration both in the open level and in the file "mine".
    AnimatedDecorationTest()
    {
        paint("Decoration", 500, 300);
        selected<ElementDecoration>().setAnimationName(weed);
        saveAs("mine");
    }

    // Returns the name of the animation that the decoration shows.
    std::string shownName()
    {
        // Stops at the first decoration in the back layer and passes over other elements, such as
        // a fish. The two other results tell a decoration without a picture from a missing one
        // when a test fails.
        for (const auto& element : inDrawOrder(*editor().getLayer(0)))
            if (const auto* decoration = dynamic_cast<const ElementDecoration*>(element.get()))
                return decoration->hasImage()
                           ? decoration->getCellOrAnimation().getAnimationDefName()
                           : "nothing";
        return "no decoration";
    }

    static constexpr char weed[] = "swayingweed1";
    BGUI::AnimationDefs& animations = BGUI::AnimationDefs::instance();
};

TEST_F(AnimatedDecorationTest, AMissingAnimationIsReportedWhenTheLevelIsLoaded)
{
    // The file still names the animation, so loading must come after the deletion for the gap to
    // be noticed.
    animations.deleteAnimation(weed);
    editor().loadLevel("mine");
    step(2);
    EXPECT_TRUE(isTold("mine"));
    EXPECT_EQ(log.count(weed), 1);
}

TEST_F(AnimatedDecorationTest, ItRemembersADeletedAnimationThroughEditsAndSaves)
{
    // Taken before the deletion, because the same definition is put back under its name at the
    // end.
    const auto deleted = animations[weed];
    animations.deleteAnimation(weed);
    openProperties();
    // Opens the choice of the image and confirms both dialogs without choosing anything. This must
    // not replace the remembered name by an empty choice.
    hit("Image");
    hit("Ok");
    hit("Ok");
    control('S');
    // This level was complete when it was loaded, so saving asks nothing. After the reload below
    // it counts as incomplete, and the save needs a yes.
    EXPECT_EQ(message(), "") << "saving complains";

    editor().loadLevel("mine");
    step(2);
    hit("Ok"); // of the message that something is missing
    addFish({});
    control('S');
    answer("yes");

    animations.addCopiedAnimation(weed, *deleted);
    editor().loadLevel("mine");
    EXPECT_EQ(message(), "") << "something is still missing";
    EXPECT_EQ(shownName(), weed);
}

TEST_F(AnimatedDecorationTest, ItFollowsItsAnimationToANewName)
{
    // The level isn't loaded again, so the decoration in the open level has to take up the new
    // name by itself.
    ASSERT_TRUE(animations.changeName(animations[weed], "other"));
    EXPECT_EQ(shownName(), "other");
}

TEST_F(AnimatedDecorationTest, ItShowsAnAnimationThatWasDeletedAndMadeAnew)
{
    animations.deleteAnimation(weed);
    animations.addAnimation(weed);
    EXPECT_EQ(shownName(), weed);
}

TEST_F(FilesTest, AMultiLevelThatNamesAFileElsewhereIsRefused)
{
    // Written straight to the disk, since the editor refuses such names itself. The path leads out
    // of the level folder.
    ASSERT_TRUE(host::files::writeAtomic(MultiLevel::levelNameToMultiLevelPath("bad"),
                                         "<multilevel><level name='../x'/></multilevel>"));
    editor().loadMultiLevel("bad");
    EXPECT_TRUE(isTold("../x"));
    EXPECT_EQ(editor().getNumLayers(), 1) << "the open level has gone";
}

TEST_F(FilesTest, TheViewOfALevelIsRememberedInTheNextRun)
{
    saveAs("mine");
    // The camera moves after the save, so its position isn't in the file as it was saved.
    editor().getSpriteCamera().setPos({120, -40});
    restart();
    openEditor(ScreenName::levelEditor);
    editor().loadLevel("mine");
    EXPECT_EQ(editor().getSpriteCamera().getPos(), BGUI::Vector2d(120, -40));
}

TEST_F(FilesTest, EveryShippedLevelOpensAndSavesWithoutLoss)
{
    host::files::remove(MultiLevel::levelNameToMultiLevelPath("sink1part1")); // the fixture's copy
    const std::vector<std::string> multiLevels = levelFiles::list(levelFiles::multiLevelFolder());
    // Guards against an empty folder, with which the loop would check nothing and pass.
    ASSERT_GT(multiLevels.size(), 1);

    // Multi-levels may share a level, so each is described before its first save.
    std::map<std::string, std::vector<std::string>> shipped;
    for (const std::string& multiLevel : multiLevels) {
        SCOPED_TRACE(multiLevel);
        const std::string listing = levelFile("multilevels/" + multiLevel + ".xml");
        editor().loadMultiLevel(multiLevel);
        ASSERT_EQ(message(), "");

        std::vector<std::string> names;
        for (int i = 0; i < editor().getMultiLevel()->getNumLevels(); ++i) {
            editor().setCurrentLevelIndex(i);
            // The reference points into the vector and holds until the next emplace_back, which
            // comes in the next round of the loop.
            const std::string& name = names.emplace_back(editor().getLevel()->getFilename());
            if (!shipped.contains(name))
                shipped[name] = contentOfFiles(name);
            replaceAllByCopies();
        }
        step();
        // Writes the copies, not the elements that were loaded, so a member that copying forgets
        // shows up in the comparison.
        editor().saveCurrentMultiLevel();
        ASSERT_FALSE(editor().needClosingSaveWindow());

        EXPECT_EQ(levelFile("multilevels/" + multiLevel + ".xml"), listing);
        // Compares with EXPECT_TRUE because EXPECT_EQ would print both descriptions in full. The
        // listing above must match to the byte, whereas levels are compared by content, as their
        // draw priorities may be renumbered.
        for (const std::string& name : names)
            EXPECT_TRUE(contentOfFiles(name) == shipped[name]) << name;
    }
}

TEST_F(FilesTest, ResavingAllLevelsSkipsIncompleteOnes)
{
    // Leaves the command with the levels that this test writes.
    removeShippedLevels();
    writeLevelWithStranger();
    const std::string original = levelFile("odd1.bin");
    support::runLua("resaveAllLevels()");
    EXPECT_EQ(log.count("odd1: skipped"), 1);
    EXPECT_EQ(levelFile("odd1.bin"), original);
}

TEST_F(FilesTest, ResavingAllLevelsTellsWhichCouldNotBeSaved)
{
    removeShippedLevels();
    writeLevelWithStranger(); // is skipped, and the command must go on
    saveAs("pond");
    // Begins after both levels are written, since those saves need room.
    const support::FullDisk full;
    support::runLua("resaveAllLevels()");
    EXPECT_EQ(log.count("pond: could not be saved"), 1);
}

TEST_F(FilesTest, AReportTellsHowOftenAndWhereEachPictureIsUsed)
{
    removeShippedLevels();
    paint("Entity", 500, 300);
    click(600, 300);
    BGUI::CellPairCounts counts;
    // Asks the painted entity for its pictures, so the expected line names one that is in use,
    // whatever the tool paints by default.
    selected<Element>().countPairUse(counts);
    ASSERT_FALSE(counts.empty());
    const std::string cell = BGUI::ImageMaps::instance().getPairName(counts.begin()->first);
    saveAs("mine");
    writeLevelWithStranger(); // has a fish of that kind

    support::runLua("listEntityUseFrequency()");
    EXPECT_EQ(log.count(cell + ": 2 mine.xml, odd1.xml,"), 1);
    EXPECT_EQ(log.count("starfull: "), 0) << "it lists pictures of the user interface, too";
}

TEST_F(FilesTest, AReportTellsBlurryPicturesFromTooFineOnes)
{
    constexpr int pixels = 100; // the width of the picture's file
    // The first number is the width on the screen, the second that of the file. A picture of 100
    // pixels is blurry at 300 and too fine at 33. The verdicts are compared with each other, so
    // their wording may change.
    const std::string fitting = getSharpnessVerdict(pixels, pixels);
    const std::string blurry = getSharpnessVerdict(3 * pixels, pixels);
    const std::string tooFine = getSharpnessVerdict(pixels / 3, pixels);
    EXPECT_NE(blurry, fitting);
    EXPECT_NE(tooFine, fitting);
    EXPECT_NE(tooFine, blurry);

    removeShippedLevels();
    paint("Decoration", 500, 300);
    auto& star = selected<ElementDecoration>();
    // Three times the width gives the same ratio as the blurry case above, so the report must
    // contain that very verdict.
    star.setWidth(3 * star.getWidth());
    saveAs("mine");
    support::runLua("listEntityUseSize()");
    EXPECT_EQ(log.count("starfull: " + blurry), 1);
}

}
