/*
 * Turns the text files of the levels into saved level files. Sub-levels come first, each built by
 * a LevelBuilder from its lines. The played levels follow, as their lines name sub-levels and give
 * each its scale, trigger area and place in the next one. A faulty line or a failed save is added
 * to the shared problems, and the work goes on with what comes next.
 */
#include "core/files/Pathnames.h"
#include "datamaker/Makers.h"
#include "datamaker/Output.h"
#include "datamaker/Problems.h"
#include "datamaker/world/LevelBuilder.h"
#include "graphics/images/ImageMaps.h"
#include "host/Files.h"
#include "world/MultiLevel.h"

namespace datamaker {

namespace fs = std::filesystem;

namespace {

constexpr const char* levelsFolder = "game/editabledirect/levels";

void makeSubLevel(const fs::path& file, Silhouettes& silhouettes, Problems& problems)
{
    // The builder keeps a reference to the level and asks it for its element engine, so the level
    // must outlive the builder and have its engine before the first line is added.
    Level level;
    auto engine = std::make_unique<ElementEngine>(nullptr);
    engine->setEditing(true); // no bodies, and draw priorities as in the files
    level.setElementEngine(std::move(engine));

    LevelBuilder builder(level, silhouettes, problems);
    for (const Line& line : readLines(file, problems))
        builder.add(line);
    if (const std::string name = file.stem(); !level.save(name))
        problems.add(BGUI::Pathnames::instance().getLevels() + name, notWritten);
}

// sublevel NAME METRES TRIGGERAREA X Y: its scale, the size of the player that ends it, and where its
// middle lies in the next one. Adds it and gives what is wrong with the line, if anything is.
std::string addSubLevel(MultiLevel& played, const Line& line)
{
    Words words(line);
    if (!words.take("sublevel") || words.atEnd())
        return notUnderstood;
    const std::string name(words.next());
    if (!played.addLevel(name))
        return "there is no sub-level \"" + name + "\": mend the name or write sublevels/" + name +
               ".txt";

    double metres, x, y;
    // The sub-level just added is the last one. Its trigger area is read straight into it.
    Level& level = *played.getLevel(played.getNumLevels() - 1);
    if (!words.readNumber(metres) || !words.readNumber(level.triggerArea) || !words.readNumber(x) ||
        !words.readNumber(y) || !words.atEnd())
        return notUnderstood;
    level.setMeterPerPix(metres);
    level.setPosOnNextMulti({x, y});
    return {};
}

void makePlayedLevel(const fs::path& file, Problems& problems)
{
    MultiLevel played(nullptr);
    played.setEditing(true);
    for (const Line& line : readLines(file, problems))
        if (const std::string fault = addSubLevel(played, line); !fault.empty())
            problems.add(line.place, fault);
    if (const std::string name = file.stem(); !played.save(name))
        problems.add(BGUI::Pathnames::instance().getLevels() + name, notWritten);
}

}

void makeLevels(const fs::path& gamedata, const fs::path& data, Problems& problems)
{
    prepareFolder(data / levelsFolder);
    prepareFolder(data / levelsFolder / "multilevels");
    host::files::setAssetRoot(data.string());

    // Shared by the sub-levels: it keeps decoded sheets and finished outlines, so a picture that
    // stands in several of them is traced once.
    Silhouettes silhouettes;
    const fs::path source = gamedata / "levels";
    for (const fs::path& file : sourcesIn(source / "sublevels", ".txt", problems))
        makeSubLevel(file, silhouettes, problems);
    for (const fs::path& file : sourcesIn(source, ".txt", problems))
        makePlayedLevel(file, problems);
}

}
