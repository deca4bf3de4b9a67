#pragma once

#include "datamaker/Synth.h"

namespace datamaker {

// The hall around the players: adds what its walls send back. A loop comes out as a loop: its
// beginning has the echoes of its end.
void addEchoes(Samples& left, Samples& right, double loudness);

}
