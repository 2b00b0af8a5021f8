#pragma once

#include "system/clock.h"

#include <ctime>

/// The processor time that the calling thread has used, independent of the machine's other load.
inline Duration processor_time()
{
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return std::chrono::seconds(time.tv_sec) + std::chrono::nanoseconds(time.tv_nsec);
}
