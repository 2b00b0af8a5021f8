#pragma once
#include "core/error.h"
#include "system/secret.h"

// Checks of the replies to the client's requests.

namespace wc3 {

CoreResult<> check_get_toons(ByteView body);

/// Returns the identifiers of the channels, most of which are names, in the service's order. Skips invalid ones, and
/// fails only if all are invalid.
CoreResult<std::vector<SecretBuffer>> read_public_channel_list(ByteView body);

/// The reply to a line or whisper holds a receipt in field 1, or nothing.
CoreResult<bool> is_receipt(ByteView body);

} // namespace wc3
