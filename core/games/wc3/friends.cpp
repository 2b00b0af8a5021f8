#include "core/games/wc3/friends.h"

#include "core/games/wc3/fields.h"

#include <utility>

namespace wc3 {
namespace {

enum FriendRole { Present, Removed };

} // namespace

std::vector<Wc3Friend> Friends::list() const
{
    std::vector<Wc3Friend> friends;
    for (auto const& [account_id, entry] : by_account_)
        friends.push_back(entry);
    return friends;
}

CoreResult<> Friends::on_batch_updated(ByteView body)
{
    bool changed = false;
    auto outcome = for_each_item(body, 1, "BatchFriendUpdated contains a non-message update", [&](ByteView update) {
        return apply(update).map([&](bool has_changed) { changed |= has_changed; });
    });
    revision_ += changed;
    return outcome;
}

CoreResult<bool> Friends::apply(ByteView update)
{
    auto const info = TRY(need_bytes(update, 1, "friend update has no FriendInfo"));
    Wc3Friend told{.account_id = proto::find_varint_field(info, 1).value_or(0)};
    if (told.account_id == 0)
        return wire_fault("FriendInfo has no account id");

    auto const role = proto::find_varint_field(update, 2).value_or(Present);
    if (role == Removed)
        return by_account_.erase(told.account_id) > 0;
    if (role != Present)
        return wire_fault("friend update has an unknown FriendRole");

    auto const battle_tag = TRY(need_bytes(info, 2, "FriendInfo has no BattleTag"));
    told.battle_tag = TRY(read_classic_text(battle_tag, "friend BattleTag"));
    told.offline = !TRY(read_online_flag(info, 5));
    auto& known = by_account_[told.account_id];
    return std::exchange(known, told) != told;
}

} // namespace wc3
