#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <string_view>

/// The three games.
enum class ProductKind : std::uint8_t { StarCraft2, Remastered, Warcraft3 };

inline constexpr std::array all_products{ProductKind::StarCraft2, ProductKind::Remastered, ProductKind::Warcraft3};

/// One value for each game, at the game's `index_of`.
template <class T>
using PerProduct = std::array<T, all_products.size()>;

constexpr std::size_t index_of(ProductKind product)
{
    return static_cast<std::size_t>(product);
}

/// What the service, file names and preference keys call the game.
constexpr std::string_view program_code(ProductKind product)
{
    constexpr PerProduct<std::string_view> codes{"S2", "S1", "W3"};
    return codes[index_of(product)];
}

constexpr std::string_view display_name(ProductKind product)
{
    constexpr PerProduct<std::string_view> names{"StarCraft II", "StarCraft: Remastered", "Warcraft III: Reforged"};
    return names[index_of(product)];
}
