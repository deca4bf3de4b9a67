#pragma once

namespace BGUI {
struct ImageMapCellPair;
}

// The red flash over a player's view when its creature is hurt: longer and stronger for a heavier hit.
class InjureOverlay {
public:
    void takeDamage(double strength);                // a new hit starts the flash again
    void update();                                   // once a step
    void draw(int x1, int y1, int x2, int y2) const; // over that rectangle of the screen

private:
    double getOpacity() const;

    double sinceDamage = 1000;                       // seconds
    double strength = 0.1;                           // 0.01 is a weak hit, 0.1 a heavy one
    const BGUI::ImageMapCellPair* picture = nullptr; // null before the first hit
};
