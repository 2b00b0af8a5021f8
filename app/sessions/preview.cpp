/*
 * Builds the state that a session would otherwise produce, from fixed people, channels and lines.
 * `fill_preview` starts with a StarCraft II tab and adds a party, an invitation, a Remastered
 * conversation or an update offer for each switch that is set. Everyone in the StarCraft II
 * samples comes from one table, so a person keeps the same ids in rosters and transcripts. The
 * rosters are refreshed at the end, when all tabs exist.
 */
#include "app/sessions/preview.h"

#include "app/products/sc2/actions/roster.h"
#include "app/shell/overlays.h"

#include <nlohmann/json.hpp>

namespace app {
namespace {

using Entry = TranscriptEntry;
using Presence = sc2::PresenceKind;

constexpr std::uint32_t sample_group_id = 5322;
constexpr char const* sample_group_name = "Night Owls";

// The raw string keeps line breaks and backticks as they are. Each block starts at the left
// margin, since indentation has a meaning in Markdown, as in the nested list item.
constexpr char const* sample_release_notes = R"(# What's new

Chat is **faster** and *quieter*. Try `/join`, or read the [full notes](https://example.org/notes).

## Changes

- Whispers survive a lost connection
  - and so do their unread counts
- [x] Backgrounds for each game
- [ ] Sounds

> Your channels and settings stay as they are.

```text
/w Ilka ready for a game?
```

| Key | Does |
|---|---|
| Ctrl+, | opens the settings |
)";

struct SamplePerson {
    char const* name;
    std::optional<char const*> clan_tag;
    Presence presence;
    sc2::chat::PortraitRef portrait;
};

// The position in this table identifies a person: `preview_member` derives the ids from it, and
// the sample lines name their speakers by it. Reordering the rows gives the lines to other
// speakers, and the first row must remain the user.
constexpr SamplePerson sample_people[] = {
    {"Commander", "OWLS", Presence::Available, {0, 3}}, {"Ilka", "OWLS", Presence::InGame, {1, 14}},
    {"Brannoch", {}, Presence::Available, {3, 8}},      {"Teodor", "VOID", Presence::Busy, {6, 21}},
    {"quietmoth", {}, Presence::Away, {9, 30}},
};

// `member_count` must be from 1 to the size of `sample_people`: the first member becomes the user,
// and each index is looked up in the table. A count of 3 gives Commander, Ilka and Brannoch.
OpenChannel joined_tab(ConversationKey key, TabId tab_id, std::uint8_t slot, std::size_t member_count)
{
    OpenChannel channel(std::move(key), tab_id);
    channel.channel_slot = slot;
    for (std::size_t index = 0; index < member_count; ++index)
        channel.members.push_back(preview_member(index));
    channel.own_member_id = channel.members.front().member_id;
    // Marks the roster as complete, as no server will send one.
    channel.roster_synced = true;
    return channel;
}

OpenChannel preview_general_tab()
{
    auto general = joined_tab(ConversationKey::general(), 0, 0, std::size(sample_people));
    general.shard = 1;
    // The speakers' numbers are positions in `sample_people`, so 2 is Brannoch and 0 is the user,
    // whose last line mentions Brannoch by name.
    general.transcript = {
        {"7:31 PM", Entry::Joined{general.title}},
        {"7:32 PM", Entry::Chat{preview_member(2), "Anyone up for a few 2v2 games tonight?"}},
        {"7:32 PM", Entry::Chat{preview_member(1), "After this match. Give me ten minutes."}},
        {"7:33 PM", Entry::Membership{.members = {preview_member(3), preview_member(4)}}},
        {"7:34 PM", Entry::Chat{preview_member(3), "The new ladder maps are listed at https://example.org/maps"}},
        {"7:35 PM", Entry::Chat{preview_member(0), "Count me in, @Brannoch."}},
    };
    return general;
}

// Fills the channel directory and one group. The sizes include an empty channel and a three-digit
// count, and the names range from short to long.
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
    // The three maps share the channel's id as their key, so each channel needs an entry in all of
    // them.
    for (auto const& [id, name, members] : channels) {
        ui.directory.public_channels[id] = name;
        ui.directory.conferences[id] = {id};
        ui.directory.conference_members[id] = members;
    }
    ui.groups.apply({.club_id = sample_group_id,
                     .name = sample_group_name,
                     .category = 1,
                     .member_count = 48,
                     .online = 12,
                     .from_membership_list = true});
}

SocialEntry sample_friend(std::string_view full_name, PresenceStatus presence, std::string const& avatar)
{
    auto entry = SocialEntry::placeholder(full_name);
    entry.presence = presence;
    entry.portrait = PortraitImage{toolkit::asset("images/products/scr/avatars/" + avatar)};
    return entry;
}

// Makes Remastered the active game first, because `active_session` and the overlay that opens at
// the end depend on it.
void show_remastered_social(OmbrivantelView& view)
{
    view.active_product = ProductKind::Remastered;
    auto& session = view.active_session();
    // Sets the last stage directly, so the session counts as connected without a worker.
    session.status.enter_stage(ConnectionStage::Done);
    session.account.name = "Commander#1998";
    session.social.entries = {sample_friend("Ilka#2210", PresenceStatus::Available, "avatar_protoss_zealot.jpg"),
                              sample_friend("Brannoch#1407", PresenceStatus::InGame, "avatar_zerg_queen.jpg")};
    // Uses the full name of the first friend above, discriminator included, so that the whisper
    // belongs to that entry.
    session.social.record_whisper("Ilka#2210", "Ready for a game?", false, "4:52 AM");
    overlays::open_overlay(view, ShellOverlay::Social);
}

} // namespace

