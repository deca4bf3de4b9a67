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

class OptionsTest : public testing::Test {
protected:
    ~OptionsTest() override
    {
        support::endServices();
        BGUI::device = {};
    }

    static Options& restart()
    {
        Options::deleteInstance();
        return Options::instance();
    }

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
        std::string text = "missing";
        const BGUI::XmlElement child = root.iterateChildren(element);
        (element.empty() ? root : child).queryStringAttribute(attribute, text);
        return text;
    }

    support::GameFolders folders;
    support::LogCapture log;
};

}

TEST_F(OptionsTest, TheFirstRunWritesAFileForTheNext)
{
    BGUI::device.sizeClass = SizeClass::tablet;
    Options::instance();
    EXPECT_EQ(stored("display", "numruns"), "1");
    EXPECT_EQ(stored("", "lih"), Options::getInstallHash());
    EXPECT_EQ(stored("controlmethod", "type"), "touch");
    EXPECT_EQ(stored("defaultcontrolmethod", "type"), "none");

    const std::string firstValue = stored("", "v1");
    restart();
    EXPECT_EQ(stored("display", "numruns"), "2");
    EXPECT_EQ(stored("", "v1"), firstValue);
}

TEST_F(OptionsTest, SettingsComeBackAtTheNextStart)
{
    Options& options = Options::instance();
    EXPECT_EQ(options.getControlMethod(), Options::joystick);
    options.setDifficulty(4);
    options.setControlMethod(Options::trackpad);
    options.setMusicVolume(0.25);
    options.setBloodOn(true);
    options.setHighDetail(false);
    options.setSaveSplitScreenHorizontal(true);
    options.setTiltSensitivity(0.75);
    options.setTiltCalibrationAngle(50);
    options.setJoystickSize(1);
    options.setPlayedCredits(true);
    options.increaseNumLevelsPlayed();
    options.setShownUnlockedBonus();
    ASSERT_TRUE(options.writeXML());

    const Options& next = restart();
    EXPECT_EQ(next.getDifficulty(), 4);
    EXPECT_EQ(next.getControlMethod(), Options::trackpad);
    EXPECT_EQ(next.getMusicVolume(), 0.25);
    EXPECT_TRUE(next.isBloodOn());
    EXPECT_FALSE(next.getHighDetail());
    EXPECT_FALSE(next.getEffectLotsOfDebris());
    EXPECT_TRUE(next.getSaveSplitScreenHorizontal());
    EXPECT_EQ(next.getTiltSensitivity(), 0.75);
    EXPECT_EQ(next.getTiltCalibrationAngle(), 50);
    EXPECT_EQ(next.getJoystickSize(), 1);
    EXPECT_TRUE(next.getPlayedCredits());
    EXPECT_EQ(next.getNumLevelsPlayed(), 1);
    EXPECT_TRUE(next.getShownUnlockedBonus());
}

