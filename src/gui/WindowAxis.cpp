/*
 * Keeps the pixel and virtual forms of a window's size, position and aligned position in step
 * along one axis. A setter stores the given form unchanged and derives the other from
 * `parentPixSize`, so the pair fits only the parent size of that moment. After a resize,
 * `calcAlignCoord` renews size and offset from whichever form is the master, then places the
 * window.
 */
#include "gui/WindowAxis.h"

#include "core/math/Numbers.h"

namespace BGUI {

namespace {

double fraction(double length, double whole)
{
    // The sprite frame starts as 0 to 0, so sprite lengths convert to 0 until a frame is set.
    return whole == 0 ? 0 : length / whole;
}

}

int WindowAxis::virtToPix(double fraction) const
{
    return roundToEvenInt(parentPixSize * fraction);
}

double WindowAxis::pixToVirt(int pixels) const
{
    return fraction(pixels, parentPixSize);
}

int WindowAxis::curVirtToPix(double fraction) const
{
    return roundToEvenInt(pixSize * fraction);
}

double WindowAxis::curPixToVirt(int pixels) const
{
    return fraction(pixels, pixSize);
}

void WindowAxis::setVirtSize(double fraction)
{
    virtSize = fraction;
    pixSize = virtToPix(fraction);
}

void WindowAxis::setPixSize(int pixels)
{
    pixSize = pixels;
    virtSize = pixToVirt(pixels);
}

void WindowAxis::setVirtAlPos(double fraction)
{
    virtAlPos = fraction;
    pixAlPos = virtToPix(fraction);
}

void WindowAxis::setPixAlPos(int pixels)
{
    pixAlPos = pixels;
    virtAlPos = pixToVirt(pixels);
}

void WindowAxis::setVirtPos(double fraction)
{
    virtPos = fraction;
    pixPos = virtToPix(fraction);
}

void WindowAxis::setPixPos(int pixels)
{
    pixPos = pixels;
    virtPos = pixToVirt(pixels);
}

void WindowAxis::calcAlignCoord()
{
    if (useVirtPos)
        setVirtAlPos(virtAlPos);
    else
        setPixAlPos(pixAlPos);

    if (useVirtSize)
        setVirtSize(virtSize);
    else
        setPixSize(pixSize);

    // Needs the size and offset renewed above. With a parent of 200, a size of 50 and an offset of
    // 10, the end edge gives 200 - 50 - 10 = 140 pixels, or 1 - 0.25 - 0.05 = 0.7. A free
    // alignment leaves the position as it was.
    if (alignment == startEdge) {
        virtPos = virtAlPos;
        pixPos = pixAlPos;
    } else if (alignment == endEdge) {
        virtPos = 1 - virtSize - virtAlPos;
        pixPos = parentPixSize - pixSize - pixAlPos;
    } else if (alignment == centred) {
        virtPos = (1 - virtSize) * 0.5;
        pixPos = roundToEvenInt((parentPixSize - pixSize) * 0.5);
    }
}

void WindowAxis::syncPosition()
{
    if (useVirtPos)
        setVirtPos(virtPos);
    else
        setPixPos(pixPos);
}

double WindowAxis::spriteToWindow(double sprite) const
{
    return spriteToWindowLength(sprite - spriteStart);
}

double WindowAxis::spriteToWindowLength(double length) const
{
    return fraction(length, spriteEnd - spriteStart) * pixSize;
}

}
