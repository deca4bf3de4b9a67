#pragma once

// The game's whole life, seen from outside: what the toolkit calls through its GameServices.

void BGUIinit(); // makes every service and every screen, and shows the main menu
void BGUIfini(); // saves, and takes it all apart
void BGUImain(); // all in one, for a platform without frames of its own

// All that the player has set or reached. Also for going to the background, where the process may be
// ended at any time.
void saveGame();
