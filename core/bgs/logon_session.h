/*
 * What is kept of a `LogonResult` once its error code is zero and its session key is known to be
 * non-empty.
 */
#pragma once
#include "core/bgs/entity_id.h"

namespace bgs {

struct LogonSession {
    std::optional<EntityId> account_id;
    std::vector<EntityId> game_account_id;
    std::vector<std::uint32_t> available_region;
    SecretBytes session_key;
    std::optional<std::string> battle_tag;
    std::optional<std::uint32_t> connected_region;
    bool restricted_mode = false;
};

} // namespace bgs
