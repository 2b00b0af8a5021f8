#include "core/games/wc3/clan.h"

#include "core/games/wc3/fields.h"
#include "system/strings.h"

#include <algorithm>
#include <cassert>
#include <utility>

namespace wc3 {
namespace {

using Membership = Wc3ClanSnapshot::Member;
using Members = std::vector<Wc3ClanMember>;

/// A name may be missing, but not empty.
CoreResult<std::string> read_name(ByteView message, std::uint32_t number, std::string_view label)
{
    auto const field = proto::find_bytes_field(message, number);
    return field ? read_classic_text(*field, label) : "";
}

CoreResult<Membership> read_my_clan(ByteView body)
{
    auto const info = TRY(need_bytes(body, 2, "non-empty ReceivedMyClanOnLogin callback has no ClanInfo"));
    auto const clan_id = TRY(need_bytes(info, 1, "GetClanResponse ClanInfo has no ClanId"));
    Membership clan;
    clan.id = TRY(need_varint(clan_id, 2, "GetClanResponse ClanId has no numeric id"));
    clan.tag = TRY(read_name(clan_id, 1, "clan tag"));
    clan.name = TRY(read_name(info, 2, "clan name"));
    clan.message_of_the_day = read_optional_classic_text(info, 3);
    clan.description = read_optional_classic_text(info, 4);
    return clan;
}

CoreResult<Wc3ClanMember> read_clan_member(ByteView message)
{
    auto const member_id = TRY(need_bytes(message, 1, "ClanMember has no ClanMemberId"));
    auto const account_id = TRY(need_varint(member_id, 1, "ClanMemberId has no account id"));
    auto const name_field = TRY(need_bytes(member_id, 3, "ClanMemberId has no name"));
    auto name = TRY(read_classic_text(name_field, "clan member name"));
    auto const rank = proto::find_varint_field(message, 2).value_or(0);
    if (!std::in_range<std::uint32_t>(rank))
        return wire_fault("ClanMember rank exceeds uint32");
    return Wc3ClanMember{std::move(name), account_id, static_cast<std::uint32_t>(rank)};
}

CoreResult<Members> read_clan_members(ByteView reply, std::uint64_t clan_id)
{
    if (auto const named = proto::find_bytes_field(reply, 1))
        if (TRY(need_varint(*named, 2, "GetClanMembers ClanId has no numeric id")) != clan_id)
            return wire_fault("GetClanMembers returned a roster for a different clan");

    Members members;
    auto outcome =
        for_each_item(reply, 2, "GetClanMembers member is not a message", [&](ByteView item) -> CoreResult<> {
            if (members.size() < Clan::most_members)
                members.push_back(TRY(read_clan_member(item)));
            return {};
        });
    if (members.empty()) {
        TRY(std::move(outcome));
        return wire_fault(fmt::format("GetClanMembers returned an empty roster for active clan {}", clan_id));
    }

    std::ranges::stable_sort(members, {}, &Wc3ClanMember::account_id);
    members.erase(std::ranges::unique(members, {}, &Wc3ClanMember::account_id).begin(), members.end());
    return members;
}

} // namespace

void Clan::on_my_clan(ByteView body)
{
    if (body.empty()) {
        if (!std::holds_alternative<Wc3ClanSnapshot::None>(known_.state) || known_.failure)
            enter(Wc3ClanSnapshot::None{});
        return;
    }
    auto told = read_my_clan(body);
    if (!told)
        return record_failure(told.error());

    auto* const current = membership();
    if (!current || current->id != told->id)
        enter(*std::move(told));
    else if (std::exchange(*current, *told) != *told)
        ++revision_;
}

Message Clan::ask_for_members()
{
    assert(reload_requested_);
    reload_requested_ = false;
    return Message().bytes(1, Message().number(2, membership()->id));
}

void Clan::on_members(CoreResult<ByteView> const& reply)
{
    auto members = reply.and_then([&](ByteView body) { return read_clan_members(body, membership()->id); });
    if (!members)
        return record_failure(members.error());
    if (*members == known_.members && !known_.failure)
        return;
    known_.members = *std::move(members);
    known_.failure.reset();
    ++revision_;
}

void Clan::enter(Wc3ClanSnapshot::State state)
{
    known_ = {.state = std::move(state)};
    on_roster_changed();
    ++revision_;
}

void Clan::record_failure(CoreError const& error)
{
    auto const text = error.to_string();
    if (std::exchange(known_.failure, text) != text)
        ++revision_;
}

std::string debug_text(Wc3ClanSnapshot::State const& state)
{
    auto const* const clan = std::get_if<Membership>(&state);
    if (!clan)
        return std::holds_alternative<Wc3ClanSnapshot::None>(state) ? "None" : "Pending";
    return fmt::format("Member(ClanInfo {{ id: {}, tag: {}, name: {}, motd: {}, description: {} }})", clan->id,
                       strings::quoted(clan->tag), strings::quoted(clan->name),
                       strings::quoted(clan->message_of_the_day), strings::quoted(clan->description));
}

} // namespace wc3
