#pragma once

#include "graphics/images/ImageMapCellPair.h"
#include "host/Log.h"

#include <map>
#include <set>
#include <string>
#include <vector>

// What the records of a level's binary file share while it is read or written. Entities and
// decorations store position and priority as the difference from the record before them in the same
// group, and decorations their picture as an index into the file's table of cell names.
struct LevelRecords {
    int version = 0;

    int lastCell = -1; // none
    int lastPosX = 0;
    int lastPosY = 0;
    int lastPriority = 0;

    std::size_t pathSamples = 0; // of all paths read so far

    // The definitions, cells and animations that the file names and the game doesn't have.
    std::set<std::string> unknownNames;
    void addUnknown(const std::string& kind, const std::string& name)
    {
        if (unknownNames.insert(name).second)
            host::log(host::LogPriority::warning, "level",
                      "there is no " + kind + " \"" + name + "\"");
    }

    std::vector<const BGUI::ImageMapCellPair*> cells; // the file's table, while it is read
    std::map<std::string, int> cellIndices;           // and while it is written

    void startGroup()
    {
        lastCell = -1;
        lastPosX = 0;
        lastPosY = 0;
        lastPriority = 0;
    }

    // Adds the next difference to a running value. The sum wraps round, because a damaged file may
    // hold any number.
    static int advance(int& last, int difference)
    {
        last = static_cast<int>(static_cast<unsigned>(last) + static_cast<unsigned>(difference));
        return last;
    }
    static int difference(int& last, int next)
    {
        const int step =
            static_cast<int>(static_cast<unsigned>(next) - static_cast<unsigned>(last));
        last = next;
        return step;
    }
};
