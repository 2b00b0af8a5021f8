#include "ui/products/tabs/channel_tabs.h"

#include "system/unicode.h"
#include "toolkit/window.h"
#include "ui/foundation/fonts.h"
#include "ui/patterns/tabs.h"
#include "ui/products/chrome_images.h"
#include "ui/products/sc2/palette.h"

#include <algorithm>
#include <utility>

namespace ui {

using namespace toolkit;

namespace {

namespace palette = sc2::palette;

constexpr float divider_width = 1, add_button_width = 46;
/// The width at the left end of a tab that can be scrolled out of view without hiding its title.
constexpr float title_indent = 38;
constexpr float fade_width = 36;
constexpr float drag_scroll_speed = 600; // pixels a second

struct TitleColors {
    Color selected, unread, hovered, resting;
};

/// Indexed by `TabKind`.
constexpr TitleColors starcraft_titles[] = {
    {palette::text_bright, palette::accent_light, rgb(0x7394b4), rgb(0x415d7d)},
    {rgb(0xffe8f6), palette::pink, rgb(0xb9789d), rgb(0x76516a)},
    {rgb(0xffedd7), palette::clan, rgb(0xb78358), rgb(0x745b45)},
};
constexpr TitleColors gold_titles{rgb(0xffe9a8), rgb(0xc8b088), rgb(0xc8b088), rgb(0x8a745a)};

struct ButtonColors {
    Color hovered_text, hovered_ground, pressed_text, pressed_ground;
};

struct StripLook {
    float top, height, close_top;
    Color hovered_tab, add_text, bar;
    ButtonColors close, add;
};

constexpr StripLook starcraft_look{
    .top = 7,
    .height = 36,
    .close_top = 5,
    .add_text = palette::text_dim,
    .bar = rgb(0x060b14),
    .close = {palette::white, rgba(0x315d8748), palette::white, rgba(0x315d8790)},
    .add = {palette::text, rgba(0x153e6640), palette::white, rgba(0x245d8b78)},
};
constexpr StripLook gold_look{
    .top = 0,
    .height = 43,
    .close_top = 8,
    .hovered_tab = rgba(0xe8c8740d),
    .add_text = gold_titles.resting,
    .bar = rgb(0x140d06),
    .close = {gold_titles.selected, rgba(0xe8c87426), gold_titles.selected, rgba(0xe8c87440)},
    .add = {rgb(0xe8dcc0), rgba(0xe8c87412), gold_titles.selected, rgba(0xe8c87424)},
};

StripLook const& look_of(TabStyle style)
{
    return style == TabStyle::Gold ? gold_look : starcraft_look;
}

/// Where a tab is drawn within the strip.
struct TabPlace {
    float x = 0, width = 0;
    float full_width = 0; ///< the tab's width before it began to close
    float opacity = 1;
    bool operator==(TabPlace const&) const = default;
};

/// The part of the strip that is in view.
struct Stretch {
    float start = -std::numeric_limits<float>::infinity(), end = std::numeric_limits<float>::infinity();

