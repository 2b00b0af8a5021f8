#pragma once
#include "core/capture/captured.h"

namespace inspect {

/// Replaces each byte of a secret in a captured record.
constexpr std::uint8_t secret_filler = '*';

/// Overwrites the secrets in the body of an RPC message. Field numbers, lengths and all other values stay. If the
/// procedure is unknown, every length-delimited value is overwritten.
void blank_bgs_secrets(BgsCapture&, std::size_t body_length);

/// Overwrites a range of bytes. It must lie behind all earlier ones.
void blank(BgsCapture&, ByteRange);

} // namespace inspect
