#pragma once

class SpriteCamera;

// The play window, as far as the water and the bubbles need it.
class PlayView {
public:
    virtual int getNumCameras() const = 0; // 2 on a split screen, otherwise 1; 0 outside play
    // The first camera stands in for one that does not exist; null if there is none at all.
    virtual const SpriteCamera* getSpriteCamera(int index) const = 0;

    // The largest zoom that a camera will take. This and the number of cameras size the water, so
    // both must be valid before a level loads.
    virtual double getMaxZoomOut() const = 0;

    virtual double getSubLevelTime() const = 0; // seconds
    virtual bool getDrawAirParticles() const = 0;

protected:
    ~PlayView() = default;
};

// The play window sets this while it exists. Without one, water is made for a single camera and no
// creature lets out bubbles.
inline PlayView* playView = nullptr;
