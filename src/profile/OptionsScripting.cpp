/*
 * Lets Lua scripts read and change some of the settings. registerScriptFunctions() binds each
 * handler to this object under its script name. A handler takes its arguments from the Lua stack,
 * where index 1 is the first, pushes its answer through one of the push() overloads, and returns
 * how many results it left there. Control methods are passed as names rather than numbers, so
 * scripts don't depend on the enum's order.
 */
#include "core/Display.h"
#include "core/ScriptBinding.h"
#include "core/text/Languages.h"
#include "host/Log.h"
#include "profile/Options.h"

namespace {

// Integers must be converted to double by the caller, because an int fits the double and the bool
// overload equally well and the call would be ambiguous.
int push(lua_State* state, double number)
{
    lua_pushnumber(state, number);
    return 1;
}

int push(lua_State* state, bool flag)
{
    lua_pushboolean(state, flag);
    return 1;
}

// Needs a real std::string: a bare string literal would choose the bool overload and push true.
int push(lua_State* state, const std::string& text)
{
    BGUI::pushText(state, text);
    return 1;
}

}

void Options::registerScriptFunctions(lua_State* state)
{
    struct Function {
        const char* name;
        int (Options::*handler)(lua_State*);
    };
    // A new handler becomes visible to scripts only through an entry here. The names are what
    // scripts call, so changing one breaks the scripts that use it.
    constexpr Function functions[] = {
        {"getWidth", &Options::luaGetWidth},
        {"getHeight", &Options::luaGetHeight},
        {"setMusicVolume", &Options::luaSetMusicVolume},
        {"getMusicVolume", &Options::luaGetMusicVolume},
        {"getEffectiveControlMethod", &Options::luaGetEffectiveControlMethod},
        {"getControlMethod", &Options::luaGetControlMethod},
        {"setControlMethod", &Options::luaSetControlMethod},
        {"getCasualControls", &Options::luaGetCasualControls},
        {"isDownloadable", &Options::luaIsDownloadable},
        {"isIOS", &Options::luaIsIOS},
        {"isIPad", &Options::luaIsIPad},
        {"isIPhone", &Options::luaIsIPhone},
        {"is0_5DeviceByWindowSize", &Options::luaIs0_5DeviceByWindowSize},
        {"isThreeFingerTapPauseOnlyMode", &Options::luaIsThreeFingerTapPauseOnlyMode},
        {"isJapanese", &Options::luaIsJapanese},
        {"isInternational", &Options::luaIsInternational},
        {"isFrench", &Options::luaIsFrench},
        {"getGraphicsQuality", &Options::luaGetGraphicsQuality},
        {"setBloodOn", &Options::luaSetBloodOn},
        {"isSplitScreen", &Options::luaIsSplitScreen},
        {"getNumLevelsPlayed", &Options::luaGetNumLevelsPlayed},
    };
    for (const Function& function : functions)
        BGUI::bind(state, *this, function.handler, function.name);
}

int Options::luaGetWidth(lua_State* state)
{
    // The whole game's resolution, not one camera's share, which is in gameWidth.
    return push(state, double(width));
}

int Options::luaGetHeight(lua_State* state)
{
    return push(state, double(height));
}

int Options::luaSetMusicVolume(lua_State* state)
{
    musicVolume = BGUI::scriptNumber(state, 1);
    return 0;
}

int Options::luaGetMusicVolume(lua_State* state)
{
    return push(state, musicVolume);
}

int Options::luaGetEffectiveControlMethod(lua_State* state)
{
    // Can differ from getControlMethod: with two players this gives "touch" while the player's own
    // choice may be "joystick".
    return push(state, controlMethodIntToString(getEffectiveControlMethod()));
}

int Options::luaGetControlMethod(lua_State* state)
{
    return push(state, controlMethodIntToString(controlMethod));
}

int Options::luaSetControlMethod(lua_State* state)
{
    // Lua counts numbers as strings here, so a number passes and is then treated as an unknown
    // name. Anything else, or no argument, leaves the method unchanged.
    if (!lua_isstring(state, 1))
        return 0;
    const std::string name = BGUI::scriptText(state, 1);
    controlMethod = controlMethodStringToInt(name);
    // An unknown name has become accelerometer by now, and converting back reveals it: "tilt"
    // returns as "accelerometer" and is logged, while "accelerometer" itself matches.
    if (controlMethodIntToString(controlMethod) != name)
        host::log(host::LogPriority::warning, "script", "no control method " + name);
    return 0;
}

int Options::luaGetCasualControls(lua_State* state)
{
    return push(state, true);
}

int Options::luaIsDownloadable(lua_State* state)
{
    return push(state, false);
}

int Options::luaIsIOS(lua_State* state)
{
    return push(state, true);
}

int Options::luaIsIPad(lua_State* state)
{
    return push(state, isIPad());
}

int Options::luaIsIPhone(lua_State* state)
{
    // The opposite of isIPad, so it is true for both phone size classes.
    return push(state, isIPodIPhone());
}

int Options::luaIs0_5DeviceByWindowSize(lua_State* state)
{
    return push(state, BGUI::display.isHalfSize);
}

int Options::luaIsThreeFingerTapPauseOnlyMode(lua_State* state)
{
    return push(state, isThreeFingerTapPauseOnlyMode());
}

int Options::luaIsJapanese(lua_State* state)
{
    return push(state, BGUI::Languages::instance().useJapaneseFont());
}

int Options::luaIsInternational(lua_State* state)
{
    return push(state, BGUI::Languages::instance().useInternationalFont());
}

int Options::luaIsFrench(lua_State* state)
{
    return push(state, BGUI::Languages::instance().getCurrentLanguage() == BGUI::Languages::french);
}

int Options::luaGetGraphicsQuality(lua_State* state)
{
    // A fixed value that doesn't follow highDetail. The decimal point makes it a double, as push()
    // needs.
    return push(state, 100.0);
}

int Options::luaSetBloodOn(lua_State* state)
{
    // In Lua only false and nil count as false, so passing 0 switches blood on, and a call without
    // an argument switches it off.
    bloodOn = lua_toboolean(state, 1);
    return 0;
}

int Options::luaIsSplitScreen(lua_State* state)
{
    return push(state, isSplitScreen());
}

int Options::luaGetNumLevelsPlayed(lua_State* state)
{
    return push(state, double(numLevelsPlayed));
}
