#pragma once

#include "audio/SoundEffect.h"

namespace support {

// Returns whether an effect with one sample has just started, at more than this volume. No effect
// tells its volume. But just after its start, it starts again only if the new volume is higher by at
// least 0.1, so this asks for such a volume. If the answer is no, that may have started it again.
inline bool isLouderThan(float volume, SoundEffect& effect)
{
    return effect.isPlaying() && !effect.play(volume + 0.1f, 0);
}

}
