#pragma once

#include "audio/SoundEffect.h"

namespace support {

// Whether an effect with one sample has just begun to play, louder than this. It begins again only
// for a request that is louder by a tenth, so this makes one; if that succeeds, it plays anew.
inline bool isLouderThan(float volume, SoundEffect& effect)
{
    return effect.isPlaying() && !effect.play(volume + 0.1f, 0);
}

}
