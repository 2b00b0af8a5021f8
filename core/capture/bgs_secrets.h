#pragma once
#include "core/capture/captured.h"

namespace inspect {

/// What stands in a captured record for each byte of a secret.
constexpr std::uint8_t secret_filler = '*';

/// Overwrites the credentials and keys in the body of an RPC message; keys, lengths and all else stay in place.
/// Of a message whose procedure is unknown, every length-delimited value goes.
void blank_bgs_secrets(BgsCapture&, std::size_t body_length);

/// Overwrites some bytes behind those that are blanked already.
void blank(BgsCapture&, ByteRange);

} // namespace inspect
