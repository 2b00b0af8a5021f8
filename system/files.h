#pragma once

#include "system/bytes.h"
#include "system/path.h"
#include "system/result.h"
#include "system/secret.h"

namespace files {

/// Reads the whole file. For a missing file, the error's `is_not_found()` is true.
Result<Bytes> read(Path const&);
Result<std::string> read_text(Path const&);
Result<SecretBuffer> read_secret(Path const&);

enum class Access { Everyone, OwnerOnly };

/// Writes a temporary file, flushes it and renames it over the target, so a crash leaves the old content or the new.
/// Creates a missing folder.
Result<> replace(Path const&, ByteView, Access = Access::Everyone);

enum class WriteStep { MakeFolder, Create, Write, Replace };

struct WriteFailure : Error {
    WriteStep step = WriteStep::Write;
};

/// `replace` with an error that names the failed step.
Result<void, WriteFailure> replace_in_steps(Path const&, ByteView, Access);
/// Creates the folder of `file`, which is the first step of `replace`.
Result<void, WriteFailure> make_folder_for(Path const& file);

/// Like `replace`, but keeps an existing file, even one that another thread creates at the same time.
Result<> create_once(Path const&, ByteView, Access);

/// Appends in one write. Creates a missing file.
Result<> append(Path const&, ByteView);

/// Succeeds if the file doesn't exist.
Result<> remove(Path const&);
/// Removes a folder with all its content. Succeeds if the folder doesn't exist.
Result<> remove_folder(Path const&);
/// A new name in the target's folder, for a file that will be renamed over the target once it is complete.
Path temporary_beside(Path const& target);
/// Removes the temporary files that killed processes have left in the folder and its direct subfolders.
void sweep_temporaries(Path const& folder);

Result<> rename(Path const& from, Path const& to);
bool exists(Path const&);

} // namespace files
