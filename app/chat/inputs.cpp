#include "app/chat/inputs.h"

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

void ChatInputs::on_composer_hover(Window& window, bool hovered, HoverRules rules)
{
    if (hovered && rules.may_take)
        focus_composer(window);
    if (!hovered && window.focused() == composer->focus_handle() && !rules.composer_holds_on)
        drop_role(window);
}

void ChatInputs::on_roster_hover(Window& window, bool hovered, HoverRules rules)
{
    if (hovered && rules.may_take && !rules.composer_holds_on)
        focus_roster(window);
    if (!hovered && window.focused() == roster_filter->focus_handle())
        drop_role(window);
}

Element ChatInputs::as_composer(Element box, HoverRules rules, std::shared_ptr<ui::TranscriptSelection> selection)
{
    box.on_hover([this, rules](bool hovered) { on_composer_hover(current_window(), hovered, rules); });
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
