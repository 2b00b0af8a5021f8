#include "realm/account.h"

#include "system/crypto.h"

#include <fmt/core.h>

namespace realm {

std::string battle_tag_of(std::string_view name, std::uint32_t account_id)
{
    return fmt::format("{}#{}", name, 1000 + account_id % 9000);
}

Account account_named(std::string name)
{
    // Between 2^30 and 2^31, so below the ids of all residents.
    constexpr std::uint32_t lowest_id = 1u << 30;
    auto const digest = crypto::sha256({as_bytes(name)});
    auto const id = lowest_id + read_big_endian<std::uint32_t>(ByteView(digest).first(4)) % lowest_id;
    return {
        .id = id,
        .name = name,
        .battle_tag = battle_tag_of(name, id),
        .mail = fmt::format("{}@realm.localhost", id),
        .game_account_name = fmt::format("{}#1", id),
    };
}

} // namespace realm
