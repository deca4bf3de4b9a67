#pragma once

#include "core/math/Colour.h"
#include "core/math/Vector2d.h"

#include <string>
#include <vector>

namespace BGUI {

class BinaryFile;
class Canvas;
class XmlElement;

// A control point of a path, with the offsets to the handles of the spans that arrive and leave.
struct SplinePoint {
    Vector2d pos;
    Vector2d coefIn;
    Vector2d coefOut;
};

// A smooth route through the world. Following and measuring use samples about 3 pixels apart along
// the curve; a position on the path is a number from 0 (first sample) to 1 (last). Call segmentPath
// after changing the control points. For a path that ends where it starts, pass `loop` to the
// queries.
class Path {
public:
    // These do nothing for a point that is not finite, or an invalid index.
    void addPoint(const SplinePoint& point);
    void removePoint(int i);
    void setSplinePoint(int i, const SplinePoint& point);
    SplinePoint getSplinePoint(int i) const;
    int getNumSplinePoints() const { return static_cast<int>(points.size()); }

    void segmentPath() { segmentPathNew(); }
    void segmentPathNew();
    void segmentPathOld(); // the same by halving intervals; slower

    // The curve itself: u runs from 0 to the last control point's index.
    void getPoint(double u, Vector2d& out) const;

    double getLength() const { return length; }
    const std::vector<Vector2d>& getSamples() const { return samples; }
    Vector2d getPos(double x) const;
    Vector2d getPosApprox(double x) const; // the nearest sample
    double getDirectionAtPos(double x) const;

    // Returns the position on the path nearest to p, searching around `lastPos` first. A follower
    // passes its previous result, so that it does not turn back or jump to another branch.
    double findClosestPosOnPath(const Vector2d& p, bool loop, double lastPos) const;
    bool findClosestPosOnPathFromLastPos(const Vector2d& p, bool loop, double lastPos,
                                         double& out) const;
    void findClosestPosOnPathWithoutLastPos(const Vector2d& p, bool loop, double& out) const;

    // Steps from a sample in one direction for as long as that gets closer to p. Returns false if
    // it ran out of steps first.
    bool scanToSide(const Vector2d& p, bool loop, int index, int maxSteps, bool forward,
                    bool keepGoing, int& bestIndex, double& bestSquared) const;

    std::string getPathString() const; // source lines that rebuild the path at four times the size

    void readXML(XmlElement& element); // the readers append, then segment
    void writeXML(XmlElement& element) const;
    void readBinary(BinaryFile& file, int version);
    void writeBinary(BinaryFile& file, int version) const;

    void draw(Canvas& canvas, const Colour& colour); // as the level editor shows it

    // For the developer overlay: called with the sample nearest to a follower, unless the search had to
    // go backwards or along the whole path.
    static inline void (*markClosest)(const Vector2d& sample) = nullptr;

private:
    template <class NextSample>
    void segment(NextSample nextSample);
    double halveToNextSample(double current, double previous) const;
    double distanceTo(double u, const Vector2d& from) const;

    int lastSample() const { return static_cast<int>(samples.size()) - 1; }
    int sampleAt(double s) const; // inside the list
    double squaredDistance(const Vector2d& p, int sample) const;
    double posBeside(const Vector2d& p, int sample, int neighbour, int direction) const;

    std::vector<SplinePoint> points;
    std::vector<Vector2d> samples;
    double length = 0;
};

}
