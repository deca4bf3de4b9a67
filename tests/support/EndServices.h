#pragma once

#include "core/Singleton.h"

namespace support {

// Ends every service that exists, the latest first, so that the next test starts afresh.
inline void endServices()
{
    while (!BGUI::Shutdown::liveServices.empty())
        BGUI::Shutdown::liveServices.back()();
}

}
