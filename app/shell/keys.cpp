#include "app/shell/keys.h"

#include "app/chat/inputs.h"
#include "app/chat/typing.h"
#include "app/sessions/notices.h"
#include "app/sessions/update_check.h"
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

bool handle_update_dialog_key(OmbrivantelView& view, Event const& event)
{
    if (event.key == "escape")
        update_secondary_action(view);
    if (event.key == "c" && event.ctrl)
        if (auto const selected = view.update_dialog.status.notes.selected_text())
            toolkit::write_clipboard(*selected);
    return true;
}

bool notice_key(OmbrivantelView& view, Event const& event)
{
    if (event.key == "escape")
        close_warning(view);
    return true;
}

bool disconnected_key(OmbrivantelView& view, Event const& event)
{
    if (event.key == "escape")
        overlays::show_games_list(view);
    return true;
}

bool overlay_key(OmbrivantelView& view, Event const& event)
{
    if (event.key == "escape") {
        overlays::close_overlay(view, *event.window);
        return true;
    }
    auto const& social = view.active_session().social;
    if (!social.conversation_open || !social.input_active)
        return true;
    if (event.key == "enter")
        submit_whisper(view);
    return event.key == "enter";
}

/// Answers whether the key stops here; one that doesn't goes on to the focused input.
bool route_key(OmbrivantelView& view, Event const& event)
{
    switch (view.cover()) {
    case Cover::UpdateDialog: return handle_update_dialog_key(view, event);
    case Cover::Notice: return notice_key(view, event);
    case Cover::Disconnected: return disconnected_key(view, event);
    case Cover::ConnectionModal: return true;
    case Cover::Overlay: return overlay_key(view, event);
    case Cover::None: break;
    }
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
