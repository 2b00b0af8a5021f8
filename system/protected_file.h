#pragma once

#include "system/path.h"
#include "system/result.h"
#include "system/secret.h"

/// A small file that holds one secret, encrypted by `UserProtection`.
namespace protected_file {

/// An upper bound for the bytes that encryption adds to a secret.
constexpr std::size_t overhead = 1024;

struct Failure {
    /// "inspect", "read", "create directory", "create", "write" or "replace".
    std::string_view operation;
    std::string text;
};

struct Shape {
    bool is_regular = false;
    std::uintmax_t size = 0;
};

/// Doesn't follow links. Returns nothing for a missing file.
Result<std::optional<Shape>, Failure> inspect(Path const&);

/// Also reads the unencrypted files of older versions. Returns nothing if decryption fails, say because the key is
/// gone: an error would recur at every start, and the secret can be obtained again.
Result<std::optional<SecretBuffer>, Failure> read(Path const&);

/// After a failure, the file has its old content.
Result<void, Failure> replace(Path const&, ByteView secret);

} // namespace protected_file
