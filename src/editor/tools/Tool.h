#pragma once

#include "editor/forms/Widgets.h"
#include "graphics/SpriteCamera.h"

class LevelEditor;

// The base of the level editor's tools. It turns the pointer into one gesture for each press, in the
// world coordinates of the current layer, and shows the tool's widgets while the tool is current.
class Tool {
public:
    virtual ~Tool() = default;

    // These three end a gesture without a release.
    virtual void activate();
    virtual void deactivate();
    virtual void newLevelLoaded() { dragging = false; }

    // The editor passes screen pixels. A release counts wherever it happens.
    void messageMousePressed(const BGUI::Vector2d& pixel);
    void messageMouseMove(const BGUI::Vector2d& pixel);
    void messageMouseReleased(const BGUI::Vector2d& pixel);

    // The editor calls these two only while no dialog is open.
    virtual void messageCallback(const BGUI::DEvent& event) {}
    virtual void update() {}

    virtual bool allowScrollZoom() const { return true; }
    virtual bool allowKeyPan() const { return true; }

    // Returns the elements that the level leaves out because a preview stands in for them.
    virtual SpriteCamera::ElementList getDontDrawElements() const { return {}; }
    virtual void draw(const SpriteToScreen& view) {} // the view of the current layer

protected:
    explicit Tool(LevelEditor& editor);

    virtual void dragStarted() {}
    virtual void dragMoved() {}
    virtual void dragReleased() {}

    void drawDragRectangle(const SpriteToScreen& view) const;

    LevelEditor& editor;
    Widgets widgets; // children of the editor
    BGUI::Vector2d pointerPixel;
    BGUI::Vector2d pointer;
    bool dragging = false;
    BGUI::Vector2d dragStart;
    BGUI::Vector2d dragEnd;

private:
    void setPointer(const BGUI::Vector2d& pixel);
};
