#pragma once

#include "core/math/Vector2d.h"

namespace BGUI {

// How loud a sound at p is for an ear at q, in level units. Sounds come from the middle.
void getVolumeAndPan(const Vector2d& p, const Vector2d& q, float& volume, float& pan);
void getVolumeAndPanLoud(const Vector2d& p, const Vector2d& q, float& volume, float& pan);

double normalizeVolume(double v); // into 0..1
float normalizeVolume(float v);

}
