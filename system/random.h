#pragma once

#include <array>
#include <cstdint>
#include <span>

/// A source of random bytes.
class Random {
public:
    virtual ~Random() = default;

    virtual void fill(std::span<std::uint8_t>) = 0;

    template <std::size_t Count>
    std::array<std::uint8_t, Count> bytes()
    {
        std::array<std::uint8_t, Count> bytes;
        fill(bytes);
        return bytes;
    }
};

/// Cryptographically secure and thread-safe.
Random& secure_random();
