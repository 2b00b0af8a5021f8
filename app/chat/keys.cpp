#include "app/chat/keys.h"

#include "toolkit/application.h"

namespace app {

using toolkit::Event;

bool handle_copy_key(Event const& event, ChatInputs const& inputs, ui::TranscriptSelection const& selection,
                     std::function<std::vector<ui::RowText>()> const& rows)
{
    auto const& input = inputs.role() == InputRole::Roster ? *inputs.roster_filter : *inputs.composer;
    bool const copies_its_own = input.focused() && !input.state.selected_range.empty();
    if (event.key != "c" || !event.ctrl || !selection.has_selection() || copies_its_own)
        return false;
    auto const text = selection.selected_text(rows());
    if (text)
        toolkit::write_clipboard(*text);
    return text.has_value();
}

bool handle_input_key(Event const& event, ChatInputs& inputs, std::function<void()> const& submit)
{
    auto const role = inputs.role();
    if (event.key == "enter" && role == InputRole::Composer)
        submit();
    else if (event.key == "enter")
        inputs.composer->focus(*event.window);
    else if (event.key != "escape" || role == InputRole::None)
        return false;
    else if (role == InputRole::Roster && !inputs.roster_filter->text().empty())
        inputs.roster_filter->clear();
    else
        event.window->focus({});
    return true;
}

} // namespace app
