#pragma once

#include "core/math/Vector2d.h"
#include "graphics/sprites/AnimationFrame.h"

#include <string>
#include <string_view>
#include <vector>

namespace BGUI {

// How to draw a frame at one moment.
struct AnimationVars {
    bool flipX = false;
    bool flipY = false;
    float scale = 1;
    float angle = 0; // degrees
    float opacity = 1;
    Vector2d offset; // pixels of the picture
};

// A flip-book animation: image cells shown one after another. Shared by every sprite that plays it,
// so an editor may remove one from the registry while it plays. Without frames it shows nothing.
class AnimationDef {
public:
    double getTime() const { return time; } // seconds of one pass
    void setTime(double seconds) { time = seconds; }
    double getTimeOffset() const { return timeOffset; } // where Animation::play starts
    void setTimeOffset(double seconds) { timeOffset = seconds; }
    bool getLooping() const { return looping; }
    void setLooping(bool loop) { looping = loop; }
    int getPriority() const { return priority; }
    void setPriority(int newPriority) { priority = newPriority; }

    // The point about which a frame turns, as fractions of its cell.
    double getCustomCenterX() const { return customCenterX; }
    void setCustomCenterX(double x) { customCenterX = x; }
    double getCustomCenterY() const { return customCenterY; }
    void setCustomCenterY(double y) { customCenterY = y; }

    // A box around the drawing position, in pixels.
    int getExtentX1() const { return extentX1; }
    int getExtentX2() const { return extentX2; }
    int getExtentY1() const { return extentY1; }
    int getExtentY2() const { return extentY2; }
    void setExtent(int x1, int x2, int y1, int y2);
    void calcExtents(); // replaces implausible extents by a generous box
    void calcExtentsScaled(double, int, int, int) {}

    // Until normalizeTimes runs again, a newly added frame uses its length as its share.
    void addFrame(const AnimationFrame& frame);
    // Does nothing if there is no such cell.
    void addFrame(std::string_view cellName, AnimationFrame frame);
    void deleteFrame(int index);
    void setFrame(int index, const AnimationFrame& frame);
    void normalizeTimes();

    int getNumFrames() const { return static_cast<int>(frames.size()); }
    AnimationFrame* getFrame(int index); // none outside the frames
    const AnimationFrame* getFrame(int index) const;

    double getRealFrameTime(int index) const;         // seconds
    int getAnimationFrameIndexAtTime(double t) const; // -1 without frames
    const AnimationFrame* getAnimationFrameAtTime(double t) const;
    double getTimeIntoFrame(double t) const;
    AnimationVars getCurrentVars(int index, float timeIntoFrame) const;
    bool sameTimingAs(const AnimationDef& other) const;

    ImageMap* getImageMap(int index) const;
    ImageMap* getFirstFrameImageMap() const { return getImageMap(0); }
    int getFirstFrameCellNum() const { return frames.empty() ? 0 : frames.front().cell; }

    std::string getOneNeededImage() const;
    void setNeededImages() const;
    void getUsedImageMapCellPairs(std::vector<const ImageMapCellPair*>& used) const;
    int getLargestSourceWidth() const;
    int getLargestSourceHeight() const;
    double getAreaCoverage() const;

    // The editor's preview of one frame in the middle of the screen.
    void draw(int index, double t, bool showCentre, bool showExtents) const;

    // Lists the attributes that the animation files store, apart from the frames.
    template <class Self, class Attributes>
    static void describe(Self& self, const Attributes& attributes);

private:
    bool hasFrame(int index) const { return index >= 0 && index < getNumFrames(); }

    std::vector<AnimationFrame> frames;
    double time = 1;
    double timeOffset = 0;
    bool looping = false;
    int priority = 0;
    double customCenterX = 0.5;
    double customCenterY = 0.5;
    int extentX1 = 0;
    int extentX2 = 0;
    int extentY1 = 0;
    int extentY2 = 0;
};

}
