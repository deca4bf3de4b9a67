/*
 * Works the property dialogs as a user would, by clicks and keys, and then looks at what has
 * reached the elements, layers, levels and files. The broad tests let checkForm fill in a dialog
 * and return the entered values, which checkStored compares with the attributes of the XML that
 * the edited thing writes. The others follow single cases: bad input, Ok and Cancel in nested
 * dialogs, undo, keys and the view while a dialog is open. A nested dialog changes the element
 * only once the properties around it are accepted too.
 */
#include "editor/EditorTest.h"
#include "entities/EntityEmitter.h"
#include "entities/control/ControllerRecords.h"
#include "entities/control/EntityController.h"
#include "world/elements/ElementDecoration.h"
#include "world/elements/ElementPath.h"

#include <map>

namespace {

// The dialogs with the properties of elements, layers and levels.
class DialogsTest : public EditorTest {
protected:
    // Unlike a bare key(), this lets the editor take two steps before the caller looks at the
    // outcome.
    void tapKey(Key which)
    {
        key(which);
        step(2);
    }

    // Returns what the level's files keep of something.
    template <class Kept>
    static BGUI::XmlElement xmlOf(const Kept& kept)
    {
        // The name doesn't matter, because checkStored reads only the attributes.
        BGUI::XmlElement element("kept");
        kept.writeXML(element);
        return element;
    }

