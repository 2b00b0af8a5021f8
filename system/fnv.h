#pragma once

#include <cstdint>
#include <string_view>

/// The 32-bit FNV-1a hash of a name, the same on every machine. Anybody can construct names that collide.
constexpr std::uint32_t fnv1a(std::string_view text)
{
    std::uint32_t hash = 2166136261U;
    for (auto const c : text)
        hash = (hash ^ static_cast<std::uint8_t>(c)) * 16777619U;
    return hash;
}
