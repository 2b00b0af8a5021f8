/*
 * Fills the window with sample conversations for the design previews. The General tab is there in
 * any case, while the switches add a party with a channel catalog, and a group invitation. The
 * tabs and chat lines take their people from one table by index, so a speaker has the same ids as
 * in the roster. The tabs must be in place before the rosters are refreshed, and the roster
 * transitions are dropped last.
 */
#include "app/products/sc2/preview.h"

#include "app/products/sc2/actions/roster.h"

namespace app {

namespace {

using Entry = TranscriptEntry;
using Presence = sc2::PresenceKind;

constexpr std::uint32_t sample_group_id = 5322;
constexpr char const* sample_group_name = "Night Owls";

struct SamplePerson {
    char const* name;
    std::optional<char const*> clan_tag;
    Presence presence;
    sc2::chat::PortraitRef portrait;
};

// The order matters: person 0 is the user, the tabs take people from the front, and the chat lines
// refer to them by index.
constexpr SamplePerson sample_people[] = {
    {"Commander", "OWLS", Presence::Available, {0, 3}}, {"Ilka", "OWLS", Presence::InGame, {1, 14}},
    {"Brannoch", {}, Presence::Available, {3, 8}},      {"Teodor", "VOID", Presence::Busy, {6, 21}},
    {"quietmoth", {}, Presence::Away, {9, 30}},
};

// The count must be from 1 to 5. Zero would call front() on an empty list, and more than 5 would
// read past the sample table. The party's count of 3 gives Commander, Ilka and Brannoch.
OpenChannel joined_tab(ConversationKey key, std::uint8_t slot, std::size_t member_count)
{
    OpenChannel channel(std::move(key));
    channel.channel_slot = slot;
    for (std::size_t index = 0; index < member_count; ++index)
        channel.members.push_back(preview_member(index));
    channel.own_member_id = channel.members.front().member_id;
    // Without this, the roster header would say "syncing" instead of "online".
    channel.roster_synced = true;
    return channel;
}

OpenChannel preview_general_tab()
{
    auto general = joined_tab(ConversationKey::general(), 0, std::size(sample_people));
    general.shard = 1;
    // The speakers are all among the five members of this tab. The membership entry leaves `left`
    // and `expanded` at false, so it stands for two people who joined.
    general.transcript.entries = {
        {"7:31 PM", Entry::Joined{general.title}},
        {"7:32 PM", Entry::Chat{preview_member(2), "Anyone up for a few 2v2 games tonight?"}},
        {"7:32 PM", Entry::Chat{preview_member(1), "After this match. Give me ten minutes."}},
        {"7:33 PM", Entry::Membership{.members = {preview_member(3), preview_member(4)}}},
        {"7:34 PM", Entry::Chat{preview_member(3), "The new ladder maps are listed at https://example.org/maps"}},
        {"7:35 PM", Entry::Chat{preview_member(0), "Count me in, @Brannoch."}},
    };
    return general;
}

void add_sample_catalog(Sc2UiState& ui)
{
    struct SampleChannel {
        std::uint16_t id;
        char const* name;
        std::uint16_t members;
    };
    constexpr SampleChannel channels[] = {
        {1028, "General", 412},
        {1030, "Protoss Strategy", 57},
        {1031, "Probes & Pylons", 8},
        {1033, "Practice League", 0},
        {1035, "Looking for Quick Match Team", 23},
        {1036, "Looking for Cooperative Team", 96},
    };
    // The three maps share the channel id as their key, so id 1030 leads to both the name "Protoss
    // Strategy" and the count 57.
    for (auto const& [id, name, members] : channels) {
        ui.directory.public_channels[id] = name;
        ui.directory.conferences[id] = {id};
        ui.directory.conference_members[id] = members;
    }
    // The group has the same id and name as the sample invitation below.
    ui.groups.apply({.club_id = sample_group_id,
                     .name = sample_group_name,
                     .category = 1,
                     .member_count = 48,
                     .online = 12,
                     .from_membership_list = true});
}

} // namespace

ChannelMember preview_member(std::size_t index)
{
    // The index is not checked here, so the caller must keep it from 0 to 4.
    auto const& person = sample_people[index];
    auto const number = static_cast<std::uint32_t>(index);
    // Both numbers follow from the index and are unique among the samples: person 2 gets presence
    // id 102 and handle 3.
    return member_from_entry({.display_name = person.name,
                              .person = {{WhisperTarget::ToonName{{.name = person.name}}}},
                              .clan_tag = person.clan_tag,
                              .presence_id = 100 + number,
                              .member_handle = 1 + number,
                              .presence_detail = person.portrait,
                              .presence = person.presence},
                             {});
}

void fill_sc2_preview(OmbrivantelView& view)
{
    auto& ui = *view.sc2_ui;
    ui.tabs.add(preview_general_tab());
    if (view.switches.preview_join) {
        ui.tabs.add(joined_tab(ConversationKey::Party{}, sc2::chat::party_slot, 3));
        add_sample_catalog(ui);
    }
    // The counter moves on with the sample, so an invitation that takes its id from it later gets
    // a different one.
    if (view.switches.preview_toast)
        ui.pending_invitations.push_back(
            {"Ilka", sample_group_name, PendingInvitation::Group{sample_group_id}, ui.next_invitation_id++});
    refresh_rosters(view);
    // With the transitions gone, the first frame shows the finished rosters and not people sliding
    // in.
    for (auto& channel : ui.tabs.open)
        channel.roster.transition.reset();
}

} // namespace app
