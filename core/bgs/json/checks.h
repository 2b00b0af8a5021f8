#pragma once
#include "core/bgs/json/records.h"
#include "core/error.h"

#include <span>

/// Checks that the JSON-RPC sessions make on the records they read.
namespace bgs::json {

struct GameAccountRef {
    std::uint64_t id = 0;
    std::uint32_t title_id = 0;
    std::uint32_t region = 0;

    bool operator==(GameAccountRef const&) const = default;
};

/// Fails at the first handle that lacks a field.
CoreResult<std::vector<GameAccountRef>> complete_game_accounts(std::span<GameAccountHandle const>);

} // namespace bgs::json
