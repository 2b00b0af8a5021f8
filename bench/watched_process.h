#pragma once

#include "system/files.h"
#include "system/process.h"
#include "system/testing/results.h"

#include <ctime>

namespace bench {

/// The kernel's statistics about another process.
class WatchedProcess {
public:
    explicit WatchedProcess(Process const& process) : id_(process.id()), entry_(Path("/proc") / std::to_string(id_)) {}

    /// Processor time of all threads, including those that have ended.
    double processor_ms() const
    {
        clockid_t clock = 0;
        timespec time{};
        if (clock_getcpuclockid(id_, &clock) != 0 || clock_gettime(clock, &time) != 0)
            throw std::runtime_error("the watched process has ended");
        return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
    }

    /// Wake-ups of the main thread, which draws the window. Without a wake-up, no frame is drawn.
    double window_wake_ups() const { return wake_ups_of(entry_); }

    /// Wake-ups of all threads that are running now.
    double wake_ups() const
    {
        double all = 0;
        for (auto const& thread : std::filesystem::directory_iterator(entry_ / "task"))
            all += wake_ups_of(thread.path());
        return all;
    }

    std::ptrdiff_t threads() const { return std::distance(std::filesystem::directory_iterator(entry_ / "task"), {}); }

    /// Memory, with a proportional share of the pages that other processes use too.
    double megabytes() const { return figure_in(entry_ / "smaps_rollup", "\nPss:") / 1024; }
    /// Memory, with all shared pages in full. This figure doesn't depend on other processes.
    double resident_megabytes() const { return figure_in(entry_ / "smaps_rollup", "\nRss:") / 1024; }

private:
    /// Returns the number that follows `label`.
    static double figure_in(Path const& file, std::string_view label)
    {
        auto const text = must(files::read_text(file));
        return std::stod(text.substr(text.find(label) + label.size()));
    }

    static double wake_ups_of(Path const& thread) { return figure_in(thread / "status", "\nvoluntary_ctxt_switches:"); }

    pid_t id_;
    Path entry_;
};

} // namespace bench
