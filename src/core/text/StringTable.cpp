/*
 * Loads the current language's texts from a spreadsheet saved as XML and looks them up for C++ and
 * for scripts. readXML walks the rows and gives each key and text to add, which cleans the text
 * and settles which row wins. getString fills in the parameters and records each requested key in
 * used, which printUnusedStrings later compares with the loaded keys. The constructor already
 * reads the file, so a language chosen after the first access needs a reload.
 */
#include "core/text/StringTable.h"

#include "core/ScriptBinding.h"
#include "core/files/Pathnames.h"
#include "core/files/XmlDocument.h"
#include "core/text/Languages.h"
#include "core/text/Text.h"
#include "host/Log.h"

#include <iterator>

namespace BGUI {

namespace {

// Keys that are used by scripts, on other platforms or built at run time. They are never reported
// as unused.
constexpr const char* distanceUnits[] = {
    "picometers",  "nanometers",       "micrometers",          "millimeters",
    "centimeters", "meters",           "kilometers",           "megameters",
    "gigameters",  "astronomicalunit", "kiloastronomicalunit", "parsec",
    "kiloparsec",  "megaparsec",       "gigaparsec",           "teraparsec",
    "petaparsec",  "exaparsec",
};

// clang-format off
constexpr const char* keysOfScripts[] = {
    "bonuslevelstitle", "boostmultitip", "boosttitle", "calibratebutton", "calibratetext",
    "comic_goldfish1_d1", "comic_goldfish1_d2", "comic_dolphin_d1", "comic_dolphin_d2",
    "comic_dolphin_d3", "comic_shark_d1", "comic_shark_d2", "comic_shark_d3", "comic_shark_d4",
    "comic_shark_d5", "comic_shark_d6", "comic_shark_2_d1", "comic_shark_2_d2",
    "comic_shark_2_d3", "comic_shark_2_d4", "connectionerror", "contactingserver2",
    "contactingserver3", "continuelevel", "deadlyname", "defaultsoptions", "deleteplayerlabel",
    "deleteplayeryestip", "difficultychange", "digitgroupseparator", "displayrestartmessage",
    "dolphin_lower", "dragon_disp", "failflying3", "fixedoptions", "floatingoptions",
    "gallerynumeaten", "gallerypagenumber", "galleryunknownitem", "gcleaderboardsbutton",
    "goldfish_lower", "helperarrowtip", "helperarrowtiptitle", "failureeaten", "failureeaten2",
    "failurenothingsmaller", "failuretimeout", "highscoredifficulty", "highsensitivity",
    "hoopcoursetip", "hoopcoursetitle", "hoopjumptip", "hoopjumptitle",
    "howtomovedownloadabletap", "howtomoveiostouch", "howtomovemultitip",
    "howtomovephysicaljoystick", "howtomovetiltipad", "howtomovetiltiphone", "howtomovetrackpad",
    "howtomovevirtualjoystick", "joystickoptions", "joysticksizelarge", "joysticksizeoptions",
    "joysticksizesmall", "joysticktaboptions", "keyboardboosttip", "keyboardjumptip",
    "largerhurttip", "largerhurttiptitle", "island_disp", "levelselectplaygame",
    "levelselectplaygametip", "lowsensitivity", "manateefail", "morelevels", "mouseboosttip",
    "mousecontrol", "physicaljoystickboosttip", "sensitivityoptions", "shark_lower",
    "skullhoopjumptip", "skullhoopjumptitle", "howtomovetip", "howtomovetitle", "tiltboosttip",
    "tiltjumptip", "tiltoptions", "tilttaboptions", "tipthreetouch", "tiptwoplayer",
    "torpedofail", "touchoptions", "toyboat_disp", "taptaboptions", "trackpadoptions",
    "trackpadtaboptions", "virtualjoystickboosttip", "virtualjoystickjumptip",
    "comic_goldfish2_d1", "comic_goldfish2_d2", "comic_goldfish2_d3", "comic_goldfish2_d4",
    "comic_goldfish2_d5", "newrecord", "shareemailtext", "sharefacebooktext", "sharesmstext",
    "sharetwittertext", "tellafriendtitle",
};
// clang-format on

// Returns the text of the row's next cell, ignoring the cell's attributes.
std::string nextCell(XmlElement& row)
{
    // Each call moves the row on by one cell, so the order of the calls decides which column is
    // read.
    return row.iterateChildren("Cell").iterateChildren("Data").getContent();
}

}

void StringTable::readXML()
{
    XmlDocument document;
    document.loadFile(Pathnames::instance().getStringsFolder() +
                      Languages::instance().getStringsFile());

    // Only the first table of the first worksheet is read.
    XmlElement table = document.getRoot().iterateChildren("Worksheet").iterateChildren("Table");
    while (XmlElement row = table.iterateChildren("Row")) {
        // The key is in the first cell and the text in the second. The key is read in a statement
        // of its own because C++ does not fix the order in which the arguments of one call are
        // evaluated.
        const std::string key = nextCell(row);
        // A row without a key, such as a blank one, is skipped.
        if (!key.empty())
            add(key, nextCell(row));
    }
}

// A key with this suffix overrides the key without it, in whichever order they appear. If a plain
// key is repeated, the first row wins.
void StringTable::add(const std::string& key, std::string text)
{
    constexpr std::string_view overriding = "_tez";

    // Done before the key is examined, so that overriding and plain rows are cleaned alike.
    searchAndReplace(text, "<br>", "\n");
    searchAndReplace(text, "\u2026", "...");

    // The first occurrence of the suffix has to be the one at the end. "play_tez" sets the text of
    // "play", but "a_tez_b_tez" is stored under its full name as a plain key.
    if (key.ends_with(overriding) && key.find(overriding) == key.size() - overriding.size())
        texts[key.substr(0, key.size() - overriding.size())] = text;
    else
        texts.emplace(key, text);
}

void StringTable::reload()
{
    // Without this, the plain keys of the previous language would stay, since add does not replace
    // them.
    texts.clear();
    readXML();
}

std::string StringTable::getString(const std::string& key, const std::string& p1,
                                   const std::string& p2, const std::string& p3,
                                   const std::string& p4, const std::string& p5)
{
    // Counted before the lookup, so that a missing key is recorded too and is logged at its first
    // use only, not each time a screen asks for it.
    const bool isNew = countUseString(key);
    const auto found = texts.find(key);
    if (found == texts.end()) {
        if (isNew && !key.empty())
            host::log(host::LogPriority::warning, "strings", "no text " + key);
        return "#####";
    }

    std::string text = found->second;
    // The digit at index 1 is raised after each replacement, giving "%2%", "%3%" and so on. Only
    // the first occurrence of each is replaced. "%1%/%3%" with p1 = "2" becomes "2/%3%", because
    // the search for "%2%" fails and ends the loop.
    std::string placeholder = "%1%";
    for (const std::string* parameter : {&p1, &p2, &p3, &p4, &p5}) {
        const std::size_t position = text.find(placeholder);
        if (position == std::string::npos)
            break;
        text.replace(position, placeholder.size(), *parameter);
        ++placeholder[1];
    }
    return text;
}

std::vector<std::string> StringTable::getAllStrings() const
{
    std::vector<std::string> all;
    all.reserve(texts.size());
    for (const auto& [key, text] : texts)
        all.push_back(text);
    return all;
}

// Goes through the languages by really switching to each and reloading, so the table holds other
// texts while this runs. References into the map do not survive it.
std::vector<std::string> StringTable::getAllStringsFromAllLanguages()
{
    Languages& languages = Languages::instance();
    const int current = languages.getCurrentLanguage();

    std::vector<std::string> all;
    for (int language = Languages::english; language <= Languages::spanish; ++language) {
        if (language == Languages::japanese)
            continue;
        languages.setOverrideCurrentLanguage(language);
        reload();
        // getAllStrings returns copies, so moving from them leaves the table intact.
        std::ranges::move(getAllStrings(), std::back_inserter(all));
    }

    // The language has to be set back before the reload, or the table would keep the last
    // language's texts.
    languages.setOverrideCurrentLanguage(current);
    reload();
    return all;
}

// Compares the keys of the current language only, so it is useful after the game has asked for its
// texts. The keys marked here stay marked, and getString will not warn later if one of them has no
// text.
void StringTable::printUnusedStrings()
{
    for (const std::string unit : distanceUnits) {
        // The keys of units are put together from the name and a suffix: "parsec" stands for
        // "parsec_abr" and "parsec_full".
        countUseString(unit + "_abr");
        countUseString(unit + "_full");
    }
    used.insert(std::begin(keysOfScripts), std::end(keysOfScripts));

    for (const auto& [key, text] : texts) {
        if (!used.contains(key))
            host::log(host::LogPriority::info, "strings", "unused: " + key);
    }
}

void StringTable::registerScriptFunctions(lua_State* state)
{
    bind(state, *this, &StringTable::luaGetString, "getString");
    bind(state, *this, &StringTable::luaPrintUnusedStrings, "printUnusedStrings");
}

int StringTable::luaGetString(lua_State* state)
{
    // The script's first argument is the key, and the second to sixth are p1 to p5.
    pushText(state, getString(scriptText(state, 1), scriptText(state, 2), scriptText(state, 3),
                              scriptText(state, 4), scriptText(state, 5), scriptText(state, 6)));
    // The number of results left on the Lua stack.
    return 1;
}

int StringTable::luaPrintUnusedStrings(lua_State*)
{
    printUnusedStrings();
    return 0;
}

}
