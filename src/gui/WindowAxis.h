#pragma once

namespace BGUI {

// The geometry of a window along one axis; the rules are the same for both. Pixels are whole and
// count from the parent's child origin; virtual values are fractions of the parent's size. A
// fraction of a size of 0 is 0.
struct WindowAxis {
    static constexpr int centred = 4;

    // Takes the alignment values that mean this axis's two edges.
    WindowAxis(int startEdge, int endEdge)
        : startEdge(startEdge),
          endEdge(endEdge),
          alignment(startEdge)
    {}

    int virtToPix(double fraction) const; // on the parent's size
    double pixToVirt(int pixels) const;
    int curVirtToPix(double fraction) const; // on the window's own size
    double curPixToVirt(int pixels) const;

    void setVirtSize(double fraction);
    void setPixSize(int pixels);
    void setVirtAlPos(double fraction);
    void setPixAlPos(int pixels);
    void setVirtPos(double fraction);
    void setPixPos(int pixels);

    void calcAlignCoord(); // the size, and the position from the aligned one
    void syncPosition();   // pixels and virtual position agree again

    // From the sprite frame to the window's pixels.
    double spriteToWindow(double sprite) const;
    double spriteToWindowLength(double length) const;

    int parentPixPos = 0; // absolute
    int parentPixSize = 100;

    bool useVirtPos = false; // otherwise the pixel position is the master
    bool useVirtSize = false;
    const int startEdge;
    const int endEdge;
    int alignment; // one of the edges, centred, or free with any other number

    int pixPos = 0;
    double virtPos = 0;
    int pixSize = 100;
    double virtSize = 1;
    int pixAlPos = 0; // from the aligned edge inwards; a centred window ignores it
    double virtAlPos = 0;

    double spriteStart = 0; // the part of the sprite space that the window shows
    double spriteEnd = 0;
};

}
