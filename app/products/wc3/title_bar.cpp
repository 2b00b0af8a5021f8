#include "app/products/wc3/title_bar.h"

#include "app/chat/channel_view.h"
#include "app/chat/tab_strip.h"
#include "app/chat/typing.h"
#include "app/products/wc3/keys.h"
#include "app/products/wc3/portraits.h"
#include "app/products/wc3/wc3_ui_state.h"
#include "app/shell/window_controls.h"
#include "core/battle_tag.h"
#include "ui/products/games.h"
#include "ui/products/wc3/chrome.h"

namespace app {

using namespace toolkit;

namespace {

constexpr float tabs_left = 43;
constexpr float plaque_right = window_controls_width + 16;

TabStrip tab_strip(OmbrivantelView& view)
{
    auto* const state = view.wc3_ui.get();
    TabStrip strip{
        .motion = state->tabs.motion,
        .selected = state->tabs.selected,
        .style = ui::TabStyle::Gold,
        .left = tabs_left,
        .right_reserved = plaque_right + ui::wc3::AccountPlaque::widest,
        .on_select = [view = &view](size_t position) { pick_tab(*view, position); },
        .on_fall_back = [view = &view](size_t position) { view->wc3_ui->select_tab(position, view->now()); },
        .on_move = [state](ui::TabMove way) { state->tabs.move(way); },
        .on_add = [view = &view](Event const& click) { begin_command(*view, *click.window); },
    };
    for (auto const& tab : state->tabs.open)
        strip.labels.push_back({tab.tab_id, tab.name, tab.unread});
    return strip;
}

Element account_plaque(OmbrivantelView& view)
{
    auto const& session = view.session(ProductKind::Warcraft3);
    ui::wc3::AccountPlaque const plaque{
        .name = session.account.name ? strip_discriminator(*session.account.name) : "Adventurer",
        .region = ui::region_name(session.account.region).value_or("Battle.net"),
        .portrait = asset(account_portrait_path(view)),
        .connected = session.status.connected(),
        .active = view.shell_overlay.is_open(ShellOverlay::AccountMenu),
    };
    return plaque.render().on_click(overlay_toggler(view, ShellOverlay::AccountMenu));
}

} // namespace

Element render_wc3_titlebar(OmbrivantelView& view, Window& window)
{
    auto const corner = div().absolute().top(0).bottom(0).left(0).w(tabs_left).area(Area::Drag);
    return tab_strip(view)
        .fill(ui::wc3_title_bar_base().id("wc3-titlebar").child(corner), window)
        .child(account_plaque(view).absolute().top(1).right(plaque_right))
        .child(render_window_controls(window).absolute().top(0).right(0));
}

} // namespace app
