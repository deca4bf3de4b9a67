/*
 * Checks how makeStrings turns lines of a key and its text into rows of XML, and which sources it
 * refuses: a key given twice, a key without text, or no language at all.
 */
#include "datamaker/GameDataFolder.h"

#include "datamaker/Makers.h"

namespace datamaker {
namespace {

class Strings : public GameDataFolder {
protected:
    void make(const std::string& texts)
    {
        write("strings/english.txt", texts);
        problems = {};
        makeStrings(gamedata, data, problems);
    }
};

TEST_F(Strings, keepTheirMarkup)
{
    // The key ends at the first blank, and the blanks around it are dropped. Ampersands and
    // opening brackets are escaped, while a closing one may stand.
    make("# a remark\n\n  tip \t Eat & grow<br>a lot\n");
    EXPECT_TRUE(problems.none());
    EXPECT_EQ(read("game/editabledirect/strings/english_strings.xml"),
              "<Workbook><Worksheet><Table>\n"
              "<Row><Cell><Data>tip</Data></Cell>"
              "<Cell><Data>Eat &amp; grow&lt;br>a lot</Data></Cell></Row>\n"
              "</Table></Worksheet></Workbook>\n");
}

TEST_F(Strings, gatherTheFilesOfTheLanguagesFolder)
{
    write("strings/english/reef.txt", "reeftip Swim\n");
    make("ok OK\n");
    EXPECT_NE(read("game/editabledirect/strings/english_strings.xml").find("Swim"),
              std::string::npos);
    // "reef.txt" is still there with the same key, so the key now exists twice.
    make("reeftip Dive\n");
    EXPECT_TRUE(onlyFaultIsIn("reef.txt"));
}

TEST_F(Strings, namesWhatStopsTheBuild)
{
    make("ok OK\nok Fine\n");
    EXPECT_TRUE(onlyFaultIsIn("english.txt"));
    make("ok\n");
    EXPECT_TRUE(onlyFaultIsIn("english.txt"));

    std::filesystem::remove(gamedata / "strings/english.txt");
    problems = {};
    // Not through make(), which would write the file again.
    makeStrings(gamedata, data, problems);
    EXPECT_TRUE(onlyFaultIsIn("strings"));
}

}
}
