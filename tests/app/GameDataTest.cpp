/*
 * Checks that the game's data holds what its sources and scripts ask for. Some tests read those
 * files as plain text, pick out what stands in quotes and look it up where the game does; another
 * sets up voices and plays songs, then searches the log for complaints. Since a search that finds
 * nothing would also find no error, the scans must turn up a least number of names. The paths are
 * relative, so the tests have to run in the folder that holds src and gamedata.
 */
#include "app/StartUp.h"
#include "audio/EntityGooSounds.h"
#include "audio/NewMusicSystem.h"
#include "audio/SoundEffectSystem.h"
#include "audio/SoundingEntity.h"
#include "core/files/FileNames.h"
#include "core/files/Pathnames.h"
#include "core/text/StringTable.h"
#include "graphics/images/ImageMaps.h"
#include "support/HeadlessEngine.h"
#include "support/LogCapture.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <set>
#include <sstream>
#include <string_view>

namespace {

// What the game reads its data through, and how to ask it for a name.
struct Door {
    // This is compared as plain text right before a parenthesis, so a longer name with the same
    // end matches, too: "CellImage" is also found in "makeCellImage(".
    const char* call;
    bool (*knows)(const std::string& name);
};

bool knowsCell(const std::string& name)
{
    return BGUI::ImageMaps::instance().pairExists(name);
}
bool knowsText(const std::string& key)
{
    // The table answers with this mark when it doesn't know a key.
    return BGUI::StringTable::instance().getString(key) != "#####";
}
bool knowsSound(const std::string& name)
{
    return SoundEffectSystem::instance().getSoundEffect(name) != nullptr;
}
bool knowsPicture(const std::string& name)
{
    return BGUI::fileExists(BGUI::Pathnames::instance().getGraphics() + name + ".png");
}

// Each row must find at least one name in the sources, or the first test fails. A row has to go
// when the last call with a plain name does.
const Door doors[] = {
    {"CellImage", knowsCell},       {"getPair", knowsCell},           {"setGraphic", knowsCell},
    {"setOverGraphics", knowsCell}, {"setDownGraphics", knowsCell},   {"getString", knowsText},
    {"getSoundEffect", knowsSound}, {"loadNonChunked", knowsPicture}, {"localText", knowsText},
};

std::string read(const std::filesystem::path& file)
{
    // A file that can't be opened gives an empty text and no error.
    std::ifstream in(file);
    return {std::istreambuf_iterator<char>(in), {}};
}

// What stands between the parentheses that open at this place.
std::string_view argumentsAt(std::string_view source, std::size_t opening)
{
    // The place must be that of the parenthesis itself, which raises the depth to 1. Inner pairs
    // raise and lower it again, so f(a(b), c) gives "a(b), c".
    int depth = 0;
    for (std::size_t i = opening; i < source.size(); ++i) {
        depth += source[i] == '(' ? 1 : source[i] == ')' ? -1 : 0;
        if (depth == 0)
            return source.substr(opening + 1, i - opening - 1);
    }
    // The parenthesis is never closed, so there are no arguments to search.
    return {};
}

// The names in quotes in each such call, but for those that are put together while the game runs.
std::set<std::string> namesIn(std::string_view source, const std::string& call)
{
    // Names with other characters, such as capitals, spaces or slashes, are passed over and not
    // checked.
    constexpr const char* letters = "abcdefghijklmnopqrstuvwxyz0123456789_";
    std::set<std::string> names;
    // The search goes on just one character further, so that calls inside the arguments of another
    // are found as well. The set drops what is found twice.
    for (std::size_t place = 0; (place = source.find(call + "(", place)) != source.npos; ++place) {
        std::string_view rest = argumentsAt(source, place + call.size());
        while (rest.find('"') != rest.npos) {
            const std::string_view before = rest.substr(0, rest.find('"'));
            rest.remove_prefix(before.size() + 1);
            const std::string_view name = rest.substr(0, rest.find('"'));
            // Without a closing quote the name reaches to the end, and there is no quote to remove
            // after it. Removing more than is left would be undefined.
            rest.remove_prefix(std::min(name.size() + 1, rest.size()));

            // The text before reaches back to the previous quote. In getPair("fish_" + kind,
            // "eye") the first name is dropped for the plus after it, and "eye" as well, since a
            // plus stands between the two.
            const bool isSum = before.find('+') != before.npos || rest.starts_with(" +");
            if (!isSum && !name.empty() && name.find_first_not_of(letters) == name.npos)
                names.emplace(name);
        }
    }
    return names;
}

// What stands in quotes.
std::set<std::string> quotedIn(const std::string& source)
{
    std::set<std::string> texts;
    std::istringstream parts(source);
    // Splitting at each quote gives what is outside and inside in turn, so play("a", "b") yields a
    // and b.
    for (std::string outside, quoted;
         std::getline(parts, outside, '"') && std::getline(parts, quoted, '"');)
        texts.insert(quoted);
    return texts;
}

std::set<std::string> filesIn(const std::string& source)
{
    std::set<std::string> names = quotedIn(source);
    // A file's name has a dot, and a slash marks an include: "song.ogg" stays, while
    // "core/files/Pathnames.h" and "none" go.
    std::erase_if(names, [](const std::string& name) {
        return name.find('.') == name.npos || name.find('/') != name.npos;
    });
    return names;
}

// The least that a voice needs of its owner: it is alive, has an area of 1 and full volume, and
// ignores what is played. The pan stays as the caller has set it.
struct Speaker : SoundingEntity {
    void getVolumePan(float& volume, float&) const override { volume = 1; }
    double getActualArea() const override { return 1; }
    bool isDead() const override { return false; }
    EntityGooSounds* getEntityGooSounds() const override { return nullptr; }
    void animateSoundSample(const SoundSample&) override {}
    void loopSoundStopped(SoundEffectLoop&) override {}
};

// The game as it is started, with the data that the build made.
class GameDataTest : public testing::Test {
protected:
    // The members are built before this body runs and destroyed after the destructor's, so the log
    // also catches what is written while the game starts and ends.
    GameDataTest() { BGUIinit(); }
    ~GameDataTest() override { BGUIfini(); }

