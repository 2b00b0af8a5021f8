#pragma once
#include "core/classic/methods.h"
#include "core/error.h"
#include "product/product.h"
#include "system/service_profile.h"

#include <optional>

namespace classic {

/// "Mc64", read as a big-endian number.
constexpr std::uint32_t platform_code = 0x4D633634;

/// The two generations of the service. Their few differences are noted where they matter.
enum class Dialect {
    Aurora, ///< JSON-RPC 1.30
    Bgs,    ///< JSON-RPC 3.19
};

/// The values that a game uses in its JSON-RPC sign-in and on the classic channel. Each game has one constant.
struct ClassicGame {
    ProductKind product;
    Dialect dialect;
    /// The game's name in errors.
    std::string_view name;
    /// Stands before the texts of `wire_error`.
    std::string_view error_prefix;

    ServiceField host;
    ServiceField sub_protocol;
    std::uint32_t title_id = 0;
    std::uint32_t application_version = 0;
    std::string_view client_version;
    /// Absent when the game has no use for the key.
    std::optional<std::size_t> session_key_size;

    /// Appended to the path of the address to which the game is handed off.
    std::string_view path_suffix;
    /// Absent if any size is valid.
    std::optional<std::size_t> ticket_size;
    /// For the names of this game's methods in traces.
    std::span<NamedMethod const> own_methods;

    CoreError wire_error(std::string_view text, Error const& cause = {}) const
    {
        return {CoreError::ClassicWire, std::string(error_prefix).append(text), cause};
    }
};

} // namespace classic
