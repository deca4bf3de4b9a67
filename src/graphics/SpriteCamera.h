#pragma once

#include "core/math/Matrix2d.h"
#include "graphics/InjureOverlay.h"

#include <memory>
#include <vector>

class Element;
class SpriteToScreen;
struct TransferLevelInfo;

// What a camera's drawing needs to know about the level that it shows.
class ViewedLevel {
public:
    // How far layers that are locked to the horizon move down in that view, in world units.
    virtual double getHorizonY(const BGUI::Matrix2d& worldToScreen,
                               const TransferLevelInfo& transfer) const = 0;

protected:
    ~ViewedLevel() = default;
};

// One player's view of a level: a centre and a zoom, eased towards a desired zoom and kept inside the
// level. The play window steers it and calls update once a step.
class SpriteCamera {
public:
    static constexpr double smallestZoom = 0.0001;

    void setPos(const BGUI::Vector2d& newPos) { pos = newPos; }
    const BGUI::Vector2d& getPos() const { return pos; }
    void moveCameraBy(double dx, double dy) { pos += {dx, dy}; }
    void setVel(const BGUI::Vector2d& newVel) { vel = newVel; } // world units a second
    const BGUI::Vector2d& getVel() const { return vel; }

    // World units per screen pixel: a larger zoom shows more. Never 0.
    void setZoom(double newZoom);
    double getZoom() const { return zoom; }
    void setZoomVel(double newVel) { zoomVel = newVel; }
    double getZoomVel() const { return zoomVel; }
    void setDesiredZoom(double newZoom) { desiredZoom = newZoom; }
    double getDesiredZoom() const { return desiredZoom; }

    void setZoomType(int type); // 0 one player in the view, 1 two players sharing it
    void setZoomOutAccel(double accel) { zoomOutAccel = accel; }
    void resetZoomOutAccel(); // resets it to the default of the zoom type
    double getZoomOutAccel() const { return zoomOutAccel; }
    bool getZoomingIn() const { return zoomingIn; } // true unless the last update tried to zoom out

    void setOpacity(double newOpacity) { opacity = newOpacity; }
    double getOpacity() const { return opacity; }
    void setLevel(const ViewedLevel* newLevel) { level = newLevel; } // none for no horizon
    const ViewedLevel* getLevel() const { return level; }
    void setIsLevelEditor(bool editor) { isLevelEditor = editor; }
    bool getIsLevelEditor() const { return isLevelEditor; }

    using ElementList = std::vector<std::shared_ptr<Element>>;
    void addDontDrawElement(const std::shared_ptr<Element>& element);
    void addDontDrawElements(const ElementList& elements);
    void clearDontDrawElements() { dontDrawElements.clear(); }
    const ElementList& getDontDrawElements() const { return dontDrawElements; }

    InjureOverlay& getInjureOverlay() { return injureOverlay; }
    void drawColourOverlay(int left, int top, int right, int bottom) const;

    // Stores the destination for moveCameraToDest. Returns false while another pan is under way.
    bool panCameraTo(const BGUI::Vector2d& destination, bool, double);
    void stopCameraPan() { panning = false; }
    bool isPanning() const { return panning; }
    void moveCameraToDest();

    // Advances the camera by one step, keeping it inside the level's edges plus the screen's
    // safe-area insets. With keepInView, the given box of a creature stays in view.
    void update(double levelLeft, double levelRight, double levelTop, double levelBottom,
                bool keepInView, double boxLeft, double boxRight, double boxTop, double boxBottom,
                int cameraIndex, int playerCount);

private:
    struct Edges {
        double left;
        double top;
        double right;
        double bottom;
    };

    void slowDownAtEdges(const SpriteToScreen& view, const Edges& bounds);
    void easeZoom(double largestZoom);

    BGUI::Vector2d pos;
    BGUI::Vector2d vel;
    double zoom = 1;
    double zoomVel = 0; // a second
    double desiredZoom = 1;
    double zoomOutAccel = 0.2;
    double zoomInAccel = 0.2;
    int zoomType = 0;
    bool zoomingIn = false;
    double opacity = 1;
    bool isLevelEditor = false;
    const ViewedLevel* level = nullptr; // not owned
    InjureOverlay injureOverlay;
    ElementList dontDrawElements;

    bool panning = false;
    BGUI::Vector2d panDestination;
};
