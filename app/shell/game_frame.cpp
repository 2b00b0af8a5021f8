/*
 * Assembles the root element of the active game's window. Children are added from back to front:
 * the curtain, the asset warm-up, then the chat, whose rising opacity uncovers it over the
 * curtain.
 */
#include "app/shell/game_frame.h"

#include "app/shell/keys.h"
#include "ui/patterns/presets.h"

namespace app {

using namespace toolkit;

namespace {

constexpr Motion reveal{.duration = 340ms};

/// The chat is hidden beneath the connection modal, and while an update check or offer delays the first connection.
bool chrome_hidden(OmbrivantelView const& view)
{
    return view.connection_modal_visible() || view.update_dialog.deferred_connection;
}

Element chat_chrome(OmbrivantelView& view, Window& window)
{
    auto const chrome = div().id("chat-chrome").cover().child(view.active_surface().render(view, window));
    // The hidden chat is still built and stays in the tree at opacity 0. Returning here also skips
    // the reveal, which is requested only for a visible chat.
    if (chrome_hidden(view))
        return chrome.opacity(0);
    // Outside live mode the chat is at full opacity from its first frame.
    if (view.switches.live_mode)
        chrome.animate("chat-chrome-reveal", reveal, [](Element self, float t) { self.opacity(t); });
    return chrome;
}

} // namespace

Element render_game_frame(OmbrivantelView& view, Window& window, Element curtain)
{
    // The captured press clears `pressed_away`, so a value left by an earlier press doesn't linger
    // into the next one.
    return ui::pattern_frame_style()
        .id("ombrivantel")
        .focus(view.focus_handle)
        .on_key([view = &view](Event const& key) { dialogs::handle_key_down(*view, key); })
        .capture(Event::Press, [view = &view] { view->shell_overlay.pressed_away = ShellOverlay::None; })
        .child(curtain)
        .child(view.asset_warmup.render())
        .child(chat_chrome(view, window));
}

} // namespace app
