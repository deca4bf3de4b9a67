#pragma once

#include <string>

// How the score server knows the active player. Both values are kept with the player's progress.
namespace OnlineProfile {

int getID();                  // -1 until the server has given one
const std::string& getName(); // empty until then

void store(int id, const std::string& name); // and saves the progress at once

}
