#include "app/shell/games/titlebar.h"

#include "app/shell/games/palette.h"
#include "app/shell/games/titlebar_icons.h"
#include "app/shell/window_controls.h"
#include "ui/foundation/fonts.h"
#include "ui/products/letter_spacing.h"

#include <fmt/core.h>

#include <algorithm>

namespace app::games_list {

using namespace toolkit;
using namespace ui;

namespace {

struct TitleBarPalette {
    Color border, background, text;
};

constexpr TitleBarPalette blue_idle{rgba(0x33a8f059), {}, rgb(0x6bc2f2)};
constexpr TitleBarPalette blue_hover{rgb(0x33a8f0), rgba(0x33a8f01a), rgb(0xe6f9ff)};
constexpr TitleBarPalette blue_busy{rgba(0x33a8f080), rgba(0x33a8f00f), rgb(0x6bc2f2)};
constexpr TitleBarPalette green{rgba(0x47d18499), rgba(0x47d18414), rgb(0x47d184)};
constexpr TitleBarPalette dim{rgba(0x33a8f024), {}, rgb(0x2c4258)};
constexpr TitleBarPalette amber_hover{rgb(0xf0a030), rgba(0xf0a03014), rgb(0xf0b050)};
constexpr TitleBarPalette amber_armed{rgb(0xf0a030), rgba(0xf0a03038), rgb(0xffe9c0)};
constexpr TitleBarPalette amber_dim{rgba(0xf0a0304d), {}, rgb(0x8a6a30)};
constexpr Shadow armed_glow{.color = rgba(0xf0a0304d), .blur = 10};

constexpr Gradient bar_ground{.from = rgb(0x0a0e16), .to = rgb(0x070a10)};
constexpr Color divider = rgba(0x33a8f040);
constexpr Color account_color = rgb(0x7d8fa8);
constexpr Color region_color = rgb(0x33506e);

constexpr float bar_gap = 14;
constexpr Duration spinner_period = 900ms;

void wear(auto control, TitleBarPalette const& colors)
{
    control.border_color(colors.border).bg(colors.background).color(colors.text);
}

Element titlebar_button(Id id, TitleBarPalette const& colors, std::string_view label, Element icon = {})
{
    auto const button = div().id(id).fixed().row().items(Align::Center).gap(7).pad_x(9).pad_y(4).border(1, {});
    wear(button, colors);
    return button.font(fonts::eurostile_extended)
        .weight(fonts::bold)
        .font_size(8.5f)
        .on_press([](Event const& press) { press.stop(); })
        .child(icon)
        .child(letter_spaced_text(label, 1.5f));
}

Element enabled(Element button, TitleBarPalette hovered, Listener action)
{
    return button.cursor(Cursor::Hand).hover([hovered](Refinement look) { wear(look, hovered); }).on_click(action);
}

Element menu_button(GamesActions const& actions)
{
    auto const show_below = [show = actions.show_menu](Event const& click) {
        show({click.bounds.x, click.bounds.bottom()});
    };
    return enabled(titlebar_button("picker-menu", blue_idle, "MENU", menu_icon()), blue_hover, show_below);
}

float spinner_turn(Instant started, Instant now)
{
    return std::chrono::duration<float>(std::max(now - started, Duration{}) % spinner_period) / spinner_period;
}

Element refresh_control(GamesContext const& context)
{
    constexpr auto id = "picker-refresh";
    auto const& picker = context.picker;
    if (picker.severing)
        return titlebar_button(id, dim, "REFRESH", refresh_spinner_icon()).cursor(Cursor::Forbidden);
    if (!picker.refresh_started_at)
        return enabled(titlebar_button(id, blue_idle, "REFRESH", refresh_spinner_icon()), blue_hover,
                       context.actions.refresh_games);
    if (picker.refresh_done_at)
        return titlebar_button(id, green, "UP TO DATE", check_mark_icon());

    auto const done = picker.refresh_total - std::min(context.account.remaining, picker.refresh_total);
    return titlebar_button(id, blue_busy, fmt::format("POLLING {}/{}", done, picker.refresh_total),
                           refresh_spinner_icon(spinner_turn(*picker.refresh_started_at, context.window.now())));
}

Element sign_out_control(GamesContext const& context)
{
    constexpr auto id = "picker-sign-out";
    if (context.picker.severing)
        return titlebar_button(id, amber_dim, "SEVERING").child(waiting_dots());
    if (!context.account.name)
        return titlebar_button(id, dim, "SIGN OUT");
    if (context.picker.sign_out_armed(context.window.now()))
        return enabled(titlebar_button(id, amber_armed, "CONFIRM?").shadow(armed_glow), amber_armed,
                       context.actions.press_sign_out);
    return enabled(titlebar_button(id, blue_idle, "SIGN OUT"), amber_hover, context.actions.press_sign_out);
}

Element account_line(std::string_view name, std::optional<std::uint32_t> region_id)
{
    auto const line = div().id("picker-account").row().gap(4).nowrap().font(fonts::eurostile).font_size(9.5f);
    line.child(text(name).color(account_color));
    if (auto const region = region_name(region_id))
        line.child(text(fmt::format("· {}", *region)).color(region_color));
    return line;
}

Element account_group(GamesContext const& context)
{
    auto const group = div().row().items(Align::Center).gap(10).pad(0, 0, 0, bar_gap).border(0, 0, 0, 1, divider);
    if (auto const& severing = context.picker.severing)
        group.child(account_line(severing->account_name, severing->region).opacity(0.5f));
    else if (context.account.name)
        group.child(account_line(*context.account.name, context.account.region));
    return group.child(sign_out_control(context));
}

} // namespace

Element render_picker_titlebar(GamesContext const& context)
{
    return div()
        .id("picker-titlebar")
        .area(Area::Drag)
        .h(titlebar_height)
        .fixed()
        .row()
        .items(Align::Center)
        .gap(bar_gap)
        .pad(0, window_controls_width + bar_gap, 0, bar_gap)
        .bg(bar_ground)
        .border(0, 0, 1, 0, palette::hairline)
        .child(menu_button(context.actions))
        .child(div().flex1())
        .child(refresh_control(context))
        .child(account_group(context))
        .child(render_window_controls(context.window, titlebar_height).absolute().top(0).right(0));
}

} // namespace app::games_list
