#pragma once

#include <chrono>
#include <string>

using namespace std::chrono_literals;

using Instant = std::chrono::steady_clock::time_point;
using Duration = std::chrono::steady_clock::duration;
using WallTime = std::chrono::system_clock::time_point;

/// Where time comes from. Any thread may ask.
class Clock {
public:
    virtual ~Clock() = default;

    /// Never goes back: for deadlines and motion.
    virtual Instant now() const = 0;
    /// The date and time of day: for showing and storing.
    virtual WallTime wall() const = 0;
};

Clock const& real_clock();

/// The time in the user's zone, by a pattern of `strftime`, in English.
std::string format_local_time(WallTime, char const* pattern);
