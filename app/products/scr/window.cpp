#include "app/products/scr/window.h"

#include "app/chat/channel_view.h"
#include "app/chat/typing.h"
#include "app/products/scr/friends.h"
#include "app/products/scr/scr_ui_state.h"
#include "app/shell/window_controls.h"
#include "ui/products/scr/chrome.h"

namespace app {

using namespace toolkit;

namespace {

constexpr auto game = ProductKind::Remastered;

ui::scr::ScrTranscriptLine transcript_line_model(OmbrivantelView const& view, ScrTranscriptEntry const& entry)
{
    auto const& channel = *view.scr_ui->channel;
    ui::scr::ScrTranscriptLine line{entry, channel.members.size()};
    if (auto const* chat = std::get_if<ScrTranscriptEntry::ChatLine>(&entry.content)) {
        auto const* speaker = channel.member_by_name(chat->speaker);
        if (!speaker) // In whispers from friends, `speaker` is the BattleTag.
            speaker = channel.member_by_account_name(chat->speaker);
        line.avatar = avatar_image(view, speaker ? speaker->avatar : std::nullopt);
    }
    return line;
}

Element transcript(OmbrivantelView& view)
{
    auto const& channel = view.scr_ui->channel;
    if (!channel)
        return ui::scr::no_channel_hint();
    TranscriptView<ScrTranscriptEntry> const rows{
        .id = {"scr-chat-transcript", channel->id},
        .product = game,
        .row =
            [view = &view](ScrTranscriptEntry const& entry, ui::classic::RowPlace place) {
                return ui::scr::transcript_body(transcript_line_model(*view, entry), std::move(place));
            },
        .text_of = [channel = &*channel](ScrTranscriptEntry const& entry) { return channel->text_of(entry); },
    };
    return rows.render(channel->transcript, view.frame_instant);
}

ui::scr::ScrRosterRowModel roster_row_model(OmbrivantelView const& view, ScrChannelMember const& member)
{
    return {avatar_image(view, member.avatar), member.name, member.member_id, member.is_operator, member.status};
}

Element render_scr_roster(OmbrivantelView& view)
{
    auto* const state = view.scr_ui.get();
    RosterList<ScrChannelMember> const list{
        .id = "scr-roster-list",
        .shown = [state] { return state->channel ? &state->channel->roster : nullptr; },
        .view = &view,
        .row_height = ui::scr::roster_row_height,
        .heading = [](RosterHeading heading) { return ui::scr::header_row(heading.count); },
        .person =
            [view = &view](ScrChannelMember const& member, bool selected, Listener on_click) {
                return ui::scr::roster_row(roster_row_model(*view, member), selected, on_click);
            },
    };
    RosterWords words{.header_id = "scr-roster-header",
                      .title = state->channel ? state->channel->name : "No channel",
                      .members = state->channel ? state->channel->members.size() : 0,
                      .members_are = "ONLINE",
                      .invitation = "TYPE TO FILTER"};
    return roster_column(list, std::move(words), view.frame_instant);
}

Element account_button(OmbrivantelView& view)
{
    auto const card = view.surface(game).summary(view);
    auto const avatar = card.portrait ? card.portrait->image : avatar_image(view, std::nullopt);
    return ui::scr::account_button(avatar, *card.name, view.shell_overlay.is_open(ShellOverlay::AccountMenu))
        .on_click(overlay_toggler(view, ShellOverlay::AccountMenu));
}

Element composer(OmbrivantelView& view)
{
    auto& inputs = view.scr_ui->inputs;
    auto const& channel = view.scr_ui->channel;
    inputs.composer->style = ui::scr::composer_style;
    bool const in_channel = channel && (!channel->left || !view.active_session().status.connected());
    inputs.composer->set_placeholder(in_channel ? composer_placeholder(view, "Press Enter to chat")
                                                : "Use /join to enter a channel");
    auto const box = ui::scr::composer_box(inputs.composer->render(), inputs.role() == InputRole::Composer);
    return inputs.as_composer(view, box, channel ? channel->transcript.selection : nullptr);
}

Element social_toggle(OmbrivantelView& view)
{
    return ui::scr::social_toggle(view.session(game).social.online_friends(),
                                  view.shell_overlay.is_open(ShellOverlay::Social))
        .on_click(overlay_toggler(view, ShellOverlay::Social));
}

} // namespace

Element render_scr_window(OmbrivantelView& view, Window& window)
{
    if (view.shell_overlay.kind == ShellOverlay::Social)
        show_friend_avatars(view);
    ui::scr::ConsoleWindow const console{
        .background = asset(view.settings.chat_background_path(game)),
        .account_button = account_button(view),
        .window_controls = render_window_controls(window),
        .transcript = transcript(view),
        .roster = render_scr_roster(view),
        .composer = composer(view),
        .social_toggle = social_toggle(view),
    };
    return console.render(view.modal_textures);
}

} // namespace app
