#include "editor/EditorTest.h"
#include "editor/dialogs/ColourPickerWindow.h"
#include "entities/EntityEmitter.h"
#include "entities/control/ControllerRecords.h"
#include "support/Labels.h"
#include "world/elements/ElementDecoration.h"
#include "world/elements/ElementPath.h"

namespace {

using DialogsTest = EditorTest;

// Returns what the level's files keep of something.
template <class Kept>
BGUI::XmlElement xmlOf(const Kept& kept)
{
    BGUI::XmlElement element("kept");
    kept.writeXML(element);
    return element;
}

// Checks that each field has set what the files keep by its name. The few that they call otherwise are
// left out.
void checkStored(const EditorTest::Values& entered, const BGUI::XmlElement& kept)
{
    for (const auto& [field, value] : entered) {
        std::string name;
        for (const char c : field)
            if (std::isalnum(c))
                name += char(std::tolower(c));

        std::string stored;
        if (kept.queryStringAttribute(name, stored) == 0) {
            EXPECT_NEAR(stored == "true" ? 1 : std::atof(stored.c_str()), value, 1e-3) << field;
        }
    }
}

TEST_F(DialogsTest, EveryDialogFitsTheScreenAndKeepsWhatIsEntered)
{
    const auto visit = [&](const std::string& name, const char* closer = "Cancel") {
        inspect(name);
        hit(name, closer);
        EXPECT_FALSE(findShown(name));
    };
    const auto open = [&] { openProperties(); };
    const auto checkProperties = [&](const char* name) {
        const Values entered = checkForm(name, open);
        checkStored(entered, xmlOf(selected<Element>()));
    };

    for (const auto& [mode, name] : {std::pair{"Goo Start", "goostartproperties"},
                                     {"Wall", "wallproperties"},
                                     {"DefinedArea", "definedareaproperties"},
                                     {"Path", "pathproperties"},
                                     {"Water", "waterproperties"}}) {
        paint(mode, 850, 500);
        checkProperties(name);
    }
    const auto& water = selected<ElementWater>();
    EXPECT_GT(water.getWaveSize(), water.getDebrisScale()) << "each field got less than that above";

    inspect("selectfilter");

    paint("Decoration", 850, 300);
    checkProperties("decorationproperties");
    open();
    hit("Image");
    EXPECT_EQ(shown<BGUI::ListBox>("Cells").getSelectedString(), "starfull");
    visit("cellanimation");
    hit("Colour");
    visit("colourpicker");
    hit("decorationproperties", "Cancel");

    paint("Entity", 850, 650);
    checkProperties("Entityproperties"); // ticks the four boxes
    open();
    std::vector<Values> entered;
    for (const auto& [box, name] : {std::pair{"Follow Path", "pathfollow"},
                                    {"Random Area", "randomarea"},
                                    {"Move Direction", "movedirection"},
                                    {"Emitter", "entityemitter"}}) {
        const std::string button = std::string("Edit ") + box;
        hit(box);
        EXPECT_FALSE(shown<BGUI::MenuButton>(button).isEnabled()) << "only with its box";
        hit(box);
        entered.push_back(checkForm(name, [&] { hit(button); }));
    }
    hit("Entityproperties", "Ok");
    const auto& fish = selected<ElementEntity>();
    EXPECT_GT(fish.getTransferLevels(), fish.getSpecial()) << "each field got less than that above";
    EXPECT_GT(fish.getInitialVelX(), fish.getInitialVelY());
    EXPECT_GT(fish.getInitialVelY(), fish.getInitialAngularVel());
    checkStored(entered[0], xmlOf(*fish.getContVarPathFollow()));
    checkStored(entered[1], xmlOf(*fish.getContVarRandomArea()));
    checkStored(entered[2], xmlOf(*fish.getContVarMoveDirection()));
    checkStored(entered[3], xmlOf(*fish.getEntityEmitter()));

    const auto openFromMenu = [&](const char* title, const char* entry, const char* name) {
        menu(title, entry);
        support::checkIsCentred(shown(name));
    };
    const auto visitMenu = [&](const char* title, const char* entry, const char* name) {
        openFromMenu(title, entry, name);
        visit(name);
    };
    const auto checkMenu = [&](const char* title, const char* entry, const char* name) {
        return checkForm(name, [&] { openFromMenu(title, entry, name); });
    };
    const Values ofLayer = checkMenu("Layers", "Layer Properties...", "layerproperties");
    checkStored(ofLayer, xmlOf(*editor().getLayer(0)));
    const Values ofLevel = checkMenu("File", "Level Properties", "levelproperties");
    BGUI::XmlDocument file;
    EXPECT_TRUE(file.loadString(contentOf(*editor().getLevel()).front()));
    checkStored(ofLevel, file.getRoot());
    const WorldBox& edges = editor().getLevel()->edges; // each field got less than the one above it
    EXPECT_TRUE(edges.left > edges.top && edges.top > edges.right && edges.right > edges.bottom);
    checkMenu("View", "Grid Properties...", "gridproperties");
    const Grid& grid = editor().getGrid();
    EXPECT_TRUE(grid.x.size > grid.y.size && grid.y.size > grid.x.offset &&
                grid.x.offset > grid.y.offset);
    visitMenu("File", "Save Level As...", "savelevel");
    visitMenu("File", "Load Level...", "loadlevel");
    visitMenu("File", "Load MultiLevel...", "loadmultilevel");
    visitMenu("File", "Exit", "closinglevelsave");

    writeLevel("pond", 3);
    editor().loadMultiLevel("pond");
    visitMenu("File", "Save MultiLevel As...", "savemultilevel");
    const Values ofMultiLevel = checkMenu("MultiLevels", "properties", "multilevelproperties");
    editor().saveCurrentMultiLevel();
    EXPECT_TRUE(file.loadString(levelFile("multilevels/pond.xml")));
    checkStored(ofMultiLevel, file.getRoot());
    const MultiLevel& pond = *editor().getMultiLevel();
    EXPECT_TRUE(
        std::ranges::is_sorted(std::array{pond.getSmallerFailureStringID(),
                                          pond.getTipScriptFunction(), pond.getComicStartFunction(),
                                          pond.getComicEndFunction(), pond.getMusicLevelFunction()},
                               std::greater()))
        << "each field got less than that above";
    menu("MultiLevels", "levels");
    hit("Add");
    visit("addlevel");
    hit("Remove");
    visit("confirmwindow", BGUI::localText("no").c_str());
    hit("multilevellevels", "Ok");
    checkMenu("MultiLevels", "levels", "multilevellevels");
}

TEST_F(DialogsTest, AFieldTakesTextBeyondItsBoxAndAnEmptyLayerNameIsRefused)
{
    menu("Layers", "Add Layer"); // the dialog is for the selected one
    menu("Layers", "Layer Properties...");
    fill("Layer Name", "");
    hit("Ok");
    ASSERT_TRUE(findShown("layerproperties"));

    const std::string longName = std::string(60, 'w') + " the end";
    fill("Layer Name", longName);
    look("editor_long_text");
    fill("Parallax X", std::string(400, '9'));
    fill("Parallax Y", "0.x5");
    hit("Ok");
    EXPECT_EQ(editor().getLayer(1)->getName(), longName);
    EXPECT_EQ(editor().getLayer(1)->getParallaxX(), 1);
    EXPECT_EQ(editor().getLayer(1)->getParallaxY(), 0.5);
    EXPECT_EQ(shown(longName).getTop(), shown("layers").getTop()) << "the front layer comes first";
}

TEST_F(DialogsTest, SubDialogsEditCopiesThatCancelAndUndoTakeBack)
{
    const auto record = std::make_shared<ContVarPathFollow>();
    record->type = 5;
    addFish({300, 0})->setContVarPathFollow(record);
    const auto followed = [&] { return *selected<ElementEntity>().getContVarPathFollow(); };
    const auto editPath = [&] {
        openProperties();
        hit("Edit Follow Path");
        fill("Path:", "loop");
        fill("MaxSpeed:", "7");
        hit("Ok");
    };

    editPath();
    hit("Cancel");
    EXPECT_EQ(followed().pathName, "");

    editPath();
    fill("Special", "3");
    hit("Colour");
    fill("A", "0.5");
    hit("Ok");
    hit("Move Direction");
    hit("Emitter");
    hit("Edit Emitter");
    fill("MaxEntities:", "4");
    hit("Ok");
    hit("Ok");
    openProperties();
    hit("Colour");
    hit("Ok");
    hit("Ok"); // changes nothing
    EXPECT_NE(selected<ElementEntity>().getContVarMoveDirection()->accel,
              ContVarMoveDirection().accel)
        << "it starts with the creature's own";
    EXPECT_EQ(selected<ElementEntity>().getSpecial(), 3);
    EXPECT_EQ(followed().pathName, "loop");
    EXPECT_EQ(followed().maxSpeed, 7);
    EXPECT_EQ(followed().type, 5); // no row was selected
    EXPECT_EQ(selected<ElementEntity>().getEntityEmitter()->settings.maxEntities, 4);
    EXPECT_EQ(selected<ElementEntity>().getColour().a, 0.5f);

    control('Z');
    control('Z');
    EXPECT_EQ(followed().pathName, "");
    EXPECT_FALSE(selected<ElementEntity>().hasEntityEmitter());

    openProperties();
    hit("Edit Follow Path");
    shown<BGUI::ListBox>().setSelected("FOLLOW_EXACT");
    hit("Ok");
    hit("Ok");
    EXPECT_EQ(followed().type, ContVarPathFollow::moveAlong);

    openProperties();
    hit("Follow Path");
    hit("Ok");
    EXPECT_FALSE(selected<ElementEntity>().getContVarPathFollow());
}

// The dialog draws its own copy in place of the element.
TEST_F(DialogsTest, AnElementShowsAgainAfterItsPropertiesAreCancelled)
{
    editor().getLayer(0)->setParallax(0.5, 1);
    editor().getSpriteCamera().setPos({200, 0});
    const auto water = colourAt(812, 384);
    addFish({400, 0});
    openProperties();
    EXPECT_NE(colourAt(812, 384), water) << "the copy";
    key(Key::escape);
    step(2);
    EXPECT_NE(colourAt(812, 384), water);
}

TEST_F(DialogsTest, ANameThatIsTheOnlyFieldCanBeTypedAtOnce)
{
    paint("Path", 850, 500);
    openProperties();
    type("way");
    key(Key::enter);
    step();
    control('I'); // this letter isn't typed into the field
    type("s");
    key(Key::enter);
    EXPECT_EQ(selected<ElementPath>().getName(), "ways");
}

TEST_F(DialogsTest, EnterAndEscapeAnswerOnlyTheTopmostDialog)
{
    const auto tapKey = [&](Key which) {
        key(which);
        step(2);
    };
    addFish({300, 0});
    openProperties();
    hit("Edit Emitter");
    ASSERT_FALSE(findShown("entityemitter")) << "only once there is one";
    hit("Emitter");
    for (const auto& [count, answer] : {std::pair{"4", Key::enter}, {"5", Key::escape}}) {
        hit("Edit Emitter");
        fill("MaxEntities:", count);
        tapKey(answer);
        ASSERT_TRUE(findShown("Entityproperties") && !findShown("entityemitter"));
    }

    input().key(Key::backspace, true); // still down when the dialog closes
    tapKey(Key::enter);
    input().key(Key::backspace, false);
    ASSERT_EQ(countElements(), 1);
    EXPECT_EQ(selected<ElementEntity>().getEntityEmitter()->settings.maxEntities, 4);

    // Enter accepts a name, but not the question whether to replace that file.
    const std::string other = levelFile("sink1part1_0.bin");
    menu("File", "Save Level As...");
    type("sink1part1_0");
    tapKey(Key::enter);
    tapKey(Key::enter);
    EXPECT_NE(message(), "");
    tapKey(Key::escape);
    EXPECT_FALSE(editor().anySubwindowsOpen());
    EXPECT_EQ(levelFile("sink1part1_0.bin"), other);
}

TEST_F(DialogsTest, AnOpenDialogMustBeAnsweredBeforeTheUserLeavesOrWorksOn)
{
    menu("File", "Level Properties");
    fill("Water Level", "77");
    const auto paperOf = [&](const char* dialog) {
        const BGUI::Window& window = shown(dialog);
        return colourAt(window.getLeft() + 20, window.getTop() + 20)[0];
    };
    const auto expectInsistence = [&](const std::string& after) {
        EXPECT_EQ(message(), "Answer the open dialog first.") << after;
        EXPECT_GT(paperOf("confirmwindow"), paperOf("levelproperties"))
            << "what is behind is dimmed";
        hit("Ok");
    };
    for (const char* entry : {"New Level", "New MultiLevel", "Load Level...", "Exit"}) {
        menu("File", entry);
        expectInsistence(entry);
    }
    headless.engine.requestClose();
    step(2);
    expectInsistence("closing the window");
    EXPECT_FALSE(headless.engine.isEnding());
    type("5"); // the field still has the keys

    menu("View", "50% Zoom");
    EXPECT_EQ(editor().getSpriteCamera().getZoom(), 2);
    type("1");
    key(Key::enter);
    step(2);
    EXPECT_EQ(editor().getLevel()->waterLevel, 7751);
}

TEST_F(DialogsTest, TheColourPickerFollowsDragsAndOnlyItsOkKeepsTheColour)
{
    paint("Decoration", 850, 300);
    openProperties();
    const auto isMarked = [&](int x, int y) {
        draw();
        return std::ranges::count(pixelsIn({x - 6, y - 6, x + 7, y + 7}),
                                  support::Pixel{255, 255, 255, 255}) > 0;
    };
    const auto pickCyan = [&] {
        hit("Colour");
        fill("A", "0.5");
        stroke(300, 300, 600, 100); // beyond the square's top right corner
        stroke(440, 200, 440, 288); // the middle of the hue bar
        EXPECT_EQ(shown<ColourPickerWindow>().getColour().a, 0.5f) << "drags leave it alone";
        EXPECT_LT(colourAt(400, 170)[0], 50) << "the square has the bar's hue, without red";
        EXPECT_TRUE(isMarked(440, 288)) << "the hue";
        EXPECT_LT(colourAt(200, 455)[0], colourAt(200, 485)[0])
            << "the new colour above the old one";
        EXPECT_LT(colourAt(850, 300)[0], 50) << "the star has it already";
        fill("A", "2");
    };

    pickCyan();
    hit("Cancel");
    hit("Ok");
    EXPECT_EQ(selected<ElementDecoration>().getColour(), BGUI::Colour());

    control('I');
    pickCyan();
    hit("Ok");
    hit("Ok");
    EXPECT_EQ(selected<ElementDecoration>().getColour(), BGUI::Colour(0, 1, 1, 1));

    control('I');
    hit("Colour");
    stroke(300, 300, 350, 250);
    const BGUI::Colour picked = shown<ColourPickerWindow>().getColour();
    EXPECT_NEAR(picked.getHue(), 0.5, 0.01) << "still cyan";
    EXPECT_NEAR(picked.g, colourAt(350, 250)[1] / 255.0, 0.02) << "the colour at the pointer";
    EXPECT_TRUE(isMarked(350, 250));
    stroke(440, 288, 440, 230);
    EXPECT_TRUE(isMarked(440, 230));
    const auto [r, g, b] = colourAt(440, 225); // above the mark
    EXPECT_NEAR(BGUI::Colour(r / 255.f, g / 255.f, b / 255.f, 1).getHue(),
                shown<ColourPickerWindow>().getColour().getHue(), 0.05);
    fill("R", "0.75");
    fill("G", "0.5");
    EXPECT_EQ(shown<ColourPickerWindow>().getColour().r, 0.75f);
    EXPECT_EQ(shown<ColourPickerWindow>().getColour().g, 0.5f);
}

TEST_F(DialogsTest, APictureThatTheFilterHidesStaysUntilAnotherIsChosen)
{
    paint("Decoration", 850, 300);
    pickRow("Animations", "swayingweed1");
    click(850, 400);
    CellOrAnimation weed;
    weed.setAnimationDefName("swayingweed1");
    EXPECT_EQ(selected<ElementDecoration>().getCellOrAnimation(), weed);
    for (const auto& [pattern, usesKey] : {std::pair("starf*", false), {"nothing", true}}) {
        openProperties();
        for (const bool isFirst : {true, false}) { // the pattern stays for the next time
            hit("Image");
            if (isFirst) {
                fill("pattern", pattern);
                usesKey ? key(Key::enter) : hit("Filter");
                EXPECT_LT(shown<BGUI::ListBox>("Cells").getItem("shell"), 0);
            }
            hit("Ok");
        }
        hit("Ok");
        EXPECT_EQ(selected<ElementDecoration>().getCellOrAnimation(), weed) << pattern;
    }
}

TEST_F(DialogsTest, AStartsWidthFollowsItsAreaAndCreatureAndNoAreaIsRefused)
{
    paint("Goo Start", 850, 300);
    openProperties();
    pickRow("Default Entity Type:", "goldfish");
    const auto& creatures = shown<BGUI::ListBox>("Default Entity Type:");
    click(creatures.getLeft() + 20, creatures.getBottom() - 4); // below the last row
    EXPECT_EQ(creatures.getSelectedString(), "goldfish");
    fill("Area:", "0");
    hit("Ok");
    fill("Area:", "3000");
    support::runLua("setSpecial(1)"); // would put another start in place of the edited one
    hit("Ok");
    EXPECT_DOUBLE_EQ(selected<ElementGooStart>().getHeight(),
                     ElementEntityDefs::instance().getDef("goldfish")->areaToWidth(3000));
}

TEST_F(DialogsTest, TheLevelsDialogWritesOnlyChangedFieldsAndAddsOnlyLevelsThatExist)
{
    writeLevel("pond", 2);
    editor().loadMultiLevel("pond");
    MultiLevel& pond = *editor().getMultiLevel();
    pond.getLevel(0)->setMeterPerPix(0.0333);
    pond.getLevel(0)->setPosOnNextMulti({1.5, 2.5});

    menu("MultiLevels", "levels");
    EXPECT_FALSE(editor().needClosingSaveWindow()) << "nothing was edited";
    const auto& name = shown<BGUI::MenuButton>("pond_1");
    EXPECT_LT(name.getFont()->getStringWidth("pond_1"), name.getPixWidth());
    hit("Down");
    EXPECT_TRUE(editor().needClosingSaveWindow());
    hit("Up");
    editor().saveCurrentMultiLevel();

    const auto headers = support::labelsIn(shown("multilevellevels"));
    const auto edit = [&](const char* column, const char* typed) { // in the first row
        const BGUI::Label& header = **std::ranges::find(headers, column, &BGUI::Label::getText);
        click(header.getLeft() + 40, header.getBottom() + 12);
        step();
        type(typed);
        step();
    };
    edit("posX", "0");
    EXPECT_DOUBLE_EQ(pond.getLevel(0)->getMeterPerPix(), 0.0333);
    EXPECT_EQ(pond.getLevel(0)->getPosOnNextMulti(), BGUI::Vector2d(20, 2.5));
    EXPECT_TRUE(editor().needClosingSaveWindow());
    const double triggerArea = pond.getLevel(0)->triggerArea;
    edit("trigArea", "7");
    EXPECT_NE(pond.getLevel(0)->triggerArea, triggerArea);
    edit("Transfer", "");
    EXPECT_NEAR(pond.getLevel(0)->editorTransferOpacity, 0.5, 0.2) << "the middle of its slider";

    addSubLevel("");
    addSubLevel("nowhere");
    EXPECT_EQ(message(), "There is no level \"nowhere\".");
    hit("Ok");
    hit("Down");
    EXPECT_EQ(editor().getCurrentLevelIndex(), 1);
    EXPECT_EQ(editor().getLevel()->getFilename(), "pond_0");
    hit("pond_1");
    EXPECT_EQ(editor().getCurrentLevelIndex(), 0);
    hit("pond_0");

    addFish({});
    for (const char* question : {"Do you want to remove pond_0? Its unsaved changes will be lost.",
                                 "Do you want to remove pond_1?"}) {
        hit("Remove");
        EXPECT_EQ(message(), question);
        hit(BGUI::localText("yes"));
    }
    EXPECT_FALSE(editor().getLevel());
    EXPECT_TRUE(findShown("multilevellevels"));
}

TEST_F(DialogsTest, TheLevelsDialogStaysOnTheScreenAsItGrows)
{
    writeLevel("pond", 1);
    editor().loadMultiLevel("pond");
    menu("MultiLevels", "levels");
    const auto growTo = [&](int count) {
        while (editor().getMultiLevel()->getNumLevels() < count)
            addSubLevel("pond_0");
    };
    growTo(17);
    inspect("multilevellevels");
    growTo(40);
    hit("multilevellevels", "Ok");
    EXPECT_FALSE(findShown("multilevellevels"));
}

}
