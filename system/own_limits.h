#pragma once

#include "system/clock.h"
#include "system/result.h"

/// Limits how much more memory this process can allocate, and its total processor time. A process that exceeds its time
/// is killed without a core dump. Neither limit can be raised again.
Result<> limit_this_process(std::size_t more_memory, std::chrono::seconds processor_time);

/// From now on, this process can only use memory and write to files that are already open. Fails if the system can't
/// enforce that.
Result<> confine_this_process();
