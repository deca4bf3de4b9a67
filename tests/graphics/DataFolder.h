/*
 * Gives a test an empty data folder to fill with write and copy, and ends the services before and
 * after, so that registries don't carry data from one test to the next. Create it before the first
 * use of a registry.
 */
#pragma once

#include "support/EndServices.h"
#include "support/GameFolders.h"

#include <filesystem>
#include <fstream>
#include <string>
#include <string_view>

// A data folder of the test's own. The registries read it at their next use.
class DataFolder {
public:
    // The folders are a member, so they are in place before this body runs and still there while
    // the destructor's body ends the services.
    DataFolder() { support::endServices(); }
    ~DataFolder() { support::endServices(); }
    DataFolder(const DataFolder&) = delete;
    DataFolder& operator=(const DataFolder&) = delete;

    void write(const std::string& name, std::string_view bytes) const
    {
        // Binary mode keeps line ends and skeleton bytes exactly as given.
        std::ofstream(place(name), std::ios::binary) << bytes;
    }
    void copy(const std::string& from, const std::string& name) const
    {
        std::filesystem::copy_file(from, place(name));
    }

    static constexpr const char* graphics = "game/built/graphics/";
    static constexpr const char* fonts = "game/editabledirect/fonts/";
    static constexpr const char* imageMaps = "game/built/graphics/imagemaps.xml";
    static constexpr const char* animations = "game/editabledirect/animationdefs.xml";
    static constexpr const char* binaryAnimations = "game/editabledirect/animationdefs.bin";
    static constexpr const char* skeletons = "game/editabledirect/skeletons.bin";
    static constexpr const char* xmlSkeletons = "game/editabledirect/skeletons.xml";

private:
    std::filesystem::path place(const std::string& name) const
    {
        // Plain concatenation: names are relative and don't start with a slash.
        const std::filesystem::path path = folders.data.path() + name;
        std::filesystem::create_directories(path.parent_path());
        return path;
    }

    support::GameFolders folders;
};
