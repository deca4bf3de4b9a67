#pragma once

#include "host/Files.h"

#include <string>

namespace support {

// The folder that the game reads its data from while it lives.
class AssetRoot {
public:
    explicit AssetRoot(const std::string& folder) { host::files::setAssetRoot(folder); }
    ~AssetRoot() { host::files::setAssetRoot(previous); }

    AssetRoot(const AssetRoot&) = delete;
    AssetRoot& operator=(const AssetRoot&) = delete;

private:
    const std::string previous = host::files::assetRoot();
};

}
