#pragma once

#include "datamaker/Synth.h"

namespace datamaker {

// Adds the reverb of a hall to a looping song. The echoes of its end wrap round to its beginning.
void addEchoes(Samples& left, Samples& right, double loudness);

}
