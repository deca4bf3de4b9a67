#pragma once

#include "core/math/Vector2d.h"

#include <array>

// Everything that a body of water is made from. Lengths are world units unless stated otherwise.
struct WavePoolSettings {
    // From the level's water region.
    BGUI::Vector2d topLeft; // its y is the surface line
    BGUI::Vector2d bottomRight;
    int waterType = 0; // see WaterLook
    bool drawSkyBackground = false;
    bool delayDrawBackground = false; // no sky in the first seconds of the sub-level
    double skyBottomOffsetY = 0;
    double skyHeightWorld = 2000;
    bool drawWaterBackground = false;
    double waterDepthWorld = 1500; // at which the background reaches its darkest colour
    bool drawFrontWater = false;
    bool drawBackWater = false; // the surface recedes to a horizon
    bool fadeEdges = false;
    double waveSize = 1;
    double debrisScale = 1;
    bool lightRay1 = false;                 // behind the creatures
    bool lightRay2 = false;                 // in front of them
    std::array<bool, 3> debrisVisible = {}; // far, middle, near; only the first one set counts

    // From the device and the play window.
    int screenWidth = 1024; // pixels
    int screenHeight = 768;
    double maxZoomOut = 2;
    int numCameras = 1;
    double levelWidth = 0; // two cameras can be this far apart
    bool lotsOfDebris = true;
    bool lotsOfLightRays = true;
    bool isPhone = false;
};
