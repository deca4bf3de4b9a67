#pragma once

#include "world/physics/ShapeDef.h"

#include <box2d/b2_fixture.h>

#include <memory>
#include <span>

class b2Body;

// Adds the shapes to a body, with the settings' density, friction and restitution. Box2D aborts on
// a polygon that is too small, too flat or has too many corners, so such a polygon becomes a small
// circle or a thin bar, or loses its flattest corners. The body's mass is not changed.
void makeFixtures(b2Body& body, std::span<const std::shared_ptr<ShapeDef>> shapes, bool mirror,
                  double scale, const b2FixtureDef& settings);
