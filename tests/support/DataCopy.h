#pragma once

#include "host/Files.h"
#include "support/AssetRoot.h"
#include "support/TemporaryFolder.h"

#include <filesystem>

namespace support {

// While it lives, the game reads its data from a folder of links to the real files. A test may add
// or replace files there, such as levels and scripts, and the real data stays as it is.
class DataCopy {
    const std::string& linkAll() const
    {
        namespace fs = std::filesystem;
        const fs::path real = host::files::assetRoot();
        fs::create_directory(folder.path() + "game"); // beside it are notes of the data makers
        for (const auto& entry : fs::recursive_directory_iterator(real / "game")) {
            const fs::path link = folder.path() / entry.path().lexically_relative(real);
            if (entry.is_directory())
                fs::create_directory(link);
            else
                fs::create_symlink(entry.path(), link);
        }
        return folder.path();
    }

    const TemporaryFolder folder;
    const AssetRoot root{linkAll()};
};

}
