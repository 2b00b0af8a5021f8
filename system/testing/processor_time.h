#pragma once

#include "system/clock.h"

#include <ctime>

/// What the calling thread has had so far. It tells of dear work even on a busy machine.
inline Duration processor_time()
{
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return std::chrono::seconds(time.tv_sec) + std::chrono::nanoseconds(time.tv_nsec);
}
