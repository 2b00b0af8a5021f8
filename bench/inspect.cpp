// Processor time of dissecting a full store of records from a StarCraft II session.
#include "core/inspect/inspect.h"

#include "bench/measure.h"
#include "core/inspect/testing/captured_session.h"

#include <fmt/core.h>

int main()
{
    using inspect::CaptureStore;

    // Repeats whole sessions, because their lists and documents cost far more than a chat line.
    auto const session = inspect::capture_a_session().records;
    CaptureStore store(real_clock());
    for (std::size_t index = 0; index < CaptureStore::capacity; ++index)
        store.push(*session[index % session.size()].traffic);

    std::size_t rows = 0;
    auto const records = inspect::inspected_records_since({}, store);
    auto const open_all = [&] {
        rows = 0;
        for (auto const& record : records)
            rows += inspect::opened(record).fields.size();
    };
    open_all();
    fmt::print("a session has {} records; of the store's {}, {} are shown, in {} rows\n", session.size(),
               CaptureStore::capacity, records.size(), rows);

    bench::Samples milliseconds;
    for (int round = 0; round < 21; ++round)
        milliseconds.values.push_back(1e3 * bench::processor_time(open_all));
    milliseconds.print("dissecting and dropping them", "ms");
    return bench::Verdict().at_most("ms for a full store", milliseconds.median(), 20).conclude();
}
