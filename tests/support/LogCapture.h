/*
 * Swaps the log's sink for a lambda that stores each message, and puts the earlier sink back on
 * destruction. Captures can nest, but then have to end in reverse order, since each restores the
 * sink it found.
 */
#pragma once

#include "host/Log.h"

#include <string>
#include <vector>

namespace support {

// Collects the log's lines while it lives, instead of printing them.
class LogCapture {
public:
    struct Line {
        host::LogPriority priority;
        std::string tag;
        std::string text;
    };

    LogCapture()
        : previous(host::setLogSink(
              [this](host::LogPriority priority, std::string_view tag, std::string_view text) {
                  lines.push_back({priority, std::string(tag), std::string(text)});
              }))
    {}

    ~LogCapture() { host::setLogSink(previous); }

    // The installed sink holds this object's address, so a copy would collect nothing, yet reset
    // the sink when it ends.
    LogCapture(const LogCapture&) = delete;
    LogCapture& operator=(const LogCapture&) = delete;

    // How many lines hold this text.
    int count(std::string_view text) const
    {
        int found = 0;
        for (const Line& line : lines)
            found += line.text.find(text) != std::string::npos;
        return found;
    }

    std::vector<Line> lines;

private:
    // Declared after the vector, so that it exists before this initializer installs the sink that
    // fills it.
    host::LogSink previous;
};

}
