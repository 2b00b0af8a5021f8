/*
 * Adds the pointer handlers that move the focus between the composer and the roster's filter.
 * Entering the composer's box focuses at once, while the roster waits for a move after the pointer
 * has entered. Neither happens by hovering while the view is covered.
 */
#include "app/chat/inputs.h"

#include "app/chat/typing.h"

namespace app {

using namespace toolkit;

InputRole ChatInputs::role() const
{
    return composer->focused() ? InputRole::Composer : roster_filter->focused() ? InputRole::Roster : InputRole::None;
}

Element ChatInputs::as_composer(OmbrivantelView& view, Element box, std::shared_ptr<ui::TranscriptSelection> selection)
{
    box.on_hover([this, view = &view](bool hovered) {
        if (hovered && !view->is_covered())
            composer->focus(current_window());
        else if (!hovered && composer->focused() && composer->text().empty())
            current_window().focus({});
    });
    auto const release_focus = [this, view = &view](Event const& press) {
        // A press that another handler has stopped leaves the focus where it is.
        if (!composer->focused() || press.stopped)
            return;
        press.window->focus({});
        cancel_join(*view);
    };
    box.on(Event::Press, release_focus, Where::Outside);
    return box.on_press([view = &view, selection = std::move(selection)](Event const& press) {
        if (selection)
            selection->clear_selection();
        // Further presses of a double or triple click don't resume the composer again.
        if (press.clicks == 1)
            resume_composer(*view, *press.window);
    });
}

Element ChatInputs::as_roster(OmbrivantelView& view, Element column)
{
    column.on_hover([this](bool hovered) {
        roster_entered = hovered;
        if (!hovered && roster_filter->focused())
            current_window().focus({});
    });
    // The roster may have appeared under a resting pointer, so only a move focuses the filter.
    column.on(Event::Move, [this, view = &view](Event const& move) {
        bool const is_writing = composer->focused() && !composer->text().empty();
        // The order matters. While the button is held, the entry isn't used up, so a move after
        // the release can still focus the filter. Otherwise the first move uses it up, even if an
        // overlay or a half-written line prevents the focus.
        if (!move.left_held && std::exchange(roster_entered, false) && !view->is_covered() && !is_writing)
            roster_filter->focus(*move.window);
    });
    column.on_press([this](Event const& press) { roster_filter->focus(*press.window); });
    return column.child(div().absolute().top(4).right(4).size(1, 1).opacity(0).child(roster_filter->render()));
}

} // namespace app