    // Checks that each field has set what the files keep by the same name, so that no two fields
    // are mixed up. Fields without a namesake in the files are left out.
    static void checkStored(const Values& entered, const BGUI::XmlElement& kept)
    {
        // These are easily mixed up, and the files have other names for them.
        static const std::map<std::string, std::string> otherNames = {
            {"initialvelocityx", "initvelx"},
            {"initialvelocityy", "initvely"},
            {"parallaxx", "parx"},
            {"parallaxy", "pary"},
            {"comicstart", "comicstartfunction"},
            {"comicend", "comicendfunction"},
        };
        // A label is reduced to its letters and digits in lower case: "Parallax X" becomes
        // "parallaxx", for which otherNames gives "parx". A label whose attribute is spelt
        // differently needs an entry there to be compared.
        for (const auto& [field, value] : entered) {
            std::string name;
            for (const char c : field)
                if (std::isalnum(c))
                    name += char(std::tolower(c));
            if (const auto other = otherNames.find(name); other != otherNames.end())
                name = other->second;

            std::string stored;
            // A result of 0 means that the attribute exists.
            if (kept.queryStringAttribute(name, stored) == 0) {
                // Ticks are stored as words but entered as numbers: "true" counts as 1, and atof
                // turns "false" into 0.
                EXPECT_NEAR(stored == "true" ? 1 : std::atof(stored.c_str()), value, 1e-3)
                    << "\"" << field << "\" sets something else";
            }
        }
    }
};

TEST_F(DialogsTest, ThePropertiesOfEveryElementKeepWhatIsEntered)
{
    // Each pair holds the entry in the list of paint modes and the name of the window. Only the
    // first one spells out std::pair, and the list takes its type from it.
    for (const auto& [mode, dialog] : {std::pair("Goo Start", "goostartproperties"),
                                       {"Wall", "wallproperties"},
                                       {"DefinedArea", "definedareaproperties"},
                                       {"Path", "pathproperties"},
                                       {"Water", "waterproperties"},
                                       {"Decoration", "decorationproperties"},
                                       {"Entity", "Entityproperties"}}) {
        paint(mode, 850, 500);
        // Painting has selected the new element, so the properties that open are its own, although
        // the earlier ones lie at the same place.
        const Values entered = checkForm(dialog, [&] { openProperties(); });
        checkStored(entered, xmlOf(selected<Element>()));
    }
}

TEST_F(DialogsTest, TheBehavioursOfAnEntityKeepWhatIsEntered)
{
    addFish({300, 0});
    openProperties();
    const auto edit = [&](const std::string& behaviour, const char* dialog) {
        // The behaviour must exist before its own dialog can be opened.
        hit(behaviour); // ticks it
        return checkForm(dialog, [&] { hit("Edit " + behaviour); });
    };
    const Values follow = edit("Follow Path", "pathfollow");
    const Values area = edit("Random Area", "randomarea");
    const Values direction = edit("Move Direction", "movedirection");
    const Values emitter = edit("Emitter", "entityemitter");
    // Until this Ok, the four behaviours belong only to the open dialog, so the entity is looked
    // up afterwards.
    hit("Entityproperties", "Ok");

    const auto& entity = selected<ElementEntity>();
    checkStored(follow, xmlOf(*entity.getContVarPathFollow()));
    checkStored(area, xmlOf(*entity.getContVarRandomArea()));
    checkStored(direction, xmlOf(*entity.getContVarMoveDirection()));
    checkStored(emitter, xmlOf(*entity.getEntityEmitter()));
}

TEST_F(DialogsTest, ThePropertiesOfLevelsAndTheirLayersKeepWhatIsEntered)
{
    openPond(3);
    menu("Layers", "Add Layer");
    const auto check = [&](const char* title, const char* entry, const char* dialog) {
        return checkForm(dialog, [&] { menu(title, entry); });
    };

    const Values ofLayer = check("Layers", "Layer Properties...", "layerproperties");
    checkStored(ofLayer, xmlOf(*editor().getLayer(editor().getSelectedLayer())));

    const Values ofLevel = check("File", "Level Properties", "levelproperties");
    BGUI::XmlDocument file;
    // The level's own file comes first in contentOf, and those of the layers follow.
    ASSERT_TRUE(file.loadString(contentOf(*editor().getLevel()).front()));
    checkStored(ofLevel, file.getRoot());
    const WorldBox& edges = editor().getLevel()->edges;
    const std::array inOrder = {edges.left, edges.top, edges.right, edges.bottom};
    // The entered values fall from field to field. If left, top, right and bottom got 9, 8, 7 and
    // 6, mixing up the first two would give 8, 9, 7, 6, which is no longer sorted.
    EXPECT_TRUE(std::ranges::is_sorted(inOrder, std::greater())) // as checkForm enters them
        << "the level's edges are mixed up: " << testing::PrintToString(inOrder);

    const Values ofMultiLevel = check("MultiLevels", "properties", "multilevelproperties");
    // The values are read back from the file on the disk, so it has to be written first.
    editor().saveCurrentMultiLevel();
    ASSERT_TRUE(file.loadString(levelFile("multilevels/pond.xml")));
    checkStored(ofMultiLevel, file.getRoot());

    // Nothing is compared with a file here; this relies on the checks of checkForm alone.
    check("MultiLevels", "levels", "multilevellevels");
}

TEST_F(DialogsTest, TheGridGetsWhatIsEntered)
{
    // Snapping is switched on before the dialog opens, to see that Ok keeps a setting that isn't
    // filled in here.
    menu("View", "Snap to Grid");
    menu("View", "Grid Properties...");
    // Four different numbers, so that mixing up the axes, or size and offset, would show.
    fill("Size X", "40");
    fill("Size Y", "30");
    fill("Offset X", "4");
    fill("Offset Y", "3");
    hit("Ok");
    EXPECT_TRUE(editor().getGrid().x == (Grid::Axis{40, 4}));
    EXPECT_TRUE(editor().getGrid().y == (Grid::Axis{30, 3}));
    EXPECT_TRUE(editor().getGrid().snap) << "elements no longer snap to it";
}

TEST_F(DialogsTest, TheOtherDialogsFitTheScreenAndCanBeCancelled)
{
    // The closer is the button that must make the window disappear.
    const auto visit = [&](const char* name, const std::string& closer = "Cancel") {
        inspect(name);
        hit(name, closer);
        EXPECT_FALSE(findShown(name)) << name << " is still open";
    };
    paint("Decoration", 850, 300);
    openProperties();
    hit("Image");
    visit("cellanimation");
    hit("Colour");
    visit("colourpicker");
    // The two windows visited before lay on top of the properties, which are still open.
    hit("Cancel");

    menu("View", "Grid Properties...");
    visit("gridproperties");
    for (const auto& [entry, dialog] : {std::pair("Save Level As...", "savelevel"),
                                        {"Load Level...", "loadlevel"},
                                        {"Load MultiLevel...", "loadmultilevel"},
                                        {"Exit", "closinglevelsave"}}) {
        menu("File", entry);
        visit(dialog);
    }

    // The dialogs for MultiLevels need one that is open.
    openPond(3);
    menu("File", "Save MultiLevel As...");
    visit("savemultilevel");
    menu("MultiLevels", "levels");
    hit("Add");
    visit("addlevel");
    hit("Remove");
    // The button is found by its localised text. Answering no keeps the sub-level.
    visit("confirmwindow", BGUI::localText("no"));
}

TEST_F(DialogsTest, OkChangesNothingIfNothingWasEdited)
{
    const auto fish = addFish({300, 0});
    // These values are unlike the defaults, so a dialog that resets or swaps one of them on Ok
    // changes the content.
    fish->setColour({1, 0.5, 0.25, 0.75});
    const auto direction = std::make_shared<ContVarMoveDirection>();
    direction->maxSpeed = 7;
    fish->setContVarMoveDirection(direction);
    const auto emitter = std::make_shared<EntityEmitter>();
    emitter->settings.maxEntities = 7;
    fish->setEntityEmitter(emitter);

    const auto before = contentOf(*editor().getLevel());
    openProperties();
    hit("Ok");
    EXPECT_TRUE(contentOf(*editor().getLevel()) == before);
}

TEST_F(DialogsTest, AFieldTakesTextBeyondItsBox)
{
    // 68 characters, and the recognisable end would be missing if the field cut the text to its
    // width.
    const std::string longName = std::string(60, 'w') + " the end";
    menu("Layers", "Layer Properties...");
    fill("Layer Name", longName);
    look("editor_long_text");
    hit("Ok");
    EXPECT_EQ(editor().getLayer(0)->getName(), longName);
}

TEST_F(DialogsTest, AMistypedNumberIsCleanedOrIgnored)
{
    menu("Layers", "Layer Properties...");
    // A double ends near 1.8e308, so 400 digits are out of range and the old value of 1 must stay.
    // In the next field only the x is dropped, which leaves 0.5.
    fill("Parallax X", std::string(400, '9')); // more than a number can be
    fill("Parallax Y", "0.x5");
    hit("Ok");
    EXPECT_EQ(editor().getLayer(0)->getParallaxX(), 1);
    EXPECT_EQ(editor().getLayer(0)->getParallaxY(), 0.5);
}

TEST_F(DialogsTest, OkRefusesALayerWithoutANameAndAPlayersStartWithoutAnArea)
{
    menu("Layers", "Layer Properties...");
    fill("Layer Name", "");
    hit("Ok");
    // A refusal shows by the dialog staying open, which is why it must be cancelled before the
    // next element can be painted.
    EXPECT_TRUE(findShown("layerproperties")) << "the layer has no name now";
    hit("Cancel");

    paint("Goo Start", 850, 300);
    openProperties();
    fill("Area:", "0");
    hit("Ok");
    EXPECT_TRUE(findShown("goostartproperties")) << "the player starts without an area";
}

TEST_F(DialogsTest, CancelTakesBackWhatADialogWithinHasSet)
{
    addFish({300, 0})->setContVarPathFollow(std::make_shared<ContVarPathFollow>());
    // Cancel comes first, while the path name is still empty. The inner dialog is accepted both
    // times, so only the outer answer decides.
    for (const char* answer : {"Cancel", "Ok"}) {
        openProperties();
        hit("Edit Follow Path");
        fill("Path:", "loop");
        hit("Ok");
        hit(answer);
        // The conversion to std::string makes this compare the text instead of two pointers.
        EXPECT_EQ(selected<ElementEntity>().getContVarPathFollow()->pathName,
                  answer == std::string("Ok") ? "loop" : "");
    }
}

TEST_F(DialogsTest, OneUndoTakesBackAllThatADialogHasSet)
{
    addFish({300, 0});
    openProperties();
    fill("Special", "3");
    hit("Emitter");
    hit("Ok");
    EXPECT_EQ(selected<ElementEntity>().getSpecial(), 3);
    EXPECT_TRUE(selected<ElementEntity>().hasEntityEmitter());
    // One undo must take back both the number and the emitter but leave the fish, whose creation
    // is the step before.
    control('Z');
    EXPECT_EQ(selected<ElementEntity>().getSpecial(), 0);
    EXPECT_FALSE(selected<ElementEntity>().hasEntityEmitter());
}

// Only a newer or a damaged level has such a way.
TEST_F(DialogsTest, AnUnknownWayToFollowAPathStaysUntilAnotherIsChosen)
{
    constexpr int unknown = 5; // the list has three rows
    const auto record = std::make_shared<ContVarPathFollow>();
    record->type = unknown;
    addFish({300, 0})->setContVarPathFollow(record);
    // The first Ok closes the dialog of the behaviour, the second one the properties around it.
    const auto editType = [&](const std::function<void()>& choose) {
        openProperties();
        hit("Edit Follow Path");
        choose();
        hit("Ok");
        hit("Ok");
        return selected<ElementEntity>().getContVarPathFollow()->type;
    };
    // This has to run before a row is chosen, since the record no longer holds the unknown type
    // after that.
    EXPECT_EQ(editType([] {}), unknown) << "Ok has chosen another one by itself";
    EXPECT_EQ(editType([&] { shown<BGUI::ListBox>().setSelected("FOLLOW_EXACT"); }),
              ContVarPathFollow::moveAlong);
}

TEST_F(DialogsTest, ANewBehaviourStartsWithTheSpeedOfTheCreature)
{
    const auto swimmer = support::TestLevel::makeEntity("clownfish_barrel1", 900);
    constexpr double fastest = 1000; // of its controllers
    // Only the first controller gets this speed, and the new behaviour must take over the highest
    // one among them.
    swimmer->getController(0)->setMaxSpeed(fastest);
    create(swimmer);
    openProperties();
    hit("Move Direction");
    hit("Ok");
    EXPECT_EQ(selected<ElementEntity>().getContVarMoveDirection()->maxSpeed, fastest);
}

// The open dialog draws its own copy in place of the element.
TEST_F(DialogsTest, AnElementStaysInSightWhileItsPropertiesAreOpenAndAfterwards)
{
    editor().getLayer(0)->setParallax(0.5, 1);
    // If the dialog drew its copy without the layer's parallax, the fish would appear at 512 + 400
    // - 200 = 712 instead of 812.
    editor().getSpriteCamera().setPos({200, 0});
    addFish({400, 0});
    const int x = 512 + 400 - 200 / 2; // on the screen; the layer moves half as far as the view
    openProperties();
    EXPECT_FALSE(isEmpty(x, 384)) << "the dialog hides it";
    tapKey(Key::escape);
    EXPECT_FALSE(isEmpty(x, 384)) << "it has gone with the dialog";
}

TEST_F(DialogsTest, ANameThatIsTheOnlyFieldCanBeTypedAtOnce)
{
    paint("Path", 850, 500);
    openProperties();
    // No field has been clicked, so the dialog must have given the keys to the name by itself.
    type("way");
    key(Key::enter);
    step();
    control('I'); // this letter isn't typed into the field
    // The cursor must stand behind the old name when the dialog opens again: "way" and "s" make
    // "ways".
    type("s");
    key(Key::enter);
    EXPECT_EQ(selected<ElementPath>().getName(), "ways");
}

TEST_F(DialogsTest, EnterAndEscapeAnswerOnlyTheTopmostDialog)
{
    addFish({300, 0});
    openProperties();
    hit("Emitter");
    // Enter stores the 4, then Escape drops the 5. After each key the inner dialog must be gone
    // and the outer one still open.
    for (const auto& [count, answer] : {std::pair("4", Key::enter), {"5", Key::escape}}) {
        hit("Edit Emitter");
        fill("MaxEntities:", count);
        tapKey(answer);
        ASSERT_TRUE(findShown("Entityproperties") && !findShown("entityemitter"));
    }
    tapKey(Key::enter);
    // A 5 here would mean that Escape had kept the input.
    EXPECT_EQ(selected<ElementEntity>().getEntityEmitter()->settings.maxEntities, 4);
}

TEST_F(DialogsTest, AKeyThatIsStillDownWhenADialogClosesDeletesNothing)
{
    addFish({300, 0});
    openProperties();
    // The key goes down while the dialog is open and is released only after Enter has closed it.
    // The editor must not take it for a command to delete the selected fish.
    input().key(Key::backspace, true);
    tapKey(Key::enter);
    input().key(Key::backspace, false);
    EXPECT_EQ(countElements(), 1);
}

TEST_F(DialogsTest, EnterAcceptsANameButDoesNotReplaceAFile)
{
    // The constructor has written this file, so the name typed below is already taken.
    const std::string other = levelFile("sink1part1_0.bin");
    menu("File", "Save Level As...");
    type("sink1part1_0");
    tapKey(Key::enter);
    // The first Enter accepts the name, and the second one meets the question, which must stay
    // unanswered.
    tapKey(Key::enter);
    EXPECT_NE(message(), "") << "nothing asks whether to replace the file";
    tapKey(Key::escape);
    EXPECT_FALSE(editor().anySubwindowsOpen());
    EXPECT_EQ(levelFile("sink1part1_0.bin"), other);
}

TEST_F(DialogsTest, AnOpenDialogMustBeAnsweredBeforeTheUserLeaves)
{
    menu("File", "Level Properties");
    // Each wish must bring up a message, and answering that must leave the dialog beneath it open.
    const auto expectRefusal = [&](const std::string& wish) {
        EXPECT_NE(message(), "") << wish << " is possible";
        hit("Ok");
        EXPECT_TRUE(findShown("levelproperties")) << wish << " has closed the dialog";
    };
    for (const char* entry : {"New Level", "New MultiLevel", "Load Level...", "Exit"}) {
        menu("File", entry);
        expectRefusal(entry);
    }
    // This request doesn't come through a menu, and the engine needs steps to deal with it.
    headless.engine.requestClose();
    step(2);
    expectRefusal("closing the window");
    EXPECT_FALSE(headless.engine.isEnding());
}

TEST_F(DialogsTest, ControlZUndoesNothingInTheLevelWhileADialogIsOpen)
{
    menu("File", "Level Properties");
    fill("Water Level", "77");
    control('Z');
    // Adding the layer was the last command, so an undo that got through to the level would leave
    // none.
    EXPECT_EQ(editor().getNumLayers(), 1) << "the key has undone the new layer";
}

TEST_F(DialogsTest, TheViewCanBeZoomedWhileADialogIsOpenAndTypingGoesOn)
{
    menu("File", "Level Properties");
    fill("Water Level", "77");
    menu("View", "50% Zoom");
    // The camera's zoom is the inverse of the percentage: 50% gives 2.
    EXPECT_EQ(editor().getSpriteCamera().getZoom(), 2) << "the view isn't zoomed";
    type("1"); // behind the 77
    tapKey(Key::enter);
    // The 1 must land behind the 77, so the click in the menu may neither take the keys away from
    // the field nor move its cursor.
    EXPECT_EQ(editor().getLevel()->waterLevel, 771) << "the field has lost the keys";
}

TEST_F(DialogsTest, AMessageDimsWhatLiesBehindIt)
{
    menu("File", "Level Properties");
    // Exit is refused while the properties are open, which brings up the message.
    menu("File", "Exit");
    EXPECT_TRUE(isDimmedBy(shown("confirmwindow")));
}

TEST_F(DialogsTest, TheFilterHidesOtherPictures)
{
    tool("Paint");
    const auto& cells = shown<BGUI::ListBox>("Cells");
    // The shell must be in the list at first, or its absence later would say nothing about the
    // filter. getItem returns a negative number for a row that isn't there.
    EXPECT_GE(cells.getItem("shell"), 0);
    fill("pattern", "starf*");
    hit("Filter");
    EXPECT_LT(cells.getItem("shell"), 0);
    EXPECT_GE(cells.getItem("starfish"), 0);
}

TEST_F(DialogsTest, ADecorationShowsThePictureThatIsChosenForIt)
{
    paint("Decoration", 850, 300);
    openProperties();
    hit("Image");
    pickRow("Cells", "shell");
    // The first Ok is for the picture, the second for the properties.
    hit("Ok");
    hit("Ok");
    EXPECT_EQ(selected<ElementDecoration>().getCellOrAnimation().getCellPairName(), "shell");
}

TEST_F(DialogsTest, APictureThatTheFilterHidesStaysUntilAnotherIsChosen)
{
    paint("Decoration", 850, 300);
    // paint has already placed a star. The click below paints the weed as a second decoration,
    // which is then the selected one.
    pickRow("Animations", "swayingweed1");
    click(850, 400);
    const CellOrAnimation weed = selected<ElementDecoration>().getCellOrAnimation();
    ASSERT_EQ(weed.getAnimationDefName(), "swayingweed1");

    openProperties();
    // The first pass hides the weed with a pattern that fits no picture, and the second finds that
    // pattern already in place. Ok without a choice must keep the weed both times.
    for (const bool filters : {true, false}) { // the pattern stays for the next time
        hit("Image");
        if (filters) {
            fill("pattern", "nothing");
            hit("Filter");
        }
        hit("Ok");
    }
    hit("Ok");
    EXPECT_EQ(selected<ElementDecoration>().getCellOrAnimation(), weed);
}

// This is only about the frame in the editor: the game reads the area itself.
TEST_F(DialogsTest, APlayersStartIsAsLargeAsItsCreatureWithThatArea)
{
    paint("Goo Start", 850, 300);
    openProperties();
    fill("Area:", "3000");
    hit("Ok");
    // The area is accepted before the creature changes, so the second dialog has to combine the
    // stored 3000 with the new creature. The frame is as high as that creature is wide.
    openProperties();
    pickRow("Default Entity Type:", "goldfish"); // changes the size even without a new area
    hit("Ok");
    EXPECT_DOUBLE_EQ(selected<ElementGooStart>().getHeight(),
                     ElementEntityDefs::instance().getDef("goldfish")->areaToWidth(3000));
}

TEST_F(DialogsTest, AClickBelowTheLastRowChoosesNothingElse)
{
    paint("Goo Start", 850, 300);
    openProperties();
    pickRow("Default Entity Type:", "goldfish");
    const auto& creatures = shown<BGUI::ListBox>("Default Entity Type:");
    // 4 pixels above the lower edge, where the list has no row.
    click(creatures.getLeft() + 20, creatures.getBottom() - 4);
    EXPECT_EQ(creatures.getSelectedString(), "goldfish");
}

TEST_F(DialogsTest, AScriptLeavesTheElementAloneWhoseDialogIsOpen)
{
    addFish({300, 0});
    openProperties();
    fill("Special", "3");
    support::runLua("setSpecial(1)"); // would put another fish in place of the edited one
    hit("Ok");
    EXPECT_EQ(selected<ElementEntity>().getSpecial(), 3);
    // Ok must change the fish in the level and not put a second one beside it.
    EXPECT_EQ(countElements(), 1);
}

}
