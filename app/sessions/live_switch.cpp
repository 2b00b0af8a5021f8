/*
 * Keeps the Live setting, its stored value and the running link in step. Sign-out goes through the
 * same toggle and then clears the group names and the link's account.
 */
#include "app/sessions/live_switch.h"

#include "app/sessions/notices.h"
#include "app/uplink/uplink.h"

namespace app {

void toggle_live_link(OmbrivantelView& view)
{
    auto const stored = view.settings.toggle(Setting::LiveUplink, view.preferences, view.now());
    bool const on = view.settings.live_uplink_enabled;
    if (view.uplink)
        view.uplink->set_enabled(on);
    // A failed store while switching on shows no notice and leaves this flag false.
    view.settings.live_off_unstored = !stored && !on;
    if (view.settings.live_off_unstored)
        show_plain_notice(view, "LIVE",
                          "Live is off now, but the next start may switch it on again: " + stored.error().text);
}

void end_live_link(OmbrivantelView& view)
{
    // Toggling unconditionally would switch a disabled link on.
    if (view.settings.live_uplink_enabled)
        toggle_live_link(view);
    view.preferences.forget_group_names();
    if (!view.uplink)
        return;
    if (auto const forgotten = view.uplink->forget_account(view.preferences.load_group_names()); !forgotten)
        show_plain_notice(view, "SIGN OUT", forgotten.error().to_string());
}

} // namespace app
