#pragma once
#include "core/bgs/json/records.h"
#include "core/error.h"

#include <span>

/// What the JSON-RPC sessions require of the records they have read.
namespace bgs::json {

struct GameAccountRef {
    std::uint64_t id = 0;
    std::uint32_t title_id = 0;
    std::uint32_t region = 0;

    bool operator==(GameAccountRef const&) const = default;
};

/// Fails at the first handle that lacks a part.
CoreResult<std::vector<GameAccountRef>> complete_game_accounts(std::span<GameAccountHandle const>);

} // namespace bgs::json
