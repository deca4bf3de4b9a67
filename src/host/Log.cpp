/*
 * Sends each log line to the installed sink or, without one, to standard error, where lines below
 * a warning need the verbose flag.
 */
#include "host/Log.h"

#include <cstdio>
#include <utility>

namespace host {

namespace {

LogSink sink;
bool isVerbose = false;

const char* nameOf(LogPriority priority)
{
    switch (priority) {
    case LogPriority::debug:
        return "debug";
    case LogPriority::info:
        return "info";
    case LogPriority::warning:
        return "warning";
    case LogPriority::error:
        break;
    }
    return "error";
}

}

void setLogVerbose(bool on)
{
    isVerbose = on;
}

void log(LogPriority priority, std::string_view tag, std::string_view text)
{
    // The sink bypasses the filter. The lengths are passed to fprintf because a string_view need
    // not end in a null character.
    if (sink)
        sink(priority, tag, text);
    else if (isVerbose || priority >= LogPriority::warning)
        std::fprintf(stderr, "%s: %.*s: %.*s\n", nameOf(priority), int(tag.size()), tag.data(),
                     int(text.size()), text.data());
}

LogSink setLogSink(LogSink newSink)
{
    return std::exchange(sink, std::move(newSink));
}

}
