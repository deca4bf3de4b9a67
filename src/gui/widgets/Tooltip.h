#pragma once

#include <string>

namespace BGUI {

class Font;

// The one tooltip box, which the window manager draws above everything. It shows for one frame
// after each request.
class Tooltip {
public:
    Tooltip();

    void setShow(int x, int y, const std::string& newText);
    void setDesiredPos(int x, int y); // below that point of the screen, or above it near the bottom
    void update() { show = false; }
    void draw();

private:
    bool show = false;
    int posX = 0;
    int posY = 0;
    int boxWidth = 0;
    int boxHeight = 0;
    std::string text = "None";
    Font* font; // not owned
};

}