    /// Whether the title and the "×" of the tab are in view.
    bool shows(TabPlace tab) const { return tab.x + title_indent >= start && tab.x + tab.width <= end + 1; }
};

struct StripLayout {
    std::vector<TabPlace> places;
    float tabs_width = 0;
    float width = 0; ///< including the "+"
};

StripLayout lay_out(ChannelTabs const& strip)
{
    StripLayout layout;
    float resting_x = 0;
    for (auto const& tab : strip.tabs) {
        float const full_width = tab_width(tab.title, tab.unread);
        float const open = 1 - std::clamp(tab.closing.value_or(0), 0.0f, 1.0f);
        float const width = full_width * open;
        float const x =
            tab.drag_x ? resting_x + *tab.drag_x : layout.tabs_width + tab.x_shift + (full_width - width) / 2;
        layout.places.push_back({x, width, full_width, open});
        resting_x += full_width;
        layout.tabs_width += width;
    }
    layout.width = layout.tabs_width + (strip.on_add ? divider_width + add_button_width : 0);
    return layout;
}

bool is_dragging(ChannelTabs const& strip)
{
    return std::ranges::any_of(strip.tabs, [](auto const& tab) { return tab.drag_x.has_value(); });
}

Color title_color(ChannelTabItem const& tab, TabStyle style)
{
    auto const& colors = style == TabStyle::Gold ? gold_titles : starcraft_titles[static_cast<size_t>(tab.kind)];
    return tab.selected ? colors.selected : tab.unread ? colors.unread : tab.hovered ? colors.hovered : colors.resting;
}

/// Ignores a click if the element has slid under a pointer that was aimed at something else. Another click at
/// `closed_at` still counts, unless it belongs to a double click, so that the user can close one tab after another.
Listener ignoring_misclicks(Listener on_click, std::optional<Point> closed_at = {})
{
    return [on_click, closed_at](Event const& click) {
        if (click.slipped && (click.position() != closed_at || click.clicks > 1))
            return;
        click.stop();
        on_click(click);
    };
}

/// A "×" or a "+". Its presses and clicks do not reach the elements behind it.
Element glyph_button(std::string_view glyph, TabStyle style, ButtonColors colors, Listener on_click)
{
    auto const button = div().absolute().row().center().cursor(Cursor::Hand).child(glyph);
    return button.font(style == TabStyle::Gold ? fonts::friz_quadrata : fonts::eurostile)
        .weight(fonts::bold)
        .hover([colors](Refinement look) { look.color(colors.hovered_text).bg(colors.hovered_ground); })
        .pressed([colors](Refinement look) { look.color(colors.pressed_text).bg(colors.pressed_ground); })
        .on_press([](Event const& press) {
            if (!press.slipped) // If the button has slid under the pointer, the press was aimed at the tab.
                press.stop();
        })
        .on_click(on_click);
}

Element close_button(ChannelTabItem const& tab, ChannelTabs const& strip)
{
    auto const& look = look_of(strip.style);
    auto const button = glyph_button("×", strip.style, look.close, ignoring_misclicks(tab.on_close, strip.closed_at));
    button.id({"close-channel-tab", tab.tab_id}).top(look.close_top).right(6).size(26, 26).radius(3).font_size(15);
    button.color(title_color(tab, strip.style));
    return button.pressed([](Refinement pressed) { pressed.opacity(0.72f); });
}

Element add_button(ChannelTabs const& strip, float left)
{
    auto const& look = look_of(strip.style);
    auto const button = glyph_button("+", strip.style, look.add, ignoring_misclicks(strip.on_add)).id("add-channel");
    return button.left(left).top(look.top).size(add_button_width, look.height).font_size(16).color(look.add_text);
}

TabVisual visual_of(ChannelTabItem const& tab, TabStyle style, float width, bool after_first)
{
    bool const bullet = tab.unread && style == TabStyle::StarCraft2;
    return {.title = unicode::to_upper(tab.title) + (bullet ? "  •" : ""),
            .width = width,
            .style = style,
            .kind = tab.kind,
            .selected = tab.selected,
            .after_first = after_first,
            .unread = tab.unread,
            .art = tab.art,
            .title_color = title_color(tab, style),
            .title_offset = tab.title_offset};
}

Element tab_element(ChannelTabs const& strip, size_t index, TabPlace place, Stretch in_view)
{
    auto const& tab = strip.tabs[index];
    auto const& look = look_of(strip.style);
    auto const visual = visual_of(tab, strip.style, place.full_width, index > 0);

    auto const element = div().id({"channel-tab", tab.tab_id}).absolute().left(place.x).top(look.top);
    element.size(place.width, look.height).opacity(place.opacity).clip().child(visual.render());
    element.cursor(Cursor::Hand).drag(tab.tab_id).on_press(tab.on_press).on_click(ignoring_misclicks(tab.on_click));
    if (!tab.selected)
        element.hover([ground = look.hovered_tab](Refinement hovered) { hovered.bg(ground); });
    if (auto const on_hover = tab.on_hover)
        element.on_hover([on_hover, overflow = visual.title_overflow()](bool hovered) {
            on_hover({overflow, hovered});
        });
    // A tab that is cut off has no "×", since that would seem to belong to the next tab.
    if (tab.on_close && in_view.shows(place))
        element.child(close_button(tab, strip));
    if (tab.closing)
        element.child(div().cover().occlude());
    return element;
}

Element row_of_tabs(ChannelTabs const& strip, StripLayout const& layout, Stretch in_view = {})
{
    auto const row = div().size(layout.tabs_width, pct(100));
    Element dragged;
    for (size_t index = 0; index < strip.tabs.size(); ++index) {
        auto const tab = tab_element(strip, index, layout.places[index], in_view);
        if (strip.tabs[index].drag_x)
            dragged = tab;
        else
            row.child(tab);
    }
    return row.child(dragged);
}

/// The divider and the "+" after the last tab, which ends at `left`.
Element divider_and_add_button(ChannelTabs const& strip, float left)
{
    if (!strip.on_add)
        return {};
    auto const end = div().cover();
    if (strip.style == TabStyle::StarCraft2)
        end.child(image(chrome_images().top_nav_divider).absolute().left(left).top(9).size(divider_width, 32));
    return end.child(add_button(strip, left + divider_width));
}

/// A fade at an end of the strip that has more tabs out of view.
Element fading_edge(Id id, StripLook const& look, float towards)
{
    auto const edge = div().id(id).absolute().top(look.top).size(fade_width, look.height);
    return edge.bg(Gradient{towards, look.bar.with_alpha(0), look.bar});
}

/// The scroll offset of a strip whose tabs do not all fit.
class StripScroll {
public:
    Stretch in_view() const { return {offset_, offset_ + room_}; }

