/*
 * Simulates the height of a water surface as a ring of springs. step moves each column by its own
 * spring and then lets neighbours pull on each other; pushes change only velocities, so they show
 * in the heights from the next step on. centreOn turns the ring instead of copying columns, which
 * is why access by index goes through slotOf.
 */
#include "effects/water/WaveColumns.h"

#include "core/math/Numbers.h"
#include "core/math/RandomNumbers.h"

#include <cmath>

// The extra column covers the part of a column by which the row may start left of the span: a
// width of 1000 gives 50 + 1 columns.
WaveColumns::WaveColumns(double left, double right, double width)
    : left(left),
      right(right),
      width(width),
      columns(width < 0 ? 0 : BGUI::roundUpToInt(width / spacing) + 1),
      ringStart(count() / 2)
{
    for (WavePoint& column : columns)
        column.height = BGUI::randomFloat(-20, 20);
    centreOn(0);
}

int WaveColumns::slotOf(int index) const
{
    // One subtraction is enough because both terms are at most count(): with 51 columns and
    // ringStart 25, index 30 lies in slot 4.
    const int slot = index + ringStart;
    return slot < count() ? slot : slot - count();
}

int WaveColumns::nearestIndex(double x) const
{
    return BGUI::roundToInt((x - firstColumnX) / spacing);
}

std::optional<int> WaveColumns::indexAt(double x) const
{
    const int index = nearestIndex(x);
    return index >= 1 && index < count() ? std::optional(index) : std::nullopt;
}

double WaveColumns::heightAt(double x) const
{
    const std::optional<int> index = indexAt(x);
    return index ? getHeight(*index) : 0;
}

double WaveColumns::preciseHeightAt(double x) const
{
    const std::optional<int> index = indexAt(x);
    if (!index)
        return 0;
    const double t = (x - getX(*index)) / spacing;
    return (1 - t) * getHeight(*index) + t * getHeight(*index + 1);
}

void WaveColumns::push(int index, float push)
{
    if (index >= 0 && index < count())
        columns[slotOf(index)].velocity += push;
}

void WaveColumns::pushAround(double x, float strength)
{
    // A strength of 10 pushes the five columns by 8.1, 9, 10, 9 and 8.1. Near the ends, push
    // ignores the neighbours that lie outside.
    constexpr double shares[] = {0.9 * 0.9, 0.9, 1, 0.9, 0.9 * 0.9};

    const std::optional<int> index = indexAt(x);
    if (!index)
        return;
    int neighbour = *index - 2;
    for (const double share : shares)
        push(neighbour++, static_cast<float>(strength * share));
}

void WaveColumns::centreOn(double x)
{
    // A NaN would pass through both limits below and stay in centreX for good.
    if (std::isnan(x))
        return;

    // The move is measured from the first column, so it includes the old remainder. With a
    // remainder of 5, a camera move of 50 gives 55: the ring turns by 2 columns and 15 is left
    // over.
    double move = x - centreX + scrollFraction;
    move = std::max(move, left - firstColumnX);
    move = std::min(move, right - width - firstColumnX);

    const int wholeColumns = BGUI::truncateToInt(move / spacing);
    centreX += move - scrollFraction;
    scrollFraction = move - wholeColumns * spacing;
    firstColumnX = centreX - width / 2 - scrollFraction;
    // The remainder of a move to the left is negative; adding count() keeps the slot from 0 to
    // count() - 1.
    if (count() > 0)
        ringStart = (ringStart + wholeColumns % count() + count()) % count();
}

void WaveColumns::step()
{
    constexpr float stiffness = 0.025f;
    constexpr float damping = 0.05f;

    for (WavePoint& column : columns) {
        // Both lines need the values from before the step. A resting column at height 10 stays at
        // 10 and gets a velocity of -0.25. The constants apply to one step, not to a second.
        const WavePoint old = column;
        column.height += old.velocity;
        column.velocity += -stiffness * old.height - damping * old.velocity;
    }
    couple();
}

// Each column pulls on its two neighbours in storage order, by the heights from before any pull.
// Across the seam of the storage only the velocities are pulled.
void WaveColumns::couple()
{
    constexpr float spread = 0.05f;

    if (columns.empty())
        return;

    const float acrossSeam = spread * (columns.front().height - columns.back().height);
    columns.back().velocity += acrossSeam;
    columns.front().velocity -= acrossSeam;

    // The pair before has already changed columns[i - 1].height, so its earlier value is kept
    // here. Heights of 0 and 10 give a pull of 0.5 and become 0.5 and 9.5.
    float leftHeight = columns.front().height;
    for (std::size_t i = 1; i < columns.size(); ++i) {
        const float pull = spread * (columns[i].height - leftHeight);
        leftHeight = columns[i].height;
        columns[i - 1].height += pull;
        columns[i - 1].velocity += pull;
        columns[i].height -= pull;
        columns[i].velocity -= pull;
    }
}
