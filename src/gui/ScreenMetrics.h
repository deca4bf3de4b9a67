#pragma once

#include "core/Display.h"

namespace BGUI {

// The physical screen: its size in pixels and inches, and the margins for notches and round
// corners. Start-up measures it. It is a base class of the window manager.
class ScreenMetrics {
public:
    static int getWidth() { return display.width; } // the drawing area, in screen pixels
    static int getHeight() { return display.height; }

    static void setPhysicalDimensions(int oneSide, int otherSide, int pixelsPerInch);
    static int getPixelsPerInch() { return pixelsPerInch; }
    static double getPhysicalWidthInches(); // of the longer side
    static double getPhysicalHeightInches();
    static double getAveragePhysicalDimInches();
    static double getPhysicalDiameterInches();
    static double getPhysicalAreaSquareInches();

    // In screen pixels. "Render" stands for a further factor, which the game leaves at 1.
    static void setSafeAreaInsets(int left, int top, int right, int bottom);
    static int getSafeAreaInsetLeft() { return display.safeArea.left; }
    static int getSafeAreaInsetTop() { return display.safeArea.top; }
    static int getSafeAreaInsetRight() { return display.safeArea.right; }
    static int getSafeAreaInsetBottom() { return display.safeArea.bottom; }
    static int getSafeAreaInsetLeftRender() { return display.safeAreaRender.left; }
    static int getSafeAreaInsetTopRender() { return display.safeAreaRender.top; }
    static int getSafeAreaInsetRightRender() { return display.safeAreaRender.right; }
    static int getSafeAreaInsetBottomRender() { return display.safeAreaRender.bottom; }
    static void setActualToRenderMult(double factor);
    static double getActualToRenderMult() { return actualToRenderMult; }

    // What the play screen keeps free along the edges.
    static int getInGameSafeLeft();
    static int getInGameSafeTop();
    static int getInGameSafeRight();
    static int getInGameSafeBottom();

    static bool getBigInGameUI() { return true; }
    static float getBigInGameUIScale() { return 1.3f; }

    static double pixToVirtX(int x);
    static double pixToVirtY(int y);

private:
    static constexpr int sideMargin = 30; // pixels
    static constexpr int edgeMargin = 10;

    static double toInches(double pixels);

    static inline int physicalWidthPixels = 1920;
    static inline int physicalHeightPixels = 1080;
    static inline int pixelsPerInch = 100;
    static inline double actualToRenderMult = 1;
};

}
