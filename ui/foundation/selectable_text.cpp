#include "ui/foundation/selectable_text.h"

#include "toolkit/application.h"

#include <algorithm>
#include <utility>

namespace ui {

using namespace toolkit;

namespace {

/// The state that the listeners of one text share.
struct SelectableRow {
    uint64_t key;
    std::vector<TextLink> links;
    std::shared_ptr<TranscriptSelection> selection;

    void on_mouse_down(Event const& event) const
    {
        auto const link = std::ranges::find_if(links, [&](auto const& it) { return it.range.contains(hit(event)); });
        selection->dragging = link == links.end();
        if (link != links.end()) {
            selection->pressed_link = {key, *link};
            return;
        }
        selection->pressed_link.reset();
        selection->head = {key, event.text_index};
        if (!event.shift || !selection->anchor)
            selection->anchor = selection->head;
    }

    void on_mouse_move(Event const& event) const
    {
        if (selection->dragging)
            selection->head = {key, event.text_index};
    }

    void on_mouse_up(Event const& event) const
    {
        if (event.button != Button::Left)
            return;
        // A quick drag can end before the next frame adds the move listener.
        on_mouse_move(event);
        if (!event.on_text)
            return;
        auto const pressed = std::exchange(selection->pressed_link, std::nullopt);
        // If `open_address` refuses the link, the click has no effect.
        if (pressed && pressed->row_key == key && pressed->link.range.contains(event.char_index))
            std::ignore = open_address(pressed->link.url);
    }

    /// The offset of the character under the pointer or, beside the text, of the nearest boundary.
    static size_t hit(Event const& event) { return event.on_text ? event.char_index : event.text_index; }
};

} // namespace

Element selectable_text(Id id, TranscriptText source)
{
    for (auto const& link : source.links)
        source.runs.push_back({.begin = link.range.start, .end = link.range.end, .cursor = Cursor::Hand});
    if (auto const selected = source.selection->selected_range(source.row_key, source.text))
        source.runs.push_back({.begin = selected->start, .end = selected->end, .background = source.selection_color});

    auto const* row = frame_new<SelectableRow>(source.row_key, std::move(source.links), std::move(source.selection));
    auto const end_drag = [row](Event const& event) { end_drag_on_release(*row->selection, event); };
    // The message after the colon has a writing direction of its own: "Brick: hello", "Not sent to Brick: hello".
    auto const colon = source.text.find(": ");
    auto const quote = colon == source.text.npos ? colon : colon + 2;
    auto const element = text(source.text, source.runs, quote).id(id).cursor(Cursor::Text);
    element.on_press([row](Event const& event) { row->on_mouse_down(event); })
        .on(Event::Release, [row](Event const& event) { row->on_mouse_up(event); })
        .on(Event::Release, end_drag, Where::Anywhere);
    // Every listener call costs a frame, so moves have a listener only during a drag.
    if (row->selection->dragging)
        element.on(Event::Move, [row](Event const& event) { row->on_mouse_move(event); });
    return element;
}

void end_drag_on_release(TranscriptSelection& selection, Event const& release)
{
    if (release.button == Button::Left)
        selection.dragging = false;
}

} // namespace ui
