#pragma once

// The part of the screen that a camera draws into, in pixels.
struct DisplayRect {
    int left = 0;
    int top = 0;
    int width = 0;
    int height = 0;
};
