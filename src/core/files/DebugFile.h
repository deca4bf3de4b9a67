#pragma once

#include <string>

// A numbered line log for the developer. This platform has none: instance() gives nothing to write
// to, and a file made by hand only counts its lines.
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
