#pragma once

#include "platform/KEvent.h"

// Emulates a touch with the mouse, or the mouse with a touch, for a machine that has only one of
// them. The three functions share the state of that one finger.

// Converts a mouse event to a touch event in place, or to an empty event. A second press within
// half a second also sends a double tap.
void convertToTouchEvent(KEvent* event, const KEventCallback& callback);

// Sends the mouse events that belong to a touch event. A release waits for simulateMouseUp.
void simulateMouseEvent(const KEvent* event, const KEventCallback& callback);

// A release is delayed by 20 time units. Counts `elapsed` units off, and sends it when it is due.
void simulateMouseUp(long elapsed, const KEventCallback& callback);
