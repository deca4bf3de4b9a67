#pragma once

#include "core/files/XmlElement.h"

#include <string>

// One of the files that belong to a player profile, held in memory while that profile is active.
// What is kept, and how it looks in the file, is the business of the derived class.
//
// Stores find their way to Profiles by themselves, which saves and loads all of them when the
// active profile changes. A store that isn't loaded never writes, so as not to replace a file by
// nothing.
class ProfileStore {
public:
    // Replaces what is held by the profile's file or, without one, by that of a file prefix.
    void init(const std::string& profileName, const std::string& filePrefix = {});
    bool isInitialized() const { return loaded; }
    void finish(); // saves and unloads

    // These answer whether the file is on disk.
    bool saveActive();                      // for the active profile
    bool save(const std::string& fileBase); // the name without folder and extension

    // Names lie in the preferences folder unless the whole path is given.
    bool readXML(const std::string& filename, bool fullPath = false);
    bool load(const std::string& fileBase, bool fullPath = false);
    bool writeXML(const std::string& filename);

protected:
    // `suffix` ends the names of the store's files.
    explicit ProfileStore(std::string suffix);
    virtual ~ProfileStore();
    ProfileStore(const ProfileStore&) = delete;
    ProfileStore& operator=(const ProfileStore&) = delete;

    virtual void clear() = 0; // as for a new profile

    // Replaces what is held. False, and no change, for a file of another kind.
    virtual bool read(BGUI::XmlElement& root) = 0;
    virtual BGUI::XmlElement write() const = 0;

private:
    friend class Profiles;
    void unload();

    const std::string suffix;
    bool loaded = false;
};
