/*
 * Finds a resource by its path and reads it from whichever source has it. open, stat and
 * loadResource share lookUp, which tries the mounted archives with the path relative to the game's
 * folder, then the game's files with the folder left in. The archive list and the logging switch
 * are shared by all KResource objects, while an open file belongs to one object, to which seek,
 * tell and read forward. Archives must be added before a lookup that is meant to see them.
 */
#include "platform/files/KResource.h"

#include "platform/KMiscTools.h"
#include "platform/KTSL.h"
#include "platform/files/KResourceArchiveDirect.h"
#include "platform/files/KResourceArchiveTar.h"

#include <strings.h>

namespace {

KList<KResourceArchive> archives; // owned, first added first
KResourceArchiveDirect gameFiles;
bool logsOpens = false;

// Returns the path relative to the game's folder, which is how archives name their entries.
std::string pathInArchives(const std::string& path)
{
    const std::string gameFolder = KMiscTools::getGameFolder();
    std::string inside = path;
    // The folder is matched whatever the case. With "/Games/Demo" as the game's folder,
    // "/games/demo/Data/a.png" becomes "/Data/a.png", and the next step drops the separator to
    // give "Data/a.png". A path outside the folder is kept whole.
    if (strncasecmp(path.c_str(), gameFolder.c_str(), gameFolder.size()) == 0) {
        inside.erase(0, gameFolder.size());
        if (inside.find_first_of("/:\\") == 0)
            inside.erase(0, 1);
    }
    KMiscTools::cleanPath(inside);
    return inside;
}

// Asks the archives in order, then the game's files, and returns the first result.
template <class Question>
const KResourceArchive* lookUp(const std::string& path, Question question)
{
    const std::string inside = pathInArchives(path);
    // The question does the work itself, such as opening the file or filling the result. The
    // returned pointer only tells which source answered.
    for (KResourceArchive* archive = archives.head; archive; archive = archives.following(*archive))
        if (question(*archive, inside))
            return archive;

    std::string clean = path;
    KMiscTools::cleanPath(clean);
    return question(gameFiles, clean) ? &gameFiles : nullptr;
}

bool logOpening(const std::string& path, const KResourceArchive* source)
{
    if (logsOpens && source)
        KTSL::logMessage("Resource: opened '%s' (%s)", path.c_str(),
                         source == &gameFiles ? "filesystem" : "archive");
    else if (logsOpens)
        KTSL::logMessage("Resource: failed to open '%s'", path.c_str());
    return source;
}

}

// Defined here because the header only declares KResourceFile, and the unique_ptr needs the whole
// type to delete it.
KResource::KResource() = default;
KResource::~KResource() = default;

int KResource::open(const std::string& path, KResourceMode mode)
{
    // Closing comes before the mode check, so a refused mode also leaves the object without a
    // file.
    close();
    if (mode != resourceRead)
        return resourceBadMode;

    const auto* source = lookUp(path, [this](KResourceArchive& archive, const std::string& name) {
        // Each attempt overwrites the member, so after a failed lookup it is null and read gives
        // resourceNotOpen.
        file = archive.openFile(name);
        return file != nullptr;
    });
    return logOpening(path, source) ? resourceOk : resourceCannotOpen;
}

void KResource::close()
{
    file.reset();
}

int KResource::seek(KResourceWhence whence, int offset)
{
    return file ? file->seek(whence, offset) : resourceNotOpen;
}

int KResource::tell(int& position) const
{
    return file ? file->tell(position) : resourceNotOpen;
}

int KResource::read(void* buffer, std::size_t length)
{
    return file ? file->read(buffer, length) : resourceNotOpen;
}

void KResource::cleanup()
{
    archives.deleteAll();
}

int KResource::addArchive(const std::string& path, bool quiet, const char* extra)
{
    auto archive = std::make_unique<KResourceArchiveTar>();
    if (archive->openArchive(path, quiet, extra) != resourceOk) {
        if (!quiet)
            KTSL::logMessage("Resource: missing archive '%s'", path.c_str());
        return resourceArchiveNotAdded;
    }

    // The list takes over ownership. Appending keeps the search order: an earlier archive hides
    // the same name in a later one.
    archives.append(*archive.release());
    return resourceOk;
}

void KResource::logOpens(bool on)
{
    logsOpens = on;
}

bool KResource::stat(const std::string& path, KResourceStat& result)
{
    return lookUp(path, [&](KResourceArchive& archive, const std::string& name) {
        return archive.statFile(name, result);
    });
}

bool KResource::loadResource(const std::string& path, std::vector<std::uint8_t>& data)
{
    const auto* source = lookUp(path, [&](KResourceArchive& archive, const std::string& name) {
        return archive.loadFile(name, data);
    });
    return logOpening(path, source);
}

void KResource::enumerateFolderInArchives(const std::string& folder,
                                          const KResourceCallback& callback)
{
    const std::string inside = pathInArchives(folder);
    // A name found in two archives is reported twice, and a callback that returns false also ends
    // the listing for the archives that follow.
    for (KResourceArchive* archive = archives.head; archive; archive = archives.following(*archive))
        if (!archive->enumerateFolder(inside, callback))
            return;
}
