#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

/// Shared by all measurements. Figures must not depend on the machine's speed and load, so they are ratios, counts or
/// processor times, and a comparison alternates between its two sides within one run.
namespace bench {

/// Processor time so far, in seconds.
double thread_seconds();
double process_seconds();

/// Reads an entry of /proc/self/status: "VmRSS:" is the process's current memory, "VmHWM:" its peak.
double mebibytes(std::string_view entry);

/// The processor time that the calling thread spends on `work`, in seconds.
double processor_time(std::function<void()> const& work);

/// The values of one figure, one per round.
struct Samples {
    std::vector<double> values;

    double median() const;
    /// Prints "name: median unit (least to most)".
    void print(std::string_view name, std::string_view unit = "") const;
};

/// Does one round and returns its cost.
using Side = std::function<double()>;

struct Comparison {
    Samples ours;
    Samples baseline;
    Samples ratio; ///< Our cost divided by the baseline's, for each round.
};

/// Runs each side once to warm up, then alternates between them.
Comparison compare(Side const& ours, Side const& baseline, int rounds = 7);

/// Collects figures with their goals: `return Verdict().at_most("cost", ratio, 1.1).conclude();`
class Verdict {
public:
    Verdict& at_most(std::string_view name, double figure, double goal);
    Verdict& at_least(std::string_view name, double figure, double goal);

    /// Prints all figures on one line, and returns the exit status: 0 only if every goal is met.
    int conclude() const;

private:
    Verdict& add(std::string_view name, double figure, std::string_view relation, double goal, bool holds);

    std::vector<std::string> figures_;
    bool all_hold_ = true;
};

/// Keeps the optimiser from dropping the work that made `value`.
template <class T>
void keep(T const& value)
{
    asm volatile("" : : "g"(&value) : "memory");
}

} // namespace bench
