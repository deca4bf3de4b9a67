#pragma once

#include <string>

// A log of numbered lines for developers. It is not available on this platform: instance() returns
// null, and a DebugFile only counts its lines.
class DebugFile {
public:
    static DebugFile* instance() { return nullptr; }
    static void deleteInstance() {}

    void writeLine(const std::string& line) { ++lines; }
    void writeInt(int value) {}
    static int getNumLines() { return lines; }

private:
    static inline int lines = 0;
};
