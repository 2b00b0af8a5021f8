/*
 * Moves data between text, byte buffers and numbers. The two view functions copy nothing, so their
 * results are valid only while the caller's memory is, whereas to_bytes and the append functions
 * copy. Appending also works on vectors with an allocator other than the default, such as buffers
 * that wipe themselves.
 */
#pragma once

#include <concepts>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

using Bytes = std::vector<std::uint8_t>;
using ByteView = std::span<std::uint8_t const>;

inline ByteView as_bytes(std::string_view text)
{
    return {reinterpret_cast<std::uint8_t const*>(text.data()), text.size()};
}

inline std::string_view as_text(ByteView bytes)
{
    return {reinterpret_cast<char const*>(bytes.data()), bytes.size()};
}

inline Bytes to_bytes(ByteView bytes)
{
    return {bytes.begin(), bytes.end()};
}

inline Bytes to_bytes(std::string_view text)
{
    return to_bytes(as_bytes(text));
}

template <class Allocator>
void append(std::vector<std::uint8_t, Allocator>& to, ByteView bytes)
{
    // The view must not point into the same vector, since growing it would invalidate the source.
    to.insert(to.end(), bytes.begin(), bytes.end());
}

/// The number that all of `bytes` encode, most significant byte first.
template <std::unsigned_integral T>
constexpr T read_big_endian(ByteView bytes)
{
    // No bytes read as 0, and surplus leading bytes are shifted out: 01 02 03 read as 16 bits
    // gives 0x0203.
    T value = 0;
    for (auto const byte : bytes)
        value = static_cast<T>(value << 8 | byte);
    return value;
}

/// The number that all of `bytes` encode, least significant byte first.
template <std::unsigned_integral T>
constexpr T read_little_endian(ByteView bytes)
{
    T value = 0;
    for (auto i = bytes.size(); i-- > 0;)
        value = static_cast<T>(value << 8 | bytes[i]);
    return value;
}

template <std::unsigned_integral T, class Allocator>
void append_big_endian(std::vector<std::uint8_t, Allocator>& to, T value)
{
    // The highest byte goes first: a 16-bit 0x0102 is shifted by 8, then by 0, giving 01 02.
    for (auto i = sizeof value; i-- > 0;)
        to.push_back(static_cast<std::uint8_t>(value >> 8 * i));
}

template <std::unsigned_integral T, class Allocator>
void append_little_endian(std::vector<std::uint8_t, Allocator>& to, T value)
{
    for (std::size_t i = 0; i < sizeof value; ++i)
        to.push_back(static_cast<std::uint8_t>(value >> 8 * i));
}

/// Two lower-case digits per byte.
std::string to_hex(ByteView);

/// Digits of either case; blanks between bytes are skipped.
std::optional<Bytes> from_hex(std::string_view);
