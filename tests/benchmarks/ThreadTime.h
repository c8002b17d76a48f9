#pragma once

#include <ctime>

inline double MillisecondsOf(clockid_t clock) {
    timespec time{};
    clock_gettime(clock, &time);
    return time.tv_sec * 1e3 + time.tv_nsec / 1e6;
}

// The processor time of the calling thread, and of all threads, which a busy machine changes little.
inline double ThreadMilliseconds() { return MillisecondsOf(CLOCK_THREAD_CPUTIME_ID); }
inline double AllThreadsMilliseconds() { return MillisecondsOf(CLOCK_PROCESS_CPUTIME_ID); }
