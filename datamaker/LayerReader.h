#pragma once

#include "datamaker/Synth.h"

#include <vector>

namespace datamaker {

class Words;

// Reads one line of a recipe (see gamedata/README.md). A line that begins with a wave adds a layer;
// any other line continues the last layer. Returns false if the line is malformed.
//
//     sine  loud 0:0 0.01:1 0.3:0
//           pitch 0:180 0.2:420
bool readLayer(Words& words, std::vector<Layer>& layers);

}
