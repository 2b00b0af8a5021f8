/*
 * Reads pages of public channel descriptions and pages of member counts. Both carry an `is_last`
 * flag ahead of their entries, share one list form and identify a conference by the same kind of
 * id. A description reuses `channel_config` from the channel layouts, with looser limits than a
 * join.
 */
#pragma once
#include "core/games/sc2/native/records/conference.h"
#include "core/games/sc2/native/records/layouts/channel.h"

namespace sc2::layout {

constexpr NumberForm conference_id{32, "Conference::Id"};
// Six count bits allow up to 63 entries in a page, so no separate maximum is given.
constexpr ListForm conference_page{.count_bits = 6};

void conference_description(auto& wire, ConferenceDescription& conference, std::ptrdiff_t index)
{
    // Without a maximum, only the 3 count bits limit a list: up to 7 words, where a join accepts
    // 4.
    static constexpr ChannelConfigLists unbounded{.programs = {3}, .realms = {3}};

    wire.field("m_id", conference.conference_id, conference_id);
    channel_config(wire, unbounded, conference.max_members, conference.target_proportion_bits);
    wire.field(conference.shard, uint16);
    wire.skip({channel_namespace.bits});
    auto kind = ChannelNameKind::Public;
    wire.field(kind, channel_name_kind);
    // The locale and name id below exist only for a public channel. Another kind has other fields
    // here, so reading on would misplace everything after it.
    if (kind != ChannelNameKind::Public)
        wire.refuse(fmt::format("conference description {} uses locator arm {}, not a public channel", index,
                                static_cast<int>(kind)));
    wire.field(conference.locale, fourcc);
    wire.field(conference.channel_name_id, uint16);
    wire.skip({8});
    wire.field(conference.sort_order, uint16);
    wire.describe("FullConferenceDescription", "5 fields");
}

void conference_descriptions(auto& wire, ConferenceDescriptions& page)
{
    wire.field("is_last", page.is_last, boolean);
    wire.list("entries", page.entries, conference_page, [&](ConferenceDescription& conference) {
        // The entries are contiguous, so the distance from the first one is the index: the third
        // entry gives 2.
        conference_description(wire, conference, &conference - page.entries.data());
    });
    wire.describe("ConferenceDescriptions", "2 fields");
}

void conference_member_counts(auto& wire, ConferenceMemberCounts& page)
{
    wire.field("is_last", page.is_last, boolean);
    wire.unused("reserved", reserved(27));
    // Without a sample time, the entries follow the flag directly and `sampled_at` isn't filled.
    if (wire.choose("generated.present", page.sampled_at.has_value(), optional_flag))
        wire.field("m_time.value", filled(page.sampled_at), NumberForm{32, "Time::Seconds"});
    wire.list("entries", page.entries, conference_page, [&](ConferenceMemberCount& count) {
        wire.unused("reserved", reserved(23));
        wire.field("m_id", count.conference_id, conference_id);
        wire.field("m_numMembers", count.members, uint16);
        wire.field("m_isFull", count.full, boolean);
        wire.describe("MembershipInfo", "4 fields");
    });
    wire.describe("ConferenceMemberCounts", "4 fields");
}

} // namespace sc2::layout
