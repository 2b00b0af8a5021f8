#pragma once
#include "core/games/wc3/message.h"

/// Minimal messages of the service. A channel's name is also its id.
namespace wc3::samples {

inline Message repeated(std::uint32_t field, std::initializer_list<Message> items, Message into = {})
{
    for (auto const& item : items)
        into.bytes(field, item);
    return into;
}

inline Message identity(std::uint64_t account_id)
{
    return Message().number(1, account_id).number(2, 22323).number(3, 1);
}

inline Message member(std::string_view name, std::uint64_t account_id)
{
    return Message().text(2, name).number(4, 0).number(6, account_id).bytes(7, identity(account_id));
}

inline Message presence(std::uint64_t account_id)
{
    return Message().bytes(2, identity(account_id));
}

inline Message about(std::string_view channel)
{
    return Message().text(1, channel);
}

inline Message channel(std::string_view name, std::initializer_list<Message> members)
{
    return Message().bytes(1, repeated(5, members, about(name).text(2, name)));
}

inline Message line(std::string_view channel, std::string_view text)
{
    return about(channel).bytes(2, Message().text(1, text));
}

inline Message friend_update(std::uint64_t account_id, std::string_view battle_tag, std::uint64_t online)
{
    return Message().bytes(1, Message().number(1, account_id).text(2, battle_tag).number(5, online));
}

inline Message my_clan(std::uint64_t id, std::string_view message_of_the_day)
{
    auto const clan_id = Message().text(1, "NITE").number(2, id);
    return Message().bytes(2, Message().bytes(1, clan_id).text(2, "Night Shift").text(3, message_of_the_day));
}

inline Message clan_member(std::uint64_t account_id, std::string_view name, std::uint64_t rank)
{
    return Message().bytes(1, Message().number(1, account_id).text(3, name)).number(2, rank);
}

} // namespace wc3::samples
