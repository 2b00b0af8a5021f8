#pragma once
#include "core/capture/captured.h"

#include <span>
#include <string_view>

namespace sc2 {
class NativeProtocol;
}

namespace inspect {

/// Overwrites the challenges, proofs and tokens in a record of the native sign-in. If the schema can't read the record,
/// everything after the routing header is overwritten.
void blank_native_secrets(sc2::NativeProtocol const&, Direction, sc2::RoutingHeader, std::span<std::uint8_t> record);

/// Whether a traced field holds a secret.
bool is_native_secret(sc2::RoutingHeader, std::string_view path, std::string_view type_label);

} // namespace inspect
