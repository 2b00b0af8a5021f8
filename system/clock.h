#pragma once

#include <chrono>
#include <string>

using namespace std::chrono_literals;

using Instant = std::chrono::steady_clock::time_point;
using Duration = std::chrono::steady_clock::duration;
using WallTime = std::chrono::system_clock::time_point;

/// The source of the current time. Thread-safe.
class Clock {
public:
    virtual ~Clock() = default;

    /// Never goes back. For deadlines and animations.
    virtual Instant now() const = 0;
    /// The date and time of day. For display and storage.
    virtual WallTime wall() const = 0;
};

Clock const& real_clock();

/// Formats the time in the user's time zone by a `strftime` pattern, in English.
std::string format_local_time(WallTime, char const* pattern);
