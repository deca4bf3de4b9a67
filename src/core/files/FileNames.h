#pragma once

#include "host/Files.h"

#include <string>

namespace BGUI {

// `ext` includes the dot. A path that consists of the extension alone does not count.
bool fileHasExtension(const std::string& path, const std::string& ext);

inline bool fileExists(const std::string& path)
{
    return host::files::exists(path);
}

// In the preferences folder and the asset root only.
inline bool deleteFile(const std::string& path)
{
    return host::files::remove(path);
}

// Whether a name from a file or a script stays inside the folder in which it is looked for.
bool staysInFolder(const std::string& name);

std::string stripFolder(const std::string& path);
std::string stripExtension(const std::string& path);

inline std::string getOSName()
{
    return "Mac";
}

}
