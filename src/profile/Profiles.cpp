/*
 * Keeps the list of profile names and the active name, and takes the registered stores along
 * whenever the active profile changes. A change runs in a fixed order: save everything, unload the
 * stores, set the new name, load again. The order matters because stores derive their file names
 * from `activeName` when they save. Adding a name only marks the list as changed, while removing
 * and renaming write it at once and roll back if that fails.
 */
#include "profile/Profiles.h"

#include "core/files/BinaryFile.h"
#include "core/files/FileNames.h"
#include "core/files/Pathnames.h"
#include "core/files/XmlDocument.h"
#include "core/text/Text.h"
#include "profile/LevelProgress.h"
#include "profile/MidLevelProgress.h"
#include "profile/Options.h"

#include <algorithm>

namespace {

// Renaming and deleting touch only files with these endings. A store with another suffix would
// leave its file behind under the old name.
constexpr const char* suffixes[] = {"ea", "ml", "pr"};

std::string filePath(const std::string& name, const char* suffix)
{
    return BGUI::Pathnames::instance().getPreferences() + Profiles::getFilenamePrefix(name) +
           suffix + ".xml";
}

// A file that isn't there is no failure.
bool copyFiles(const std::string& from, const std::string& to)
{
    // Stops at the first copy that fails, so some files may already exist under the new name;
    // changeProfileName deletes them.
    return std::ranges::all_of(suffixes, [&](const char* suffix) {
        const std::string source = filePath(from, suffix);
        return !BGUI::fileExists(source) ||
               BGUI::BinaryFile::copyFile(source, filePath(to, suffix));
    });
}

BGUI::XmlElement toXml(const std::vector<std::string>& names, const std::string& activeName)
{
    BGUI::XmlElement root("profiles");
    root.setAttribute("active", activeName);
    for (const std::string& name : names) {
        BGUI::XmlElement child("profile");
        child.setAttribute("name", name);
        root.insertEndChild(child);
    }
    return root;
}

void deleteFiles(const std::string& name)
{
    for (const char* suffix : suffixes)
        BGUI::deleteFile(filePath(name, suffix));
}

}

Profiles::Profiles()
{
    readXML();
    if (!hasActiveProfile())
        forceActiveProfile();
}

void Profiles::readXML()
{
    names.clear();
    activeName.clear();
    changed = false;

    BGUI::XmlDocument document;
    document.loadFile(getPathname());
    BGUI::XmlElement root = document.getRoot();
    while (const BGUI::XmlElement child = root.iterateChildren()) {
        std::string name;
        child.queryStringAttribute("name", name);
        if (!name.empty())
            names.push_back(name);
    }

    root.queryStringAttribute("active", activeName);
    // An active name that is not in the list gives way to the first profile, or to no profile if
    // the list is empty.
    if (!profileExists(activeName))
        activeName = names.empty() ? std::string() : names.front();
    document.keepFileUnlessTakenOver(toXml(names, activeName));
}

bool Profiles::writeXML()
{
    BGUI::XmlDocument document;
    document.setRoot(toXml(names, activeName));
    // After a failed write the flag stays set, so the next writeXMLIfChanged tries again.
    changed = !document.saveFile(getPathname());
    return !changed;
}

bool Profiles::saveAll()
{
    bool isSaved = writeXML();
    for (ProfileStore* store : stores) {
        // Without an active profile saveActive returns false, which would make the whole save
        // count as failed. One store's failure doesn't keep the others from being saved.
        if (hasActiveProfile() && store->isInitialized())
            isSaved &= store->saveActive();
    }
    return isSaved;
}

void Profiles::unloadStores()
{
    for (ProfileStore* store : stores)
        store->unload();
}

bool Profiles::profileExists(const std::string& name) const
{
    return std::ranges::find(names, name) != names.end();
}

bool Profiles::isNameTaken(const std::string& name) const
{
    return wouldShareFiles(name) || profileNameFilesExist(name);
}

void Profiles::forceActiveProfile()
{
    if (names.empty())
        return;
    activeName = profileExists(getDefaultName()) ? getDefaultName() : names.front();
    changed = true;
}

void Profiles::makeSureAProfileIsActive()
{
    if (!hasActiveProfile()) {
        // The result can be ignored: if the name is refused, forceActiveProfile still picks a
        // profile from the list.
        createDefaultProfile();
        forceActiveProfile();
    }
    loadStores();
}

bool Profiles::setActiveProfile(const std::string& name)
{
    if (name == activeName)
        return true;
    if (!leaveActiveProfile())
        return false;
    activeName = name;
    loadStores();
    return true;
}

bool Profiles::leaveActiveProfile()
{
    if (!saveAll())
        return false;
    // Drops the contents, so it must follow a successful save. It also resets the loaded state,
    // without which loadStores would skip these stores.
    unloadStores();
    activeName.clear();
    changed = true;
    return true;
}

