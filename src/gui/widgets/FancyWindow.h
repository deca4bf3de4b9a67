#pragma once

#include "gui/Window.h"
#include "gui/widgets/CellImage.h"

#include <memory>
#include <string>
#include <vector>

namespace BGUI {

class Font;
class Graphic;
class TRandom;

// A framed dialog; most screens derive from it. `draw` draws the frame, the background and the title,
// then the children.
class FancyWindow : public Window {
public:
    enum WINDOW_TYPE : int { small = 0, big = 1 };

    FancyWindow(int windowType, bool hasTitle, const std::string& title);
    ~FancyWindow() override;

    void setTitle(const std::string& newTitle); // in capitals; an empty one shows none
    Font* getTitleFont() const;                 // null for an unknown window type
    int getTitleTop() const { return getTop() + titleTopMargin; }
    int getTitleRight() const; // the right end of the centred title

    // The big frame has a line under its title, in pixels below its top.
    void setTitleLinePosY(int y);
    int getTitleLinePosY() const { return titleLinePosY; }

    void setFillBackground(bool on) { fillBackground = on; }
    void setDraggable(bool on) { draggable = on; } // by the band along its top

    // The big frame leaves out the sides that a window as large as the screen would put outside.
    void setForceAllSides(bool on) { forceAllSides = on; }
    // For the menu's frame, whose outer 32 pixels don't count.
    void setMainMenuOutside(bool on) { mainMenuOutside = on; }

    // The small frame.
    void setTitleTopMargin(int pixels) { titleTopMargin = pixels; }
    void setUseBigOnTop(bool on) { useBigOnTop = on; } // the corners
    void setUseBigOnBottom(bool on) { useBigOnBottom = on; }
    void setUseTopMiddle(bool) {} // no frame has a top middle piece

    // A decoration, aligned as a window is.
    void addGraphic(const std::string& cellName, const Colour& colour, int x, int y,
                    int horizontalAlign, int verticalAlign);
    static Colour getRandomColour(TRandom& random); // a light one

    virtual void drawFancyParts();
    virtual void drawFancyPartsSmall();
    virtual void drawFancyPartsBig();

    void draw() override;
    void messageMousePressed(int x, int y, int button) override;
    void messageMouseDrag(int x, int y, int button, bool moved) override;

private:
    int getTitleHeight() const;
    int drawSmallEdge(bool atBottom, bool useBigCorner);
    void drawBorder(bool onTopAndBottom, bool onSides);
    void drawRivets(bool onTopAndBottom, bool onSides);
    void drawTitleSmall();
    void drawTitleBig();

    const int windowType;
    bool hasTitle;
    std::string title;
    int titleTopMargin = 22;
    int titleLinePosY = 60;
    bool titleLinePosFixed = false;

    bool fillBackground = true;
    bool forceAllSides = false;
    bool mainMenuOutside = false;
    bool useBigOnTop = true;
    bool useBigOnBottom = true;

    CellImage bigCorner;
    CellImage middleCorner;
    CellImage topEdge;
    CellImage leftEdge;
    CellImage background;
    CellImage rivet;
    std::vector<std::unique_ptr<Graphic>> graphics;

    bool draggable = false;
    bool dragging = false;
    int dragStartX = 0; // the pointer, in the parent's pixels
    int dragStartY = 0;
    int dragStartAlPosX = 0; // the window
    int dragStartAlPosY = 0;
};

}
