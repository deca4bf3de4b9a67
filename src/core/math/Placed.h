#pragma once

#include "core/math/Vector2d.h"

namespace BGUI {

// Something that has a position in a level, such as the owner of a polygon.
class Placed {
public:
    virtual Vector2d getPos() const = 0;
    virtual double getAngle() const = 0; // degrees

protected:
    Placed() = default;
    Placed(const Placed&) = default;
    Placed& operator=(const Placed&) = default;
    ~Placed() = default;
};

}
