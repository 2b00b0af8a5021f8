#include "app/products/scr/surface.h"

#include "app/products/scr/chat_events.h"
#include "app/products/scr/keys.h"
#include "app/products/scr/window.h"
#include "ui/products/scr/palette.h"

namespace app {
namespace {

constexpr auto game = ProductKind::Remastered;

void follow_inputs(OmbrivantelView& view, toolkit::Window&)
{
    auto& state = *view.scr_ui;
    if (state.channel && state.channel->roster.take_filter(state.inputs.roster_filter->text()))
        state.channel->refresh_roster(view.now());
}

bool on_status_line(OmbrivantelView& view, std::string const& text)
{
    if (!push_transcript_line(view, ScrTranscriptEntry::Alert{text}))
        return false;
    view.scr_ui->channel->transcript.wants_end = true;
    return true;
}

GameSummary account_card(OmbrivantelView const& view)
{
    auto const& session = view.session(game);
    auto const* const channel = view.scr_ui->joined_channel();
    GameSummary card{.name = session.account.name.value_or("YOUR BATTLE.NET ACCOUNT"),
                     .presence_color = ui::scr::palette::text_dim};
    if (session.status.connected())
        card.presence = channel ? "Presence unknown" : "Presence unknown · Battle.net";
    if (!channel)
        return card;

    card.channel = channel->name;
    card.online_count = channel->members.size();
    if (auto const* user = channel->member_by_account_name(session.account.name)) {
        card.name = user->name;
        card.portrait = PortraitImage{avatar_image(view, user->avatar)};
        card.presence = ui::scr::status_word(user->status);
        card.presence_color = ui::scr::status_color(user->status);
    }
    return card;
}

} // namespace

GameSurface scr_surface()
{
    return {
        .start = [](OmbrivantelView& view) { view.scr_ui = std::make_shared<ScrUiState>(); },
        .render = render_scr_window,
        .inputs = [](OmbrivantelView& view) -> ChatInputs& { return view.scr_ui->inputs; },
        .audience =
            [](OmbrivantelView const& view) {
                auto const& channel = view.scr_ui->channel;
                return channel ? channel->audience() : session::Audience{};
            },
        .draft_for = [](OmbrivantelView& view, session::Audience const& audience) -> std::string* {
            auto& channel = view.scr_ui->channel;
            return channel && channel->key == audience.key ? &channel->draft : nullptr;
        },
        .follow_inputs = follow_inputs,
        .key = handle_scr_key,
        .settle = [](OmbrivantelView& view, Instant now) { return view.scr_ui->settle(now); },
        .event = apply_scr_event,
        .status_line = on_status_line,
        .offline = [](OmbrivantelView& view) { view.scr_ui->disconnect(view.now()); },
        .sign_out = [](OmbrivantelView& view) { *view.scr_ui = {}; },
        .summary = account_card,
    };
}

} // namespace app
