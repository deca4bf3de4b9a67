#pragma once

#include "core/math/Matrix2d.h"
#include "graphics/TransferLevelInfo.h"

#include <memory>
#include <vector>

class Element;
class SpriteCamera;

// Maps the world of a level (world units, y downward) onto a rectangle of the screen, for one camera
// and one drawing layer. A value of the drawing code: set it for each camera and layer, then draw
// through it. A new one maps every point to itself.
//
// There are two forms, single coordinates and a matrix. They agree for a display rectangle that
// starts at (0, 0) and has the size of the game, which is what the game draws with.
class SpriteToScreen {
public:
    // The parallax factors say how far the view follows the camera: 1 fully, 0 not at all. A view
    // locked to the horizon moves up and down with the waterline of the camera's level.
    void setToCamera(const SpriteCamera& camera, double parallaxX, double parallaxY,
                     int displayLeft, int displayTop, int displayWidth, int displayHeight,
                     bool horizonLocked, const TransferLevelInfo& transfer);

    // With the parallax and the horizon lock of a level's layer.
    template <class Layer>
    void setToCameraLayer(const SpriteCamera& camera, const Layer& layer, int displayLeft,
                          int displayTop, int displayWidth, int displayHeight,
                          const TransferLevelInfo& transfer)
    {
        setToCamera(camera, layer.getParallaxX(), layer.getParallaxY(), displayLeft, displayTop,
                    displayWidth, displayHeight, layer.getHorizonLocked(), transfer);
    }

    void set(double left, double top, double right, double bottom, int displayLeft, int displayTop,
             int displayWidth, int displayHeight);
    void setToScreen(); // world units are the game's pixels

    double spriteToScreenX(double x) const { return displayLeft + scaleX * (x - spriteLeft); }
    double spriteToScreenY(double y) const { return displayTop + scaleY * (y - spriteTop); }
    double spriteToScreenWidth(double width) const { return scaleX * width; }
    double spriteToScreenHeight(double height) const { return scaleY * height; }
    double screenToSpriteX(double x) const { return spriteLeft + (x - displayLeft) / scaleX; }
    double screenToSpriteY(double y) const { return spriteTop + (y - displayTop) / scaleY; }
    double screenToSpriteWidth(double width) const { return width / scaleX; }
    double screenToSpriteHeight(double height) const { return height / scaleY; }
    const BGUI::Matrix2d& getMatrix() const { return matrix; }

    // The visible part of the world.
    double getSpriteLeft() const { return spriteLeft; }
    double getSpriteTop() const { return spriteTop; }
    double getSpriteRight() const { return spriteRight; }
    double getSpriteBottom() const { return spriteBottom; }

    int getDisplayLeft() const { return displayLeft; }
    int getDisplayTop() const { return displayTop; }
    int getDisplayRight() const { return displayLeft + displayWidth; }
    int getDisplayBottom() const { return displayTop + displayHeight; }

    double getOpacity() const { return opacity; } // drawing code multiplies its colours by this

    void setIsLevelEditor(bool editor) { isLevelEditor = editor; }
    bool getIsLevelEditor() const { return isLevelEditor; }

    // False for the few elements that the level editor draws itself.
    bool shouldDrawElement(const Element* element) const
    {
        return dontDrawElements.empty() || !isHidden(element);
    }

private:
    bool isHidden(const Element* element) const;

    double spriteLeft = 0;
    double spriteTop = 0;
    double spriteRight = 0;
    double spriteBottom = 0;
    int displayLeft = 0;
    int displayTop = 0;
    int displayWidth = 0;
    int displayHeight = 0;
    double scaleX = 1; // screen pixels for each world unit; never 0
    double scaleY = 1;
    double opacity = 1;
    BGUI::Matrix2d matrix;
    std::vector<std::shared_ptr<Element>> dontDrawElements;
    bool isLevelEditor = false;
};
