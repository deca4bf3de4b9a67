/*
 * Finds, names and loads level files for the editor, adding the folder and the .xml extension to
 * plain names and taking the extension off again when listing.
 */
#include "editor/LevelFiles.h"

#include "core/files/FileNames.h"
#include "core/files/Pathnames.h"
#include "world/ElementEngine.h"
#include "world/Level.h"

namespace levelFiles {

std::string levelFolder()
{
    return BGUI::Pathnames::instance().getLevels();
}

std::string multiLevelFolder()
{
    return levelFolder() + "multilevels/";
}

bool isPlainName(const std::string& name)
{
    // The parameter is unsigned because bytes above 127 could be negative as plain char, and UTF-8
    // names would then count as control characters.
    const auto isForbidden = [](unsigned char c) {
        return c < ' ' || c == '/' || c == '\\' || c == ':';
    };
    // The test of the first character refuses "." and ".." along with other names that start with
    // a dot.
    return !name.empty() && name.front() != '.' && std::ranges::none_of(name, isForbidden);
}

bool exists(const std::string& folder, const std::string& name)
{
    return BGUI::fileExists(folder + name + ".xml");
}

std::vector<std::string> list(const std::string& folder)
{
    std::vector<std::string> files;
    BGUI::Pathnames::instance().getAllFilesInFolder(folder, files);

    std::vector<std::string> names;
    for (const std::string& file : files)
        if (BGUI::fileHasExtension(file, ".xml"))
            names.push_back(BGUI::stripExtension(file));
    return names;
}

std::unique_ptr<Level> makeEmpty()
{
    auto engine = std::make_unique<ElementEngine>(nullptr);
    engine->setEditing(true);
    auto level = std::make_unique<Level>();
    level->setElementEngine(std::move(engine));
    return level;
}

std::unique_ptr<Level> load(const std::string& name)
{
    std::unique_ptr<Level> level = makeEmpty();
    // Editing mode is already on here, as makeEmpty sets it before anything is read.
    level->load(name, true);
    return level;
}

}
