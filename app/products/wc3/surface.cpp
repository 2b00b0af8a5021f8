#include "app/products/wc3/surface.h"

#include "app/products/wc3/chat_events.h"
#include "app/products/wc3/clan_hall.h"
#include "app/products/wc3/keys.h"
#include "app/products/wc3/portraits.h"
#include "app/products/wc3/wc3_ui_state.h"
#include "app/products/wc3/window.h"

namespace app {
namespace {

constexpr auto game = ProductKind::Warcraft3;

void follow_inputs(OmbrivantelView& view, toolkit::Window&)
{
    auto& state = *view.wc3_ui;
    if (auto* const tab = state.tabs.shown(); tab && tab->roster.take_filter(state.inputs.roster_filter->text()))
        state.refresh_selected_channel(view.now());
}

void finish_closing_tab(OmbrivantelView& view, Instant now)
{
    auto& state = *view.wc3_ui;
    auto const position = state.tabs.finish_closing(now);
    if (!position)
        return;
    auto const closed = state.close_channel(*position, now);
    view.session(game).report_unsent(closed.draft, closed.name);
    if (closed.slot)
        view.session(game).send(SessionCommand::Leave{*closed.slot, closed.audience()});
}

constexpr Deadline deadlines[] = {
    {[](auto& view) { return view.wc3_ui->tabs.motion.closing_due(); }, finish_closing_tab},
};

GameSummary summary_of(OmbrivantelView const& view)
{
    auto const& state = *view.wc3_ui;
    GameSummary summary{.portrait = PortraitImage{toolkit::asset(account_portrait_path(view))}};
    if (auto const* const tab = state.tabs.shown()) {
        summary.channel = tab->name;
        if (tab->slot)
            summary.online_count = tab->members.size();
    }
    if (auto const* const clan = std::get_if<wc3::Wc3ClanSnapshot::Member>(&state.clan.state))
        summary.clan_tag = clan->tag;
    return summary;
}

} // namespace

GameSurface wc3_surface()
{
    return {
        .start = [](OmbrivantelView& view) { view.wc3_ui = std::make_shared<Wc3UiState>(); },
        .render = render_wc3_window,
        .render_clan_hall = render_clan_hall,
        .inputs = [](OmbrivantelView& view) -> ChatInputs& { return view.wc3_ui->inputs; },
        .audience =
            [](OmbrivantelView const& view) {
                auto const* const tab = view.wc3_ui->tabs.shown();
                return tab ? tab->audience() : session::Audience{};
            },
        .draft_for = [](OmbrivantelView& view, session::Audience const& audience) -> std::string* {
            auto* const tab = view.wc3_ui->tab_named(audience.key);
            return tab ? &tab->draft : nullptr;
        },
        .follow_inputs = follow_inputs,
        .key = handle_wc3_key,
        .settle = [](OmbrivantelView& view, Instant now) { return view.wc3_ui->settle(now); },
        .deadlines = deadlines,
        .event = apply_wc3_event,
        .status_line = push_line,
        .offline = [](OmbrivantelView& view) { view.wc3_ui->disconnect(view.now()); },
        .sign_out = [](OmbrivantelView& view) { *view.wc3_ui = {.tabs = {.next_id = view.wc3_ui->tabs.next_id}}; },
        .summary = summary_of,
    };
}

} // namespace app