// Undoes a change of the active profile. Its files were saved when it was left.
void Profiles::restoreActiveProfile(const std::string& name)
{
    if (name == activeName)
        return;
    unloadStores();
    activeName = name;
    if (hasActiveProfile())
        loadStores();
}

void Profiles::loadStores()
{
    // Both must exist before the loop, which reaches registered stores only.
    LevelProgress::instance(); // a store registers itself when it is created
    MidLevelProgress::instance();
    for (ProfileStore* store : stores) {
        if (!store->isInitialized())
            store->init(activeName);
    }
}

void Profiles::reloadStores()
{
    if (!saveAll())
        return;
    // Unlike loadStores this also covers stores that are already loaded; init clears them before
    // it reads.
    for (ProfileStore* store : stores)
        store->init(activeName);
}

bool Profiles::loadStoresFrom(const std::string& prefix)
{
    if (!saveAll())
        return false;

    bool isAnyRead = false;
    // Calls load and not init, because init would clear a store before its file is known to be
    // readable. With the prefix "test" and the suffix "pr" the file is testpr.xml in the
    // preferences folder.
    for (ProfileStore* store : stores)
        isAnyRead |= store->load(prefix + store->suffix);
    return isAnyRead;
}

bool Profiles::wouldShareFiles(const std::string& newName, const std::string& except) const
{
    return std::ranges::any_of(names, [&](const std::string& name) {
        return name != except && getFilenamePrefix(name) == getFilenamePrefix(newName);
    });
}

bool Profiles::addProfile(const std::string& name)
{
    // Equal names have equal prefixes, so the second check refuses duplicates too. With seven
    // profiles an eighth is refused.
    if (names.size() >= getMaxProfiles() || wouldShareFiles(name))
        return false;
    names.push_back(name);
    changed = true;
    return true;
}

// Names are passed by value here, because callers pass elements of the list itself.
bool Profiles::removeProfile(std::string name)
{
    // Taken now, because leaveActiveProfile clears `activeName`.
    const std::string activeBefore = activeName;
    if (name == activeName && !leaveActiveProfile())
        return false;

    // The files are deleted only after the list without the profile has been written.
    const std::vector<std::string> before = names;
    std::erase(names, name);
    if (!writeXML()) {
        names = before;
        // Does nothing if another profile was active, since `activeName` was never touched then.
        restoreActiveProfile(activeBefore);
        return false;
    }
    // The name has left the list by now, so a match means that another profile still uses these
    // files.
    if (!wouldShareFiles(name))
        deleteFiles(name);
    return true;
}

bool Profiles::changeProfileName(std::string from, std::string to)
{
    if (from == to)
        return true;
    if (!profileExists(from) || wouldShareFiles(to, from))
        return false;

    // Saves the open stores first, so that the files that are moved are complete.
    const std::string activeBefore = activeName;
    // setActiveProfile returns at once, without saving, if `from` is already active; saveAll
    // covers that case.
    if (!setActiveProfile(from) || !saveAll()) {
        restoreActiveProfile(activeBefore);
        return false;
    }

    // Two names can hash to the same prefix. The files then stay where they are, and deleting
    // those of the old name would destroy the only copy.
    const bool hasNewFiles = getFilenamePrefix(from) != getFilenamePrefix(to);
    bool isDone = !hasNewFiles || copyFiles(from, to);
    if (isDone) {
        std::ranges::replace(names, from, to);
        // The stores stay loaded, since their contents are unchanged; from here on they save under
        // the new name.
        activeName = to;
        isDone = writeXML();
    }
    if (!isDone) {
        // Has no effect if the copying failed, because `to` is not in the list yet.
        std::ranges::replace(names, to, from);
        activeName = from;
        restoreActiveProfile(activeBefore);
    }
    // Removes the side that is no longer wanted: the old files after a success, the copies after a
    // failure.
    if (hasNewFiles)
        deleteFiles(isDone ? from : to);
    return isDone;
}

std::string Profiles::hashProfileName(const std::string& name)
{
    // Different names may give the same digits, which is why wouldShareFiles compares prefixes and
    // not names.
    return BGUI::stringHashDigits(name, 7);
}

std::string Profiles::getFilenamePrefix(const std::string& name)
{
    return Options::getInstallHash() + hashProfileName(name);
}

std::string Profiles::getProgressFilename(const std::string& name)
{
    return getFilenamePrefix(name) + "pr";
}

std::string Profiles::getMidLevelFilename(const std::string& name)
{
    return getFilenamePrefix(name) + "ml";
}

std::string Profiles::getEatenFilename(const std::string& name)
{
    return getFilenamePrefix(name) + "ea";
}

std::string Profiles::getPathname()
{
    return BGUI::Pathnames::instance().getPreferences() + Options::getInstallHash() + "p123.xml";
}

bool Profiles::profileNameFilesExist(const std::string& name)
{
    return BGUI::fileExists(filePath(name, "ea")) && BGUI::fileExists(filePath(name, "pr"));
}
