#include "app/chat/inputs.h"

#include <utility>

namespace app {

using namespace toolkit;

void ChatInputs::focus_composer(Window& window)
{
    role = InputRole::Composer;
    composer->focus(window);
}

void ChatInputs::focus_roster(Window& window)
{
    role = InputRole::Roster;
    roster_filter->focus(window);
}

void ChatInputs::drop_role(Window& window)
{
    role = InputRole::None;
    window.focus({});
}

void ChatInputs::turn_to(std::string_view draft, std::string_view filter)
{
    composer->reset(draft);
    roster_filter->reset(filter);
}

void ChatInputs::give_back(std::string_view line)
{
    if (composer->text().empty())
        composer->set_text(line);
}

bool ChatInputs::composer_focused(Window const& window) const
{
    return role == InputRole::Composer && window.focused() == composer->focus_handle();
}

bool ChatInputs::has_selection(Window const& window) const
{
    for (auto const& input : {composer, roster_filter})
        if (window.focused() == input->focus_handle() && !input->state.selected_range.empty())
            return true;
    return false;
}

bool ChatInputs::composer_keeps_keys(Window const& window, HoverRules rules) const
{
    return rules.composer_holds_on || (composer_focused(window) && !composer->text().empty());
}

void ChatInputs::on_composer_hover(Window& window, bool hovered, HoverRules rules)
{
    if (pressed_)
        return;
    if (hovered && rules.may_take)
        focus_composer(window);
    if (!hovered && window.focused() == composer->focus_handle() && !composer_keeps_keys(window, rules))
        drop_role(window);
}

void ChatInputs::on_roster_hover(Window& window, bool hovered, HoverRules rules)
{
    roster_hovered_ = hovered;
    if (pressed_)
        return;
    if (hovered && rules.may_take && !composer_keeps_keys(window, rules))
        focus_roster(window);
    if (!hovered && window.focused() == roster_filter->focus_handle())
        drop_role(window);
}

void ChatInputs::on_press_elsewhere(Window& window, HoverRules rules)
{
    if (composer_focused(window) && !rules.composer_holds_on)
        drop_role(window);
}

void ChatInputs::on_release(Window& window)
{
    if (std::exchange(pressed_, false) && !roster_hovered_ && window.focused() == roster_filter->focus_handle())
        drop_role(window);
}

Element ChatInputs::as_composer(Element box, HoverRules rules, std::shared_ptr<ui::TranscriptSelection> selection)
{
    box.on_hover([this, rules](bool hovered) { on_composer_hover(current_window(), hovered, rules); });
    box.on(
        Event::Press, [this, rules](Event const& press) { on_press_elsewhere(*press.window, rules); }, Where::Outside);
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
        focus_composer(*press.window);
    });
}

Fn<void(bool)> ChatInputs::roster_hover(HoverRules rules)
{
    return [this, rules](bool hovered) { on_roster_hover(current_window(), hovered, rules); };
}

Element ChatInputs::hidden_filter_input()
{
    return div().absolute().top(4).right(4).size(1, 1).opacity(0).child(roster_filter->render());
}

} // namespace app
