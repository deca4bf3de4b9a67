#pragma once

#include "support/LogCapture.h"
#include "world/Level.h"
#include "world/MultiLevel.h"

namespace support {

// Play has moved on into a level that is twice as fine as the one before, whose origin lies in it at
// the given point.
struct FinerLevel : MultiLevel {
    explicit FinerLevel(const BGUI::Vector2d& entry) : MultiLevel(nullptr)
    {
        const LogCapture quiet; // there are no files of them
        addLevel("coarse");
        addLevel("fine");
        getLevel(0)->setMeterPerPix(2);
        getLevel(0)->setPosOnNextMulti(entry);
        getLevel(1)->setMeterPerPix(1);
        setCurrentLevel("fine");
    }
};

}
