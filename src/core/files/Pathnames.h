#pragma once

#include "core/Singleton.h"
#include "host/Files.h"

#include <string>
#include <vector>

namespace BGUI {

// The folders of the game. Each ends in "/", so a file's path is the folder followed by its name.
// They are fixed at the first use. The data folders are relative to the asset root.
class Pathnames : public Singleton<Pathnames> {
public:
    static constexpr const char* dataFolderName = "game/";

    std::string getGameFolder() const { return {}; }
    std::string getDesktop() const { return {}; }
    const std::string& getDataFolder() const { return dataFolder; }
    const std::string& getEditableAssets() const { return editableAssets; }
    const std::string& getLevels() const { return levels; }
    const std::string& getGraphics() const { return graphics; }
    const std::string& getSound() const { return sounds; }
    const std::string& getMusic() const { return music; }
    const std::string& getFonts() const { return fonts; }
    const std::string& getStringsFolder() const { return strings; }
    const std::string& getScripts() const { return scripts; }
    const std::string& getPreferences() const { return preferences; } // settings and progress
    const std::string& getScreenshotFolder() const { return preferences; }

    // Appends the names of the files in the folder. Sub-folders are left out.
    void getAllFilesInFolder(const std::string& folder, std::vector<std::string>& names) const;

private:
    friend class Singleton<Pathnames>;
    Pathnames() = default;
    ~Pathnames() = default;

    std::string dataFolder = dataFolderName;
    std::string editableAssets = dataFolder + "editabledirect/";
    std::string levels = editableAssets + "levels/";
    std::string graphics = dataFolder + "built/graphics/";
    std::string sounds = dataFolder + "built/sounds/";
    std::string music = editableAssets + "music/";
    std::string fonts = editableAssets + "fonts/";
    std::string strings = editableAssets + "strings/";
    std::string scripts = editableAssets + "scripts/";
    std::string preferences = host::files::writableFolder();
};

}
