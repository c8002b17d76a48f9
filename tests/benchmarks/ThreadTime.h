#pragma once

#include <ctime>

// The processor time of the calling thread, which a busy machine changes little.
inline double ThreadMilliseconds() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return time.tv_sec * 1e3 + time.tv_nsec / 1e6;
}
