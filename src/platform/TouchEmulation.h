#pragma once

#include "platform/KEvent.h"

// Makes one finger out of the mouse and the mouse out of one finger, for a machine that has only one
// of them. All three keep the state of that one finger between them.

// Turns a mouse event into a touch event in place, or into none. A press that follows another within
// half a second also sends a double tap.
void convertToTouchEvent(KEvent* event, const KEventCallback& callback);

// Sends the mouse events that belong to a touch event. A release waits for simulateMouseUp.
void simulateMouseEvent(const KEvent* event, const KEventCallback& callback);

// Lets `elapsed` of the 20 units pass that a release waits, and sends it when they are over.
void simulateMouseUp(long elapsed, const KEventCallback& callback);