TEST_F(OptionsTest, OddFilesAreReadSoundly)
{
    const Options& wild = startWith("<anything tigt='-5' difficulty='Normal'>"
                                    "<display width='800' numruns='9999999999' numthreefing='-3'/>"
                                    "<controlmethod type='keyboard'/><sound musicvolume='1e300'/>"
                                    "<tilt sens='7' calangle='nan'/><controljoystick "
                                    "joysticksize='-1' floating='no'/></anything>");
    EXPECT_EQ(wild.getTotalInGameTime(), 0);
    EXPECT_EQ(wild.getDifficulty(), 0);
    EXPECT_EQ(wild.getSaveWidth(), 1138);
    EXPECT_EQ(wild.getNumRuns(), 1'000'000'001);
    EXPECT_EQ(wild.getNumThreeFingerTapPauses(), 0);
    EXPECT_EQ(wild.getControlMethod(), Options::accelerometer);
    EXPECT_EQ(wild.getMusicVolume(), 1);
    EXPECT_EQ(wild.getTiltSensitivity(), 1);
    EXPECT_EQ(wild.getTiltCalibrationAngle(), 35);
    EXPECT_EQ(wild.getJoystickSize(), 0);
    EXPECT_TRUE(wild.getJoystickFloating());
    EXPECT_TRUE(wild.getHighDetail()) << "what the file lacks has lost its default";

    EXPECT_EQ(startWith("<options tigt='5000000000000'/>").getTotalInGameTime(), 1e9);
    EXPECT_EQ(Options::instance().getDifficulty(), 0);

    // What can be read of a damaged file counts, and the file is kept aside.
    const std::string damaged = "<options blood='true'><display numruns='41'/><contr";
    EXPECT_TRUE(startWith(damaged).isBloodOn());
    EXPECT_EQ(Options::instance().getNumRuns(), 42);
    EXPECT_EQ(stored("display", "numruns"), "42");
    EXPECT_EQ(folders.readPrefs("options.xml.3.bad"), damaged);
}

TEST_F(OptionsTest, TheControlMethodInForce)
{
    Options& options = Options::instance();
    struct Case {
        int players, method, effective;
        bool threeFingers;
    };
    constexpr Case cases[] = {
        {1, Options::joystick, Options::joystick, false},
        {1, Options::touch, Options::touch, true},
        {1, Options::trackpad, Options::trackpad, true},
        {2, Options::joystick, Options::touch, true},
    };
    for (const Case& c : cases) {
        options.setNumPlayers(c.players);
        options.setControlMethod(c.method);
        EXPECT_EQ(options.getEffectiveControlMethod(), c.effective);
        EXPECT_EQ(options.isThreeFingerTapPauseOnlyMode(), c.threeFingers);
    }
}

TEST_F(OptionsTest, EffectsFollowTheDetailAndThePlayers)
{
    Options& options = Options::instance();
    options.setMultiPlayerEffectLotsOfDebris(false);
    options.setHighDetail(true); // no change
    options.activateEffectsMultiPlayer();
    EXPECT_FALSE(options.getEffectLotsOfDebris());
    EXPECT_TRUE(options.getEffectLotsOfLightRays());
    options.activateEffectsSinglePlayer();
    EXPECT_TRUE(options.getEffectLotsOfDebris());

    options.setHighDetail(false);
    EXPECT_FALSE(options.getEffectLotsOfDebris());
    options.setHighDetail(true);
    options.activateEffectsMultiPlayer();
    EXPECT_TRUE(options.getEffectLotsOfDebris());
}

TEST_F(OptionsTest, ScriptsReadAndChangeSettings)
{
    Options& options = Options::instance();
    options.setNumPlayers(2);
    const support::LuaState state;
    options.registerScriptFunctions(state.get());

    const char* lines[] = {"setControlMethod('slide')",
                           "setControlMethod(nil)",
                           "setControlMethod({})",
                           "setMusicVolume('loud')",
                           "setBloodOn(1)",
                           "methodNow = getControlMethod()",
                           "setControlMethod('Touch')",
                           "inForce = getEffectiveControlMethod()",
                           "width = getWidth()"};
    for (const char* line : lines)
        ASSERT_EQ(luaL_dostring(state.get(), line), LUA_OK) << line;

    lua_getglobal(state.get(), "methodNow");
    EXPECT_STREQ(lua_tostring(state.get(), -1), "slide");
    lua_getglobal(state.get(), "inForce");
    EXPECT_STREQ(lua_tostring(state.get(), -1), "touch") << "two players can only touch";
    EXPECT_EQ(options.getControlMethod(), Options::accelerometer);
    lua_getglobal(state.get(), "width");
    EXPECT_STREQ(lua_tostring(state.get(), -1), "1138.0");
    EXPECT_EQ(options.getMusicVolume(), 0);
    EXPECT_TRUE(options.isBloodOn());
    ASSERT_EQ(luaL_dostring(state.get(), "setBloodOn(false)"), LUA_OK);
    EXPECT_FALSE(options.isBloodOn());
}

TEST_F(OptionsTest, ScreensAreSmallNormalOrWideByTheirPixels)
{
    Options& options = Options::instance();
    struct Case {
        int width, height;
        bool isSmall, isNormal, isWide;
    };
    constexpr Case cases[] = {{1366, 768, false, false, true},
                              {1365, 768, false, true, false},
                              {1024, 767, true, false, false},
                              {1023, 768, true, false, false}};
    for (const Case& c : cases) {
        options.setWidth(c.width);
        options.setHeight(c.height);
        EXPECT_EQ(options.useSmallScreen(), c.isSmall) << c.width;
        EXPECT_EQ(options.useNormalScreen(), c.isNormal) << c.width;
        EXPECT_EQ(options.useWideScreen(), c.isWide) << c.width;
    }
    EXPECT_TRUE(Options::validDisplayResolution(4096, 2160, false));
    EXPECT_FALSE(Options::validDisplayResolution(4097, 2160, false));
    EXPECT_FALSE(Options::validDisplayResolution(800, 599, true));
    EXPECT_EQ(options.getVarString(), "?split1=13&split2=11&split3=11&split4=11&split5=11");
}

TEST_F(OptionsTest, InstallFilesBeginWithTheHash)
{
    Options& options = Options::instance();
    const std::string mine = Options::getInstallHash() + "p123.xml";
    ASSERT_TRUE(folders.writePrefs(mine, "<profiles/>"));

    for (int round = 0; round < 2; ++round) {
        options.resetIterateInstallFiles();
        ASSERT_TRUE(options.hasMoreInstallFiles());
        EXPECT_EQ(options.nextInstallFile(), mine);
        EXPECT_FALSE(options.hasMoreInstallFiles());
        EXPECT_EQ(options.nextInstallFile(), "");
    }
}

TEST_F(OptionsTest, ImplausibleDisplayModesAreNotListed)
{
    DisplayModes& modes = DisplayModes::instance();
    ASSERT_EQ(modes.getModes(false).size(), 1u);
    EXPECT_TRUE(modes.isValidResolution(1024, 768, 32, false));
    EXPECT_TRUE(modes.isValidResolution(1024, 768, -1, false));
    EXPECT_FALSE(modes.isValidResolution(1024, 768, 16, false));
    EXPECT_FALSE(modes.isValidResolution(1024, 768, 24, false));
    EXPECT_FALSE(modes.isValidResolution(1024, 768, 32, true));

    modes.addDisplay(false, 1024, 768, 16);
    EXPECT_TRUE(modes.isValidResolution(1024, 768, 16, false));
    modes.addDisplay(false, 5000, 768, 32);
    modes.addDisplay(false, 1280, 768, 24);
    EXPECT_EQ(modes.getModes(false).size(), 1u);
    for (int i = 0; i < 200; ++i)
        modes.addDisplay(true, 800 + i, 600, 32);
    EXPECT_EQ(modes.getModes(true).size(), 100u);
}
