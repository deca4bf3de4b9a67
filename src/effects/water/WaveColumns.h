#pragma once

#include <optional>
#include <vector>

// The moving surface of a pool: a row of columns of water, each on a spring and coupled to its
// neighbours. The row covers only the span that cameras can see. It scrolls as a ring, by whole
// columns, so a wave stays at its place in the world.
//
// An index counts from the left end of the span. Heights are offsets from the surface line, and
// positive heights are below it.
class WaveColumns {
public:
    static constexpr double spacing = 20;

    // The span has the given width. From the first centreOn it stays between left and right,
    // to within one column. A negative width gives no columns.
    WaveColumns(double left, double right, double width);

    int count() const { return static_cast<int>(columns.size()); }
    double getX(int index) const { return firstColumnX + spacing * index; }
    float getHeight(int index) const { return columns[slotOf(index)].height; }
    int nearestIndex(double x) const; // may lie outside the span

    // Both return 0 outside the span and at its leftmost column.
    double heightAt(double x) const;        // of the nearest column
    double preciseHeightAt(double x) const; // on the line from that column to the next

    void push(int index, float push); // downward; does nothing outside the span
    void pushAround(double x, float push);

    void centreOn(double x);
    void step();

private:
    struct WavePoint {
        float height = 0;
        float velocity = 0; // the change of height in one step
    };

    int slotOf(int index) const; // for an index from 0 to count()
    std::optional<int> indexAt(double x) const;
    void couple();

    double left;
    double right;
    double width;
    std::vector<WavePoint> columns;
    int ringStart = 0; // the slot of the leftmost column
    double firstColumnX = 0;
    double centreX = 0;
    double scrollFraction = 0; // what the last move left over of a whole column
};
