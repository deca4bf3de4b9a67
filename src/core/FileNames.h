#pragma once

#include <string>

namespace BGUI {

// `ext` comes with its dot. A path that is nothing but the extension has none.
bool fileHasExtension(const std::string& path, const std::string& ext);
bool fileExists(const std::string& path);
bool deleteFile(const std::string& path); // in the preferences folder and the asset root only

std::string stripFolder(const std::string& path);
std::string stripExtension(const std::string& path);

inline std::string getOSName()
{
    return "Mac";
}

}
