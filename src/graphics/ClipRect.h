#pragma once

namespace BGUI {

// Screen pixels; right and bottom are exclusive.
struct ClipRect {
    int left = 0;
    int top = 0;
    int right = 0;
    int bottom = 0;
};

}
