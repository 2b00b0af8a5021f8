#include "app/shell/keys.h"

#include "app/chat/inputs.h"
#include "app/chat/typing.h"
#include "app/sessions/notices.h"
#include "app/sessions/update_check.h"
#include "app/shell/dialogs/modal_layer.h"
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

/// If Escape was meant for what lies below, as to go back to the channel, the next words are for others than before.
void forget_addressee(OmbrivantelView& view, Event const& event)
{
    auto const audience = view.active_surface().audience(view);
    if (view.talks_to() == TalksTo::Person || (!audience.key.empty() && !audience.is_public)) {
        view.talks_to() = TalksTo::Nobody;
        event.window->focus({});
    }
}

/// A dialog takes no more keys than it needs. Whoever is typing goes on beneath it.
bool dialog_key(OmbrivantelView& view, Event const& event)
{
    auto const cover = view.cover();
    if (cover == Cover::UpdateDialog && event.key == "c" && event.ctrl)
        return copy_release_notes(view);
    // One that was on its way when the connection was lost was meant for the chat.
    bool const is_seen = cover != Cover::Disconnected || view.disconnected_noticed();
    if (event.key != "escape" || cover <= Cover::Overlay || !is_seen)
        return false;
    if (cover == Cover::Disconnected)
        overlays::show_games_list(view);
    else
        forget_addressee(view, event);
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
    else if (event.key != "enter")
        return false;
    else if (view.active_session().social.conversation_open)
        submit_whisper(view, event);
    else if (auto const& composer = view.active_surface().inputs(view).composer; composer->focused())
        return composer.empty() || handle_game_key(view, event);
    return true;
}

/// Answers whether the key stops here; one that doesn't goes on to an input.
bool route_key(OmbrivantelView& view, Event const& event)
{
    if (dialog_key(view, event) || (!view.shell_shown() && view.is_covered() && event.key != "escape"))
        return true;
    if (view.shell_overlay.is_open())
        return overlay_key(view, event);
    return view.shell_shown() && handle_game_key(view, event);
}

} // namespace

void handle_key_down(OmbrivantelView& view, Event const& event)
{
    if (view.surroundings.environment.has("OMBRIVANTEL_TRACE"))
        trace_key(view, event);
    follow_key(view, event, route_key);
}

} // namespace app::dialogs
