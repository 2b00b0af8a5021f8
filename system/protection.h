#pragma once

#include "system/bytes.h"
#include "system/path.h"
#include "system/result.h"
#include "system/secret.h"

/// Encrypts data with a key in a file that only the current user can read.
class UserProtection {
public:
    enum class Refusal {
        NotProtected, ///< The bytes never went through `protect`: older, plain content.
        Unreadable    ///< The bytes were modified since, or the key is gone.
    };

    /// The key is created in this folder when it is first needed.
    explicit UserProtection(Path const& folder) : key_file_(folder / "protection.key") {}

    Result<Bytes> protect(ByteView plain) const;
    Result<SecretBuffer, Refusal> unprotect(ByteView stored) const;

private:
    Path key_file_;
};
