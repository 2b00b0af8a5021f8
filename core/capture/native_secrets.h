#pragma once
#include "core/capture/captured.h"

#include <span>
#include <string_view>

namespace sc2 {
class NativeProtocol;
}

namespace inspect {

/// Overwrites the challenges, proofs and tokens in a record of the native sign-in; all else stays in place.
/// Of such a record that the schema can't read, only the routing header is left.
void blank_native_secrets(sc2::NativeProtocol const&, Direction, sc2::RoutingHeader, std::span<std::uint8_t> record);

/// Whether a traced field is one of these.
bool is_native_secret(sc2::RoutingHeader, std::string_view path, std::string_view type_label);

} // namespace inspect
