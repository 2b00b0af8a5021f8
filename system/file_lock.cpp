/*
 * Opens a file or folder and takes an exclusive `flock` on it, waiting or not as the caller chose.
 * The descriptor moves into the returned lock, since closing it releases the claim.
 */
#include "system/file_lock.h"

#include "system/files.h"

#include <cerrno>
#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

Result<FileLock> FileLock::wait_for(Path const& path)
{
    return take(path, LOCK_EX);
}

Result<std::optional<FileLock>> FileLock::take_if_free(Path const& path)
{
    auto lock = take(path, LOCK_EX | LOCK_NB);
    // Contention becomes an empty result, while other errors still reach the caller.
    if (!lock && lock.error().code == EWOULDBLOCK)
        return std::nullopt;
    return TRY(std::move(lock));
}

Result<FileLock> FileLock::take(Path const& path, int manner)
{
    TRY(files::make_folder_for(path));
    // Opening an existing folder with `O_CREAT` fails, so the flag is added just for a missing
    // path.
    auto const missing = files::exists(path) ? 0 : O_CREAT;
    auto file = TRY(Descriptor::adopt(open(path.c_str(), O_RDONLY | O_CLOEXEC | missing, 0600)));
    // A signal can interrupt the wait, which then starts again.
    if (TEMP_FAILURE_RETRY(flock(file.number(), manner)) != 0)
        return fail(os_error(errno));
    return FileLock(std::move(file));
}