    // The log's lines about names and files that weren't there.
    std::string missing() const
    {
        std::string lines;
        // The lines are known only by their first words, so a change to the wording of these
        // messages has to be made here, too.
        for (const support::LogCapture::Line& line : log.lines)
            if (line.text.starts_with("no ") || line.text.starts_with("missing or broken"))
                lines += line.text + "\n";
        return lines;
    }

    support::LogCapture log;
    // The fixture only refers to this engine and doesn't destroy it.
    support::HeadlessEngine& headless = support::HeadlessEngine::kept();
};

}

// Otherwise a picture, a text or a sound is missing in the game.
TEST_F(GameDataTest, HoldsEveryNameThatTheSourcesAskFor)
{
    std::set<std::string> callsWithNames;
    for (const auto& entry : std::filesystem::recursive_directory_iterator("src")) {
        if (!entry.is_regular_file())
            continue;
        const std::string source = read(entry.path());
        for (const Door& door : doors) {
            for (const std::string& name : namesIn(source, door.call)) {
                // The test goes on after a failure, so that one run lists all the missing names.
                EXPECT_TRUE(door.knows(name)) << entry.path() << ": " << door.call << " " << name;
                callsWithNames.insert(door.call);
            }
        }
    }
    for (const Door& door : doors)
        EXPECT_TRUE(callsWithNames.contains(door.call)) << door.call << " has another name now";
}

// Some of them are for other screens than this one.
TEST_F(GameDataTest, HoldsEveryFontAndSong)
{
    const BGUI::Pathnames& folders = BGUI::Pathnames::instance();
    const struct {
        const char* source;
        const std::string& folder;
    } cases[] = {
        {"src/graphics/text/Fonts.cpp", folders.getFonts()},
        {"src/audio/NewMusicSystem.cpp", folders.getSound()},
    };
    for (const auto& [source, folder] : cases) {
        const std::set<std::string> files = filesIn(read(source));
        EXPECT_GT(files.size(), 3u) << source << " names its files in another way now";
        for (const std::string& file : files)
            EXPECT_TRUE(BGUI::fileExists(folder + file)) << source << ": " << file;
    }
}

// A level loads only the sounds of its creatures.
TEST_F(GameDataTest, HasLoadedEverySoundThatScriptsName)
{
    std::size_t count = 0;
    for (const auto& entry : std::filesystem::recursive_directory_iterator("gamedata/scripts")) {
        if (!entry.is_regular_file())
            continue;
        for (const std::string& name : quotedIn(read(entry.path()))) {
            // Scripts quote many things besides sounds. What is no sound gives null and passes, so
            // this checks the loading and not the spelling.
            const SoundEffect* const sound = SoundEffectSystem::instance().getSoundEffect(name);
            EXPECT_TRUE(!sound || sound->isLoaded())
                << entry.path() << " plays " << name << ": mark it \"always\" in gamedata/sounds";
            // A sound that two scripts name counts twice.
            count += sound != nullptr;
        }
    }
    EXPECT_GT(count, 5u) << "the scripts lie elsewhere now";
}

TEST_F(GameDataTest, HoldsTheVoicesOfThePlayersCreaturesAndAllSongs)
{
    Speaker speaker;
    EntityGooSounds voice;
    voice.setDolphinSounds(speaker);
    voice.setSharkSounds(speaker);
    voice.setGoldfishSounds(speaker);
    // The songs must be numbered from 0 without a gap, since the first number that is called
    // "none" ends the loop.
    for (int song = 0; NewMusicSystem::songIntToString(song) != "none"; ++song) {
        NewMusicSystem::instance().playSong(song);
        EXPECT_TRUE(NewMusicSystem::instance().isPlaying()) << "song " << song << " doesn't play";
    }
    // This comes last, because missing sounds of the voices show up only in the log.
    EXPECT_EQ(missing(), "");
}
