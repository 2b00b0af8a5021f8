/*
 * Runs a text input's focus, caret blinking and mouse selection, while `state` holds the text, the
 * selection and the history. `render` connects the listeners anew in each frame. Changes by the
 * user go through `edit`, which reports new text to `changed`; changes by the owner go through
 * `set_text`, which does not. Mouse positions become text offsets through `painted_`, the line as
 * last drawn.
 */
#include "ui/foundation/text_input.h"

#include "system/unicode.h"
#include "ui/foundation/text_input_actions.h"

namespace ui {

using namespace toolkit;

namespace {

constexpr auto blink_interval = 500ms;

} // namespace

std::shared_ptr<TextInputView> TextInputView::create(std::string placeholder)
{
    std::shared_ptr<TextInputView> input(new TextInputView);
    input->placeholder = std::move(placeholder);
    // The callback holds a plain pointer because the input owns the subscription. A shared pointer
    // here would make the input keep itself alive.
    input->focus_subscription_ =
        watch_focus(input->focus_handle_, [input = input.get()](bool focused) { input->on_focus_change(focused); });
    return input;
}

void TextInputView::set_text(std::string_view new_text)
{
    end_composition();
    // An unchanged text adds no undo step, but the caret still moves to the end.
    if (text_input::single_line(new_text) != state.text)
        state.replace_range({0, state.text.size()}, new_text, WithUndo::Yes);
    state.set_caret(state.text.size());
    window_.request_frame();
}

void TextInputView::clear()
{
    set_text({});
}

void TextInputView::reset(std::string_view new_text)
{
    set_text(new_text);
    // Must follow `set_text`, which has just put the old text into the undo history.
    forget_history();
}

void TextInputView::forget_history()
{
    ++history_resets;
    state.undo.clear();
    state.redo.clear();
    // The snapshot is replaced by an empty one, not removed, so that `end_composition` still sees
    // a composition under way.
    if (state.composition_snapshot)
        state.composition_snapshot.emplace();
}

void TextInputView::set_placeholder(std::string new_placeholder)
{
    // Owners call this in every frame. If each call requested another frame, drawing would never end.
    if (new_placeholder == placeholder)
        return;
    placeholder = std::move(new_placeholder);
    window_.request_frame();
}

void TextInputView::focus(Window& window)
{
    window.focus(focus_handle_);
    restart_blink();
}

void TextInputView::restart_blink()
{
    if (!focused_ || !window_active_)
        return;
    caret_visible_ = true;
    blink_task_ = every(blink_interval, [this] {
        caret_visible_ = !caret_visible_;
        window_.request_frame();
    });
    window_.request_frame();
}

void TextInputView::stop_blink()
{
    caret_visible_ = false;
    blink_task_.cancel();
}

/// Hides the caret while the window is inactive. Its blinking would cost frames while the user plays.
void TextInputView::follow_window(bool active)
{
    if (std::exchange(window_active_, active) == active)
        return;
    // Works for both directions: after the window turns inactive, `restart_blink` returns at once
    // and the caret stays hidden.
    stop_blink();
    restart_blink();
}

Element TextInputView::render()
{
    window_ = WindowHandle(current_window());
    follow_window(current_window().active());
    auto const self = shared_from_this();
    auto const press = [self](Event const& event) { self->on_mouse_down(event); };
    auto const move = [self](Event const& event) { self->on_mouse_move(event); };
    auto const release = [self](Event const& event) { self->on_mouse_up(event); };

    auto const input = div().id("ombrivantel-input").full().row().items(Align::Center).clip().cursor(Cursor::Text);
    input.focus(focus_handle_).on_press(press).on(Event::Release, release, Where::Anywhere);
    // During a selection the pointer may leave the input, so moves are then followed everywhere.
    input.on(Event::Move, move, selecting_ ? Where::Anywhere : Where::Inside);
    text_input::listen_to_actions(input, self);
    return input.child(line());
}

void TextInputView::edit(std::function<void(TextInputState&)> const& change)
{
    restart_blink();
    auto const before = state.text;
    change(state);
    window_.request_frame();
    // Compared by value, so caret moves, and edits that leave the same text, are not reported.
    if (state.text != before && changed)
        changed();
}

void TextInputView::end_composition()
{
    if (state.composition_snapshot && focused_)
        reset_input_method();
    state.end_composition();
}

void TextInputView::on_focus_change(bool focused)
{
    // Set before anything else, since `restart_blink` returns early while this is false.
    focused_ = focused;
    if (focused)
        return restart_blink();
    state.end_composition();
    stop_blink();
    window_.request_frame();
}

void TextInputView::on_mouse_down(Event const& event)
{
    focus(*event.window);
    if (event.shift)
        state.select_to(offset_at(event.x));
    else
        state.set_caret(offset_at(event.x));
    selecting_ = true;
}

void TextInputView::on_mouse_move(Event const& event)
{
    restart_blink();
    // Also ends a selection whose release never arrived, once a move comes without the left button
    // held.
    selecting_ = selecting_ && event.left_held;
    if (selecting_)
        state.select_to(offset_at(event.x));
}

void TextInputView::on_mouse_up(Event const& event)
{
    if (event.button != Button::Left)
        return;
    restart_blink();
    selecting_ = false;
}

// Returns 0 before the first frame. With the box at x = 10 and a scroll offset of 30, the line
// starts at -20, so a click at 50 is 70 into it. The painted line may be older than the text, or
// be the placeholder, so its index is fitted to the present text.
size_t TextInputView::offset_at(float x) const
{
    return painted_ ? unicode::floor_boundary(state.text, painted_->line->index_at(x - painted_->left())) : 0;
}

} // namespace ui
