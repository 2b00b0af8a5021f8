#pragma once
#include "core/error.h"
#include "system/secret.h"

// What the replies to the client's requests must look like.

namespace wc3 {

CoreResult<> check_get_toons(ByteView body);

/// The identifiers, in the service's order. They are names more often than not. Only a list without any that is fit is
/// a failure.
CoreResult<std::vector<SecretBuffer>> read_public_channel_list(ByteView body);

/// The reply to a line or whisper holds a receipt in field 1, or nothing.
CoreResult<bool> is_receipt(ByteView body);

} // namespace wc3
