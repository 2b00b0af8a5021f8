/*
 * Claims an existing folder by an exclusive `flock` on the folder itself, without waiting; the
 * returned value keeps the descriptor open and thereby the claim.
 */
#include "system/folder_lock.h"

#include <cerrno>
#include <fcntl.h>
#include <sys/file.h>

Result<std::optional<FolderLock>> FolderLock::try_take(Path const& path)
{
    auto folder = TRY(Descriptor::adopt(open(path.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)));
    if (flock(folder.number(), LOCK_EX | LOCK_NB) == 0)
        return FolderLock(std::move(folder));
    // Another holder is an expected outcome, not an error.
    if (errno == EWOULDBLOCK)
        return std::nullopt;
    return fail(os_error(errno));
}
