#include "app/chat/keys.h"

#include "toolkit/application.h"

namespace app {

using toolkit::Event;

bool run_bindings(std::span<Binding const> bindings, OmbrivantelView& view, Event const& event)
{
    for (auto const& [applies, key, act] : bindings) {
        if (key == event.key && applies(view)) {
            act(view, *event.window);
            return true;
        }
    }
    return false;
}

bool handle_copy_key(Event const& event, ChatInputs const& inputs, ui::TranscriptSelection const& selection,
                     std::function<std::vector<ui::RowText>()> const& rows)
{
    if (event.key != "c" || !event.ctrl || !selection.has_selection() || inputs.has_selection())
        return false;
    auto const text = selection.selected_text(rows());
    if (text)
        toolkit::write_clipboard(*text);
    return text.has_value();
}

bool handle_input_key(Event const& event, ChatInputs& inputs)
{
    if (event.key == "enter" && inputs.role() != InputRole::Composer) {
        inputs.composer->focus(*event.window);
        return true;
    }
    if (event.key != "escape" || inputs.role() == InputRole::None)
        return false;
    if (inputs.role() == InputRole::Roster && !inputs.roster_filter->text().empty())
        inputs.roster_filter->clear();
    else
        event.window->focus({});
    return true;
}

bool handle_composer_key(Event const& event, ChatInputs& inputs, std::function<void()> const& submit)
{
    if (event.key != "enter" || inputs.role() != InputRole::Composer)
        return handle_input_key(event, inputs);
    submit();
    return true;
}

} // namespace app
