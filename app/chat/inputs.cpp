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
    box.on_hover([this](bool hovered) {
        if (!hovered && composer->focused() && composer.empty())
            current_window().focus({});
    });
    // It may have come to lie under the pointer, which then moves within it.
    box.on(Event::Move, [this, view = &view](Event const& move) {
        if (!move.left_held && !view->is_covered() && !composer->focused())
            composer->focus(*move.window);
    });
    auto const let_go = [this](Event const& press) {
        if (!composer->focused() || press.stopped)
            return;
        press.window->focus({});
        if (composer->text() == "/join ") // The "+" was no good idea.
            composer->clear();
    };
    box.on(Event::Press, let_go, Where::Outside);
    return box.on_press([this, view = &view, selection = std::move(selection)](Event const& press) {
        if (selection)
            selection->clear_selection();
        if (press.clicks == 1)
            turn_to_composer(*view, *press.window);
    });
}

Element ChatInputs::as_roster(OmbrivantelView& view, Element column)
{
    column.on_hover([this](bool hovered) {
        if (!hovered && roster_filter->focused())
            current_window().focus({});
    });
    for (auto const aiming : {Event::Move, Event::Wheel})
        column.on(aiming, [this, view = &view](Event const& aim) {
            if (!aim.resting && !view->is_covered() && !shown.key.empty() && (!composer->focused() || composer.empty()))
                roster_filter->focus(*aim.window);
        });
    column.on_press([this](Event const& press) { roster_filter->focus(*press.window); });
    return column.child(div().absolute().top(4).right(4).size(1, 1).opacity(0).child(roster_filter->render()));
}

} // namespace app
