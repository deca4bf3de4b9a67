#pragma once

// Start-up and shutdown of the whole game. The toolkit calls these through Game.

void BGUIinit(); // creates every service and screen, and shows the main menu
void BGUIfini(); // saves, then deletes every screen and service
void BGUImain(); // start-up, main loop and shutdown, for a platform without a frame loop

// Saves the settings and all progress. Also called on going to the background, where the process
// may be ended at any time.
void saveGame();
