#include "system/clock.h"

#include <array>
#include <clocale>
#include <ctime>

namespace {

class RealClock final : public Clock {
public:
    Instant now() const override { return std::chrono::steady_clock::now(); }
    WallTime wall() const override { return std::chrono::system_clock::now(); }
};

} // namespace

Clock const& real_clock()
{
    static RealClock const clock;
    return clock;
}

std::string format_local_time(WallTime time, char const* pattern)
{
    // The UI toolkit sets the user's locale, in which "%p" may be empty.
    static locale_t const english = newlocale(LC_ALL_MASK, "C", nullptr);

    auto const seconds = std::chrono::system_clock::to_time_t(time);
    std::tm local{};
    tzset(); // The machine may have moved to another time zone.
    localtime_r(&seconds, &local);
    std::array<char, 128> text;
    return {text.data(), strftime_l(text.data(), text.size(), pattern, &local, english)};
}
