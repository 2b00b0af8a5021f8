/*
 * Applies the events of a chat session to the state behind the window. apply_chat_event() picks a
 * handler by the type of the event; the handler finds the channel by slot or key and changes the
 * tabs, transcripts, friends or invitations. Events for a slot that no channel holds are dropped.
 * The returned flag is true unless a branch clears it, and a new roster is only queued here, to be
 * shown later.
 */
#include "app/products/sc2/actions/chat_events.h"

#include "app/products/sc2/actions/conversations.h"
#include "app/products/sc2/actions/invitations.h"
#include "app/products/sc2/actions/roster.h"
#include "app/products/sc2/actions/transcript.h"
#include "core/battle_tag.h"
#include "system/overloaded.h"

#include <fmt/core.h>

namespace app {
namespace {

namespace chat = sc2::chat;

void on_catalog(Sc2UiState& ui, chat::PublicChannelCatalog const& catalog)
{
    // The directory takes the catalog first, so that title_of() is asked again only once the new
    // data is in place.
    ui.directory.apply(catalog);
    for (auto& channel : ui.tabs.open)
        if (channel.key.is<ConversationKey::Public>())
            channel.title = ui.title_of(channel.key);
}

void on_membership(OmbrivantelView& view, std::uint8_t slot, MembershipChange change, chat::MemberEntry const& entry)
{
    // The known members are passed along because an event may carry little more than a handle: a
    // leave with just handle 2 still gets the name from the roster.
    if (auto* const channel = view.sc2_ui->channel_on_slot(slot))
        record_membership_change(view, *channel, change, member_from_entry(entry, channel->members));
}

void on_removed(OmbrivantelView& view, chat::RemovedFromChannel const& removal)
{
    auto* const channel = view.sc2_ui->channel_on_slot(removal.channel_slot);
    if (!channel)
        return;
    // Must come before the lines below, which report through the channel's tab.
    if (channel->is_party())
        return end_party(view);
    channel->detach();
    auto const* const verb = removal.reason == chat::banned_reason ? "banned" : "removed";
    refuse_tab(view, channel->tab_id, fmt::format("You were {} from {}.", verb, channel->title));
}

void on_message(OmbrivantelView& view, chat::Message message)
{
    auto* const channel = view.sc2_ui->channel_on_slot(message.channel_slot);
    if (!channel)
        return;
    // The speaker is looked up among the members of the message's own channel, since a handle can
    // belong to somebody else in another one. The entry holds the resolved member, so it stays
    // right when shown in a different tab.
    TranscriptEntry::Chat line{member_from_entry(message.sender, channel->members), std::move(message.body),
                               channel->is_party()};

    auto* const selected = view.sc2_ui->selected_channel();
    // `|=` only ever sets the mark; a message in the selected tab doesn't clear an earlier one. If
    // no tab is selected, the pointer is null and the mark is set.
    channel->unread |= channel != selected;
    // The party has no tab, so the selected tab shows the party's lines too.
    if (channel->is_party() && selected && selected != channel)
        push_transcript_entry(view, *selected, line);
    // The move has to come last, because the selected tab above takes a copy of the same line.
    push_transcript_entry(view, *channel, std::move(line));
}

void on_whisper(OmbrivantelView& view, chat::Whisper whisper)
{
    auto const& other = whisper.correspondent;
    // Without a correspondent there is only the peer's name to address the whisper by.
    view.sc2_session().social.record_whisper(other ? Addressee{other->name, other->target} : Addressee{whisper.peer},
                                             std::move(whisper.body), whisper.outgoing, view.timestamp(),
                                             whisper.conversation);
}

void on_whisper_failed(OmbrivantelView& view, chat::WhisperFailed failure)
{
    // The failure shows in two places: as a notice in the transcript, with the discriminator cut
    // from the name, and in the whisper conversation, where the text is marked as not sent.
    append_notice(view, fmt::format("Could not whisper {}: {}", strip_discriminator(failure.target), failure.error));
    view.sc2_session().social.report_undelivered(failure.conversation, {failure.target}, failure.body,
                                                 view.timestamp());
}

bool on_friends(OmbrivantelView& view, chat::FriendsSnapshot const& snapshot)
{
    std::vector<SocialEntry> entries;
    for (auto const& one : snapshot.friends) {
        auto& entry = entries.emplace_back(SocialEntry::of({one.name, one.target}));
        entry.portrait = portrait_of(one.portrait);
        entry.presence = presence_of(one.presence);
        if (one.toon_name)
            entry.character = {WhisperTarget::ToonName{*one.toon_name}};
    }
    auto& social = view.sc2_session().social;
    // A copy, since set_friends() changes the list. Comparing the stored lists lets a repeated
    // snapshot end without new rosters or a redraw.
    auto const before = social.entries;
    social.set_friends(std::move(entries));
    if (social.entries == before)
        return false;
    refresh_rosters(view);
    return true;
}

void on_club_details(OmbrivantelView& view, chat::ClubDetails details)
{
    auto& ui = *view.sc2_ui;
    if (details.name)
        details.name = without_line_breaks(*details.name);
    // Applied before the check of the name, so that details without a name still reach the groups.
    ui.groups.apply(details);
    if (!details.name || details.name->empty())
        return;

    // The name is stored only while the group's channel is open, in line with
    // forget_group_names(), which removes the names of groups without one.
    if (auto* const channel = ui.channel_with_key(ConversationKey::Club{details.club_id})) {
        channel->title = *details.name;
        view.preferences.save_group_name(details.club_id, *details.name);
    }
    // An invitation can arrive before the group's name is known. A name that it already has is
    // kept.
    for (auto& invitation : ui.pending_invitations)
        if (invitation.group() && invitation.group()->id == details.club_id && !invitation.target_name)
            invitation.target_name = details.name;
}

} // namespace

bool apply_chat_event(OmbrivantelView& view, sc2::Sc2ChatEvent event)
{
    auto& ui = *view.sc2_ui;
    // Starts as true, so a new branch causes a redraw unless it clears the flag.
    bool changed = true;
    std::visit(
        Overloaded{
            [&](chat::PublicChannelCatalog& e) { on_catalog(ui, e); },
            [&](chat::ConferenceDirectory& e) { ui.directory.apply(e); },
            [&](chat::ConferenceMemberCounts& e) { ui.directory.apply(e); },
            [&](chat::ChannelJoined& e) { confirm_join(view, e); },
            [&](chat::JoinFailed& e) { report_join_failure(view, e.key, e.reason); },
            [&](chat::RosterUpdate& e) {
                // The batch keeps the roster until a later tick, so there is nothing new to draw
                // yet.
                ui.roster_batch.add(std::move(e), view.now());
                changed = false;
            },
            [&](chat::MemberJoined& e) { on_membership(view, e.channel_slot, MembershipChange::Joined, e.member); },
            [&](chat::MemberLeft& e) { on_membership(view, e.channel_slot, MembershipChange::Left, e.member); },
            [&](chat::RemovedFromChannel& e) { on_removed(view, e); },
            [&](chat::Message& e) { on_message(view, std::move(e)); },
            [&](chat::Whisper& e) { on_whisper(view, std::move(e)); },
            [&](chat::FriendsSnapshot& e) { changed = on_friends(view, e); },
            [&](chat::BlockList& e) { ui.blocked_accounts = std::move(e.entries); },
            [&](chat::NoChange&) { changed = false; },
            [&](chat::WhisperFailed& e) { on_whisper_failed(view, std::move(e)); },
            [&](chat::WordsRefused& e) { append_notice(view, std::move(e.text)); },
            [&](chat::ClubInvitation& e) { receive_invitation(view, e); },
            [&](chat::PartyInvitation& e) { receive_invitation(view, e); },
            [&](chat::ClubDetails& e) { on_club_details(view, std::move(e)); },
            [&](chat::ClubSearchResults& e) { ui.groups.found = std::move(e.club_ids); },
        },
        event);
    return changed;
}

} // namespace app
