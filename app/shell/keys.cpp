#include "app/shell/keys.h"

#include "app/chat/inputs.h"
#include "app/chat/typing.h"
#include "app/sessions/notices.h"
#include "app/sessions/update_check.h"
#include "app/shell/dialogs/modal_layer.h"
#include "app/shell/games/steps.h"
#include "app/social/whispers.h"
#include "app/state/overlays.h"
#include "system/strings.h"
#include "system/trace.h"
#include "toolkit/application.h"

#include <fmt/core.h>

namespace app::dialogs {
namespace {

using toolkit::Event;

void trace_key(OmbrivantelView& view, Event const& event)
{
    constexpr PerProduct<std::string_view> product_names{"StarCraft2", "Remastered", "Warcraft3"};
    auto const& composer = *view.active_surface().inputs(view).composer;
    trace_line(fmt::format("key {} product={} focus={} content={} cursor={}", strings::quoted(event.key),
                           product_names[index_of(view.active_product)],
                           event.window->focused() == composer.focus_handle(), strings::quoted(composer.text()),
                           composer.state.caret()));
}

bool copy_release_notes(OmbrivantelView& view)
{
    if (auto const selected = view.update_dialog.status.notes.selected_text())
        toolkit::write_clipboard(*selected);
    return true;
}

/// Handles only the keys that an open dialog needs, so that the user can go on typing in the chat below.
bool dialog_key(OmbrivantelView& view, Event const& event)
{
    auto const cover = view.cover();
    if (cover == Cover::UpdateDialog && event.key == "c" && event.ctrl)
        return copy_release_notes(view);
    // An Escape pressed just as the DISCONNECTED dialog opens was meant for the chat.
    bool const is_seen = cover != Cover::Disconnected || view.disconnected_noticed();
    if (event.key != "escape" || cover <= Cover::Overlay || !is_seen)
        return false;
    if (cover == Cover::Disconnected)
        overlays::show_games_list(view);
    if (cover == Cover::UpdateDialog)
        update_secondary_action(view);
    if (cover == Cover::Notice)
        close_warning(view);
    return true;
}

bool overlay_key(OmbrivantelView& view, Event const& event)
{
    if (event.key == "escape")
        leave_panel(view, *event.window);
    else if (event.key == "enter" && view.is_whispering())
        submit_whisper(view, event);
    else
        return !view.is_whispering() && event.typed.empty();
    return true;
}

/// Returns whether the key was handled. All other keys go to a text input.
bool route_key(OmbrivantelView& view, Event const& event)
{
    if (dialog_key(view, event) || (!view.shell_shown() && view.is_covered() && event.key != "escape"))
        return true;
    if (view.shell_overlay.is_open())
        return overlay_key(view, event);
    return view.shell_shown() && view.active_surface().key(view, event);
}

/// Shows the game at once if the user types, so that the text reaches its composer.
void skip_entering_animation(OmbrivantelView& view, Event const& event)
{
    using Entering = GamesScreenMode::Entering;
    auto const* const entering = view.games.mode.as<Entering>();
    if (entering && !event.typed.empty() && !view.is_covered()) {
        view.games.mode = Entering{entering->card, view.now() - Entering::length};
        games_list::advance_mode(view.games, view.now());
    }
}

/// Pauses all composers if the user types text on the games list, where nobody reads it. One of its spaces or digits
/// may enter a game, and the rest of the line must not be sent there.
void pause_composers_for_unread_text(OmbrivantelView& view, Event const& event)
{
    constexpr std::string_view keys_that_enter_a_game = "123 ";
    if (keys_that_enter_a_game.find(event.typed) == std::string_view::npos)
        for (auto& session : view.sessions)
            session.composer_paused = true;
}

} // namespace

void handle_key_down(OmbrivantelView& view, Event const& event)
{
    if (view.surroundings.environment.has("OMBRIVANTEL_TRACE"))
        trace_key(view, event);
    skip_entering_animation(view, event);
    if (view.shell_shown())
        follow_typing(view, *event.window);
    else
        pause_composers_for_unread_text(view, event);
    if (route_key(view, event))
        event.stop();
    else if (view.shell_shown())
        focus_input_for(view, event);
}

} // namespace app::dialogs
