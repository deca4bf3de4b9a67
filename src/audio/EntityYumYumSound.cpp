#include "audio/EntityYumYumSound.h"

#include "audio/EntityGooSounds.h"
#include "audio/SoundingEntity.h"
#include "core/time/Timer.h"

#include <algorithm>

namespace {

constexpr double burst = 1.5;   // eaten area that triggers it, as a multiple of the creature's
constexpr double fading = 0.55; // eaten area forgotten each second, as a multiple of the creature's
constexpr double secondsApart = 10;

}

void EntityYumYumSound::notifyEntityEaten(const SoundingEntity&, const SoundingEntity& prey)
{
    eatenArea += prey.getActualArea();
}

void EntityYumYumSound::update(SoundingEntity& creature)
{
    const double area = creature.getActualArea();
    timeSinceYumYum += BGUI::Timer::dt;

    if (eatenArea > burst * area && !creature.isDead()) {
        if (timeSinceYumYum > secondsApart) {
            eatenArea = 0;
            timeSinceYumYum = 0;
            if (EntityGooSounds* voice = creature.getEntityGooSounds())
                voice->playYumYumSound(false);
        } else {
            eatenArea = burst * area;
        }
    }

    eatenArea = std::max(eatenArea - fading * area * BGUI::Timer::dt, 0.0);
}
