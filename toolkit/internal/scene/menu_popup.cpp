/*
 * Shows the application's menus as one list that the pointer and the keyboard share. `corner_` is
 * both the position and the sign that the menu is open, and `build` turns the state into elements
 * whose listeners change it again. Items are known by their index among those with an action, so
 * `menu_actions` and `build` must walk the menus in the same order.
 */
#include "toolkit/internal/scene/menu_popup.h"

#include "toolkit/internal/desktop/application_state.h"
#include "toolkit/internal/scene/dialog_palette.h"
#include "toolkit/internal/scene/keystroke.h"
#include "toolkit/internal/scene/scene.h"

namespace toolkit {
namespace {

namespace palette = dialog_palette;

constexpr float menu_width = 220;
constexpr float side_padding = 14;

std::vector<std::string> menu_actions()
{
    std::vector<std::string> actions;
    for (Menu const& menu : application_state().menus)
        for (MenuItem const& item : menu.items)
            if (!item.action.empty())
                actions.push_back(item.action);
    return actions;
}

Element heading(std::string_view title)
{
    return text(title).pad(6, side_padding, 2, side_padding).font_size(11).weight(700).color(palette::heading);
}

Element separator()
{
    return div().h(1).margin(4, 0, 4, 0).bg(palette::edge);
}

} // namespace

void MenuPopup::open(Point corner)
{
    // Menus that hold nothing but items without an action do not open either.
    if (menu_actions().empty())
        return;
    corner_ = corner;
    highlighted_.reset();
}

bool MenuPopup::key(Event const& event)
{
    size_t const count = menu_actions().size();
    bool const is_text = !event.typed.empty() && !event.ctrl;
    // An empty list must be caught here, before the remainders by `count` below. With 3 items,
    // "down" goes from 2 to 0, and "up" with no highlight gives (0 + 3 - 1) % 3 = 2, the last one.
    // Adding `count` first keeps the unsigned index from passing below 0.
    if (is_text || event.key == "escape" || event.key == "f10" || count == 0)
        corner_.reset();
    else if (event.key == "down")
        highlighted_ = highlighted_ ? (*highlighted_ + 1) % count : 0;
    else if (event.key == "up")
        highlighted_ = (highlighted_.value_or(0) + count - 1) % count;
    else if (event.key == "enter" && highlighted_)
        choose(*highlighted_);
    return !is_text;
}

void MenuPopup::choose(size_t index)
{
    // The menu is already closed when the key or the action runs.
    corner_.reset();
    // A copy, so the action's name stays valid even if the action replaces the menus. They may
    // also have changed since the entry was built, hence the check of the index.
    auto const actions = menu_actions();
    if (index >= actions.size())
        return;
    auto const& bindings = application_state().bindings;
    auto const binding = std::ranges::find(bindings, actions[index], &KeyBinding::action);
    if (binding != bindings.end())
        Scene::current().handle_key(parse_keystroke(binding->keys));
    else
        perform_in(&Scene::current(), actions[index]);
}

Element MenuPopup::entry(size_t index, std::string_view label)
{
    return text(label)
        .id({"menu-item", index})
        .pad(3, side_padding, 3, side_padding)
        .ellipsis()
        .bg(highlighted_ == index ? palette::highlight : Color{})
        .on(Event::Move, [this, index] { highlighted_ = index; })
        .on_click([this, index] { choose(index); });
}

Element MenuPopup::build(Rect window)
{
    if (!corner_)
        return {};
    // The list is moved left to fit: in a window 800 wide, a corner at 700 puts it at 580. It is
    // not moved up; instead its height ends at the window's lower edge and the rest scrolls.
    auto const list =
        div()
            .id("menu")
            .absolute()
            .w(menu_width)
            .max_h(window.h - corner_->y)
            .pad_y(4)
            .left(std::min(corner_->x, window.w - menu_width))
            .top(corner_->y)
            .bg(palette::ground)
            .border(1, palette::edge)
            .radius(3)
            .shadow({.color = palette::shade, .dy = 4, .blur = 16})
            .font_size(13)
            .color(palette::ink)
            .scroll()
            .occlude()
            .on_press([](Event const& press) { press.stop(); }); // The press must not take the focus from a text input.
    size_t index = 0;
    for (Menu const& menu : application_state().menus) {
        // No line is drawn until an item with an action has been listed.
        if (index > 0)
            list.child(separator());
        list.child(heading(menu.title));
        for (MenuItem const& item : menu.items)
            list.child(item.action.empty() ? separator() : entry(index++, item.label));
    }
    return div().cover().occlude().on(Event::Press, [this] { corner_.reset(); }).child(list);
}

} // namespace toolkit
