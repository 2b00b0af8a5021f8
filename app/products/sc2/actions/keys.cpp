/*
 * Passes a key through a chain of handlers until one takes it. The transcript and roster of the
 * selected tab come first, then Escape for a pending join, then the table of bindings for the
 * composer's popup and party mode. What remains goes to the general input handling, which gets a
 * callback that submits the composer.
 */
#include "app/products/sc2/actions/keys.h"

#include "app/chat/keys.h"
#include "app/chat/typing.h"
#include "app/products/sc2/actions/conversations.h"
#include "app/products/sc2/composer/actions.h"
#include "app/products/sc2/composer/completion.h"
#include "app/products/sc2/model/transcript_model.h"
#include "ui/patterns/list_rows.h"

namespace app {
namespace {

bool in_composer(OmbrivantelView const& view)
{
    return view.sc2_ui->completion.focus_seen;
}

bool in_popup(OmbrivantelView const& view)
{
    return in_composer(view) && view.sc2_ui->completion.showing();
}

/// Whether the popup has a highlighted row. Without one, Enter submits the line.
bool on_popup_row(OmbrivantelView const& view)
{
    auto const& completion = view.sc2_ui->completion;
    return in_popup(view) && completion.showing()->row_of(completion.highlighted);
}

// Also needs the composer's focus, so Escape pressed elsewhere doesn't change where lines go.
bool in_party_mode(OmbrivantelView const& view)
{
    auto const* const channel = composer_channel(view);
    return in_composer(view) && channel && channel->is_party();
}

// The lambdas in the table capture nothing, so they convert to plain function pointers and the
// table can be constexpr.
struct Binding {
    bool (*applies)(OmbrivantelView const&);
    std::string_view key;
    void (*act)(OmbrivantelView&, toolkit::Window&);
};

/// The first binding that applies handles the key.
constexpr Binding bindings[] = {
    {in_popup, "up", [](auto& view, auto&) { composer::move_popup_row(view, -1); }},
    {in_popup, "down", [](auto& view, auto&) { composer::move_popup_row(view, 1); }},
    {in_popup, "tab",
     [](auto& view, auto& window) { composer::complete_text(view, window, view.sc2_ui->completion.highlighted); }},
    {on_popup_row, "enter",
     [](auto& view, auto& window) { composer::apply_completion(view, window, view.sc2_ui->completion.highlighted); }},
    {in_popup, "escape", [](auto& view, auto&) { composer::dismiss_popup(view); }},
    {in_party_mode, "escape", [](auto& view, auto&) { composer::leave_party_mode(view); }},
};

bool handle_channel_key(OmbrivantelView& view, OpenChannel& channel, toolkit::Event const& event)
{
    auto const& inputs = view.sc2_ui->inputs;
    // A callable and not a finished list, so the entries are gathered when the copy handler asks
    // for them.
    auto const rows = [&] {
        return visible_entries(channel, view.sc2_ui->relations, view.settings.show_join_leave_notifications);
    };
    return handle_copy_key(event, inputs, *channel.transcript.selection, rows) ||
           handle_roster_key(event, inputs, channel.roster, ui::bar_row_height);
}

} // namespace

bool handle_sc2_key(OmbrivantelView& view, toolkit::Event const& event)
{
    auto* const channel = view.sc2_ui->selected_channel();
    // Escape goes on to the bindings if there was no join to cancel.
    if ((channel && handle_channel_key(view, *channel, event)) || (event.key == "escape" && cancel_join(view)))
        return true;
    // The order of the table matters for keys that occur twice. With the popup open in party mode,
    // the first Escape closes the popup, and the next one leaves party mode.
    auto const* const binding =
        std::ranges::find_if(bindings, [&](Binding const& row) { return row.key == event.key && row.applies(view); });
    // Enter lands here if no popup row is highlighted, and so do the arrow keys while the popup is
    // closed.
    if (binding == std::end(bindings))
        return handle_input_key(view, event, [&] { return composer::submit_composer(view, *event.window); });
    binding->act(view, *event.window);
    return true;
}

} // namespace app
