/*
 * Reads the source of a level, checks the names in it, and later joins its sub-levels into one
 * playable level. The names of texts and script functions are gathered first, because the lines of
 * a level are checked against them. Reading only stores what the lines ask for; building applies
 * it to the game's object, and then loads the sub-levels in order, each scaled to fit the one
 * before.
 */
#include "datamaker/world/levels/PlayedLevel.h"

#include "datamaker/Problems.h"
#include "datamaker/world/levels/Draft.h"
#include "entities/ElementEntity.h"
#include "entities/definitions/ElementEntityDefs.h"
#include "world/MultiLevel.h"
#include "world/elements/ElementGooStart.h"

#include <fstream>

namespace datamaker {

namespace fs = std::filesystem;

namespace {

// The source itself may be absent, when there are only parts of it.
std::vector<fs::path> withParts(const fs::path& source)
{
    std::vector<fs::path> files = partsOf(source);
    if (fs::is_regular_file(source))
        files.push_back(source);
    return files;
}

// Returns the keys of texts that a line of Lua passes to getString or showTip as plain strings.
std::vector<std::string> keysIn(std::string_view line)
{
    struct Asker {
        std::string_view call;
        int keys;
    };
    std::vector<std::string> keys;
    // In showTip("a", "b") the first round takes a and moves on to the next quote, and the second
    // takes b. In getString("tip" .. n) a space follows the closing quote, so nothing is taken.
    for (const auto [call, most] : {Asker{"getString(", 1}, Asker{"showTip(", 2}}) {
        std::size_t at = line.find(call);
        if (at == line.npos)
            continue;
        at += call.size();
        for (int i = 0; i < most && line.substr(at).starts_with('"'); ++i) {
            const std::size_t end = line.find('"', at + 1);
            if (end == line.npos || line.find_first_of(",)", end) != end + 1)
                break; // it is only a part of the key, such as "tip" .. number
            keys.emplace_back(line.substr(at + 1, end - at - 1));
            // At the end of the line the search finds nothing; the limit keeps the next substr
            // within the text.
            at = std::min(line.find_first_not_of(", ", end + 1), line.size());
        }
    }
    return keys;
}

// The level keeps the ownership of the start. The result is null if no start is for a single
// player.
const ElementGooStart* findSingleStart(const Level& level)
{
    const auto found =
        std::ranges::find_if(level.getGooStarts(), &ElementGooStart::getSinglePlayer);
    return found != level.getGooStarts().end() ? found->get() : nullptr;
}

}

Names::Names(const fs::path& gamedata, Problems& problems)
{
    // The texts must be complete before the scripts are read, since the keys in those are looked
    // up here.
    for (const fs::path& file : withParts(gamedata / "strings/english.txt"))
        for (const Line& line : readLines(file, problems))
            texts.insert(line.words[0]);

    constexpr std::string_view definition = "function ";
    for (const fs::path& script : entriesOf(gamedata / "scripts"))
        for (const fs::path& file : withParts(script)) {
            std::ifstream in(file);
            int number = 1;
            for (std::string line; std::getline(in, line); ++number) {
                // Only definitions at the very beginning of a line count, so local or indented
                // functions are not known to levels. From "function showTip(a)" the name showTip
                // is kept.
                if (line.starts_with(definition))
                    functions.insert(
                        line.substr(definition.size(), line.find('(') - definition.size()));
                for (const std::string& key : keysIn(line))
                    if (!texts.contains(key))
                        problems.add(file.string() + ":" + std::to_string(number),
                                     "there is no text \"" + key + "\": write it in strings/");
            }
        }
}

// Keeps a reference to the plans, which must outlive this object, but uses the names only while
// reading. A faulty line is reported and the next one is still read, so one run shows the problems
// of all lines. Words left over after a command are a fault too.
PlayedLevel::PlayedLevel(const std::vector<Line>& lines, const Plans& plans, const Names& names,
                         Problems& problems)
    : plans(plans)
{
    for (const Line& line : lines) {
        Words words(line);
        if (const std::string fault = read(words, names); !fault.empty() || !words.next().empty())
            problems.add(line.place, fault.empty() ? words.notUnderstood(levelsGuide) : fault);
    }
}

std::string PlayedLevel::read(Words& words, const Names& names)
{
    // Connects a word of the source with the setter that it fills. The flag decides whether the
    // name is looked up among the texts or the functions.
    struct Naming {
        std::string_view name;
        void (MultiLevel::*set)(const std::string&);
        bool isText = false;
    };
    static constexpr Naming namings[] = {
        {"music", &MultiLevel::setMusicLevelFunction},
        {"tip", &MultiLevel::setTipScriptFunction},
        {"before", &MultiLevel::setComicStartFunction},
        {"after", &MultiLevel::setComicEndFunction},
        {"starved", &MultiLevel::setSmallerFailureStringID, true},
    };

    const std::string_view first = words.next();
    if (first == "length" || first == "specials") {
        double& number = first == "length" ? length : specials;
        return words.readNumber(number) && number > 0 ? "" : words.notUnderstood(levelsGuide);
    }
    if (first == "sublevels") {
        while (!words.atEnd()) {
            const std::string name(words.next());
            // Building looks up the plan of each name with at(), which throws if there is none, so
            // only known names get into the list.
            if (!plans.contains(name))
                return "there is no sub-level \"" + name + "\": write sublevels/" + name + ".txt";
            subLevels.push_back(name);
        }
        return {};
    }

    const Naming* const naming = findNamed(namings, first);
    if (!naming)
        return words.notUnderstood(levelsGuide);
    const std::string name(words.next());
    if (!(naming->isText ? names.texts : names.functions).contains(name))
        return (naming->isText ? "there is no text \"" : "no script has the function \"") + name +
               "\": mend the name or write it";
    // There is no MultiLevel yet while the source is read, so the setter is kept with its value
    // until the level is built.
    namesToSet.emplace_back(naming->set, name);
    return {};
}

bool PlayedLevel::build(MultiLevel& played) const
{
    // This is the default, so it has to come before the names from the source, which may replace
    // it.
    played.setTipScriptFunction("showTwoPlayersTip");
    for (const auto& [set, name] : namesToSet)
        (played.*set)(name);
    if (specials > 0) {
        played.setVictoryType(MultiLevel::specials);
        played.setNumSpecialEntities(int(specials));
    }

    // Players who go to a start come from anywhere. What comes along with them would arrive at a
    // random place, so it arrives far outside.
    constexpr double outOfSight = 5000;

    Level* before = nullptr;
    for (const std::string& name : subLevels) {
        // A failure here or below leaves the level partly filled, so the caller must not play it.
        if (!played.addLevel(name))
            return false;
        Level& level = *played.getLevel(played.getNumLevels() - 1);
        const ElementGooStart* const start = findSingleStart(level);
        if (!start)
            return false;

        const Plan& plan = plans.at(name);
        level.triggerArea = plan.targetArea;
        level.triggerSpecial = plan.targetSpecials;
        level.goToStart = !plan.previous;
        level.goToStartOnResume = true; // the first start may lie inside a wall of a later one

        // The player who ends one sub-level has the size of the start in the next.
        if (before) {
            // Areas grow with the square of lengths. If one sub-level ends at an area of 12500 and
            // the next starts at 500, the scale is sqrt(25) = 5: a pixel stands for five times as
            // many metres, and the player keeps its length in metres.
            const double scale = std::sqrt(before->triggerArea / start->getArea());
            level.setMeterPerPix(before->getMeterPerPix() * scale);
            before->setPosOnNextMulti(
                plan.previous.value_or(start->getPos() - BGUI::Vector2d(0, outOfSight)));
        } else if (const auto player =
                       ElementEntityDefs::instance().getDef(start->getEntityTypeString())) {
            // The first sub-level sets the scale from which all later ones are derived: a length
            // of 2 metres over a width of 50 gives 0.04 metres per pixel.
            level.setMeterPerPix(length / player->areaToWidth(start->getArea()));
        }
        before = &level;
    }
    // A level without sub-levels cannot be played either.
    return before != nullptr;
}

}
