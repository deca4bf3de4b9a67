/*
 * Checks the table that turns keys into the texts of the player's language. Each test writes small
 * spreadsheet files in XML, one for each language, and only then asks for the table, which reads
 * them. After a change of language the table keeps its texts until reload. Further tests cover
 * replaced keys, numbered parameters, access from scripts and the lists made for translators.
 */
#include "core/text/StringTable.h"

#include "core/text/Languages.h"
#include "support/EndServices.h"
#include "support/GameFolders.h"
#include "support/LogCapture.h"
#include "support/LuaState.h"

#include <gtest/gtest.h>

#include <string>

using BGUI::Languages;
using BGUI::StringTable;

namespace {

class StringTableTest : public testing::Test {
protected:
    // The services end here, while the folders still exist, since members are destroyed after this
    // body. The next test then gets a new table that reads its own files.
    ~StringTableTest() override { support::endServices(); }

    // The index moves the text to the seventh column, although it is the second cell in the file.
    // Key and text go into the XML as they are, so callers must escape markup.
    static std::string row(const std::string& key, const std::string& text)
    {
        return "<Row><Cell><Data>" + key + "</Data></Cell><Cell ss:Index='7'><Data>" + text +
               "</Data></Cell><Cell><Data>for translators</Data></Cell></Row>";
    }

    void write(const std::string& language, const std::string& rows)
    {
        const std::string file = "game/editabledirect/strings/" + language + "_strings.xml";
        std::filesystem::create_directories(folders.data.path() + "game/editabledirect/strings");
        ASSERT_TRUE(host::files::writeAtomic(file, "<?xml version='1.0'?><Workbook><Styles/>"
                                                   "<Worksheet><Table><Column/>" +
                                                       rows +
                                                       "</Table><Table><Row/></Table></Worksheet>"
                                                       "</Workbook>"));
    }

    support::GameFolders folders;
};

}

// The first of two rows with the same key wins. A row without a text still makes a key, with an
// empty text. Written line breaks become real ones, and the single ellipsis character becomes
// three dots. Keys are case-sensitive, so "OK" isn't found.
TEST_F(StringTableTest, RowsBecomeTexts)
{
    write("english", row("ok", "OK") + row("ok", "second") + row("", "no key") + "<Row/>" +
                         "<Row><Cell><Data>alone</Data></Cell></Row>" +
                         row("lines", "one&lt;br&gt;  two\xe2\x80\xa6&lt;br&gt;"));
    StringTable& table = StringTable::instance();

    const std::pair<const char*, const char*> expected[] = {
        {"ok", "OK"},
        {"alone", ""},
        {"lines", "one\n  two...\n"},
        {"OK", "#####"}, // there is no such key
    };
    for (const auto& [key, text] : expected)
        EXPECT_EQ(table.getString(key), text) << key;
    EXPECT_TRUE(table.stringExists("alone"));
}

// So a file can replace a text without a change to its row.
TEST_F(StringTableTest, AKeyThatEndsInTezReplacesTheOneWithout)
{
    // The replacement stands once before and once after the plain row, since the order of the rows
    // must not matter.
    write("english", row("first_tez", "override") + row("first", "plain") + row("last", "plain") +
                         row("last_tez", "override") + row("_tez", "odd") +
                         row("a_tez_tez", "kept") + row("tez", "short"));
    StringTable& table = StringTable::instance();

    const std::pair<const char*, const char*> expected[] = {
        {"first", "override"}, {"last", "override"}, {"", "odd"},
        {"a_tez_tez", "kept"}, {"tez", "short"}, // not such endings
    };
    for (const auto& [key, text] : expected)
        EXPECT_EQ(table.getString(key), text) << key;
    // The replacing row is filed under the shorter key only.
    EXPECT_FALSE(table.stringExists("first_tez"));
}

