/*
 * Passes a text on to the platform layer's log.
 */
#pragma once

#include "platform/KTSL.h"

#include <string>

namespace BGUI {

inline void debugOutput(const std::string& text)
{
    /* The fixed format keeps percent signs in the text from being read as conversions. */
    KTSL::logMessage("%s", text.c_str());
}

}
