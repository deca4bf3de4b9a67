/*
 * Makes the level files from their sources and skips those whose stamp still matches. Sub-levels
 * come first, because each leaves behind its plan, its stamp and whether it was faulty, and the
 * played levels need all three. Both kinds go through the same update, which decides whether to
 * build. Files that belong to the results are noted on the way, and at the end the others are
 * deleted from the result folders.
 */
#include "datamaker/Makers.h"
#include "datamaker/Output.h"
#include "datamaker/Problems.h"
#include "datamaker/world/levels/LevelBuilder.h"
#include "datamaker/world/levels/LevelSource.h"
#include "datamaker/world/levels/PlayedLevel.h"
#include "entities/definitions/ElementEntityDefs.h"
#include "host/Files.h"
#include "world/LevelServices.h"
#include "world/MultiLevel.h"

namespace datamaker {

namespace fs = std::filesystem;

namespace {

// The places are left out, so lines that only shift within their file don't change the stamp.
std::string textOf(const std::vector<Line>& lines)
{
    std::string text;
    for (const Line& line : lines) {
        for (const std::string& word : line.words)
            text += word + ' ';
        text += '\n';
    }
    return text;
}

// Makes the levels whose sources have changed. It keeps a stamp for each level: a hash of everything
// from which the level was made.
class LevelMaker {
public:
    LevelMaker(const fs::path& gamedata, const fs::path& data, Problems& problems)
        : sources(gamedata / "levels"),
          target(data / "game/editabledirect/levels"),
          notes(data / "levelnotes"),
          problems(problems),
          names(gamedata, problems)
    {
        fs::create_directories(target / "multilevels");
        fs::create_directories(notes);
        for (const fs::path& tool : {fs::path("/proc/self/exe"), data / "made-pictures",
                                     data / "made-animations", data / "made-geometry"}) {
            // With an error code, a missing file doesn't throw but gives one fixed time, so the
            // stamps change once it appears.
            std::error_code missing;
            tools += std::to_string(fs::last_write_time(tool, missing).time_since_epoch().count());
        }
    }

    void makeAll()
    {
        for (const fs::path& file : entriesOf(sources / "sublevels")) {
            if (file.extension() == ".txt")
                makeSubLevel(file);
            else
                copySaved(file, target);
            // A saved sub-level has no lines from which to take a plan, so it gets one with the
            // default values. A plan that is already there is kept.
            if (file.extension() == ".xml")
                plans.try_emplace(file.stem());
        }
        for (const fs::path& file : entriesOf(sources)) {
            if (file.extension() == ".txt")
                makePlayedLevel(file);
            else if (file.extension() == ".xml")
                copySaved(file, target / "multilevels");
        }

        // Folders are passed over, since "multilevels" lies inside the first of these three.
        for (const fs::path& folder : {target, target / "multilevels", notes})
            for (const fs::path& file : entriesOf(folder))
                if (!fs::is_directory(file) && !wanted.contains(file))
                    fs::remove(file); // its source is gone
    }

private:
    // A file that the level editor saved.
    void copySaved(const fs::path& file, const fs::path& folder)
    {
        const std::string content = contentOf(file);
        // Files with the same stem, such as an .xml and a .bin, add to one stamp, so a change in
        // either also reaches the played levels.
        stamps[file.stem()] += stampOf(content);
        if (!wanted.insert(folder / file.filename()).second)
            problems.add(file, nameTaken);
        writeText(folder / file.filename(), content, problems);
    }