// Each parameter fills one place. Once the text lacks a number, the later ones are left as they are.
TEST_F(StringTableTest, ParametersFillTheNumberedPlacesOfAText)
{
    write("english", row("two", "%1% of %2%") + row("twice", "%1% %1%") + row("later", "%2%") +
                         row("five", "%5%%4%%3%%2%%1%"));
    StringTable& table = StringTable::instance();

    EXPECT_EQ(table.getString("two", "3", "7"), "3 of 7");
    // Parameters go in one after the other, each at the first place with its number. The first one
    // makes "%2% of %2%", and the second then fills the place that the first brought in.
    EXPECT_EQ(table.getString("two", "%2%", "7"), "7 of %2%");
    EXPECT_EQ(table.getString("two"), " of "); // parameters that aren't given are empty
    EXPECT_EQ(table.getString("twice", "x"), "x %1%");
    // There is no %1%, so filling stops before the second parameter gets its turn.
    EXPECT_EQ(table.getString("later", "a", "b"), "%2%");
    EXPECT_EQ(table.getString("five", "1", "2", "3", "4", "5"), "54321");
    EXPECT_EQ(table.getString("none", "a"), "#####");
}

TEST_F(StringTableTest, ScriptsGetTextsWithTheirParametersToo)
{
    write("english", row("two", "%1% of %2%"));
    const support::LuaState state;
    StringTable::instance().registerScriptFunctions(state.get());
    // Numbers appear as Lua writes them, so 2.0 keeps its fraction. Parameters that are neither
    // text nor number become empty, and a missing or unusable key gives the mark for unknown
    // texts.
    const std::pair<const char*, const char*> calls[] = {
        {"return getString('two', 7, 2.0)", "7 of 2.0"},
        {"return getString('two', nil, {})", " of "},
        {"return getString()", "#####"},
        {"return getString({})", "#####"},
    };
    for (const auto& [line, text] : calls) {
        ASSERT_EQ(luaL_dostring(state.get(), line), LUA_OK) << line;
        EXPECT_STREQ(lua_tostring(state.get(), -1), text) << line;
    }
}

TEST_F(StringTableTest, LanguagesHaveTheirOwnFiles)
{
    write("english", row("b", "sea") + row("a", "fish"));
    write("german", row("b", "Meer"));
    StringTable& table = StringTable::instance();
    Languages& languages = Languages::instance();

    languages.setOverrideCurrentLanguage(Languages::german);
    // The table was filled before the language changed, so it still answers in English.
    EXPECT_EQ(table.getString("b"), "sea");
    table.reload();
    EXPECT_EQ(table.getString("b"), "Meer");

    constexpr int unknownLanguage = 99;
    languages.setOverrideCurrentLanguage(unknownLanguage);
    table.reload();
    // The texts come in the order of their keys, not of their rows: a before b.
    EXPECT_EQ(table.getAllStrings(), (std::vector<std::string>{"fish", "sea"}))
        << "an unknown language isn't English";
}

TEST_F(StringTableTest, TheTextsOfAllLanguagesAreThoseOfAllButJapanese)
{
    write("english", row("b", "sea") + row("a", "fish"));
    write("german", row("b", "Meer"));
    write("japanese", row("b", "umi"));
    StringTable& table = StringTable::instance();
    Languages::instance().setOverrideCurrentLanguage(Languages::german);

    // English comes first, sorted by key, and German follows.
    EXPECT_EQ(table.getAllStringsFromAllLanguages(),
              (std::vector<std::string>{"fish", "sea", "Meer"}));
    // The table was loaded in English, and nobody called reload after the change to German. So the
    // listing, which reads several languages, must end by loading the current one.
    EXPECT_EQ(table.getString("b"), "Meer") << "the player's language has changed";
}

// For translators. Some keys, as those of units of length, are put together only when they are needed.
TEST_F(StringTableTest, TellsWhichTextsNobodyAsksFor)
{
    write("english", row("asked", "1") + row("forgotten", "2") + row("parsec_full", "3"));
    StringTable& table = StringTable::instance();
    table.getString("asked");
    // What was asked for must be remembered across a reload, or "asked" would be listed too.
    table.reload();

    const support::LogCapture log;
    table.printUnusedStrings();
    ASSERT_EQ(log.lines.size(), 1u);
    EXPECT_EQ(log.lines[0].text, "unused: forgotten");
}
