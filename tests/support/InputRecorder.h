#pragma once

#include "host/Engine.h"

#include <SDL_keyboard.h>

#include <limits>
#include <sstream>
#include <string>

namespace support {

// Writes down the touches and keys that the game receives while it lives, as an input file for the
// real program (see host/window/InputScript.h). The window must be as large as the game's picture.
class InputRecorder : host::InputListener {
public:
    explicit InputRecorder(host::Engine& engine) : engine(engine)
    {
        lines.precision(std::numeric_limits<double>::max_digits10);
        engine.input().add(*this);
    }
    ~InputRecorder() override { engine.input().remove(*this); }

    void endFrame() { ++frames; }

    int getFrames() const { return frames; }
    std::string getText() const { return lines.str(); }

private:
    void onTouch(const host::Touch& touch) override
    {
        constexpr const char* phases[] = {"down", "move", "up", "up"};
        constexpr float middle = 0.5f; // of a pixel, where an input file touches it
        const auto height = float(engine.view().designResolution().height);
        lines << frames + 1 << " touch " << phases[int(touch.phase)] << ' ' << touch.id << ' '
              << touch.position.x - middle << ' ' << height - touch.position.y - middle << '\n';
    }

    void onKey(host::Key key, bool pressed) override
    {
        lines << frames + 1 << " key " << (pressed ? "down " : "up ")
              << SDL_GetScancodeName(SDL_Scancode(key)) << '\n';
    }

    host::Engine& engine;
    std::ostringstream lines;
    int frames = 0;
};

}
