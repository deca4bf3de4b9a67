#pragma once

#include "core/Singleton.h"

#include <string>
#include <vector>

class ProfileStore;

// The player profiles and the active one. A profile is a name; what belongs to it lies in the files
// of the profile stores, whose names come from a hash of that name.
class Profiles : public BGUI::Singleton<Profiles> {
public:
    void readXML();
    bool writeXML(); // whether the list is on disk

    const std::vector<std::string>& getNames() const { return names; } // new ones at the end
    bool profileExists(const std::string& name) const;
    bool isNameTaken(const std::string& name) const; // by a profile, or by files that one has left
    static std::size_t getMaxProfiles() { return 7; }

    bool hasActiveProfile() const { return !activeName.empty(); }
    const std::string& getActiveName() const { return activeName; } // empty without one

    // Saves the stores of the previous profile and loads those of this one. Returns false and
    // changes nothing if they cannot be saved, because their contents would be lost.
    bool setActiveProfile(const std::string& name);

    // If no profile is active, activates the default one, and creates it first if it is missing. If that
    // fails, activates the first profile. Then loads the stores that are not loaded yet. Start-up and every
    // screen that needs a player call this.
    void makeSureAProfileIsActive();
    void forceActiveProfile(); // the default profile or else the first; loads nothing

    // The list and all loaded stores, for the end of the game and for going to the background.
    bool saveAll();
    void unloadStores(); // without saving

    // For developers. Both save first, and do nothing if that fails. The second replaces the active
    // profile's progress by that of the files PREFIXpr.xml, PREFIXml.xml and PREFIXea.xml. A store
    // whose file cannot be read keeps what it holds; the result is false if none was read.
    void reloadStores();
    [[nodiscard]] bool loadStoresFrom(const std::string& prefix);

    // Each returns whether it succeeded; on failure the list is unchanged. A name is refused if its
    // files would be those of another profile.
    bool addProfile(const std::string& name);
    bool createDefaultProfile() { return addProfile(getDefaultName()); }
    bool removeProfile(std::string name);
    bool changeProfileName(std::string from, std::string to); // and activates it

    std::string getDefaultName() const { return "Player 1"; }
    bool getFirstTimePlayingGame() const { return firstTimePlayingGame; }
    void setFirstTimePlayingGame(bool yes) { firstTimePlayingGame = yes; }

    // Files of a profile, without folder and extension.
    static std::string hashProfileName(const std::string& name);
    static std::string getFilenamePrefix(const std::string& name);
    static std::string getProgressFilename(const std::string& name);
    static std::string getMidLevelFilename(const std::string& name);
    static std::string getEatenFilename(const std::string& name);
    static std::string getPathname(); // of the list itself
    static bool profileNameFilesExist(const std::string& name);

private:
    friend class BGUI::Singleton<Profiles>;
    friend class ProfileStore;
    Profiles();
    ~Profiles() = default;

    bool leaveActiveProfile();
    void restoreActiveProfile(const std::string& name);
    void loadStores();
    bool writeXMLIfChanged() { return !changed || writeXML(); }
    bool wouldShareFiles(const std::string& newName, const std::string& except = {}) const;

    // Not owned; they register and unregister themselves.
    static inline std::vector<ProfileStore*> stores;

    std::vector<std::string> names;
    std::string activeName;
    bool firstTimePlayingGame = false;
    bool changed = false; // since the list was written
};
