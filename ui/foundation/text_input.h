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

/// Recolours a span of the text. What lies past the end of the text is ignored.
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

    // The owner's edits. Each leaves the old text one undo step away; none calls `changed`.
    void set_text(std::string_view);
    void clear();

    /// Starts over with this text: nothing that stood here before can be brought back.
    void reset(std::string_view = {});
    /// Leaves nothing for an undo to bring back.
    void forget_history();

    void set_placeholder(std::string);
    void focus(toolkit::Window&);
    /// Shows the caret at once and lets it blink from now on, if the keyboard types into this input.
    void restart_blink();

    /// Fills the parent, with the line centred in its height.
    toolkit::Element render();

    /// Carries out a change that the user made: shows the caret, and calls `changed` if the text differs afterwards.
    void edit(std::function<void(TextInputState&)> const& change);
    /// Comes before every edit that is not the input method's own.
    void end_composition();

    TextInputState state;
    std::string placeholder;
    std::vector<TextHighlight> highlights;
    TextInputStyle style;
    std::function<void()> changed;

    /// How often its history has been forgotten. What was asked for before is not for here any more.
    std::uint64_t forgotten = 0;

private:
    class Line;
    class InputMethod;

    /// The line as the last frame showed it. The pointer and the input method measure against this.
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
    size_t offset_at(toolkit::Point) const;

    toolkit::Element line();
    std::shared_ptr<toolkit::InputHandler> input_method();

    toolkit::FocusHandle focus_handle_ = toolkit::new_focus();
    toolkit::Subscription focus_subscription_;
    toolkit::WindowHandle window_; ///< the one that drew it last
    toolkit::Task blink_task_;
    std::optional<Painted> painted_;
    bool focused_ = false;
    bool window_active_ = true;
    bool caret_visible_ = false;
    bool selecting_ = false;
};

} // namespace ui
