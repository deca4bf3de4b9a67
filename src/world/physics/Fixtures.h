#pragma once

#include "world/physics/ShapeDef.h"

#include <box2d/b2_fixture.h>

#include <memory>
#include <span>

class b2Body;

// Gives the shapes to a body, with the settings' density, friction and restitution. The physics
// library ends the process over a polygon that is too small, flat or rich in corners, so such a one
// becomes a small circle or a thin bar, or loses its flattest corners. The body's mass stays as it was.
void makeFixtures(b2Body& body, std::span<const std::shared_ptr<ShapeDef>> shapes, bool mirror,
                  double scale, const b2FixtureDef& settings);
