#pragma once

#include <cstddef>
#include <cstdlib>
#include <malloc.h>

#ifdef __SANITIZE_ADDRESS__
extern "C" std::size_t __sanitizer_get_current_allocated_bytes();
#endif

namespace support {

// The C library keeps up to seven freed blocks of each small size, and counts them as in use. This makes it
// keep all seven, so that their number doesn't change from one count to the next.
inline void fillBlockCache()
{
    constexpr std::size_t smallest = 24, largest = 1032, step = 16;
    for (std::size_t size = smallest; size <= largest; size += step) {
        void* volatile blocks[7]; // volatile, or the compiler leaves the requests out
        for (void* volatile& block : blocks)
            block = std::malloc(size);
        for (void* const block : blocks)
            std::free(block);
    }
}

// Returns the bytes that the program has allocated and not yet freed.
inline std::size_t heapInUse()
{
#ifdef __SANITIZE_ADDRESS__
    return __sanitizer_get_current_allocated_bytes();
#else
    fillBlockCache();
    return mallinfo2().uordblks + mallinfo2().hblkhd;
#endif
}

}
