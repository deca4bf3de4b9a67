/*
 * Formats log lines into one shared buffer that each call overwrites, and reports broken
 * preconditions to the host's log.
 */
#include "platform/KTSL.h"

#include "host/Log.h"

#include <cstdarg>
#include <cstdio>
#include <filesystem>

void KTSL::logMessage(const char* format, ...)
{
    std::va_list values;
    va_start(values, format);
    std::vsnprintf(lastMessage.data(), lastMessage.size(), format, values);
    va_end(values);
}

void KTSL::assertionFailed(const char* file, const char* function, int line)
{
    // Drops folders and extension, so "a/KTSL.cpp" gives "KTSL".
    const std::string className = std::filesystem::path(file).stem();
    host::log(host::LogPriority::error, "assert",
              className + " function:" + function + " line:" + std::to_string(line));
}
