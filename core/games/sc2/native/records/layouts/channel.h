/*
 * Reads the results of joining a chat channel, invitations and lists of channels, and provides the
 * channel configuration that conference descriptions also use. Values read early decide what
 * follows: the success flag of a join selects either the member's data or a failure reason, and
 * presence flags and selectors decide which parts of a channel name exist. Parts that aren't kept
 * are still read or skipped, because the position of later fields depends on them.
 */
#pragma once
#include "core/games/sc2/native/records/chat.h"
#include "core/games/sc2/native/records/conference.h"
#include "core/games/sc2/native/records/layouts/shared.h"

namespace sc2::layout {

// The numbers are the selectors on the wire. Two bits can also carry 1, which has no enumerator,
// so a reader must choose what to do with it: `joined_channel_name` reads it like `Owned`, and
// `conference_description` refuses it.
enum class ChannelNameKind : std::uint8_t { Literal = 0, Public = 2, Owned = 3 };

constexpr NumberForm channel_namespace{29, "uint29"};
constexpr NumberForm channel_name_kind = choice_selector(2);

/// The two lists of 32-bit words in a channel's configuration.
struct ChannelConfigLists {
    ListForm programs;
    ListForm realms;
};

// Keeps two numbers and passes over the rest. The caller supplies the list limits, since a join
// and a conference description accept different counts.
void channel_config(auto& wire, ChannelConfigLists const& lists, std::uint16_t& max_members,
                    std::uint32_t& target_proportion_bits)
{
    // The length of a list varies, so its count must be read even though the words are dropped: a
    // count of 3 skips 3 * 32 = 96 bits.
    auto const skip_words = [&](ListForm const& form) {
        for (auto left = wire.count(0, form); left > 0; --left)
            wire.skip({32});
    };
    wire.skip({8});
    wire.field(max_members, uint16);
    skip_words(lists.programs);
    wire.field(target_proportion_bits, uint32);
    skip_words(lists.realms);
    wire.skip({32});
}

void joined_channel_config(auto& wire)
{
    // Three count bits reach 7, but a join accepts at most 4 words in either list.
    static constexpr ChannelConfigLists lists{
        .programs = {3, 4, "channel config has too many programs"},
        .realms = {3, 4, "channel config has too many realms"},
    };
    auto const scope = wire.enter("channel_config");
    auto const present = wire.choose("present", false, optional_flag);
    if (present) {
        // Only lends `channel_config` two places to write to. A join doesn't keep its channel's
        // configuration.
        ConferenceDescription unused;
        channel_config(wire, lists, unused.max_members, unused.target_proportion_bits);
    }
    wire.describe("optional", "{}", presence_text(present));
}

void joined_channel_name(auto& wire, ChatJoin& join)
{
    auto const scope = wire.enter("channel_name");
    // `ChatJoin` has no member for the flag or the kind, so the values passed to `choose` are
    // derived: either optional being filled implies a name, and a `channel_name_id` implies
    // `Public`, its absence `Owned`. `Literal` is never derived, as its text isn't kept.
    if (!wire.choose("present", join.channel_shard_index || join.channel_name_id, optional_flag))
        return;

    wire.field("shard_index", filled(join.channel_shard_index), uint16);
    wire.unused("namespace", channel_namespace);
    switch (wire.choose("kind", join.channel_name_id ? ChannelNameKind::Public : ChannelNameKind::Owned,
                        channel_name_kind)) {
    case ChannelNameKind::Literal: wire.unused("literal", literal_channel_name); break;
    case ChannelNameKind::Public:
        wire.unused("locale", fourcc);
        wire.field("id", filled(join.channel_name_id), uint16);
        break;
    default: wire.unused("index", uint16); wire.unused("owner", uint32);
    }
    wire.describe("optional choice", "present");
}

void join_notify(auto& wire, ChatJoin& join)
{
    // The form is inverted, unlike that of other flags. With a plain boolean, every join would
    // take the wrong branch.
    wire.field("success", join.success, inverted_boolean);
    if (join.success) {
        wire.field("member_handle", filled(join.member_handle), uint32);
        wire.field("channel_index", filled(join.channel_index), uint3);
        wire.require(join.channel_index <= max_channel_index, "chat join channel index is invalid");
        wire.unused("conference_id", uint32);
        wire.unused("owner_id", uint32);
        wire.field("channel_type", filled(join.channel_type), uint4);
        joined_channel_name(wire, join);
        joined_channel_config(wire);
        // Optional on the wire, so its length varies and a fixed skip wouldn't do.
        std::optional<std::uint32_t> unused;
        optional_number(wire, "reserved", unused, 32);
    } else {
        wire.field("reason", filled(join.reason), uint16);
        // A failure may omit the channel type, which a success must carry. Both use 4 bits and the
        // same member.
        optional_number(wire, "channel_type", join.channel_type, 4);
    }
    optional_number(wire, "token", join.token, 32);
    wire.describe("Chat.JoinNotify2", "{}", join.success ? "success" : "failure");
}

void invite_notify(auto& wire, ChatInvite& invite)
{
    wire.field("m_channelType", invite.channel_type, NumberForm{4, "ChatChannelType2"});
    wire.field("m_inviterPresence", invite.inviter_presence, uint32);
    wire.field("m_channelIndex", invite.channel_index, uint3);
    wire.describe("ChatInvite", "3 fields");
}

void channel_list_response(auto& wire, ChannelList& list)
{
    wire.unused("reserved", reserved(27));
    wire.unused("flag", wire_flag);
    wire.unused("wire_layout_selector", obfuscation_selector(9));
    // Six count bits limit the list to 63 channels, and no lower maximum is set.
    wire.list("entries", list.entries, {.count_bits = 6}, [&](ChannelDescriptor& channel) {
        wire.field("kind", channel.kind, uint8);
        wire.field("index", channel.index, uint16);
        wire.unused("reserved", reserved(24));
        wire.field("identifier", channel.identifier, uint16);
        wire.describe("ChannelDescriptor", "4 fields");
    });
    wire.describe("ChannelList", "4 fields");
}

} // namespace sc2::layout
