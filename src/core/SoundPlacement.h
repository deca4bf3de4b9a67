#pragma once

#include "core/math/Vector2d.h"

namespace BGUI {

// Computes the volume of a sound at p for a listener at q, both in level units. The pan is always
// centred.
void getVolumeAndPan(const Vector2d& p, const Vector2d& q, float& volume, float& pan);
void getVolumeAndPanLoud(const Vector2d& p, const Vector2d& q, float& volume, float& pan);

double normalizeVolume(double v); // into 0..1
float normalizeVolume(float v);

}
