/*
 * Draws the "ENTERING" screen of a game, and the curtain that repeats it for a short time once the
 * game has been entered. The curtain shows that screen with a full progress bar under the picker's
 * title bar. It depends only on the picker's `entered_curtain` and the clock, and once its time is
 * up an empty element takes its place.
 */
#include "app/shell/games/entering.h"

#include "app/shell/games/palette.h"
#include "app/shell/games/titlebar.h"
#include "ui/foundation/fonts.h"
#include "ui/products/game_card/art.h"
#include "ui/products/game_card/card.h"

namespace app::games_list {

using namespace toolkit;
using namespace ui;

namespace {

constexpr Duration curtain_time = 1200ms;

} // namespace

Element render_entering(ProductKind product, bool live, float progress)
{
    auto const& game = game_product(product);
    auto const destination = div().row().gap(6).font_size(12).color(game.text);
    // Live mode names just the game; otherwise the game's sample channel follows in a second
    // colour.
    if (live)
        destination.child(game.display_name);
    else
        destination.child(std::string(game.display_name) + " ·").child(text(game.sample_channel).color(game.ok));

    return div()
        .id("games-entering")
        .cover()
        .col()
        .center()
        .gap(14)
        .child(
            text("ENTERING").font(fonts::eurostile_extended).weight(fonts::bold).font_size(24).color(game.text_bright))
        .child(destination)
        .child(game_card::progress_bar(game, progress, palette::entering_track).w(220));
}

Element render_curtain(GamesPicker& picker, Window& window, AccountStanding const& account)
{
    auto const& curtain = picker.entered_curtain;
    // The limit itself is excluded: the curtain is still drawn at 1199 ms and is gone at 1200 ms.
    if (!curtain || window.now() - curtain->since >= curtain_time)
        return {};
    // Reached only while the curtain is up, so it keeps time running to the end of the curtain and
    // then lets the frames stop. Without it, the curtain could stay until something else caused a
    // redraw.
    window.request_frame();

    // Clicks on a game's shell also reach the curtain beneath it, so the curtain's title bar gets no actions.
    return div()
        .id("games-curtain")
        .cover()
        .col()
        .font(fonts::eurostile)
        .bg(palette::night)
        .child(render_picker_titlebar({picker, window, account, GamesActions{}}))
        .child(div()
                   .flex1()
                   .min_h(0)
                   .clip()
                   .bg(palette::ground)
                   .child(games_picker::scrim(game_product(curtain->card), 1))
                   .child(render_entering(curtain->card, picker.live, 1)));
}

} // namespace app::games_list
