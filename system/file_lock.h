#pragma once

#include "system/descriptor.h"
#include "system/path.h"

#include <optional>

/// An exclusive lock among all processes, released by the destructor or when the process ends.
class FileLock {
public:
    /// Both functions lock a folder or a file. A missing file is created.
    static Result<FileLock> wait_for(Path const&);
    static Result<std::optional<FileLock>> take_if_free(Path const&);

private:
    explicit FileLock(Descriptor file) : file_(std::move(file)) {}
    static Result<FileLock> take(Path const&, int manner);

    Descriptor file_;
};
