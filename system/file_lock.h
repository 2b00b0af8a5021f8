#pragma once

#include "system/descriptor.h"
#include "system/path.h"

#include <optional>

/// Held by one owner at a time, among all processes, until it is dropped or its process ends.
class FileLock {
public:
    /// Each takes a folder or a file. A file that is missing is made.
    static Result<FileLock> wait_for(Path const&);
    static Result<std::optional<FileLock>> take_if_free(Path const&);

private:
    explicit FileLock(Descriptor file) : file_(std::move(file)) {}
    static Result<FileLock> take(Path const&, int manner);

    Descriptor file_;
};
