#pragma once
#include "core/games/sc2/toon.h"

#include <cstdint>
#include <string>
#include <vector>

namespace sc2 {

struct ToonDisplay {
    std::string name;
    std::uint32_t realm = 0;

    bool operator==(ToonDisplay const&) const = default;
};

/// The account's own characters.
struct ToonList {
    std::vector<ToonDisplay> displays;

    bool operator==(ToonList const&) const = default;
};

/// The character that the user plays in this session.
struct ToonSelected {
    std::string name;
    std::uint32_t realm = 0;
    ToonHandle handle;

    bool operator==(ToonSelected const&) const = default;
};

} // namespace sc2
