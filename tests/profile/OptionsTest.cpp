/*
 * Checks that settings survive a restart of the game, and that odd or damaged settings files end
 * in usable values. The tests change the one shared Options object or put a hand-written
 * options.xml in place, then delete the object, so that the next access builds it from disk.
 * Results are read through the getters or straight from the file. Further tests call the settings
 * from Lua and check the list of display modes, which is another shared object. Because so much
 * state is global, the fixture ends the services after each test.
 */
#include "profile/Options.h"

#include "core/Display.h"
#include "core/files/XmlDocument.h"
#include "profile/DisplayModes.h"
#include "support/EndServices.h"
#include "support/GameFolders.h"
#include "support/LogCapture.h"
#include "support/LuaState.h"

#include <gtest/gtest.h>

#include <string>

using BGUI::SizeClass;

namespace {

// Players can't change the detail or the display mode: the options hide the button to the window that offers
// them. The game itself adds no modes to the list.
class OptionsTest : public testing::Test {
protected:
    // The body runs before the members are destroyed, so the folders still exist while the
    // services end. The device is a global that a test may change, and the next test must find it
    // in its initial state.
    ~OptionsTest() override
    {
        support::endServices();
        BGUI::device = {};
    }

    // Stands for a new start of the game: the values in memory go, and the next object has to get
    // them from the file. Use the returned reference afterwards, not one taken before the call.
    static Options& restart()
    {
        Options::deleteInstance();
        return Options::instance();
    }

    // The file must be in place before the restart, as it is read when the object is built. The
    // check is an EXPECT because an ASSERT can't be used in a function that returns a value.
    Options& startWith(const std::string& file)
    {
        EXPECT_TRUE(folders.writePrefs("options.xml", file));
        return restart();
    }

    // An attribute of the settings file as it is on disk; of the root without an element.
    std::string stored(const std::string& element, const std::string& attribute)
    {
        BGUI::XmlDocument document;
        EXPECT_TRUE(document.loadFile(folders.prefs.path() + "options.xml"));
        BGUI::XmlElement root = document.getRoot("options");
        // No test expects this word, so if the query sets nothing, the comparison fails with a
        // telling text.
        std::string text = "missing";
        // This child is used only if an element was named; otherwise the query goes to the root.
        const BGUI::XmlElement child = root.iterateChildren(element);
        (element.empty() ? root : child).queryStringAttribute(attribute, text);
        return text;
    }

    // Declared before the log, so it is built first and destroyed last.
    support::GameFolders folders;
    support::LogCapture log;
};

}

// Runs are counted because the first one shows no ads.
TEST_F(OptionsTest, TheFirstRunWritesAFileForTheNext)
{
    // This must come before the first use of the options, because the way of steering is chosen
    // when they are built. The test below leaves the device alone and gets the joystick.
    BGUI::device.sizeClass = SizeClass::tablet;
    // Building the object is enough to write the file; nothing here asks for it to be saved.
    Options::instance();
    EXPECT_EQ(stored("display", "numruns"), "1");
    EXPECT_EQ(stored("", "lih"), Options::getInstallHash());
    EXPECT_EQ(stored("controlmethod", "type"), "touch");
    // Touch is stored as the current method only. The default stays "none", although touch was
    // chosen for the tablet.
    EXPECT_EQ(stored("defaultcontrolmethod", "type"), "none");

    // Taken before the restart, because the second start writes the file again.
    const std::string randomNumber = stored("", "v1");
    restart();
    // The second start reads 1, adds itself and saves 2.
    EXPECT_EQ(stored("display", "numruns"), "2");
    EXPECT_EQ(stored("", "v1"), randomNumber) << "an installation changes its number";
}

