/*
 * Builds the element tree of one frame. `render_client` picks the modal preview or the normal
 * screen, `screen` picks the games list or the shell of the entered game, and the dialog layers go
 * around the outcome. Drawing also moves state forward: `advance_games_list` refreshes the cards
 * and steps the list's mode before the list is drawn.
 */
#include "app/root/root.h"

#include "app/sessions/connection.h"
#include "app/sessions/game_cards.h"
#include "app/shell/dialogs/modal_preview.h"
#include "app/shell/game_frame.h"
#include "app/shell/games/design_board.h"
#include "app/shell/games/entering.h"
#include "app/shell/games/palette.h"
#include "app/shell/games/screen.h"
#include "app/shell/games/steps.h"
#include "app/shell/keys.h"
#include "app/shell/layers.h"
#include "core/battle_tag.h"

#include <algorithm>

namespace app {

using namespace toolkit;

namespace {

AccountStanding account_standing(OmbrivantelView const& view)
{
    // `remaining` counts the queued games plus the one being connected: two queued and one
    // connecting give 3.
    AccountStanding standing{
        .region = view.account.region,
        .remaining = view.connection_queue.size() + (view.connecting_product ? 1 : 0),
        .any_failed =
            std::ranges::any_of(view.sessions, [](auto const& session) { return session.status.error.has_value(); }),
        .starting = view.active_session().status.starting,
    };
    if (view.account.name)
        standing.name = strip_discriminator(*view.account.name);
    return standing;
}

// The callbacks keep the view's address, so the view must outlive the elements that hold them.
GamesActions games_actions(OmbrivantelView* view)
{
    return {
        .select_game = [view](ProductKind card, Instant now) { select_game(*view, card, now); },
        .refresh_games = [view] { refresh_games(*view); },
        .press_sign_out = [view] { press_sign_out(*view); },
        .show_menu = [](Point corner) { current_window().show_menus(corner); },
    };
}

void advance_games_list(OmbrivantelView& view, Instant now)
{
    refresh_all_game_cards(view);
    // The mode stands still behind the design board and the update dialog, although the cards were
    // refreshed above.
    if (view.games.screen == GamesScreenKind::DesignBoard || view.update_dialog.visible)
        return;
    games_list::advance_mode(view.games, now);
    // Whoever sets `entered` must also set `entered_curtain`, which tells the card whose game
    // becomes active.
    if (view.games.entered)
        view.active_product = view.games.entered_curtain->card;
}

Element games_content(OmbrivantelView const& view, GamesContext const& context)
{
    if (view.games.screen == GamesScreenKind::DesignBoard)
        return games_list::render_design_board(context);
    if (view.update_dialog.visible)
        return div().id("ombrivantel-update-stage").full().bg(games_list::palette::night);
    return games_list::render_games_screen(context);
}

Element games_area(OmbrivantelView& view, Window& window)
{
    // Takes the focus back on each frame of the list, so that key presses reach the handler below.
    if (window.focused() != view.focus_handle)
        window.focus(view.focus_handle);
    GamesContext const context{view.games, window, account_standing(view), games_actions(&view)};
    return games_list::games_wrapper(context, games_content(view, context))
        .focus(view.focus_handle)
        .capture(Event::Key, [view = &view](Event const& key) { dialogs::handle_key_down(*view, key); });
}

Element screen(OmbrivantelView& view, Window& window)
{
    if (!view.shell_shown())
        advance_games_list(view, window.now());
    // Asked a second time because the advance above may have entered a game, whose shell then
    // appears in this same frame.
    if (!view.shell_shown())
        return games_area(view, window);
    return render_game_frame(view, window, games_list::render_curtain(view.games, window, account_standing(view)));
}

} // namespace

Element render_client(OmbrivantelView& view, Window& window)
{
    if (view.switches.preview_modal)
        return render_modal_preview(view, window);
    return with_dialog_layers(screen(view, window), view, window);
}

} // namespace app
