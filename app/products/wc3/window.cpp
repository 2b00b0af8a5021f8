#include "app/products/wc3/window.h"

#include "app/chat/channel_view.h"
#include "app/chat/typing.h"
#include "app/products/wc3/title_bar.h"
#include "app/products/wc3/wc3_ui_state.h"
#include "core/battle_tag.h"
#include "ui/products/wc3/chrome.h"
#include "ui/products/wc3/toggles.h"

namespace app {

using namespace toolkit;

namespace {

constexpr auto game = ProductKind::Warcraft3;

Element transcript(OmbrivantelView& view)
{
    auto const* const tab = view.wc3_ui->tabs.shown();
    if (!tab)
        return ui::wc3::no_channel_hint();
    TranscriptView<Wc3TranscriptEntry> const rows{
        .id = {"wc3-chat-transcript", tab->tab_id},
        .product = game,
        .row = [](Wc3TranscriptEntry const& entry,
                  ui::classic::RowPlace place) { return ui::wc3::transcript_body(entry, std::move(place)); },
        .text_of = [](Wc3TranscriptEntry const& entry) { return Wc3ChannelTab::text_of(entry); },
    };
    return rows.render(tab->transcript, view.frame_instant);
}

ui::wc3::Wc3RosterRowModel roster_row_model(Wc3ChannelMember const& member)
{
    return {asset(member.portrait), strip_discriminator(member.name), member.clan_tag, member.member_id, member.status};
}

Element render_wc3_roster(OmbrivantelView& view)
{
    auto* const state = view.wc3_ui.get();
    RosterList<Wc3ChannelMember> const list{
        .id = "wc3-roster-list",
        .shown = [state] { return state->tabs.shown() ? &state->tabs.shown()->roster : nullptr; },
        .view = &view,
        .row_height = ui::wc3::roster_row_height,
        .heading = [](RosterHeading heading) { return ui::wc3::header_row(heading.count); },
        .person = [](Wc3ChannelMember const& member, bool selected,
                     Listener on_click) { return ui::wc3::roster_row(roster_row_model(member), selected, on_click); },
    };
    auto const* const tab = state->tabs.shown();
    RosterWords words{.header_id = "wc3-roster-header",
                      .title = "Players",
                      .members = tab ? tab->members.size() : 0,
                      .members_are = "players",
                      .invitation = "type to filter"};
    return roster_column(list, std::move(words), view.frame_instant);
}

Element composer(OmbrivantelView& view)
{
    auto& inputs = view.wc3_ui->inputs;
    auto const* const tab = view.wc3_ui->tabs.shown();
    inputs.composer->style = ui::wc3::composer_style;
    bool const in_channel = tab && (tab->slot || !view.active_session().status.connected());
    inputs.composer->set_placeholder(in_channel ? composer_placeholder(view, "Speak to the realm…")
                                                : "/join <realm> to enter a hall");
    auto const box = ui::wc3::composer_box(inputs.composer->render(), inputs.role() == InputRole::Composer);
    return inputs.as_composer(view, box, tab ? tab->transcript.selection : nullptr);
}

} // namespace

Element render_wc3_window(OmbrivantelView& view, Window& window)
{
    auto const& overlay = view.shell_overlay;
    auto const friends_online = view.session(game).social.online_friends();
    ui::wc3::HallWindow const hall{
        .background = asset(view.settings.chat_background_path(game)),
        .title_bar = render_wc3_titlebar(view, window),
        .transcript = transcript(view),
        .roster = render_wc3_roster(view),
        .composer = composer(view),
        .clan_toggle = ui::wc3::clan_toggle(overlay.is_open(ShellOverlay::ClanHall))
                           .on_click(overlay_toggler(view, ShellOverlay::ClanHall)),
        .social_toggle = ui::wc3::social_toggle(friends_online, overlay.is_open(ShellOverlay::Social))
                             .on_click(overlay_toggler(view, ShellOverlay::Social)),
    };
    return hall.render();
}

} // namespace app
