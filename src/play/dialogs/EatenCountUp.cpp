/*
 * Turns a list of counts into a running total, one kind after another. Each update spends one
 * frame's time on the current kind, so it belongs in the frame loop, once per frame. A kind that
 * reaches its count hands over to the next, and the count is finished when currentKind has passed
 * the last index.
 */
#include "play/dialogs/EatenCountUp.h"

#include "core/time/Timer.h"

#include <algorithm>
#include <numeric>
#include <utility>

void EatenCountUp::restart(std::vector<int> newCounts)
{
    // Resets every field but kindDelay, so fast is off again.
    kindDelay = std::exchange(*this, {}).kindDelay;
    counts = std::move(newCounts);
}

void EatenCountUp::hurry()
{
    fast = true;
    // Not zero, because getFade divides by it.
    kindDelay = 0.001;
}

int EatenCountUp::update()
{
    if (isFinished())
        return 0;

    const int count = counts[currentKind];
    const double rate =
        fast ? std::clamp(count / 0.02, 3000.0, 1e6) : std::clamp(count / 2.0, 30.0, 10000.0);
    const double seconds = BGUI::Timer::dt + rateRemainder;
    const int whole = static_cast<int>(rate * seconds);
    // At 30 per second and frames of 0.02 s, the first frame adds nothing and keeps 0.02 s; the
    // second has 0.04 s, adds one and keeps 0.0067 s.
    rateRemainder = seconds - whole / rate;
    timeInKind += BGUI::Timer::dt;
    if (timeInKind <= kindDelay)
        return 0;

    const int added = std::min(whole, count - counted);
    total += added;
    counted += added;
    if (counted >= count) {
        ++currentKind;
        counted = 0;
        timeInKind = 0;
    }
    return added;
}

void EatenCountUp::finish()
{
    currentKind = static_cast<int>(counts.size());
    total = std::reduce(counts.begin(), counts.end());
}

int EatenCountUp::getShownCount(int kind) const
{
    if (kind == currentKind)
        return counted;
    return kind < currentKind ? counts[kind] : 0;
}

double EatenCountUp::getFade(int kind) const
{
    if (kind == currentKind)
        return std::min(timeInKind / kindDelay, 1.0);
    return kind < currentKind ? 1 : 0;
}
