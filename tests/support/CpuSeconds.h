#pragma once

#include <ctime>

namespace support {

// Returns the processor time that this thread has used so far.
inline double cpuSeconds()
{
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
}

}
