#pragma once

namespace BGUI {
class Window;
}

// The way into the online scores. The screen "highscorestartwindow" of the online module implements
// it, and leads back to the options in the end.
class ScoreEntry {
public:
    virtual void
    enterFrom(BGUI::Window& screen) = 0; // fades that screen out and signs the player in

protected:
    ~ScoreEntry() = default;
};
