/*
 * Core is a slot of one process-wide counting semaphore: its constructor blocks until a slot is
 * free, and its destructor gives the slot back.
 */
#include "datamaker/Core.h"

#include <sched.h>

#include <algorithm>
#include <semaphore>

namespace datamaker {

namespace {

// std::thread::hardware_concurrency also counts those that this process may not use.
int usableCores()
{
    cpu_set_t cores;
    return sched_getaffinity(0, sizeof cores, &cores) == 0 ? CPU_COUNT(&cores) : 1;
}

std::counting_semaphore<>& freeCores()
{
    // On a single core 1 / 2 is 0, and every Core would wait forever, hence the minimum of 1.
    static std::counting_semaphore<> cores(std::max(usableCores() / 2, 1));
    return cores;
}

}

Core::Core()
{
    freeCores().acquire();
}

Core::~Core()
{
    freeCores().release();
}

}
