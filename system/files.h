#pragma once

#include "system/bytes.h"
#include "system/path.h"
#include "system/result.h"
#include "system/secret.h"

namespace files {

/// The whole file. A missing one is an error that `is_not_found()`.
Result<Bytes> read(Path const&);
Result<std::string> read_text(Path const&);
Result<SecretBuffer> read_secret(Path const&);

enum class Access { Everyone, OwnerOnly };

/// Writes beside the target, flushes, and moves the new file over it: a crash leaves the old content or the new.
/// Makes the folder if it is missing.
Result<> replace(Path const&, ByteView, Access = Access::Everyone);

enum class WriteStep { MakeFolder, Create, Write, Replace };

struct WriteFailure : Error {
    WriteStep step = WriteStep::Write;
};

/// `replace`, for a caller that tells which step failed, and its first step alone.
Result<void, WriteFailure> replace_in_steps(Path const&, ByteView, Access);
Result<void, WriteFailure> make_folder_for(Path const& file);

/// Like `replace`, but a file that is there already, or that another thread makes meanwhile, stays as it is.
Result<> create_once(Path const&, ByteView, Access);

/// Adds to the end in one write, and makes the file if it is missing.
Result<> append(Path const&, ByteView);

/// Succeeds as well when there is no such file.
Result<> remove(Path const&);
/// The same for a folder and all that is in it.
Result<> remove_folder(Path const&);
/// A new name in the target's folder, for a file that will be moved over the target once it is whole.
Path temporary_beside(Path const& target);
/// Removes what the writes of processes that were killed have left in the folder and those directly below it.
void sweep_temporaries(Path const& folder);

Result<> rename(Path const& from, Path const& to);
bool exists(Path const&);

} // namespace files
