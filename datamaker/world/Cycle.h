#pragma once

#include <functional>

namespace datamaker {

class Words;

// A value over one cycle of an animation, whose time runs from 0 to 1.
class Cycle {
public:
    Cycle(double constant);
    static Cycle rising(double to); // evenly from 0 to this value
    static Cycle swinging(double middle, double swing, double late);

    // Reads keys "TIME:VALUE" in the order of time. The value eases from each key to the next, and
    // from the last to the first. Returns false without keys or at a bad one.
    [[nodiscard]] bool readKeys(Words& words);

    bool isConstant() const { return constant; }
    double at(double time) const { return value(time); }

private:
    Cycle(std::function<double(double)> value, bool constant);

    std::function<double(double)> value;
    bool constant;
};

}
