#pragma once

#include <array>
#include <cstdint>
#include <span>

/// Where chance comes from.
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

/// Fit for keys. Any thread may use it.
Random& secure_random();
