#pragma once

#include "core/math/Vector2d.h"
#include "host/Geometry.h"

// How the screen is shared among the players' views, and the way between a view's pixels and the
// screen's. View 0 belongs to the first player.
class SplitScreen {
public:
    enum Layout {
        oneView,
        upsideDown, // side by side, each turned towards a player at a short edge of the device
        vertical,   // side by side, the first player on the right
        horizontal, // the first player on top
    };

    SplitScreen() = default;
    SplitScreen(Layout layout, host::Size screen, host::Size view)
        : layout(layout),
          screen(screen),
          view(view)
    {}

    // Chooses the layout that the settings ask for, and makes its view size the game's size.
    static SplitScreen setUpForSplitScreen(int numPlayers);

    Layout getLayout() const { return layout; }
    bool isSplit() const { return layout != oneView; }
    bool isSideBySide() const { return layout == upsideDown || layout == vertical; }
    int getNumViews() const { return isSplit() ? 2 : 1; }
    host::Size getViewSize() const { return view; }

    BGUI::Vector2d convertSplitScreenToScreenPoint(int index, const BGUI::Vector2d& point) const;
    BGUI::Vector2d convertScreenToSplitScreenPoint(int index, const BGUI::Vector2d& point) const;
    int getViewAt(const BGUI::Vector2d& screenPoint) const;

    // Returns the pixel of that view at a pixel of the screen; the nearest one, if the view doesn't show it.
    // What lies outside the screen stays outside the view.
    BGUI::Vector2d getPixelInView(int index, BGUI::Vector2d screenPixel) const;

    // Between these two calls, all that follows the world matrix is drawn into that view.
    void beginView(int index) const;
    void endViews() const;
    void drawDivider() const;

private:
    Layout layout = oneView;
    host::Size screen;
    host::Size view;
};
