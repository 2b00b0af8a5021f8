/*
 * Converts bytes to hex text and back; malformed text gives no result rather than the bytes read
 * so far.
 */
#include "system/bytes.h"

#include "system/strings.h"

std::string to_hex(ByteView bytes)
{
    constexpr std::string_view digits = "0123456789abcdef";
    std::string text;
    text.reserve(bytes.size() * 2);
    for (auto const byte : bytes) {
        text += digits[byte >> 4];
        text += digits[byte & 15];
    }
    return text;
}

std::optional<Bytes> from_hex(std::string_view text)
{
    Bytes bytes;
    while (!text.empty()) {
        if (text.front() == ' ') {
            text.remove_prefix(1);
            continue;
        }
        auto const byte = strings::parse_integer<std::uint8_t>(text.substr(0, 2), 16);
        // A lone last digit is refused whatever it parses to, so "0a f" gives nothing while "0a
        // ff" gives two bytes.
        if (text.size() < 2 || !byte)
            return std::nullopt;
        bytes.push_back(*byte);
        text.remove_prefix(2);
    }
    return bytes;
}