    /// Returns how far the tabs have moved, which is less than `way` if they have reached an end.
    float scroll_by(float way)
    {
        float const before = std::exchange(offset_, std::clamp(offset_ + way, 0.0f, max_offset_));
        return offset_ - before;
    }

    /// Brings the selected tab back into view when the selection or the strip's width changes, or when other tabs push
    /// it out, for example with an unread mark. Otherwise the user may scroll the selected tab away.
    void follow(ChannelTabs const& strip, StripLayout const& layout, float room)
    {
        auto const selected = std::ranges::find_if(strip.tabs, &ChannelTabItem::selected);
        if (selected != strip.tabs.end()) {
            auto const place = layout.places[selected - strip.tabs.begin()];
            auto const place_before = std::exchange(followed_place_, place);
            bool const pushed = place != place_before && in_view().shows(place_before) && !is_dragging(strip);
            if (std::exchange(followed_tab_, selected->tab_id) != selected->tab_id || room != room_ || pushed)
                offset_ = std::min(std::max(offset_, place.x + place.width - room), place.x);
        }
        room_ = room;
        max_offset_ = layout.tabs_width - room;
        scroll_by(0);
    }

    /// Scrolls on while the dragged tab reaches past an edge of the strip.
    void follow_drag(ChannelTabs const& strip, StripLayout const& layout, Window& window)
    {
        auto const dragged = std::ranges::find_if(strip.tabs, [](auto const& tab) { return tab.drag_x.has_value(); });
        auto const since = std::exchange(scrolled_at_, std::nullopt);
        if (dragged == strip.tabs.end() || !strip.on_scroll_under_drag)
            return;
        auto const place = layout.places[dragged - strip.tabs.begin()];
        bool const back = place.x < offset_ && offset_ > 0;
        bool const forward = place.x + place.width > offset_ + room_ && offset_ < max_offset_;
        if (!back && !forward)
            return;
        scrolled_at_ = window.now();
        float const seconds = std::chrono::duration<float>(window.now() - since.value_or(window.now())).count();
        strip.on_scroll_under_drag(scroll_by((back ? -seconds : seconds) * drag_scroll_speed));
        window.request_frame();
    }

private:
    float offset_ = 0, max_offset_ = 0;
    float room_ = 0;
    std::optional<uint64_t> followed_tab_;
    TabPlace followed_place_;
    std::optional<Instant> scrolled_at_; ///< set if a drag scrolled the strip in the last frame
};

Element scrolling_tabs(ChannelTabs const& strip, StripLayout const& layout, float room)
{
    constexpr float rightwards = 90, leftwards = 270;
    auto const scroll = element_state<StripScroll>("channel-tabs-scroll");
    scroll->follow(strip, layout, room);
    auto const in_view = scroll->in_view();
    scroll->follow_drag(strip, layout, current_window());

    auto const port = div().size(room, pct(100)).clip().child(row_of_tabs(strip, layout, in_view).left(-in_view.start));
    if (in_view.start >= 1)
        port.child(fading_edge("tabs-hidden-before", look_of(strip.style), leftwards).left(0));
    if (in_view.end + 1 <= layout.tabs_width)
        port.child(fading_edge("tabs-hidden-after", look_of(strip.style), rightwards).right(0));
    return port.on(Event::Wheel, [scroll, tell = strip.on_scroll_under_drag](Event const& wheel) {
        float const way = scroll->scroll_by(wheel.dx + wheel.dy);
        if (tell)
            tell(way);
    });
}

} // namespace

float ChannelTabs::right() const
{
    return x_offset + std::min(lay_out(*this).width, room);
}

Element ChannelTabs::render() const
{
    auto const layout = lay_out(*this);
    float const width = std::min(layout.width, room);
    float const tabs_room = width - (layout.width - layout.tabs_width);
    auto const shown = layout.width <= room ? row_of_tabs(*this, layout) : scrolling_tabs(*this, layout, tabs_room);
    auto const end = divider_and_add_button(*this, tabs_room);
    auto const strip = div().id("channel-tabs").absolute().top(0).bottom(0).left(x_offset).w(width);
    // A dragged tab is drawn over the "+".
    return is_dragging(*this) ? strip.child(end).child(shown) : strip.child(shown).child(end);
}

} // namespace ui
