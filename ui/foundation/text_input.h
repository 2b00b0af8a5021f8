#pragma once

#include "toolkit/text.h"
#include "toolkit/window.h"
#include "toolkit/window_handle.h"
#include "ui/foundation/text_input_state.h"

#include <functional>
#include <memory>

namespace ui {

struct TextInputStyle {
    toolkit::Color placeholder_color = toolkit::rgb(0x5e8291);
    toolkit::Color caret_color = toolkit::rgb(0x89d5ff);
    float caret_width = 1;
};

/// Recolours a span of the text. Any part past the end of the text is ignored.
struct TextHighlight {
    size_t start = 0, end = 0;
    toolkit::Color color;
    toolkit::Color background; ///< none by default
};

/// A single-line text input. It takes its font and colour from the element it is put into.
class TextInputView : public std::enable_shared_from_this<TextInputView> {
public:
    static std::shared_ptr<TextInputView> create(std::string placeholder);

    std::string const& text() const { return state.text; }
    toolkit::FocusHandle focus_handle() const { return focus_handle_; }
    bool focused() const { return focused_; }

    // Edits by the owner of the input. Each is one undo step, and none calls `changed`.
    void set_text(std::string_view);
    void clear();

    /// Replaces the text and forgets the history, so that the old text cannot be restored.
    void reset(std::string_view = {});
    /// Clears the undo and redo history, and discards a paste that still waits for the clipboard.
    void forget_history();

    void set_placeholder(std::string);
    void focus(toolkit::Window&);
    /// Shows the caret and restarts its blinking, if the input has the focus and its window is active.
    void restart_blink();

    /// Fills the parent, with the line centred in its height.
    toolkit::Element render();

    /// Carries out a change that the user made: shows the caret, and calls `changed` if the text differs afterwards.
    void edit(std::function<void(TextInputState&)> const& change);
    /// Ends the input method's composition. Call this before any edit that is not the input method's own.
    void end_composition();

    TextInputState state;
    std::string placeholder;
    std::vector<TextHighlight> highlights;
    TextInputStyle style;
    std::function<void()> changed;

    /// Counts the calls of `forget_history`. A paste requested before the last call is discarded.
    std::uint64_t history_resets = 0;

private:
    class Line;
    class InputMethod;

    /// The line as the last frame showed it, for hit tests and for the input method.
    struct Painted {
        std::shared_ptr<toolkit::ShapedLine const> line;
        toolkit::Rect bounds;
        float scroll_offset = 0;

        float left() const { return bounds.x - scroll_offset; }
        toolkit::Rect bounds_of(ByteRange) const;
    };

    TextInputView() = default;

    void on_focus_change(bool focused);
    void follow_window(bool active);
    void stop_blink();
    void on_mouse_down(toolkit::Event const&);
    void on_mouse_move(toolkit::Event const&);
    void on_mouse_up(toolkit::Event const&);
    size_t offset_at(float x) const;

    toolkit::Element line();
    std::shared_ptr<toolkit::InputHandler> input_method();

    toolkit::FocusHandle focus_handle_ = toolkit::new_focus();
    toolkit::Subscription focus_subscription_;
    toolkit::WindowHandle window_; ///< the window that last drew the input
    toolkit::Task blink_task_;
    std::optional<Painted> painted_;
    bool focused_ = false;
    bool window_active_ = true;
    bool caret_visible_ = false;
    bool selecting_ = false;
};

} // namespace ui
