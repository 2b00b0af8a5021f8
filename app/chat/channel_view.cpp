/*
 * Builds the roster panel shared by the games' windows and the listener for buttons that toggle an
 * overlay. The panel is built from the filter's present text and focus, then passed to
 * `ChatInputs::as_roster`, which adds the pointer handlers.
 */
#include "app/chat/channel_view.h"

#include "app/state/client_view.h"
#include "app/state/overlays.h"

#include <fmt/core.h>

namespace app {

using namespace toolkit;

// A filter takes precedence over the focus in the header's detail. With 2 of 40 members shown it
// reads "2 / 40"; without a filter it is the invitation while focused, and otherwise "40 online".
Element roster_panel(OmbrivantelView& view, RosterWords words, Element list, std::size_t people_shown)
{
    auto& inputs = view.active_surface().inputs(view);
    bool const focused = inputs.role() == InputRole::Roster;
    auto const& filter = inputs.roster_filter->text();
    ui::RosterHeader const header{
        .product = view.active_product,
        .id = words.header_id,
        .title = std::move(words.title),
        .detail = !filter.empty() ? fmt::format("{} / {}", people_shown, words.members)
                  : focused       ? std::string(words.invitation)
                                  : fmt::format("{} {}", words.members, words.members_are),
        .filter = filter,
        .focused = focused,
        .on_clear = [inputs = &inputs] { inputs->roster_filter->clear(); },
    };
    ui::RosterPanel const panel{view.active_product, header.render(), list, focused};
    return inputs.as_roster(view, panel.render());
}

Listener overlay_toggler(OmbrivantelView& view, ShellOverlay overlay)
{
    return [view = &view, overlay](Event const& click) {
        click.stop();
        click.window->focus({});
        overlays::toggle_overlay(*view, overlay);
        if (view->shell_overlay.closing())
            leave_panel(*view, *click.window);
    };
}

} // namespace app
