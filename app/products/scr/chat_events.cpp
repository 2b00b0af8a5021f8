/*
 * Applies the session's events to the Remastered window's state. `apply_scr_event` picks a handler
 * by the event's type: snapshots rebuild the channel, messages become transcript lines, and
 * whispers are also recorded in the social conversations. Lines go through `push_transcript_line`,
 * which needs a channel, so a snapshot has to create one first.
 */
#include "app/products/scr/chat_events.h"

#include "app/chat/composed_line.h"
#include "app/products/scr/friends.h"
#include "app/sessions/notices.h"
#include "core/games/scr/attributes.h"
#include "system/overloaded.h"
#include "system/unicode.h"

namespace app {
namespace {

using Entry = ScrTranscriptEntry;
using session::ClientEvent;
using ui::scr::ChatLineKind;

constexpr auto game = ProductKind::Remastered;

ScrChannelMember member_of(scr::ScrMember const& reported, AvatarFolder const& avatars)
{
    using enum ScrMemberStatus;
    // The order must match the enum, or members show the wrong status.
    constexpr ScrMemberStatus statuses[] = {Online, Away, Busy, InGame, InLobby}; // Indexed by `scr::ScrPresence`.
    ScrChannelMember member{.member_id = scr::scr_member_id(reported.name),
                            .name = reported.name,
                            .avatar = avatars.avatar_image_path(reported),
                            .is_operator = reported.is_operator,
                            .status = statuses[static_cast<std::size_t>(scr::attributes::presence_of(reported))]};
    // The tag is trimmed because friends are matched to members by the whole tag, where a stray
    // space would count.
    if (auto const battle_tag = scr::attributes::find_battle_tag(reported))
        member.account_name = unicode::trim(*battle_tag);
    return member;
}

void apply_channel_snapshot(OmbrivantelView& view, scr::ScrChannelSnapshot const& snapshot)
{
    auto& state = *view.scr_ui;
    // This has to come before the channel is replaced, which would lose the draft. The exchange
    // also empties it, since a disconnected channel's object is kept and would carry the draft
    // into the next channel.
    if (state.channel && state.channel->key != snapshot.key())
        view.session(game).report_unsent(std::exchange(state.channel->draft, {}), state.channel->name);
    if (!state.channel || (state.channel->id != snapshot.id && !state.channel->disconnected)) {
        // Starting as left makes the check below see a change from left to joined, so a new
        // channel gets its join line. A disconnected channel is kept even if the id differs, and
        // with it the transcript and the filter.
        state.channel = ScrChannel{.left = true};
        state.inputs.roster_filter->reset();
    }
    if (state.channel->left && !snapshot.left)
        push_transcript_line(view, Entry::JoinNotice{snapshot.title()});

    auto& channel = *state.channel;
    channel.id = snapshot.id;
    channel.key = snapshot.key();
    channel.name = snapshot.title();
    channel.left = snapshot.left;
    channel.disconnected = false;
    channel.members.clear();
    for (auto const& member : snapshot.members)
        channel.members.push_back(member_of(member, state.avatars));
    // The roster and the friends' avatars are both derived from `members`, so they are refreshed
    // after it is filled.
    channel.refresh_roster(view.now());
    refresh_friend_avatars(view);
}

Entry::Content spoken(std::optional<std::string> speaker, std::string text, ChatLineKind kind)
{
    // A line without a speaker becomes a notice, and its kind is dropped.
    if (!speaker || speaker->empty())
        return Entry::Notice{std::move(text)};
    return Entry::ChatLine{std::move(*speaker), std::move(text), kind};
}

void on_whisper(OmbrivantelView& view, scr::ScrChatMessage whisper, std::string text)
{
    if (whisper.sender && !whisper.sender->empty()) {
        Addressee peer{*whisper.sender};
        // The account id takes precedence over the name, so that a namesake's whispers go to
        // another conversation.
        if (whisper.account_id)
            peer.target = {WhisperTarget::AccountId{*whisper.account_id}};
        view.session(game).social.record_whisper(peer, text, whisper.outgoing, view.timestamp());
        // `sender` is the other person even for outgoing whispers, which therefore need a different label.
        if (whisper.outgoing)
            whisper.sender->insert(0, "To ");
    }
    push_transcript_line(view, spoken(std::move(whisper.sender), std::move(text), ChatLineKind::Whisper));
}

void on_alert(OmbrivantelView& view, std::string const& text)
{
    // The line is pushed first. Only if that fails for want of a channel does the alert open a
    // notice, and then only while this game is shown.
    if (!push_transcript_line(view, Entry::Alert{text}) && view.is_shown(game))
        show_plain_notice(view, "STATUS", text);
}

void on_chat(OmbrivantelView& view, scr::ScrChatMessage message)
{
    using enum scr::ScrChatKind;
    // Copied before `message` is moved into a handler.
    auto text = message.text.value_or("");
    switch (message.kind) {
    case Whisper: return on_whisper(view, std::move(message), std::move(text));
    case Alert: return on_alert(view, text);
    case Talk:
    case Emote:
        push_transcript_line(view, spoken(std::move(message.sender), std::move(text),
                                          message.kind == Talk ? ChatLineKind::Talk : ChatLineKind::Emote));
        return;
    case Broadcast:
    case Information: push_transcript_line(view, Entry::Notice{std::move(text), message.kind == Information}); return;
    }
}

} // namespace

bool apply_scr_event(OmbrivantelView& view, ClientEvent event)
{
    // Stays true for the four event types named below. The generic lambda takes the others, as an
    // exact non-template overload is preferred to it.
    bool changed = true;
    std::visit(Overloaded{
                   [&](ClientEvent::ScrChannel& e) { apply_channel_snapshot(view, e.channel); },
                   [&](ClientEvent::ScrChat& e) { on_chat(view, std::move(e.message)); },
                   [&](ClientEvent::ScrFriends& e) { set_social_friends(view, e.friends); },
                   [&](ClientEvent::ScrWhisperEcho& e) {
                       // The echo carries its conversation, so a reply can join one that is
                       // addressed by account id although the echo has only a name.
                       view.session(game).social.record_whisper({e.target}, std::move(e.text), true, view.timestamp(),
                                                                e.conversation);
                   },
                   [&](auto&) { changed = false; },
               },
               event.value);
    return changed && view.is_in_sight(game);
}

bool push_transcript_line(OmbrivantelView& view, Entry::Content content)
{
    auto& channel = view.scr_ui->channel;
    if (channel)
        channel->transcript.append_in_view({view.timestamp(), std::move(content)}, view.now());
    return channel.has_value();
}

} // namespace app
