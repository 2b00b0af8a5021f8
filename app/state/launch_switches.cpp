/*
 * Fills `LaunchSwitches` from the environment by walking a table that pairs each variable with a
 * member pointer. A new switch therefore needs a field and a table row, but no code of its own.
 * The list of owned games is read separately, because its value matters and not just its presence.
 */
#include "app/state/launch_switches.h"

#include "system/strings.h"
#include "system/unicode.h"

namespace app {
namespace {

// `Any` switches leave `live_mode` alone, so they work in a live client as well as together with a
// preview.
enum class Mode { Preview, Any };

struct Switch {
    char const* variable;
    bool LaunchSwitches::*flag;
    Mode mode;
};

constexpr Switch all_switches[] = {
    {"OMBRIVANTEL_PREVIEW_TOAST", &LaunchSwitches::preview_toast, Mode::Preview},
    {"OMBRIVANTEL_PREVIEW_UPDATE", &LaunchSwitches::preview_update, Mode::Preview},
    {"OMBRIVANTEL_PREVIEW_JOIN", &LaunchSwitches::preview_join, Mode::Preview},
    {"OMBRIVANTEL_PREVIEW_GAMES", &LaunchSwitches::preview_games, Mode::Preview},
    {"OMBRIVANTEL_PREVIEW_PICKER", &LaunchSwitches::preview_picker, Mode::Preview},
    {"OMBRIVANTEL_PREVIEW_MODAL", &LaunchSwitches::preview_modal, Mode::Preview},
    {"OMBRIVANTEL_PREVIEW_SCR_SOCIAL", &LaunchSwitches::preview_scr_social, Mode::Preview},
    {"OMBRIVANTEL_PREVIEW_ENTER", &LaunchSwitches::preview_enter, Mode::Any},
    {"OMBRIVANTEL_LEGACY_CONNECT", &LaunchSwitches::legacy_connect, Mode::Any},
    {"OMBRIVANTEL_REDUCED_MOTION", &LaunchSwitches::reduced_motion, Mode::Any},
};

// Drops pieces that are empty after trimming: "S2, ,W3," gives "S2" and "W3".
std::vector<std::string> comma_separated(std::string_view list)
{
    std::vector<std::string> items;
    for (auto const piece : strings::split(list, ','))
        if (auto const item = unicode::trim(piece); !item.empty())
            items.emplace_back(item);
    return items;
}

} // namespace

LaunchSwitches LaunchSwitches::read(Environment const& environment)
{
    LaunchSwitches switches;
    for (auto const& [variable, flag, mode] : all_switches) {
        switches.*flag = environment.has(variable);
        // Live mode is only ever turned off here, so one preview switch is enough, whatever the
        // other rows say.
        if (switches.*flag && mode == Mode::Preview)
            switches.live_mode = false;
    }
    // Invalid text is treated like a missing variable. A value of "," still gives a list, an empty
    // one, which is not the same as no list.
    if (auto const owned = environment.get("OMBRIVANTEL_PREVIEW_OWNED"); owned && unicode::is_valid(*owned))
        switches.preview_owned = comma_separated(*owned);
    return switches;
}

} // namespace app
