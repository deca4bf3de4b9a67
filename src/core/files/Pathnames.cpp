/*
 * Lists a folder through the host and appends the names, so what the vector already holds stays.
 */
#include "core/files/Pathnames.h"

namespace BGUI {

void Pathnames::getAllFilesInFolder(const std::string& folder,
                                    std::vector<std::string>& names) const
{
    const std::vector<std::string> files = host::files::list(folder);
    names.insert(names.end(), files.begin(), files.end());
}

}
