#include "ui/foundation/selectable_text.h"

#include "toolkit/application.h"

#include <cmath>
#include <utility>

namespace ui {

using namespace toolkit;

namespace {

/// A press on a link that moves by less than this is still a click.
constexpr float drag_threshold = 4;

/// The state that the listeners of one text share.
struct SelectableRow {
    uint64_t key;
    std::vector<TextLink> links;
    std::shared_ptr<TranscriptSelection> selection;

    void on_mouse_down(Event const& event) const
    {
        follow(event);
        for (auto const& link : links)
            if (selection->dragging && event.on_text && link.range.contains(event.char_index))
                selection->pressed_link = {event.position(), link.url};
    }

    void on_mouse_move(Event const& event) const
    {
        selection->dragging &= event.left_held;
        follow(event);
    }

    /// Moves the head to this text if the pointer is level with it, or has passed it on the way from the old head.
    void follow(Event const& event) const
    {
        auto& head = selection->head;
        uint64_t const from = head ? head->row_key : key;
        bool const is_reached =
            (key >= from || event.y < event.bounds.bottom()) && (key <= from || event.y >= event.bounds.y);
        if (selection->dragging && is_reached)
            head = {key, event.text_index};
    }
};

} // namespace

Element selectable_text(Id id, TranscriptText source)
{
    for (auto const& link : source.links)
        source.runs.push_back({.begin = link.range.start, .end = link.range.end, .cursor = Cursor::Hand});
    if (auto const selected = source.selection->selected_range(source.row_key, source.text))
        source.runs.push_back({.begin = selected->start, .end = selected->end, .background = source.selection_color});

    auto const* row = frame_new<SelectableRow>(source.row_key, std::move(source.links), std::move(source.selection));
    // The message after the colon has a writing direction of its own: "Brick: hello", "Not sent to Brick: hello".
    auto const colon = source.text.find(": ");
    auto const quote = colon == source.text.npos ? colon : colon + 2;
    auto const element = text(source.text, source.runs, quote).id(id).cursor(Cursor::Text);
    auto const press = [row](Event const& event) { row->on_mouse_down(event); };
    auto const move = [row](Event const& event) { row->on_mouse_move(event); };
    element.on(Event::Press, press, Where::Anywhere);
    // Every listener call costs a frame, so moves have a listener only during a drag.
    if (row->selection->dragging)
        element.on(Event::Move, move, Where::Anywhere);
    return element;
}

Element selection_area(Element texts, std::shared_ptr<TranscriptSelection> selection)
{
    texts.on_press([selection](Event const& press) {
        *selection = {.anchor = press.shift ? selection->anchor : std::nullopt, .dragging = true};
    });
    // Called after the listeners of the texts, which set the head.
    auto const set_anchor = [selection](Event const&) {
        if (!selection->anchor)
            selection->anchor = selection->head;
    };
    texts.on(Event::Press, set_anchor, Where::Anywhere);
    auto const end_drag = [selection](Event const& release) {
        if (release.button != Button::Left)
            return;
        selection->dragging = false;
        auto const pressed = std::exchange(selection->pressed_link, std::nullopt);
        if (!pressed || std::hypot(release.x - pressed->place.x, release.y - pressed->place.y) >= drag_threshold)
            return;
        selection->clear_selection();
        // If `open_address` refuses the link, the click has no effect.
        std::ignore = open_address(pressed->url);
    };
    return texts.on(Event::Release, end_drag, Where::Anywhere);
}

} // namespace ui
