#include "app/products/sc2/actions/keys.h"

#include "app/products/sc2/actions/roster.h"
#include "app/products/sc2/composer/actions.h"
#include "app/products/sc2/composer/completion.h"
#include "app/products/sc2/model/transcript_model.h"
#include "toolkit/application.h"
#include "ui/products/list_rows.h"

namespace app {
namespace {

using toolkit::Window;

bool copy_selected_lines(OmbrivantelView const& view, Window const& window)
{
    auto const& ui = view.sc2_ui;
    auto const* const channel = ui.selected_channel();
    if (!channel || !channel->selection->has_selection())
        return false;
    // An input has the focus whenever the pointer rests on it, so it gets the key only if it has something to copy.
    for (auto const& input : {ui.composer, ui.roster_filter})
        if (window.focused() == input->focus_handle() && !input->state.selected_range.empty())
            return false;

    auto const text =
        channel->selection->selected_text(visible_entries(*channel, view.settings.show_join_leave_notifications));
    if (text)
        toolkit::write_clipboard(*text);
    return text.has_value();
}

std::ptrdiff_t roster_page(OmbrivantelView const& view)
{
    return static_cast<std::ptrdiff_t>(std::max(1.f, view.sc2_ui.roster_scroll->height / ui::bar_row_height));
}

void select_last_roster_row(OmbrivantelView& view, Window&)
{
    clear_roster_selection(view);
    move_roster_selection(view, -1);
}

void escape_from_roster(OmbrivantelView& view, Window& window)
{
    if (view.sc2_ui.roster_filter->text().empty())
        return drop_input_role(view, window);
    clear_roster_filter(view);
}

bool in_roster(Sc2UiState const& ui)
{
    return ui.input_role == InputRole::Roster;
}

bool in_composer(Sc2UiState const& ui)
{
    return ui.completion.focus_seen;
}

bool in_popup(Sc2UiState const& ui)
{
    return in_composer(ui) && ui.completion.showing();
}

bool in_party_mode(Sc2UiState const& ui)
{
    return in_composer(ui) && ui.party_mode;
}

struct Binding {
    bool (*applies)(Sc2UiState const&);
    std::string_view key;
    void (*act)(OmbrivantelView&, Window&);
};

/// The first that applies takes the key.
constexpr Binding bindings[] = {
    {in_roster, "up", [](auto& view, auto&) { move_roster_selection(view, -1); }},
    {in_roster, "down", [](auto& view, auto&) { move_roster_selection(view, 1); }},
    {in_roster, "pageup", [](auto& view, auto&) { move_roster_selection(view, -roster_page(view)); }},
    {in_roster, "pagedown", [](auto& view, auto&) { move_roster_selection(view, roster_page(view)); }},
    {in_roster, "home", [](auto& view, auto&) { select_roster_row(view, 0); }},
    {in_roster, "end", select_last_roster_row},
    {in_roster, "escape", escape_from_roster},

    {in_popup, "up", [](auto& view, auto&) { composer::move_popup_row(view, -1); }},
    {in_popup, "down", [](auto& view, auto&) { composer::move_popup_row(view, 1); }},
    {in_popup, "tab",
     [](auto& view, auto& window) { composer::complete_text(view, window, view.sc2_ui.completion.row); }},
    {in_popup, "enter",
     [](auto& view, auto& window) { composer::apply_completion(view, window, view.sc2_ui.completion.row); }},
    {in_popup, "escape", [](auto& view, auto&) { composer::dismiss_popup(view); }},

    {in_party_mode, "escape", [](auto& view, auto&) { view.sc2_ui.party_mode = false; }},
    {in_composer, "enter", composer::submit_composer},
    {[](auto&) { return true; }, "enter", composer::focus_composer},
};

} // namespace

bool handle_sc2_key(OmbrivantelView& view, toolkit::Event const& event)
{
    if (event.key == "c" && event.ctrl)
        return copy_selected_lines(view, *event.window);

    // Several keys may come between two frames.
    composer::follow_inputs(view, *event.window);
    for (auto const& [applies, key, act] : bindings) {
        if (key == event.key && applies(view.sc2_ui)) {
            act(view, *event.window);
            return true;
        }
    }
    return false;
}

} // namespace app
