#include "app/chat/inputs.h"

#include <utility>

namespace app {

using namespace toolkit;

InputRole ChatInputs::role() const
{
    if (composer->focused())
        return InputRole::Composer;
    return roster_filter->focused() ? InputRole::Roster : InputRole::None;
}

bool ChatInputs::has_selection() const
{
    return (composer->focused() && !composer->state.selected_range.empty()) ||
           (roster_filter->focused() && !roster_filter->state.selected_range.empty());
}

bool ChatInputs::composer_keeps_keys(HoverRules rules) const
{
    return rules.composer_holds_on || (composer->focused() && !composer->text().empty());
}

void ChatInputs::on_composer_left(Window& window, HoverRules rules)
{
    if (!pressed_ && composer->focused() && !composer_keeps_keys(rules))
        window.focus({});
}

void ChatInputs::on_roster_left(Window& window)
{
    if (!pressed_ && roster_filter->focused())
        window.focus({});
}

void ChatInputs::on_release(Window& window)
{
    if (std::exchange(pressed_, false) && !roster_hovered_)
        on_roster_left(window);
}

Element ChatInputs::as_composer(Element box, HoverRules rules, std::shared_ptr<ui::TranscriptSelection> selection)
{
    box.on_hover([this, rules](bool hovered) {
        if (!hovered)
            on_composer_left(current_window(), rules);
    });
    // It may have come to lie under the pointer, which then moves within it.
    box.on(Event::Move, [this, rules](Event const& move) {
        if (!pressed_ && rules.may_take && !composer->focused())
            composer->focus(*move.window);
    });
    auto const on_press_elsewhere = [this, rules](Event const& press) {
        composer_pressed = false;
        if (composer->focused() && !rules.composer_holds_on)
            press.window->focus({});
    };
    box.on(Event::Press, on_press_elsewhere, Where::Outside);
    box.on(
        Event::Press, [this](Event const& press) { pressed_ |= press.button == Button::Left; }, Where::Anywhere);
    auto const let_go = [this](Event const& event) {
        if (!event.left_held)
            on_release(*event.window);
    };
    box.on(Event::Release, let_go, Where::Anywhere);
    // The window manager may take the pointer and the release with it; the next move tells.
    if (pressed_)
        box.on(Event::Move, let_go, Where::Anywhere);

    // Whatever the rules say: the input takes the focus by itself, and Enter must work for a "/join" typed there.
    return box.on_press([this, selection = std::move(selection)](Event const& press) {
        if (selection)
            selection->clear_selection();
        composer_pressed = true;
        composer->focus(*press.window);
    });
}

Element ChatInputs::as_roster(Element column, HoverRules rules)
{
    column.on_hover([this](bool hovered) {
        roster_hovered_ = hovered;
        if (!hovered)
            on_roster_left(current_window());
    });
    column.on_reach([this, rules] {
        if (!pressed_ && rules.may_take && !composer_keeps_keys(rules))
            roster_filter->focus(current_window());
    });
    return column.child(div().absolute().top(4).right(4).size(1, 1).opacity(0).child(roster_filter->render()));
}

} // namespace app
