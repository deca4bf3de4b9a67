#pragma once

// The screen from which the options were opened, and to which they return.
enum class FromWindow { pauseWindow = 0, mainMenu = 1 };
