#pragma once

#include <string>

namespace BGUI {

// A stopwatch around long operations. It measures nothing on this platform.
class HighPerfTimer {
public:
    void reset() {}
    void start() {}
    void stop() {}
    long getElapsedMicroseconds() const { return 1; }
    void debugPrintElapsedMicroseconds(const std::string& label) {}
};

}