// Derives the ids from the position: index 2 is Brannoch with presence id 102 and member handle 3.
// The index must be below the size of `sample_people`.
ChannelMember preview_member(std::size_t index)
{
    auto const& person = sample_people[index];
    auto const number = static_cast<std::uint32_t>(index);
    return member_from_entry({.display_name = person.name,
                              .clan_tag = person.clan_tag,
                              .presence_id = 100 + number,
                              .member_handle = 1 + number,
                              .presence_detail = person.portrait,
                              .presence = person.presence},
                             {});
}

void offer_sample_update(OmbrivantelView& view)
{
    nlohmann::json const offer{
        {"kind", "available"},           {"version", "0.2.0-preview"}, {"title", "Markdown renderer preview"},
        {"notes", sample_release_notes}, {"notes_format", "markdown"}, {"size", 18 * 1024 * 1024}};
    // The offer is written as JSON text and read by the same function that reads the update
    // engine's events, so the preview shows what a real offer with these fields would.
    read_update_event(view.update_dialog.status, offer.dump());
    view.update_dialog.visible = view.games.screen != GamesScreenKind::DesignBoard;
}

void fill_preview(OmbrivantelView& view)
{
    auto& ui = view.sc2_ui;
    ui.channels.push_back(preview_general_tab());
    // The sample tabs take the ids 0 and 1, so the next tab must start at 2 to keep the ids
    // unique.
    ui.next_tab_id = 2;

    if (view.switches.preview_join) {
        // Tab id 1 is the one that `next_tab_id` has left free above.
        ui.channels.push_back(joined_tab(ConversationKey::Party{}, 1, sc2::chat::party_slot, 3));
        add_sample_catalog(ui);
    }
    if (view.switches.preview_toast)
        ui.pending_invitations.push_back(
            {"Ilka", sample_group_name, PendingInvitation::Group{sample_group_id}, ui.next_invitation_id++});
    // This changes the active game, so the preview opens on Remastered instead of StarCraft II.
    if (view.switches.preview_scr_social)
        show_remastered_social(view);
    if (view.switches.preview_update)
        offer_sample_update(view);

    refresh_rosters(view);
    // Comes after the refresh, so that a transition started by it is dropped and the preview
    // begins with the rosters at rest.
    ui.roster_transition.reset();
}

} // namespace app
