/*
 * Derives an entity's measures from its area or width and eases the drawn size towards the real
 * one. actualArea is the true size; displayArea follows it in easeDisplayArea and sets the width,
 * from which calcOtherVars works out height, scale and diameter and rebuilds the body. The area
 * setters ignore values that isUsableSize refuses.
 */
#include "entities/ElementEntity.h"

#include "core/time/Timer.h"
#include "entities/EntityHost.h"
#include "entities/look/VisualRep.h"

#include <algorithm>

void ElementEntity::calcOtherVars()
{
    size.height = size.width * geometry.aspectRatio;
    size.scale = size.width / geometry.naturalWidth;
    size.diameter = geometry.naturalDiameter * size.scale;

    // Comes after the measures, since the new shapes are built from them.
    if (body)
        rebuildBody();

    for (int i = 0; look.activeVisualRep < 0 && i < getNumVisualReps(); ++i)
        if (visualReps[i]->getType() == VisualRep::movement)
            look.activeVisualRep = i;
}

// For width 100, aspect ratio 0.5 and coverage 0.8 the area is 4000; areaToWidth is the inverse.
double ElementEntity::widthToArea(double width) const
{
    return width * width * geometry.aspectRatio * geometry.areaCoverage;
}

double ElementEntity::areaToWidth(double area) const
{
    return std::sqrt(area / geometry.areaCoverage / geometry.aspectRatio);
}

void ElementEntity::setActualArea(double area)
{
    if (!isUsableSize(area))
        return;

    size.actualArea = area;
    // A negative initialArea means that none is set yet, so only the first usable area is kept
    // there.
    if (size.initialArea >= 0)
        return;

    size.initialArea = area;
    if (identity.player && entityHost)
        entityHost->setSinglePlayerGrowthTracker(area);
}

void ElementEntity::setDisplayArea(double area)
{
    constexpr double smallestChange = 0.01; // less is not worth a new body

    if (!isUsableSize(area) || std::abs(size.displayArea - area) <= smallestChange)
        return;

    size.displayArea = area;
    size.width = areaToWidth(area);
    calcOtherVars();
}

void ElementEntity::setAreaFromWidth()
{
    // Called directly because setDisplayArea returns early when the area has hardly changed.
    calcOtherVars();
    const double area = widthToArea(size.width);
    setDisplayArea(area);
    setActualArea(area);
}

void ElementEntity::resetThrobArea()
{
    size.throbArea = size.actualArea;
    size.throbTime = 1000;
}

// After a meal the drawn size first swells to the throb area, and then settles on the actual one.
void ElementEntity::easeDisplayArea()
{
    constexpr double longestThrob = 1.15;
    const double dt = BGUI::Timer::dt;

    size.throbTime += dt;
    if (size.throbTime >= longestThrob)
        size.throbArea = size.actualArea;
    const double target = size.throbArea;

    if (size.displayArea < target) {
        const double grown = size.displayArea + 2 * target * dt;
        // Once past the throb area, the goal becomes the actual area; `target` still holds the old
        // one, so this step ends exactly on the peak.
        if (grown > target)
            resetThrobArea();
        setDisplayArea(std::min(grown, target));
    } else if (size.displayArea > target) {
        // Shrinks faster the further it is above: with a target of 10000 and dt 0.01, an area of
        // 12000 loses 280 and one near 10000 about 200.
        const double shrunk = size.displayArea - (4 * size.displayArea - 2 * target) * dt;
        setDisplayArea(std::max(shrunk, target));
    }
}

void ElementEntity::setNaturalWidth(int pixels)
{
    if (pixels > 0)
        geometry.naturalWidth = pixels;
}

void ElementEntity::setNaturalDiameter(double pixels)
{
    if (isUsableSize(pixels))
        geometry.naturalDiameter = pixels;
}

void ElementEntity::setAspectRatio(double heightOverWidth)
{
    if (isUsableSize(heightOverWidth))
        geometry.aspectRatio = heightOverWidth;
}

void ElementEntity::setAreaCoverage(double fraction)
{
    if (!customAreaCoverage && isUsableSize(fraction))
        geometry.areaCoverage = fraction;
}

void ElementEntity::setCustomAreaCoverage(double fraction)
{
    // Must come before the flag, which makes setAreaCoverage ignore values.
    setAreaCoverage(fraction);
    customAreaCoverage = true;
}

BGUI::Vector2d ElementEntity::getStomachWorldPos() const
{
    return getEntityTransform() * (geometry.stomachPos * geometry.naturalWidth);
}

BGUI::Vector2d ElementEntity::getMouthEntryWorldPos() const
{
    return getEntityTransform() * (geometry.mouthEntryPos * geometry.naturalWidth);
}
