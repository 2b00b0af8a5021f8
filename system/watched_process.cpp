/*
 * Follows a process through a pidfd, which find opens and wait_for_end waits on, since it becomes
 * readable when the process ends.
 */
#include "system/watched_process.h"

#include <sys/syscall.h>
#include <unistd.h>

std::uint32_t own_process_id()
{
    return static_cast<std::uint32_t>(getpid());
}

Result<WatchedProcess> WatchedProcess::find(std::uint32_t id)
{
    auto handle = TRY(Descriptor::adopt(static_cast<int>(syscall(SYS_pidfd_open, id, 0))));
    // An unreadable link doesn't make find fail.
    std::error_code ignored;
    return WatchedProcess(std::move(handle), read_symlink(Path("/proc") / std::to_string(id) / "exe", ignored));
}

Result<> WatchedProcess::wait_for_end(Duration timeout) const
{
    return wait_until(handle_, Readiness::Readable, Deadline(timeout));
}
