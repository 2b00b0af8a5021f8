#pragma once

#include "system/bytes.h"
#include "system/path.h"
#include "system/result.h"

#include <utility>

/// The bytes of a plain file of any size, without a copy in memory.
class MappedFile {
public:
    static Result<MappedFile> open(Path const&);
    /// What the file holds now, whatever is written to it later.
    static Result<MappedFile> open_copy(Path const&);

    MappedFile(MappedFile&& other) noexcept : bytes_(std::exchange(other.bytes_, {})) {}
    ~MappedFile();

    ByteView bytes() const { return bytes_; }

private:
    explicit MappedFile(ByteView bytes) : bytes_(bytes) {}

    ByteView bytes_;
};
