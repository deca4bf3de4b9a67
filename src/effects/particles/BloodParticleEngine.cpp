/*
 * Hides blood while the option is off, without touching the particles themselves.
 */
#include "effects/particles/BloodParticleEngine.h"

#include "profile/Options.h"

void BloodParticleEngine::draw(const BGUI::Matrix2d& worldToScreen, float opacity) const
{
    if (Options::instance().isBloodOn())
        SpreadingParticles::draw(worldToScreen, opacity);
}
