/*
 * Reads processor clocks and memory figures from the system, and turns repeated measurements into
 * medians, ratios and a pass or fail. A cost is the difference between two readings of the calling
 * thread's clock, so time spent waiting is left out. compare() collects such costs round by round,
 * and callers hand the medians to a Verdict. That keeps one text for each figure and a single
 * flag, from which conclude() makes the printed line and the exit status.
 */
#include "bench/measure.h"

#include "system/strings.h"

#include <fmt/core.h>

#include <algorithm>
#include <ctime>
#include <fstream>
#include <limits>

namespace bench {
namespace {

double seconds_of(clockid_t clock)
{
    timespec time{};
    clock_gettime(clock, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
}

} // namespace

double thread_seconds()
{
    return seconds_of(CLOCK_THREAD_CPUTIME_ID);
}

double process_seconds()
{
    return seconds_of(CLOCK_PROCESS_CPUTIME_ID);
}

double mebibytes(std::string_view entry)
{
    std::ifstream status("/proc/self/status");
    for (std::string word; status >> word && word != entry;) {
    }
    // Stays NaN if the entry isn't found, because the stream has then failed and reads nothing
    // more. NaN fails every goal, since its comparisons are false.
    double kibibytes = std::numeric_limits<double>::quiet_NaN();
    status >> kibibytes;
    return kibibytes / 1024;
}

double processor_time(std::function<void()> const& work)
{
    auto const start = thread_seconds();
    work();
    return thread_seconds() - start;
}

double Samples::median() const
{
    auto sorted = values;
    std::ranges::sort(sorted);
    // Both indices are the same for an odd count (1 and 1 of three values) and the middle pair for
    // an even one (1 and 2 of four). Without values, the first index is far out of range and at()
    // throws.
    return (sorted.at((sorted.size() - 1) / 2) + sorted.at(sorted.size() / 2)) / 2;
}

void Samples::print(std::string_view name, std::string_view unit) const
{
    auto const [least, most] = std::ranges::minmax(values);
    fmt::print("{}: {:.4g}{}{} ({:.4g} to {:.4g})\n", name, median(), unit.empty() ? "" : " ", unit, least, most);
}

Comparison compare(Side const& ours, Side const& baseline, int rounds)
{
    ours();
    baseline();

    Comparison comparison;
    for (int round = 0; round < rounds; ++round) {
        auto const our_cost = comparison.ours.values.emplace_back(ours());
        auto const baseline_cost = comparison.baseline.values.emplace_back(baseline());
        // Dividing within a round cancels load that slows both sides: costs of 4 and 2, or 8 and 4
        // in a busy round, both give 2.
        comparison.ratio.values.push_back(our_cost / baseline_cost);
    }
    return comparison;
}

Verdict& Verdict::at_most(std::string_view name, double figure, double goal)
{
    return add(name, figure, "at most", goal, figure <= goal);
}

Verdict& Verdict::at_least(std::string_view name, double figure, double goal)
{
    return add(name, figure, "at least", goal, figure >= goal);
}

Verdict& Verdict::add(std::string_view name, double figure, std::string_view relation, double goal, bool holds)
{
    figures_.push_back(
        fmt::format("{} {:.4g} (goal: {} {:g}{})", name, figure, relation, goal, holds ? "" : ", MISSED"));
    // Once a goal is missed, the flag stays false whatever is added later.
    all_hold_ = all_hold_ && holds;
    return *this;
}

int Verdict::conclude() const
{
    fmt::print("{}\n", strings::join(figures_, "; "));
    return all_hold_ ? 0 : 1;
}

} // namespace bench
