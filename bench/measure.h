#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

/// What all measurements share. Machines differ and are noisy, so a figure is a ratio, a count or processor time,
/// and the sides of a comparison take turns within one run.
namespace bench {

/// Processor time so far, in seconds.
double thread_seconds();
double process_seconds();

/// "VmRSS:" is what the process has in memory now, "VmHWM:" the most it ever had.
double mebibytes(std::string_view entry);

/// The processor time that the calling thread spends on `work`, in seconds.
double processor_time(std::function<void()> const& work);

/// The rounds of one figure.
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
    Samples ratio; ///< Ours by the baseline's, round by round.
};

/// Warms both sides up, then runs them in turn.
Comparison compare(Side const& ours, Side const& baseline, int rounds = 7);

/// Gathers figures with their goals: `return Verdict().at_most("cost", ratio, 1.1).conclude();`
class Verdict {
public:
    Verdict& at_most(std::string_view name, double figure, double goal);
    Verdict& at_least(std::string_view name, double figure, double goal);

    /// Prints them all as the last line, and returns the exit status: 0 only if every goal holds.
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
