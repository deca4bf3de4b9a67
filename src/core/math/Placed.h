#pragma once

#include "core/math/Vector2d.h"

namespace BGUI {

// Something that stands in a level. A polygon asks its owner where that is.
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