TEST_F(OptionsTest, SettingsComeBackAtTheNextStart)
{
    Options& options = Options::instance();
    EXPECT_EQ(options.getControlMethod(), Options::joystick);
    // A value proves something only if it differs from what the options hold without a file.
    // Steering starts as joystick and high detail as on, for instance, so the test sets the
    // trackpad and turns the detail off.
    options.setDifficulty(4);
    options.setControlMethod(Options::trackpad);
    options.setMusicVolume(0.25);
    options.setBloodOn(true);
    options.setHighDetail(false);
    options.setSaveSplitScreenHorizontal(true);
    // Like 0.25 above, 0.75 has an exact binary form, so it can be compared with EXPECT_EQ after
    // its way through the text of the file.
    options.setTiltSensitivity(0.75);
    options.setTiltCalibrationAngle(50);
    options.setJoystickSize(1);
    options.setPlayedCredits(true);
    options.increaseNumLevelsPlayed();
    options.setShownUnlockedBonus();
    // If saving fails, the checks below would all fail for that one reason, so the test stops
    // here.
    ASSERT_TRUE(options.writeXML());

    const Options& next = restart();
    EXPECT_EQ(next.getDifficulty(), 4);
    EXPECT_EQ(next.getControlMethod(), Options::trackpad);
    EXPECT_EQ(next.getMusicVolume(), 0.25);
    EXPECT_TRUE(next.isBloodOn());
    EXPECT_FALSE(next.getHighDetail());
    // This was never set here. It follows from the low detail.
    EXPECT_FALSE(next.getEffectLotsOfDebris());
    EXPECT_TRUE(next.getSaveSplitScreenHorizontal());
    EXPECT_EQ(next.getTiltSensitivity(), 0.75);
    EXPECT_EQ(next.getTiltCalibrationAngle(), 50);
    EXPECT_EQ(next.getJoystickSize(), 1);
    EXPECT_TRUE(next.getPlayedCredits());
    EXPECT_EQ(next.getNumLevelsPlayed(), 1);
    EXPECT_TRUE(next.getShownUnlockedBonus());
}

