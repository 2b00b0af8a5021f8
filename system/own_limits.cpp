#include "system/own_limits.h"

#include "system/files.h"
#include "system/strings.h"

#include <cerrno>
#include <sys/resource.h>
#include <unistd.h>

namespace {

/// The memory that already counts towards `RLIMIT_DATA`. Sanitizers reserve terabytes before `main`, so the limit must
/// be added to this value.
Result<std::size_t> writable_memory()
{
    constexpr std::size_t data_column = 5;
    auto const table = TRY(files::read_text("/proc/self/statm"));
    auto const columns = strings::split(table, ' ');
    auto const pages =
        columns.size() > data_column ? strings::parse_integer<std::size_t>(columns[data_column]) : std::nullopt;
    if (!pages)
        return fail("the system doesn't tell how much memory this process has");
    return *pages * static_cast<std::size_t>(getpagesize());
}

Result<> set_limit(int resource, rlim_t most)
{
    rlimit limit{};
    getrlimit(resource, &limit);
    limit.rlim_cur = limit.rlim_max = std::min(most, limit.rlim_max);
    if (setrlimit(resource, &limit) != 0)
        return fail(os_error(errno));
    return {};
}

} // namespace

Result<> limit_this_process(std::size_t more_memory, std::chrono::seconds processor_time)
{
    auto const memory = TRY(writable_memory());
    TRY(set_limit(RLIMIT_CORE, 0));
    TRY(set_limit(RLIMIT_CPU, static_cast<rlim_t>(processor_time.count())));
    return set_limit(RLIMIT_DATA, memory + more_memory);
}
