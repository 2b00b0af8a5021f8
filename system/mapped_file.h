#pragma once

#include "system/bytes.h"
#include "system/path.h"
#include "system/result.h"

#include <utility>

/// A read-only memory mapping of a regular file.
class MappedFile {
public:
    static Result<MappedFile> open(Path const&);
    /// Maps a private copy of the file, which later writes to the file don't change.
    static Result<MappedFile> open_copy(Path const&);

    MappedFile(MappedFile&& other) noexcept : bytes_(std::exchange(other.bytes_, {})) {}
    ~MappedFile();

    ByteView bytes() const { return bytes_; }

private:
    explicit MappedFile(ByteView bytes) : bytes_(bytes) {}

    ByteView bytes_;
};
