#pragma once

#include "system/path.h"
#include "system/result.h"
#include "system/secret.h"

/// A small file that holds one secret under the user's protection.
namespace protected_file {

/// More than protection adds to the size of a secret.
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

/// Follows no link. Nothing where there is no such file.
Result<std::optional<Shape>, Failure> inspect(Path const&);

/// A file from before there was protection is taken as it is. One that can no longer be opened, say since the key is
/// gone, gives nothing: an error would come again at every start, and the secret can be had anew.
Result<std::optional<SecretBuffer>, Failure> read(Path const&);

/// A failure leaves the former content.
Result<void, Failure> replace(Path const&, ByteView secret);

} // namespace protected_file
