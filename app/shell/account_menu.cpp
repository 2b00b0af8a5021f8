/*
 * Builds the card that drops below the account button, on a cover that closes it. The active
 * product picks a row with the placement and fallbacks; the session and the active surface's
 * summary then fill in the card, and the summary wins where it has a value. Opening and closing
 * share one path, steered by the overlay's closing state.
 */
#include "app/shell/account_menu.h"

#include "app/shell/window_controls.h"
#include "app/state/client_view.h"
#include "app/state/overlays.h"
#include "core/battle_tag.h"
#include "ui/foundation/easing.h"
#include "ui/products/account_menu.h"
#include "ui/products/release_notes/style.h"

namespace app {

using namespace toolkit;

namespace {

constexpr float menu_top = 47;
constexpr float slide = 6;

struct GameMenu {
    Length left, right; ///< Align the menu with the game's account button.
    std::string_view nameless;
    std::string_view default_avatar;
};

// Looked up with `index_of`, so the rows must keep the order of the products. Each row pins one
// side of the card and leaves the other automatic.
constexpr PerProduct<GameMenu> game_menus{{
    {4, automatic, "YOUR BATTLE.NET ACCOUNT", "images/icons/account-placeholder.png"},
    {automatic, window_controls_width + 12, "YOUR BATTLE.NET ACCOUNT",
     "images/products/scr/avatars/avatar_default_scrlogo.png"},
    {automatic, 154, "Adventurer", "images/products/wc3/portraits/p001.png"},
}};

std::string presence_line(ConnectionStatus const& status, GameSummary const& summary)
{
    // A presence from the game wins over the words for the connection. Without one, a connected
    // session in the channel General gives "Online · General".
    auto const presence = summary.presence.value_or(status.connected()   ? "Online"
                                                    : status.under_way() ? "Connecting…"
                                                                         : "Offline");
    return summary.channel ? presence + " · " + *summary.channel : presence;
}

ui::AccountMenu account_menu(OmbrivantelView& view, GameMenu const& game)
{
    auto const& session = view.active_session();
    auto const& colors = ui::ReleaseNotesStyle::of(session.product);
    auto const& name = session.account.name;
    auto const summary = view.active_surface().summary(view);
    return {
        .product = session.product,
        .avatar = summary.portrait.value_or(ui::PortraitImage{asset(game.default_avatar)}),
        .name = summary.name.value_or(std::string(name ? strip_discriminator(*name) : game.nameless)),
        .presence = presence_line(session.status, summary),
        .presence_color =
            summary.presence_color.value_or(session.status.connected() ? colors.accent_color : colors.muted_color),
        .on_settings = [view = &view] { overlays::open_settings(*view); },
        .on_games_list = [view = &view] { overlays::show_games_list(*view); },
    };
}

Element dropping(Element card, bool closing, float distance)
{
    return card.animate(closing ? "account-menu-close" : "account-menu-open",
                        {overlays::account_menu_time, ui::ease_in_out_quad},
                        [closing, distance](Element self, float t) {
                            float const shown = closing ? 1 - t : t;
                            // Halfway, with a distance of 6, the card is at 47 - 6 * 0.5 = 44 and
                            // half opaque. A distance of 0, used for reduced motion, keeps it at
                            // 47 and leaves just the fade.
                            self.opacity(shown).top(menu_top - distance * (1 - shown));
                        });
}

} // namespace

Element render_account_menu(OmbrivantelView& view)
{
    auto const& game = game_menus[index_of(view.active_product)];
    auto const card = account_menu(view, game).render().absolute().left(game.left).right(game.right);
    return overlays::closing_cover(div().cover(), view)
        .child(dropping(card, view.shell_overlay.closing(), view.switches.reduced_motion ? 0 : slide));
}

} // namespace app
