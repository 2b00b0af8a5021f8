#pragma once

#include "core/error.h"
#include "system/secret.h"

/// Wraps a secret that a peer sent. Fails if it is empty.
inline CoreResult<SecretBytes> make_secret(ByteView bytes)
{
    auto secret = SecretBytes::copy_of(bytes);
    if (!secret)
        return fail(CoreError::BgsWire, "secret byte string cannot be empty");
    return *std::move(secret);
}
