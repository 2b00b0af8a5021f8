#pragma once

#include "core/error.h"
#include "system/secret.h"

/// A secret out of bytes that a peer sent, which may have been none.
inline CoreResult<SecretBytes> make_secret(ByteView bytes)
{
    auto secret = SecretBytes::copy_of(bytes);
    if (!secret)
        return fail(CoreError::BgsWire, "secret byte string cannot be empty");
    return *std::move(secret);
}
