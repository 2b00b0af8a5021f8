#pragma once
#include "core/games/sc2/native/records/chat.h"
#include "core/games/sc2/native/records/layouts/shared.h"
#include "core/games/sc2/native/records/outline.h"

#include <algorithm>
#include <array>

namespace sc2::layout {

enum class MemberStatusKind : std::uint8_t {
    Other,
    Party,
    TalkerNetworkId,
    TalkerInfo,
    VoiceEnabled,
    Display,
    Active,
    Sentinel
};

/// The statuses that are needed to encode a change.
inline std::vector<MemberStatusKind> statuses_of(MembershipChange const& change)
{
    std::vector<MemberStatusKind> kinds;
    if (change.toon_name)
        kinds.push_back(MemberStatusKind::Display);
    if (change.party_status)
        kinds.push_back(MemberStatusKind::Party);
    return kinds;
}

/// The schema's choice type for member statuses. It is found through the type of a join.
inline TypeId member_status_type(Walk& walk)
{
    auto const change = walk.element_type(walk.member_type(walk.record_type(), "m_changes"));
    walk.require(walk.is_choice(change), "chat membership change type is not a choice");
    auto const status = walk.element_type(walk.member_type(walk.variant_type(change, 1), "m_memberStatus"));
    walk.require(walk.is_choice(status), "chat member status type is not a choice");
    return status;
}

/// If several statuses contain the member's name or party status, the last one counts.
void member_status(auto& wire, Step step, TypeId status_type, MemberStatusKind kind, MembershipChange& change)
{
    auto const scope = wire.enter(step);
    wire.field("kind", kind, choice_selector(3));
    auto const type = wire.variant_type(status_type, static_cast<int>(kind));
    switch (kind) {
    case MemberStatusKind::Other: wire.unused_value("value", type); break;
    case MemberStatusKind::Party: wire.value("value", type, change.party_status); break;
    case MemberStatusKind::TalkerNetworkId: wire.unused("value", uint8); break;
    case MemberStatusKind::TalkerInfo:
        wire.unused_member("id", wire.first_member_type(type, "talker status wrapper is empty"), "m_id");
        wire.unused("flag", boolean);
        break;
    case MemberStatusKind::VoiceEnabled:
    case MemberStatusKind::Active: wire.unused("value", boolean); break;
    case MemberStatusKind::Display:
        toon_full_name(wire, filled(change.toon_name));
        change.display_name = change.toon_name->name;
        break;
    case MemberStatusKind::Sentinel: break;
    }
    wire.describe("MemberStatus", "variant {}", static_cast<int>(kind));
}

void membership_change_kind(auto& wire, MembershipChangeKind& kind)
{
    using enum MembershipChangeKind;
    static constexpr std::array by_selector{Leave, Join, Status};
    std::size_t selector = std::ranges::find(by_selector, kind) - by_selector.begin();
    wire.field("kind", selector, choice_selector(2));
    if (wire.require(selector < by_selector.size(), "chat membership change has an unknown choice"))
        kind = by_selector[selector];
}

void membership_change(auto& wire, TypeId status_type, MembershipChange& change)
{
    membership_change_kind(wire, change.kind);
    wire.field("member_handle", change.member_handle, uint32);
    auto statuses = statuses_of(change);
    switch (change.kind) {
    case MembershipChangeKind::Leave: wire.field("reason", filled(change.reason), uint16); break;
    case MembershipChangeKind::Join:
        wire.field("presence_id", filled(change.presence_id), uint32);
        wire.list("statuses", statuses, {.count_bits = 3, .label = ""},
                  [&](MemberStatusKind kind) { member_status(wire, here, status_type, kind, change); });
        break;
    case MembershipChangeKind::Status:
        wire.require(statuses.size() <= 1, "chat status change has more than one status");
        member_status(wire, "status", status_type, statuses.empty() ? MemberStatusKind::Sentinel : statuses.front(),
                      change);
        break;
    }
    wire.describe("MembershipChange", "{}", name_of(change.kind));
}

void membership_change_notify(auto& wire, ChatMembership& membership)
{
    static constexpr ListForm changes{.count_bits = 6, .min_count = 1, .count_label = "array length minus one"};

    wire.field("end_of_initial", membership.end_of_initial, boolean);
    wire.field("channel_index", membership.channel_index, uint3);
    wire.require(membership.channel_index <= max_channel_index, "chat membership channel index is invalid");
    auto const status_type = member_status_type(wire);
    wire.list("changes", membership.changes, changes,
              [&](MembershipChange& change) { membership_change(wire, status_type, change); });
    wire.describe("ChatMembership", "3 fields");
}

} // namespace sc2::layout
