#pragma once
#include "core/wire/websocket.h"

namespace classic {

/// Obfuscates the payloads of a classic connection, the same way in both directions. Only TLS keeps them secret.
class Scrambler final : public wire::PayloadTransform {
public:
    explicit Scrambler(std::uint32_t key) : key_(key) {}

    Bytes encode(ByteView) override;
    Bytes decode(ByteView payload) override { return encode(payload); }

private:
    std::uint32_t key_;
};

/// Both sides derive the key from the upgrade's Sec-WebSocket-Key, the game's code ("S1") and the profile's salt.
CoreResult<std::uint32_t> scramble_key_from_websocket_key(std::string_view websocket_key, std::string_view program,
                                                          std::uint32_t salt);

} // namespace classic