TEST_F(OptionsTest, SenselessSettingsBecomeSensibleOnes)
{
    // The root has a foreign name and yet its contents count, as the number of runs shows. The
    // other values are of the wrong kind, out of range or unknown.
    const Options& wild = startWith("<anything tigt='-5' difficulty='Normal'>"
                                    "<display width='800' numruns='9999999999' numthreefing='-3'/>"
                                    "<controlmethod type='keyboard'/><sound musicvolume='1e300'/>"
                                    "<tilt sens='7' calangle='nan'/><controljoystick "
                                    "joysticksize='-1' floating='no'/></anything>");
    EXPECT_EQ(wild.getTotalInGameTime(), 0);
    // The known word is "normal" in small letters; an unknown one gives 0.
    EXPECT_EQ(wild.getDifficulty(), 0);
    EXPECT_EQ(wild.getSaveWidth(), 1138); // computed from the screen
    // 9999999999 doesn't fit into 32 bits. It is cut to 1000000000, and this start adds one.
    EXPECT_EQ(wild.getNumRuns(), 1'000'000'001);
    EXPECT_EQ(wild.getNumThreeFingerTapPauses(), 0);
    // An unknown method becomes the accelerometer, not the joystick that a first run on the same
    // device gets.
    EXPECT_EQ(wild.getControlMethod(), Options::accelerometer);
    EXPECT_EQ(wild.getMusicVolume(), 1);
    EXPECT_EQ(wild.getTiltSensitivity(), 1);
    // Comparisons with NaN are false, so a mere check against a lower and an upper limit could let
    // it through.
    EXPECT_EQ(wild.getTiltCalibrationAngle(), 35);
    EXPECT_EQ(wild.getJoystickSize(), 0);
    // "no" is neither "true" nor "false", and the result is true.
    EXPECT_TRUE(wild.getJoystickFloating());
    EXPECT_TRUE(wild.getHighDetail()) << "what the file lacks has lost its default";

    // 5000000000000 is cut to the limit of 1e9. The call replaces the object, so "wild" must not
    // be used from here on.
    EXPECT_EQ(startWith("<options tigt='5000000000000'/>").getTotalInGameTime(), 1e9);
    EXPECT_EQ(Options::instance().getDifficulty(), 0);
}

TEST_F(OptionsTest, ADamagedFileCountsAsFarAsItCanBeReadAndIsKeptAside)
{
    // The text breaks off within a tag, but the attribute of the root and the display element
    // before it are complete.
    const std::string damaged = "<options blood='true'><display numruns='41'/><contr";
    EXPECT_TRUE(startWith(damaged).isBloodOn());
    // 41 from the file and one for this start.
    EXPECT_EQ(Options::instance().getNumRuns(), 42);
    EXPECT_EQ(stored("display", "numruns"), "42");
    // The start has already written a whole file under the usual name, so the damaged text can be
    // found only in the copy.
    EXPECT_EQ(folders.readPrefs("options.xml.bad"), damaged);
}

TEST_F(OptionsTest, TwoPlayersAlwaysSteerByTouch)
{
    Options& options = Options::instance();
    // Each round sets one player first, because the round before leaves two. The answer has to
    // follow the number of players at once, without another choice of the method.
    for (const int method : {Options::joystick, Options::touch, Options::trackpad}) {
        options.setControlMethod(method);
        options.setNumPlayers(1);
        EXPECT_EQ(options.getEffectiveControlMethod(), method);
        options.setNumPlayers(2);
        EXPECT_EQ(options.getEffectiveControlMethod(), Options::touch);
    }
}

// Where a finger steers anywhere on the screen, there is no room for a pause button. The game asks this only
// to decide whether one player needs a tip about the three fingers.
TEST_F(OptionsTest, ThreeFingersPauseWhereAFingerSteersByTouchOrTrackpad)
{
    Options& options = Options::instance();
    options.setNumPlayers(1);
    // The first entry spells out its pair because the type of the list is deduced from it; braces
    // alone have no type.
    for (const auto& [method, isOnlyWay] :
         {std::pair(Options::joystick, false), {Options::touch, true}, {Options::trackpad, true}}) {
        options.setControlMethod(method);
        EXPECT_EQ(options.isThreeFingerTapPauseOnlyMode(), isOnlyWay) << method;
    }
    // With the joystick, one player got false above, so a true answer can come only from the
    // second player.
    options.setControlMethod(Options::joystick);
    options.setNumPlayers(2);
    EXPECT_TRUE(options.isThreeFingerTapPauseOnlyMode()); // since two players steer by touch
}

// The game gives two players fewer effects on every device, and one player only on a slow one.
TEST_F(OptionsTest, TwoPlayersHaveEffectsOfTheirOwn)
{
    Options& options = Options::instance();
    // This changes the set of effects for two players, not the effects in force. Those change when
    // a set is activated.
    options.setMultiPlayerEffectLotsOfDebris(false);
    options.activateEffectsMultiPlayer();
    EXPECT_FALSE(options.getEffectLotsOfDebris());
    // The light rays were left alone, so switching off the debris must not take them along.
    EXPECT_TRUE(options.getEffectLotsOfLightRays());
    options.activateEffectsSinglePlayer();
    EXPECT_TRUE(options.getEffectLotsOfDebris());
}

TEST_F(OptionsTest, AChangeOfTheDetailSwitchesAllEffects)
{
    Options& options = Options::instance();
    options.setMultiPlayerEffectLotsOfDebris(false);
    // The detail is already high, so this must do nothing. If it switched the effects, the debris
    // turned off above would come back.
    options.setHighDetail(true);
    options.activateEffectsMultiPlayer();
    EXPECT_FALSE(options.getEffectLotsOfDebris()) << "the effects changed without the detail";

    // A real change acts on the effects in force at once, without activating a set.
    options.setHighDetail(false);
    EXPECT_FALSE(options.getEffectLotsOfDebris());
    options.setHighDetail(true);
    // The set for two players must be activated to show that the change reached it too: its debris
    // was off since the start of the test.
    options.activateEffectsMultiPlayer();
    EXPECT_TRUE(options.getEffectLotsOfDebris());
}

TEST_F(OptionsTest, ScriptsReadAndChangeSettings)
{
    Options& options = Options::instance();
    // Two players make the method in force differ from the chosen one, so a script that got the
    // wrong one of the two would be noticed.
    options.setNumPlayers(2);
    const support::LuaState state;
    options.registerScriptFunctions(state.get());

    // The order matters. "methodNow" is taken after the nil and the table, so it shows that
    // neither of them ends the script or moves the method away from "slide". The number 1 counts
    // as true for the blood.
    const char* lines[] = {"setControlMethod('slide')",
                           "setControlMethod(nil)",
                           "setControlMethod({})",
                           "setMusicVolume('loud')",
                           "setBloodOn(1)",
                           "methodNow = getControlMethod()",
                           "setControlMethod('Touch')",
                           "inForce = getEffectiveControlMethod()",
                           "width = getWidth()"};
    // The lines share one Lua state, so the globals they set can be read below.
    for (const char* line : lines)
        ASSERT_EQ(luaL_dostring(state.get(), line), LUA_OK) << line;

    // Each call pushes a value on the stack and nothing is popped, so the newest one is at -1.
    lua_getglobal(state.get(), "methodNow");
    EXPECT_STREQ(lua_tostring(state.get(), -1), "slide");
    lua_getglobal(state.get(), "inForce");
    EXPECT_STREQ(lua_tostring(state.get(), -1), "touch") << "two players can only touch";
    EXPECT_EQ(options.getControlMethod(), Options::accelerometer); // "Touch" is unknown
    lua_getglobal(state.get(), "width");
    // The ".0" shows that the width reaches the script as a floating-point number; an integer
    // would read "1138".
    EXPECT_STREQ(lua_tostring(state.get(), -1), "1138.0");
    EXPECT_EQ(options.getMusicVolume(), 0); // "loud" is no number
    EXPECT_TRUE(options.isBloodOn());
    ASSERT_EQ(luaL_dostring(state.get(), "setBloodOn(false)"), LUA_OK);
    EXPECT_FALSE(options.isBloodOn());
}

// On a small one, the map and the letters are smaller. The game makes no difference between the others.
TEST_F(OptionsTest, ScreensAreSmallNormalOrWideByTheirPixels)
{
    Options& options = Options::instance();
    struct Case {
        int width, height;
        bool isSmall, isNormal, isWide;
    };
    // The cases lie one pixel apart: a width of 1366 is wide and 1365 is normal, while a height of
    // 767 or a width of 1023 is enough to make the screen small.
    constexpr Case cases[] = {{1366, 768, false, false, true},
                              {1365, 768, false, true, false},
                              {1024, 767, true, false, false},
                              {1023, 768, true, false, false}};
    for (const Case& c : cases) {
        // Set both measures before asking, since a small one of either kind decides.
        options.setWidth(c.width);
        options.setHeight(c.height);
        EXPECT_EQ(options.useSmallScreen(), c.isSmall) << c.width;
        EXPECT_EQ(options.useNormalScreen(), c.isNormal) << c.width;
        EXPECT_EQ(options.useWideScreen(), c.isWide) << c.width;
    }
}

TEST_F(OptionsTest, ImpossibleSizesOfScreensAreNotOffered)
{
    // 4096 pixels are still allowed in width and one more is not. Each refused size breaks one
    // limit only.
    EXPECT_TRUE(Options::validDisplayResolution(4096, 2160, false));
    EXPECT_FALSE(Options::validDisplayResolution(4097, 2160, false)) << "too wide";
    EXPECT_FALSE(Options::validDisplayResolution(800, 599, true)) << "too low";
}

// These numbers tell variants of the game apart. They are for a web page.
TEST_F(OptionsTest, WritesTheFiveNumbersOfItsVariantAsTheQueryOfAWebAddress)
{
    // The values aren't fixed here, so the expected text is built from the getters. With the
    // numbers 1 to 5 it would begin "?split1=1&split2=2".
    const Options& options = Options::instance();
    const auto field = [](int number, int value) {
        return "split" + std::to_string(number) + "=" + std::to_string(value);
    };
    EXPECT_EQ(options.getVarString(),
              "?" + field(1, options.getSplitVar1()) + "&" + field(2, options.getSplitVar2()) +
                  "&" + field(3, options.getSplitVar3()) + "&" + field(4, options.getSplitVar4()) +
                  "&" + field(5, options.getSplitVar5()));
}

// The files that belong to this installation have its number in their names.
TEST_F(OptionsTest, FilesOfThisInstallationAreListed)
{
    Options& options = Options::instance();
    // The settings file lies in the same folder, but its name lacks the number, so this file must
    // be the only one listed.
    const std::string mine = Options::getInstallHash() + "p123.xml";
    ASSERT_TRUE(folders.writePrefs(mine, "<profiles/>"));

    // The second round shows that a reset starts the list again after it was used up.
    for (int round = 0; round < 2; ++round) {
        options.resetIterateInstallFiles();
        ASSERT_TRUE(options.hasMoreInstallFiles());
        EXPECT_EQ(options.nextInstallFile(), mine);
        EXPECT_FALSE(options.hasMoreInstallFiles());
        // Asking beyond the end gives an empty name and is no error.
        EXPECT_EQ(options.nextInstallFile(), "");
    }
}

// A mode is a size of the screen with its colours, of 16 or 32 bits.
TEST_F(OptionsTest, ThereIsAlwaysOneDisplayModeForTheFullScreen)
{
    DisplayModes& modes = DisplayModes::instance();
    // Nothing was added, so this one mode comes from the list itself.
    ASSERT_EQ(modes.getModes(false).size(), 1u);
    EXPECT_TRUE(modes.isValidResolution(1024, 768, 32, false));
    // A depth of -1 matches whatever colours the size has.
    EXPECT_TRUE(modes.isValidResolution(1024, 768, -1, false));
    EXPECT_FALSE(modes.isValidResolution(1024, 768, 16, false));
    EXPECT_FALSE(modes.isValidResolution(1024, 768, 24, false));
    EXPECT_FALSE(modes.isValidResolution(1024, 768, 32, true)) << "there is one for a window, too";
}

TEST_F(OptionsTest, ImplausibleDisplayModesAreNotListed)
{
    DisplayModes& modes = DisplayModes::instance();
    // Another depth joins the size that is already there, so the count at the end stays at one.
    modes.addDisplay(false, 1024, 768, 16); // the same size with other colours
    EXPECT_TRUE(modes.isValidResolution(1024, 768, 16, false));
    // The width is beyond the limit of 4096. The mode after it has a possible size, but a depth
    // other than 16 or 32.
    modes.addDisplay(false, 5000, 768, 32);
    modes.addDisplay(false, 1280, 768, 24);
    EXPECT_EQ(modes.getModes(false).size(), 1u);
}

TEST_F(OptionsTest, ABoundlessListOfDisplayModesIsCut)
{
    DisplayModes& modes = DisplayModes::instance();
    // The widths run from 800 to 999, each of them plausible and different, so only a limit on the
    // length can shorten the list.
    for (int i = 0; i < 200; ++i)
        modes.addDisplay(true, 800 + i, 600, 32);
    // The bounds are loose, so the exact limit can change without touching this test.
    EXPECT_GT(modes.getModes(true).size(), 20u);
    EXPECT_LT(modes.getModes(true).size(), 200u);
}
