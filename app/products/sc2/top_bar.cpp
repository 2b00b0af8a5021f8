#include "app/products/sc2/top_bar.h"

#include "app/products/sc2/actions/tabs.h"
#include "app/products/sc2/composer/actions.h"
#include "app/shell/overlays.h"
#include "app/shell/window_controls.h"
#include "ui/foundation/easing.h"
#include "ui/products/chrome_images.h"
#include "ui/products/sc2/channel_tabs.h"
#include "ui/products/sc2/palette.h"
#include "ui/products/sc2/portrait.h"

namespace app {

using namespace toolkit;
using namespace ui::sc2;

namespace {

constexpr float tabs_left = 43;
/// However many tabs there are, this much of the bar is left for moving the window.
constexpr float least_drag_room = 48;

constexpr Duration panel_fade = 185ms, line_fade = 210ms, glow_fade = Sc2UiState::tab_switch_time;

constexpr float account_size = 41, account_portrait_size = 35;
constexpr Color account_edge = rgb(0x1d649c), account_hovered = rgb(0x16273e), account_pressed = rgb(0x1d3a5c);

SelectionArt selection_art(std::optional<Instant> switched_at, Instant now)
{
    if (!switched_at)
        return {};
    return {ui::eased_progress(*switched_at, now, panel_fade), ui::eased_progress(*switched_at, now, line_fade),
            ui::eased_progress(*switched_at, now, glow_fade)};
}

ChannelTabItem tab_item(OmbrivantelView& view, size_t position)
{
    auto const& state = view.sc2_ui;
    auto const& channel = state.channels[position];
    auto const now = view.frame_instant;

    ChannelTabItem tab{
        .tab_id = channel.tab_id,
        .title = channel.title,
        .kind = channel.key.is<ConversationKey::Club>() ? TabKind::Group : TabKind::Channel,
        .selected = state.selected == position,
        .hovered = state.hovered_tab == channel.tab_id,
        .unread = channel.unread,
        .art = selection_art(state.tab_switched_at, now),
        .title_offset = state.tab_animations.value(channel.tab_id, now),
        .x_shift = state.tab_strip.shift(position, now),
        .on_press = [view = &view, position](Event const& press) { tabs::on_tab_press(*view, position, press.x); },
        .on_click = [view = &view, position] { tabs::on_tab_click(*view, position); },
        .on_hover =
            [view = &view, id = channel.tab_id](TabHover hover) {
                auto& state = view->sc2_ui;
                ui::on_tab_hover(state.hovered_tab, state.tab_animations, id, hover.overflow, hover.hovered,
                                 view->now());
            },
        .on_close = [view = &view, position] { tabs::on_tab_close(*view, position); },
    };
    if (auto const& drag = state.tab_strip.drag; drag && drag->position == position)
        tab.drag_x = drag->x;
    if (auto const& closing = state.closing_tab; closing && closing->tab_id == channel.tab_id)
        tab.closing = ui::eased_progress(closing->started, now, ClosingTab::length);
    return tab;
}

ChannelTabs tab_strip(OmbrivantelView& view, float bar_width)
{
    ChannelTabs strip{
        .on_add = [view = &view](Event const& click) { composer::prefill_join_command(*view, *click.window); },
        .x_offset = tabs_left,
        .room = bar_width - tabs_left - least_drag_room - window_controls_width,
    };
    for (size_t position = 0; position < view.sc2_ui.channels.size(); ++position)
        if (!view.sc2_ui.channels[position].is_party())
            strip.tabs.push_back(tab_item(view, position));
    return strip;
}

void follow_tab_drag(OmbrivantelView& view, float pointer_x)
{
    std::vector<std::optional<float>> widths;
    for (auto const& channel : view.sc2_ui.channels)
        widths.push_back(channel.is_party() ? std::nullopt
                                            : std::optional(ui::tab_width(channel.title, channel.unread)));
    view.sc2_ui.tab_strip.drag_to(pointer_x, widths, view.now());
}

/// A dragged tab follows the pointer wherever that goes, and no release leaves it displaced.
Element with_tab_dragging(Element strip, OmbrivantelView* view)
{
    auto const follow = [view](Event const& move) { follow_tab_drag(*view, move.x); };
    auto const drop = [view] { tabs::on_tab_drop(*view); };
    auto const let_go = [view](Event const& event) {
        if (!event.left_held)
            view->sc2_ui.tab_strip.cancel_drag();
    };
    strip.on(Event::Drag, follow, Where::Anywhere).on(Event::Drop, drop, Where::Anywhere);
    // Another program may take the pointer and the release with it; the next move tells.
    if (view->sc2_ui.tab_strip.drag)
        strip.on(Event::Move, let_go, Where::Anywhere);
    return strip.on(Event::Release, let_go, Where::Anywhere);
}

Element drag_region(float left)
{
    return div()
        .id("window-drag-region")
        .absolute()
        .top(0)
        .bottom(0)
        .left(left)
        .right(window_controls_width)
        .area(Area::Drag);
}

Element account_button(OmbrivantelView& view)
{
    auto const button = div().id("account").absolute().top(0).left(0).size(account_size, account_size).row().center();
    return button.bg(palette::panel)
        .border(1, account_edge)
        .cursor(Cursor::Hand)
        .hover([](Refinement look) { look.bg(account_hovered); })
        .pressed([](Refinement look) { look.bg(account_pressed).opacity(0.84f); })
        .on_click([view = &view](Event const& click) {
            overlays::toggle_overlay(*view, *click.window, ShellOverlay::AccountMenu);
        })
        .child(framed_portrait(account_portrait(view.sc2_ui), account_size - 2, account_portrait_size));
}

} // namespace

PortraitImage account_portrait(Sc2UiState const& state)
{
    auto const* channel = state.selected_channel();
    auto const* user = channel ? channel->own_member() : nullptr;
    return user && user->portrait ? *user->portrait : PortraitImage{asset("images/icons/account-placeholder.png")};
}

Element render_sc2_top_bar(OmbrivantelView& view, Window& window)
{
    auto const strip = tab_strip(view, window.viewport().w);
    return ui::top_bar(ui::chrome_images().top_nav_background)
        .child(with_tab_dragging(strip.render(), &view))
        .child(drag_region(strip.right()))
        .child(account_button(view))
        .child(render_window_controls(window).absolute().top(0).right(0));
}

} // namespace app
