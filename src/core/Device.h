#pragma once

namespace BGUI {

enum class SizeClass { smallPhone, phone, tablet };

// What the game has found out about the machine it runs on. Start-up, the SlowDeviceTracker and the play
// window write it; everything else only reads it.
struct Device {
    SizeClass sizeClass = SizeClass::phone; // by the screen's area; fixed at start

    // Raised while the machine can't keep up: the first two together, then one at a time.
    bool slowishDevice = false;
    bool slowDevice = false;
    bool reallySlowDevice = false;
    bool reallyReallySlowDevice = false;

    bool single32Update = false; // one update of 32 ms a frame in place of two of 16 ms
};

inline Device device;

}
