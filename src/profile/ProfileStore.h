#pragma once

#include "core/files/XmlElement.h"

#include <string>

// One of the files of a player profile, held in memory while that profile is active. The derived
// class decides what it holds and how that is stored.
//
// Stores register themselves with Profiles, which saves and loads all of them when the active
// profile changes. A store that is not loaded never writes, so that it cannot overwrite a file with
// nothing.
class ProfileStore {
public:
    // Loads the profile's file or, if that can't be read, the file with the given prefix.
    void init(const std::string& profileName, const std::string& filePrefix = {});
    bool isInitialized() const { return loaded; }
    void finish(); // saves and unloads

    // These return whether the file was written.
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

    // Replaces the contents. A store that refuses a file returns false and changes nothing.
    virtual bool read(BGUI::XmlElement& root) = 0;
    virtual BGUI::XmlElement write() const = 0;

private:
    friend class Profiles;
    void unload();

    const std::string suffix;
    bool loaded = false;
};
