#pragma once

#include <functional>
#include <string_view>

namespace host {

enum class LogPriority { debug, info, warning, error };

// Debug and info lines reach standard error only when this is on. A sink receives every line.
void setLogVerbose(bool on);

// Writes one line to standard error, or to the sink that a test installed.
void log(LogPriority priority, std::string_view tag, std::string_view text);

using LogSink = std::function<void(LogPriority, std::string_view tag, std::string_view text)>;

// Returns the sink that was in place, so that a test can put it back.
LogSink setLogSink(LogSink sink);

}
