/*
 * Takes paths apart as text, without touching the disk, so the files they name need not exist.
 */
#include "core/files/FileNames.h"

#include <algorithm>
#include <filesystem>

namespace BGUI {

bool fileHasExtension(const std::string& path, const std::string& ext)
{
    return path.size() > ext.size() && path.ends_with(ext);
}

bool staysInFolder(const std::string& name)
{
    const std::filesystem::path path(name);
    // The search compares whole parts of the path: "a/../b" is refused even though it would end
    // inside the folder, while "notes..txt" passes.
    return !path.is_absolute() && std::ranges::find(path, "..") == path.end();
}

std::string stripFolder(const std::string& path)
{
    return path.substr(path.find_last_of("/\\:") + 1); // npos + 1 wraps round to 0
}

std::string stripExtension(const std::string& path)
{
    // Only the last extension goes: "a.tar.gz" becomes "a.tar". Without a dot, rfind returns npos
    // and the whole text is kept.
    return path.substr(0, path.rfind('.'));
}

}
