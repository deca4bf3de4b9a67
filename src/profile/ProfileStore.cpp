/*
 * Moves the contents of one store between memory and an XML file in the preferences folder. Saving
 * and loading run down a chain, from the active profile through a file base to a file name, and
 * end in writeXML and readXML, which exchange the root element with the derived class.
 */
#include "profile/ProfileStore.h"

#include "core/files/Pathnames.h"
#include "core/files/XmlDocument.h"
#include "profile/Profiles.h"

#include <utility>

ProfileStore::ProfileStore(std::string suffix) : suffix(std::move(suffix))
{
    Profiles::stores.push_back(this);
}

ProfileStore::~ProfileStore()
{
    std::erase(Profiles::stores, this);
}

void ProfileStore::init(const std::string& profileName, const std::string& filePrefix)
{
    // A store that refuses a file keeps what it holds, so without this the previous profile's
    // contents would pass to the new one.
    clear();
    const bool isRead =
        !profileName.empty() && load(Profiles::getFilenamePrefix(profileName) + suffix);
    if (!isRead && !filePrefix.empty())
        load(filePrefix + suffix);
    // Set even if neither file was read: the cleared store then stands for a new profile, and
    // saveActive may write it.
    loaded = true;
}

void ProfileStore::finish()
{
    saveActive();
    unload();
}

void ProfileStore::unload()
{
    clear();
    loaded = false;
}

bool ProfileStore::saveActive()
{
    Profiles* profiles = Profiles::existing();
    if (!loaded || !profiles || !profiles->hasActiveProfile())
        return false;

    // The profile list is written before a profile's files, because they can only be found through
    // it.
    return profiles->writeXMLIfChanged() &&
           save(Profiles::getFilenamePrefix(profiles->getActiveName()) + suffix);
}

bool ProfileStore::save(const std::string& fileBase)
{
    return writeXML(fileBase + ".xml");
}

bool ProfileStore::load(const std::string& fileBase, bool fullPath)
{
    return readXML(fileBase + ".xml", fullPath);
}

bool ProfileStore::readXML(const std::string& filename, bool fullPath)
{
    BGUI::XmlDocument document;
    document.loadFile(fullPath ? filename
                               : BGUI::Pathnames::instance().getPreferences() + filename);

    BGUI::XmlElement root = document.getRoot();
    const bool isRead = root && read(root);
    document.keepFileUnlessTakenOver(isRead ? write() : BGUI::XmlElement());
    return isRead;
}

bool ProfileStore::writeXML(const std::string& filename)
{
    BGUI::XmlDocument document;
    document.setRoot(write());
    return document.saveFile(BGUI::Pathnames::instance().getPreferences() + filename);
}
