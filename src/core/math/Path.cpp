/*
 * Turns spline control points into evenly spaced samples, and answers questions about positions
 * along them. The segment functions walk the curve parameter and fill the samples and the length,
 * which getPos, getDirectionAtPos and the closest-point searches then read. Changing a control
 * point leaves the samples as they were, so segmentPath has to run before the next query. A
 * follower's search starts around its last position and falls back to the whole path. The readers
 * and writers handle control points alone, and the readers sample the curve again.
 */
#include "core/math/Path.h"

#include "core/Canvas.h"
#include "core/files/BinaryFile.h"
#include "core/files/FileAttributes.h"
#include "core/files/XmlElement.h"
#include "core/math/Geometry.h"
#include "core/math/Numbers.h"
#include "core/math/Spline.h"
#include "core/text/Text.h"

#include <cmath>
#include <limits>

namespace BGUI {

namespace {

// The distance between samples along the curve, in pixels, and the range that the search accepts.
constexpr double spacing = 3.005;
constexpr double leastSpacing = 3.0;
constexpr double mostSpacing = 3.01;
// Shared by both searches. Twenty halvings narrow an interval about a million times.
constexpr int searchSteps = 20;
constexpr double leastChord = 1e-6; // a shorter step is only rounding noise

constexpr std::size_t mostSamples = 100000; // 300,000 px; far more than any level holds

constexpr int tailSpans = 5; // the last spans are evened out, to avoid a very short one

// A follower looks this far around its last position, in px, before it searches the whole path.
constexpr double nearbyDistance = 200;

bool isSpaced(double distance)
{
    return distance >= leastSpacing && distance <= mostSpacing;
}

// Infinity and NaN survive addition, and opposite infinities give NaN, so testing one sum covers
// the three vectors.
bool isPlace(const SplinePoint& point)
{
    const Vector2d sum = point.pos + point.coefIn + point.coefOut;
    return std::isfinite(sum.x) && std::isfinite(sum.y);
}

// Serves both directions: readXML passes an AttributeReader that fills the point, writeXML an
// AttributeWriter and a const point. The names therefore cannot drift apart.
template <class Point, class Attributes>
void describe(Point& point, const Attributes& attributes)
{
    attributes.value("x", point.pos.x);
    attributes.value("y", point.pos.y);
    attributes.value("coefinx", point.coefIn.x);
    attributes.value("coefiny", point.coefIn.y);
    attributes.value("coefoutx", point.coefOut.x);
    attributes.value("coefouty", point.coefOut.y);
}

}

void Path::addPoint(const SplinePoint& point)
{
    if (isPlace(point))
        points.push_back(point);
}

void Path::removePoint(int i)
{
    if (i >= 0 && i < getNumSplinePoints())
        points.erase(points.begin() + i);
}

SplinePoint Path::getSplinePoint(int i) const
{
    // getPoint relies on the default point when the path is empty.
    return i >= 0 && i < getNumSplinePoints() ? points[i] : SplinePoint();
}

void Path::setSplinePoint(int i, const SplinePoint& point)
{
    if (i >= 0 && i < getNumSplinePoints() && isPlace(point))
        points[i] = point;
}

void Path::getPoint(double u, Vector2d& out) const
{
    if (points.size() < 2) {
        out = getSplinePoint(0).pos;
        return;
    }
    // The whole part of u selects the span and the rest is the place within it: 2.25 is a quarter
    // into span 2. With five points, u = 4 is clamped to span 3 and gives t = 1, the end of the
    // curve. Values of u outside the path stay at its ends, which the sampling depends on.
    int span = truncateToInt(u);
    clampInt(span, 0, getNumSplinePoints() - 2);
    double t = u - span;
    clampDouble(t, 0, 1);

    const SplinePoint& from = points[span];
    const SplinePoint& to = points[span + 1];
    // Handles are stored as offsets from their point, but the spline takes positions.
    const Vector2d first = from.pos + from.coefOut;
    const Vector2d second = to.pos + to.coefIn;
    Spline::getPoint(out, from.pos.x, from.pos.y, to.pos.x, to.pos.y, first.x, first.y, second.x,
                     second.y, t);
}

// Samples the curve. `nextSample` takes the curve parameters of the last two samples and returns
// the next one.
template <class NextSample>
void Path::segment(NextSample nextSample)
{
    // Cleared before the test, so a path with fewer than two points is left without samples and
    // with length 0.
    samples.clear();
    length = 0;
    if (points.size() < 2)
        return;

    const double end = getNumSplinePoints() - 1;
    std::vector<double> parameters;
    // Keeps the parameters in step with the samples, because evening out the tail needs them
    // again.
    const auto add = [&](double u) {
        parameters.push_back(u);
        getPoint(u, samples.emplace_back());
    };

    add(0);
    double previous = 0;
    double current = 0;
    // nextSample has to return more than `current`, or the loop would run on to the sample limit.
    // It may go past `end`, since getPoint stops there.
    while (current < end && samples.size() < mostSamples) {
        const double next = nextSample(current, previous);
        add(next);
        previous = current;
        current = next;
    }
    // After hitting the limit, the samples must still finish at the last control point.
    if (current < end)
        add(end);
    // Counts spans at the nominal spacing, even if the last one is shorter: 101 samples give 100 *
    // 3.005 = 300.5.
    length = spacing * lastSample();

    // The spans are evened out by curve parameter. With 8 samples tailStart is 2, so samples 3 to
    // 6 move while 2 and 7 stay. Fewer than six samples are left alone.
    const int tailStart = lastSample() - tailSpans;
    if (tailStart < 0)
        return;
    const double start = parameters[tailStart];
    for (int i = 1; i < tailSpans; ++i)
        getPoint(start + i * (end - start) / tailSpans, samples[tailStart + i]);
}

// Finds each sample by linear extrapolation, which converges quickly where the curve is nearly
// straight.
void Path::segmentPathNew()
{
    double step = 0.1; // carried from one sample to the next
    segment([&](double current, double previous) {
        Vector2d from;
        getPoint(current, from);
        double next = current + step;
        double distance = distanceTo(next, from);

        // A tiny distance would make the division below blow up, so such a place is left to the
        // bisection.
        for (int i = 0; i < searchSteps && distance > leastChord; ++i) {
            step = next - current;
            // Distance over step is the speed in pixels per unit of u. If a step of 0.1 covers
            // 6.01 px, the speed is 60.1 and the correction -0.05, which halves the step. The new
            // step equals step * spacing / distance, so it stays positive.
            next += (spacing - distance) / (distance / step);
            distance = distanceTo(next, from);
            if (isSpaced(distance))
                return next;
        }
        // Also reached near the end of the path, where no remaining point is far enough away.
        next = halveToNextSample(current, previous);
        step = next - current;
        return next;
    });
}

void Path::segmentPathOld()
{
    segment([&](double current, double previous) { return halveToNextSample(current, previous); });
}

// Finds the next sample by bisection, which also works where the curve starts slowly or turns
// sharply.
double Path::halveToNextSample(double current, double previous) const
{
    const double end = getNumSplinePoints() - 1;
    Vector2d from;
    getPoint(current, from);

    double before = current;
    // The previous step is the first guess. For the first sample both parameters are 0, so the
    // loop below has to move ahead.
    double beyond = current + (current - previous);
    while (beyond < end && distanceTo(beyond, from) < leastSpacing)
        beyond += 0.1;
    // Less than one spacing is left, so the end becomes the last sample.
    if (distanceTo(beyond, from) < leastSpacing)
        return end;

    const double far = beyond;
    // `before` stays closer than the least spacing and `beyond` at least that far away, so a
    // fitting point lies between them.
    for (int i = 0; i < searchSteps; ++i) {
        const double middle = (before + beyond) / 2;
        const double distance = distanceTo(middle, from);
        if (isSpaced(distance))
            return middle;
        (distance < leastSpacing ? before : beyond) = middle;
    }
    return far; // the span is longer than any level
}

// Measures the straight chord, not the way along the curve, so samples in a bend are slightly
// further apart along it.
double Path::distanceTo(double u, const Vector2d& from) const
{
    Vector2d point;
    getPoint(u, point);
    return distanceBetweenPoints(from, point);
}

int Path::sampleAt(double s) const
{
    int i = truncateToInt(s);
    // There must be samples already, which the callers check first.
    clampInt(i, 0, lastSample());
    return i;
}

Vector2d Path::getPos(double x) const
{
    if (samples.size() < 2)
        return {};

    // A follower on a loop may stand a little before the first sample.
    const double s = std::fmin(std::fmax(lastSample() * x, -1), lastSample());
    const int i = sampleAt(s);
    // Negative before the first sample, which extends the first span backwards: s = -0.5 gives 1.5
    // times sample 0 minus 0.5 times sample 1.
    const double f = s - i;
    return samples[i] * (1 - f) + samples[minimum(i + 1, lastSample())] * f;
}

Vector2d Path::getPosApprox(double x) const
{
    // Adding a half makes the truncation in sampleAt pick the nearest sample.
    return samples.size() < 2 ? Vector2d() : samples[sampleAt(lastSample() * x + 0.5)];
}

double Path::getDirectionAtPos(double x) const
{
    if (samples.size() < 2)
        return 0;
    // A direction needs a sample ahead, so the end uses the last span: with 101 samples, x = 1
    // measures from 99 to 100.
    const int i = minimum(sampleAt(lastSample() * x), lastSample() - 1);
    return (samples[i + 1] - samples[i]).getTheta();
}

double Path::squaredDistance(const Vector2d& p, int sample) const
{
    const Vector2d away = p - samples[sample];
    return away.x * away.x + away.y * away.y;
}

// The position between a sample and its neighbour that is nearest to p.
double Path::posBeside(const Vector2d& p, int sample, int neighbour, int direction) const
{
    // At the end of an open path the neighbour is clamped to the sample itself, and a line without
    // length has no fraction.
    const double fraction =
        neighbour == sample ? 0 : getClosetPointOnLine(samples[sample], samples[neighbour], p);
    return (sample + direction * fraction) / static_cast<double>(samples.size());
}

double Path::findClosestPosOnPath(const Vector2d& p, bool loop, double lastPos) const
{
    double pos = 0;
    // False means that the nearby search gave up, and the full search then overwrites `pos`.
    if (!findClosestPosOnPathFromLastPos(p, loop, lastPos, pos))
        findClosestPosOnPathWithoutLastPos(p, loop, pos);
    return pos;
}

bool Path::scanToSide(const Vector2d& p, bool loop, int index, int maxSteps, bool forward,
                      bool keepGoing, int& bestIndex, double& bestSquared) const
{
    // Compares with the best so far, not with the sample before. The caller must therefore set
    // bestSquared, and can carry it from one scan into the next.
    const auto take = [&](int i) {
        const double squared = squaredDistance(p, i);
        const bool isCloser = squared < bestSquared;
        if (isCloser) {
            bestSquared = squared;
            bestIndex = i;
        }
        return isCloser;
    };

    take(index);
    for (int step = 0; step < maxSteps; ++step) {
        if (!loop && index == (forward ? lastSample() : 0))
            return true;
        if (forward)
            // In a loop the last sample is also the first.
            index = loop ? (index + 1) % lastSample() : index + 1;
        else
            index = index == 0 ? lastSample() : index - 1;
        // With keepGoing the scan passes over samples that are further away, to find a closer one
        // behind a bend.
        if (!take(index) && !keepGoing)
            return true;
    }
    return false;
}

bool Path::findClosestPosOnPathFromLastPos(const Vector2d& p, bool loop, double lastPos,
                                           double& out) const
{
    out = 0;
    // True, because searching the whole path could find nothing either.
    if (samples.size() < 2)
        return true;

    const int count = lastSample() + 1;
    const int start = sampleAt(lastSample() * lastPos + 0.5);
    int best = start;
    double bestSquared = squaredDistance(p, start);
    // Still getting closer after 20 samples, about 60 px, means that the follower is far from its
    // last position.
    if (!scanToSide(p, loop, start, 20, true, false, best, bestSquared))
        return false;

    // The search may have stopped at a bend. If the samples behind are closer, try further ahead
    // first.
    const int behind = start >= 2 ? start - 2 : loop ? start - 2 + count : 0;
    if (squaredDistance(p, behind) < bestSquared)
        scanToSide(p, loop, start, 40, true, true, best, bestSquared);

    // Wraps around in a loop. On an open path an end is its own neighbour, which posBeside
    // handles.
    const auto neighbour = [&](int direction) {
        int i = best + direction;
        if (loop)
            return (i + count) % count;
        clampInt(i, 0, lastSample());
        return i;
    };

    if (bestSquared <= nearbyDistance * nearbyDistance) {
        out = posBeside(p, best, neighbour(1), 1);
        // Passing the start of a loop makes the position drop, say from 0.97 to 0.01. That is
        // progress, so it must not be held back like other drops.
        const bool crossedSeam = loop && lastPos > 0.8 && out < 0.2;
        if (out < lastPos && !crossedSeam)
            out = lastPos;
        if (markClosest)
            markClosest(samples[best]);
        return true;
    }

    // Nothing ahead is within reach, so look behind. A result from here may be lower than lastPos.
    scanToSide(p, loop, start, 20, false, false, best, bestSquared);
    if (bestSquared > nearbyDistance * nearbyDistance)
        return false;
    const bool isBehind = squaredDistance(p, neighbour(-1)) < squaredDistance(p, neighbour(1));
    const int direction = isBehind ? -1 : 1;
    out = posBeside(p, best, neighbour(direction), direction);
    return true;
}

// About ten samples along the whole path first, then finer around the best.
void Path::findClosestPosOnPathWithoutLastPos(const Vector2d& p, bool loop, double& out) const
{
    out = 0;
    if (samples.size() < 2)
        return;

    const int count = lastSample() + 1;
    int best = 0;
    double bestSquared = std::numeric_limits<double>::max();
    int low = 0;
    int high = lastSample();
    // Each pass narrows the range around the best sample. With 1001 samples the strides are 100,
    // 19, 3 and 1, and the pass with stride 1 is the last.
    for (;;) {
        const int span = high - low;
        const int stride = maximum(1, span / 10);
        // The minimum makes the pass end exactly on `high`, even if the stride does not divide the
        // span.
        for (int i = low;; i = minimum(i + stride, high)) {
            const int wrapped = (i + count) % count;
            const double squared = squaredDistance(p, wrapped);
            if (squared < bestSquared) {
                bestSquared = squared;
                best = wrapped;
            }
            if (i >= high)
                break;
        }
        if (stride == 1)
            break;
        // The samples a full stride away were tested in this pass, so the next range stops just
        // short of them. In a loop it may run past either end, which `wrapped` corrects.
        low = best - stride + 1;
        high = best + stride - 1;
        if (!loop) {
            low = maximum(low, 0);
            high = minimum(high, lastSample());
        }
    }

    const int previous = (best - 1 + count) % count;
    const int next = (best + 1) % count;
    bool isBehind = squaredDistance(p, previous) < squaredDistance(p, next);
    if (!loop && (best == 0 || best == lastSample())) // p lies beside only one of the two spans
        isBehind = best != 0;
    out = isBehind ? posBeside(p, best, previous, -1) : posBeside(p, best, next, 1);

    // An open path stops at its ends, while a loop carries on from the other one: -0.005 becomes
    // 0.995.
    if (!loop)
        clampDouble(out, 0, 1);
    else if (out >= 1)
        out -= 1;
    else if (out < 0)
        out += 1;
}

std::string Path::getPathString() const
{
    std::string text = "BGUI::Path* path = new BGUI::Path( ) ;\nBGUI::SplinePoint point;\n";
    // The generated code reuses a single `point`, so each field is assigned again for each control
    // point.
    const auto assign = [&](const char* field, double value) {
        text += std::string("point.") + field + " = " + doubleToString(value * 4) + ";\n";
    };
    for (const SplinePoint& point : points) {
        assign("coefIn.x", point.coefIn.x);
        assign("coefIn.y", point.coefIn.y);
        assign("coefOut.x", point.coefOut.x);
        assign("coefOut.y", point.coefOut.y);
        assign("pos.x", point.pos.x);
        assign("pos.y", point.pos.y);
        text += "path->addPoint( point );\n";
    }
    return text + "path->segmentPath( ) ;";
}

void Path::readXML(XmlElement& element)
{
    // Starts from the first child, wherever an earlier iteration stopped.
    element.resetIterateChildren();
    while (const XmlElement child = element.iterateChildren("point")) {
        SplinePoint point;
        describe(point, AttributeReader(child));
        addPoint(point);
    }
    segmentPath();
}

void Path::writeXML(XmlElement& element) const
{
    for (const SplinePoint& point : points) {
        XmlElement child("point");
        describe(point, AttributeWriter(child));
        element.insertEndChild(child);
    }
}

void Path::readBinary(BinaryFile& file, int)
{
    const int count = file.readCount(6 * sizeof(double));
    for (int i = 0; i < count; ++i) {
        SplinePoint point;
        // The order has to match writeBinary. A point is read whole before addPoint may reject it,
        // so the next one still starts at the right place.
        for (Vector2d* part : {&point.pos, &point.coefIn, &point.coefOut}) {
            part->x = file.readDouble();
            part->y = file.readDouble();
        }
        addPoint(point);
    }
    segmentPath();
}

void Path::writeBinary(BinaryFile& file, int) const
{
    file.writeInt(getNumSplinePoints());
    for (const SplinePoint& point : points)
        for (const Vector2d& part : {point.pos, point.coefIn, point.coefOut}) {
            file.writeDouble(part.x);
            file.writeDouble(part.y);
        }
}

void Path::draw(Canvas& canvas, const Colour& colour)
{
    // This covers a path that was never sampled. One that has samples is drawn with them.
    if (samples.empty())
        segmentPath();

    const Colour red(1, 0, 0, 1), blue(0, 0, 1, 1), grey(0.5, 0.5, 0.5, 1);
    const Vector2d half(5, 5); // of a handle's square, px
    for (const SplinePoint& point : points) {
        const Vector2d centre = canvas.toScreen(point.pos);
        const Vector2d in = canvas.toScreen(point.pos + point.coefIn);
        const Vector2d out = canvas.toScreen(point.pos + point.coefOut);
        // The size is applied after toScreen, so the handles measure 10 screen pixels across at
        // any scale.
        canvas.drawFillRect(centre - half, centre + half, red);
        canvas.drawLine(centre, in, grey);
        canvas.drawLine(centre, out, grey);
        canvas.drawFillRect(in - half, in + half, blue);
        canvas.drawFillRect(out - half, out + half, blue);
    }

    // A step of 5 / 0 would be infinite.
    if (length <= 0)
        return;
    // Pieces of about 5 px: a length of 300.5 gives 61 lines. The last one may reach past 1, where
    // getPos stops at the end.
    const double step = 5 / length;
    for (double t = 0; t < 1; t += step)
        canvas.drawLine(canvas.toScreen(getPos(t)), canvas.toScreen(getPos(t + step)), colour);
}

}
