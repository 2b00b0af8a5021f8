/*
 * Puts the title bar and the picker together for one frame and routes key presses to handle_key.
 * Rendering also moves the title bar's timers on, but not the screen's mode, which the caller has
 * to advance beforehand.
 */
#include "app/shell/games/screen.h"

#include "app/shell/games/motion.h"
#include "app/shell/games/palette.h"
#include "app/shell/games/picker.h"
#include "app/shell/games/steps.h"
#include "app/shell/games/titlebar.h"
#include "ui/foundation/fonts.h"
#include "ui/patterns/presets.h"

namespace app::games_list {

using namespace toolkit;

Element render_games_screen(GamesContext const& context)
{
    auto const now = context.window.now();
    // advance_titlebar changes state, so it stands first: behind the || it would be skipped while
    // something moves.
    if (advance_titlebar(context.picker, context.account, now) || is_moving(context.picker, now))
        context.window.request_frame();

    return div()
        .id("games-only")
        .full()
        .col()
        .font(ui::fonts::eurostile)
        .bg(palette::night)
        .child(render_picker_titlebar(context))
        .child(render_games_picker(context, Placement::Standalone));
}

Element games_wrapper(GamesContext const& context, Element content)
{
    return ui::pattern_frame_style()
        .id("ombrivantel-games")
        .child(content)
        .on_key([picker = &context.picker, actions = context.actions](Event const& event) {
            handle_key(*picker, event.key, actions, event.window->now());
        });
}

} // namespace app::games_list
