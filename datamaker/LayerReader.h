#pragma once

#include "datamaker/Synth.h"

#include <vector>

namespace datamaker {

struct Line;

// Reads a line of a recipe, as gamedata/README.md describes it. One that begins with a wave adds a
// layer; any other goes on with the last one. False when it cannot be understood.
//
//     sine  loud 0:0 0.01:1 0.3:0
//           pitch 0:180 0.2:420
bool readLayer(const Line& line, std::vector<Layer>& layers);

}
