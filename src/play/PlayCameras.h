#pragma once

#include "graphics/SpriteCamera.h"
#include "graphics/SpriteToScreen.h"
#include "play/Players.h"
#include "play/SplitScreen.h"

#include <vector>

class Level;
class MultiLevel;

// The cameras of play: one for each view of the screen. A camera follows its player and zooms out
// with speed. When two players share a view, it zooms to show both and holds them inside.
// The cameras also drive the water, which only moves where it can be seen.
class PlayCameras {
public:
    // Decides the views and the zoom range. The water reads both while a level is loaded.
    void create(const SplitScreen& split, int numPlayers);
    void clear();

    int size() const { return static_cast<int>(cameras.size()); }
    const SplitScreen& getSplitScreen() const { return splitScreen; }
    double getMinZoomOut() const { return minZoomOut; }
    double getMaxZoomOut() const { return maxZoomOut; }

    // Any index without a camera gives camera 0, so a player's number finds that player's camera.
    // There must be a camera.
    SpriteCamera& operator[](int index) { return cameras[validIndex(index)]; }
    const SpriteCamera& operator[](int index) const { return cameras[validIndex(index)]; }
    SpriteToScreen getView(int index) const; // from the world to that view's pixels
    std::span<const SpriteCamera* const> all() const { return pointers; }
    BGUI::Vector2d getClosestPos(const BGUI::Vector2d& point) const; // (0, 0) without cameras

    void setLevel(const Level& level);
    void placeAt(const Players& players, const Level& level);
    void initializeWaterInLevel(Level& level) const;
    void updateCameras(const Players& players, const MultiLevel& levels); // last in a frame

    // After a move, into the coordinates of the new sub-level.
    void convertOldToCurrentLevel(const MultiLevel& levels, bool resetZoom);
    void skipZooming();

private:
    using Followed = std::span<const Players::Creature>;

    int validIndex(int index) const { return index >= 0 && index < size() ? index : 0; }
    Followed getFollowed(const Players& players, int index) const;
    void updateCamera(int index, Followed followed, const MultiLevel& levels);
    double getWantedZoom(const SpriteCamera& camera, Followed followed) const;
    void step(int index, const Level& level, const ElementEntity* keptInView);

    SplitScreen splitScreen;
    std::vector<SpriteCamera> cameras;
    std::vector<const SpriteCamera*> pointers; // to those, as the element engine takes them
    double minZoomOut = 1;                     // world units for each pixel
    double maxZoomOut = 1;
};
