#include "datamaker/Makers.h"
#include "datamaker/Problems.h"
#include "datamaker/world/LevelBuilder.h"
#include "graphics/ImageMaps.h"
#include "host/Files.h"
#include "world/MultiLevel.h"

namespace datamaker {

namespace fs = std::filesystem;

namespace {

constexpr const char* unwritten = "cannot be written: make room or mend the folder's rights";

void makeSubLevel(const fs::path& file, Silhouettes& silhouettes, Problems& problems)
{
    Level level;
    auto engine = std::make_unique<ElementEngine>(nullptr);
    engine->setEditing(true); // no bodies, and draw priorities as in the files
    level.setElementEngine(std::move(engine));

    LevelBuilder builder(level, silhouettes, problems);
    for (const Line& line : readLines(file, problems))
        builder.add(line);
    if (!level.save(file.stem().string()))
        problems.add(file.stem(), unwritten);
}

// sublevel NAME METRES TRIGGERAREA X Y: its scale, the size of the player that ends it, and where its
// middle lies in the next one
bool addSubLevel(MultiLevel& played, Words& words)
{
    const std::string name(words.next());
    double metres, x, y;
    if (!played.addLevel(name))
        return false;

    Level& level = *played.getLevel(played.getNumLevels() - 1);
    if (!words.readNumber(metres) || !words.readNumber(level.triggerArea) || !words.readNumber(x) ||
        !words.readNumber(y))
        return false;
    level.setMeterPerPix(metres);
    level.setPosOnNextMulti({x, y});
    return true;
}

void makePlayedLevel(const fs::path& file, Problems& problems)
{
    MultiLevel played(nullptr);
    played.setEditing(true);
    for (const Line& line : readLines(file, problems)) {
        Words words(line);
        if (words.next() != "sublevel" || !addSubLevel(played, words) || !words.atEnd())
            problems.add(line.place, notUnderstood);
    }
    if (!played.save(file.stem().string()))
        problems.add(file.stem(), unwritten);
}

}

void makeLevels(const fs::path& gamedata, const fs::path& data, Problems& problems)
{
    std::error_code error;
    fs::create_directories(data / "game/editabledirect/levels/multilevels", error);
    host::files::setAssetRoot(data.string());

    Silhouettes silhouettes;
    const fs::path source = gamedata / "levels";
    for (const fs::path& file : sourcesIn(source / "sublevels", ".txt", problems))
        makeSubLevel(file, silhouettes, problems);
    for (const fs::path& file : sourcesIn(source, ".txt", problems))
        makePlayedLevel(file, problems);
}

}
