/*
 * Lays out the bar at the top of the window, with the account button on the left, the tabs beside
 * it and the window's buttons on the right. `tab_strip` turns the open conversations into labels
 * in the order of `tabs.open`. The strip's callbacks report positions, not tab ids, so that order
 * is what leads a click to the right conversation.
 */
#include "app/products/sc2/top_bar.h"

#include "app/chat/tab_strip.h"
#include "app/products/sc2/actions/conversations.h"
#include "app/products/sc2/composer/actions.h"
#include "app/shell/window_controls.h"
#include "app/state/overlays.h"
#include "ui/products/chrome_images.h"
#include "ui/products/portrait.h"
#include "ui/products/sc2/palette.h"

namespace app {

using namespace toolkit;
using namespace ui::sc2;

namespace {

// Leaves a gap of 2 after the account button, which is 41 wide and starts at 0.
constexpr float tabs_left = 43;
constexpr float account_size = 41, account_portrait_size = 35;
constexpr Color account_edge = rgb(0x1d649c), account_hovered = rgb(0x16273e), account_pressed = rgb(0x1d3a5c);

PortraitImage account_portrait(Sc2UiState const& state)
{
    // The picture comes from the user's own entry among the members of the selected channel. The
    // placeholder stands in if there is no channel, no such entry, or no portrait in it.
    auto const* channel = state.selected_channel();
    auto const* user = channel ? channel->own_member() : nullptr;
    return user && user->portrait ? *user->portrait : PortraitImage{asset("images/icons/account-placeholder.png")};
}

TabStrip tab_strip(OmbrivantelView& view)
{
    auto& tabs = view.sc2_ui->tabs;
    TabStrip strip{
        .motion = tabs.motion,
        .selected = tabs.selected,
        .style = ui::TabStyle::StarCraft2,
        .left = tabs_left,
        .right_reserved = window_controls_width,
        .on_select = [view = &view](size_t position) { select_tab(*view, position); },
        .on_fall_back = [view = &view](size_t position) { show_tab(*view, position); },
        .on_move = [view = &view](ui::TabMove move) { move_tab(*view, move); },
        .on_add = [view = &view](Event const& click) { composer::prefill_join_command(*view, *click.window); },
    };
    for (auto const& channel : tabs.open) {
        // The party gets a label too, marked by the last field. Leaving it out would shift the
        // positions after it: with General, the party and Owls open, Owls has to stay at position
        // 2 for `select_tab`.
        auto const kind = channel.key.is<ConversationKey::Club>() ? ui::TabKind::Group : ui::TabKind::Channel;
        strip.labels.push_back({channel.tab_id, channel.title, channel.unread, kind, !channel.is_party()});
    }
    return strip;
}

Element account_button(OmbrivantelView& view)
{
    auto const button = div().id("account").absolute().top(0).left(0).size(account_size, account_size).row().center();
    // The framed portrait gets a size of 39, which is the button's 41 less a border of 1 on either
    // side.
    return button.bg(palette::panel)
        .border(1, account_edge)
        .cursor(Cursor::Hand)
        .hover([](Refinement look) { look.bg(account_hovered); })
        .pressed([](Refinement look) { look.bg(account_pressed).opacity(0.84f); })
        .on_click([view = &view](Event const&) { overlays::toggle_overlay(*view, ShellOverlay::AccountMenu); })
        .child(ui::framed_portrait(account_portrait(*view.sc2_ui), account_size - 2, account_portrait_size));
}

} // namespace

Element render_sc2_top_bar(OmbrivantelView& view, Window& window)
{
    // The window's buttons are pinned to the right edge, over the width that the strip keeps free
    // as `right_reserved`.
    return tab_strip(view)
        .fill(ui::top_bar(ui::chrome_images().top_nav_background), window)
        .child(account_button(view))
        .child(render_window_controls(window).absolute().top(0).right(0));
}

} // namespace app
