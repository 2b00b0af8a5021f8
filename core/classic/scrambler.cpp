#include "core/classic/scrambler.h"

#include "system/crypto.h"

namespace classic {
namespace {

constexpr std::size_t nonce_size = 16;
constexpr std::size_t word_size = 4;

/// Returns a byte of the nonce, shifted to its position in a 32-bit word. A byte of 0x80 or more is sign-extended,
/// which sets all higher bits.
std::uint32_t placed(ByteView nonce, std::size_t index)
{
    return static_cast<std::uint32_t>(static_cast<std::int8_t>(nonce[index])) << 8 * (index % word_size);
}

} // namespace

// Assumed: the service's own algorithm is not known. If it becomes known, only this function changes.
Bytes Scrambler::encode(ByteView payload)
{
    auto scrambled = to_bytes(payload);
    auto state = key_;
    for (auto& byte : scrambled) {
        state = state * 1664525 + 1013904223;
        byte ^= static_cast<std::uint8_t>(state >> 24);
    }
    return scrambled;
}

CoreResult<std::uint32_t> scramble_key_from_websocket_key(std::string_view websocket_key, std::string_view program,
                                                          std::uint32_t salt)
{
    auto const nonce = crypto::base64_decode(websocket_key);
    if (!nonce)
        return fail(CoreError::Transport, "Sec-WebSocket-Key is not valid base64");
    if (nonce->size() != nonce_size)
        return fail(CoreError::Transport, "Sec-WebSocket-Key decoded to {} bytes; expected {}", nonce->size(),
                    nonce_size);

    auto key = read_big_endian<std::uint32_t>(as_bytes(program)) << 7 ^ salt;
    for (std::size_t i = 0; i < word_size; ++i)
        key |= placed(*nonce, i);
    for (std::size_t i = word_size; i < nonce_size; ++i)
        key ^= placed(*nonce, i);
    return key;
}

} // namespace classic
