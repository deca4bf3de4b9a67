#pragma once

#include <algorithm>
#include <ctime>
#include <vector>

namespace support {

// Returns the processor time that this thread has used so far.
inline double cpuSeconds()
{
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
}

// Returns the processor time that the work takes on this thread.
double secondsOf(const auto& work)
{
    const double start = cpuSeconds();
    work();
    return cpuSeconds() - start;
}

// Other work on the machine disturbs the median of several measurements less than their mean.
inline double median(std::vector<double> values)
{
    std::ranges::sort(values);
    return values[values.size() / 2];
}

}
