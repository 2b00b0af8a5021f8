#include "app/chat/keys.h"

#include "app/chat/typing.h"
#include "toolkit/application.h"

namespace app {

using toolkit::Event;

namespace {

/// Focuses the composer. The filter's text was probably meant for the chat, so it is reported as not sent. If it was a
/// name, the next line may be for that person, so the composer is paused.
void return_from_filter(OmbrivantelView& view, toolkit::Window& window)
{
    auto const& inputs = view.active_surface().inputs(view);
    view.active_session().report_unsent(inputs.roster_filter->text());
    inputs.roster_filter->clear();
    pause_composer(view);
    inputs.composer->focus(window);
}

} // namespace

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

bool handle_input_key(OmbrivantelView& view, Event const& event, std::function<bool()> const& submit)
{
    auto& inputs = view.active_surface().inputs(view);
    auto const role = inputs.role();
    bool const filters = role == InputRole::Roster && !inputs.roster_filter->text().empty();
    if (event.key == "enter" && filters)
        return_from_filter(view, *event.window);
    else if (event.key == "enter" && role != InputRole::Roster && !inputs.composer->text().empty())
        submit_line(view, submit);
    else if (event.key == "enter")
        resume_composer(view, *event.window);
    else if (event.key != "escape" || role == InputRole::None)
        return false;
    else if (filters)
        inputs.roster_filter->clear();
    else if (role == InputRole::Roster || !cancel_join(view))
        event.window->focus({});
    return true;
}

} // namespace app
