#pragma once

#include "core/files/Pathnames.h"
#include "host/Engine.h"
#include "host/Files.h"
#include "support/AssetRoot.h"
#include "support/TemporaryFolder.h"

#include <string>

namespace support {

// Empty folders for the game's data and for what it saves, in place of the real ones while it
// lives.
class GameFolders {
public:
    // An earlier test may have left its engine running; writes still go straight into `data`.
    GameFolders()
    {
        useWritableFolder(prefs.path());
        host::files::setAssetsProtected(false);
    }
    ~GameFolders()
    {
        useWritableFolder(previousPrefs);
        host::files::setAssetsProtected(host::Engine::current() != nullptr);
    }

    // These say whether the file was written.
    bool writePrefs(const std::string& name, const std::string& text) const
    {
        return host::files::writeAtomic(prefs.path() + name, text);
    }
    std::string readPrefs(const std::string& name) const
    {
        return host::files::read(prefs.path() + name);
    }

    const TemporaryFolder data;
    const TemporaryFolder prefs;

private:
    static void useWritableFolder(const std::string& folder)
    {
        host::files::setWritableFolder(folder);
        BGUI::Pathnames::deleteInstance(); // it keeps the folders of its first use
    }

    const AssetRoot root{data.path()};
    const std::string previousPrefs = host::files::writableFolder();
};

}