    void makeSubLevel(const fs::path& file)
    {
        const std::string name = file.stem();
        // Faults are collected for each source separately, so that one faulty file doesn't keep
        // the others from being made.
        Problems found;
        std::vector<Line> lines = readLevelSource(file, sources / "settings", found);
        // The stamp covers the unfolded lines, so a changed setting remakes just the sub-levels
        // whose lines it alters. It has to be taken before takeFrom removes the plan's lines, or a
        // new goal would not change it.
        const std::string stamp = stamps[name] = stampOf(textOf(lines));
        // The plan is read even if the sub-level is up to date, because the played levels use it.
        const Plan& plan = plans[name] = Plan::takeFrom(lines, found);

        const fs::path report = notes / (name + ".food");
        update(notes / (name + ".sublevel"), stamp,
               {target / (name + ".xml"), target / (name + ".bin"), report}, found, [&] {
                   Level level;
                   auto engine = std::make_unique<ElementEngine>(nullptr);
                   engine->setEditing(true); // no bodies, and draw priorities as in the files
                   level.setElementEngine(std::move(engine));
                   level.setFilename(name);

                   LevelBuilder builder(level, plan, silhouettes, found);
                   for (const Line& line : lines)
                       builder.add(line);
                   // The builder has to finish whatever was found before. A missing start is
                   // reported only if there is no other fault, as the faulty line may be the one
                   // with the start.
                   if (!builder.finish() && found.none())
                       found.add(file, "has no start: write one");
                   if (!level.save(name))
                       found.add(target / name, notWritten);
                   writeText(report, builder.getLarder().report(), found);
               });
        if (!found.none())
            faultySubLevels.insert(name);
    }

    void makePlayedLevel(const fs::path& file)
    {
        const std::string name = file.stem();
        Problems found;
        const std::vector<Line> lines = readLines(file, found);
        const PlayedLevel source(lines, plans, names, found);

        std::string madeFrom = textOf(lines);
        // The stamps of the sub-levels join the text, so a change in one of them remakes this
        // level too. The faults of a faulty sub-level are already in the list, so only those of
        // this file are added.
        for (const std::string& subLevel : source.getSubLevels()) {
            if (faultySubLevels.contains(subLevel))
                return problems.add(found);
            madeFrom += stamps[subLevel];
        }
        update(notes / (name + ".level"), stampOf(madeFrom),
               {target / "multilevels" / (name + ".xml")}, found, [&] {
                   MultiLevel level(nullptr);
                   level.setEditing(true);
                   if (!source.build(level))
                       found.add(file, "needs sub-levels that load and have a start");
                   else if (!level.save(name))
                       found.add(target / name, notWritten);
               });
    }

    // Calls `make` if the source has no problems and the results are missing or have another stamp.
    void update(const fs::path& stampFile, const std::string& stamp,
                const std::vector<fs::path>& results, Problems& found, const auto& make)
    {
        // These are noted even if nothing is made, so the clearing at the end leaves earlier
        // results in place.
        wanted.insert(stampFile);
        wanted.insert(results.begin(), results.end());
        const auto exists = [](const fs::path& file) { return fs::exists(file); };
        if (found.none() &&
            (contentOf(stampFile) != stamp || !std::ranges::all_of(results, exists))) {
            // The old stamp goes before the build and the new one is written last, if there were
            // no problems. A build that breaks off is therefore repeated in the next run.
            fs::remove(stampFile);
            make();
            if (found.none())
                writeText(stampFile, stamp, found);
        }
        problems.add(found);
    }

    // The tools are part of each stamp, so a rebuilt program or new data causes all levels to be
    // remade.
    std::string stampOf(const std::string& source) const
    {
        return std::to_string(std::hash<std::string>()(tools + source));
    }

    const fs::path sources, target;
    const fs::path notes; // the folder for stamps and for reports on the food
    Problems& problems;
    const Names names;
    std::string tools; // the times at which this program and the data that it reads were made
    Silhouettes silhouettes;
    PlayedLevel::Plans plans;
    std::map<std::string, std::string> stamps; // of the sub-levels
    std::set<std::string> faultySubLevels;
    // The results and stamps that the clearing at the end must keep.
    std::set<fs::path> wanted;
};

}

void makeLevels(const fs::path& gamedata, const fs::path& data, Problems& problems)
{
    host::files::setAssetRoot(data.string());
    // The definitions are set just for the run and taken back after it.
    levelServices.entities = &ElementEntityDefs::instance();
    LevelMaker(gamedata, data, problems).makeAll();
    levelServices.entities = nullptr;
}

}
