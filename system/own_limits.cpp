#include "system/own_limits.h"

#include "system/files.h"
#include "system/strings.h"

#include <cerrno>
#include <seccomp.h>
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

Result<> confine_this_process()
{
    // Forbidden calls only return an error, since GdkPixbuf tries to open files that it doesn't need.
    std::unique_ptr<void, decltype(&seccomp_release)> const filter(seccomp_init(SCMP_ACT_ERRNO(EPERM)),
                                                                   seccomp_release);
    seccomp_attr_set(filter.get(), SCMP_FLTATR_CTL_TSYNC, 1); // Libraries may have started threads.
    // Only the address sanitizer needs `sigaltstack`.
    for (auto const call :
         {SCMP_SYS(brk), SCMP_SYS(mmap), SCMP_SYS(mremap), SCMP_SYS(munmap), SCMP_SYS(madvise), SCMP_SYS(futex),
          SCMP_SYS(rt_sigprocmask), SCMP_SYS(sigaltstack), SCMP_SYS(write), SCMP_SYS(exit_group)})
        seccomp_rule_add(filter.get(), SCMP_ACT_ALLOW, call, 0);
    if (seccomp_load(filter.get()) != 0)
        return fail("the system can't confine this process");
    return {};
}
