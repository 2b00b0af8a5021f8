#pragma once

#include "system/clock.h"
#include "system/result.h"

/// From now on this process gets only so much `more_memory`, and is killed, leaving no dump, once it has used so much
/// processor time in all. It can't lift either limit again.
Result<> limit_this_process(std::size_t more_memory, std::chrono::seconds processor_time);
