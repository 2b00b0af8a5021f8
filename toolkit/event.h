#pragma once

#include "toolkit/frame_memory.h"
#include "toolkit/geometry.h"
#include "toolkit/task.h"

#include <string_view>

namespace toolkit {

class Window;

enum class Button : uint8_t { None, Left, Middle, Right };
enum class Cursor : uint8_t { Arrow, Hand, Text, ResizeX, ResizeY, Forbidden };

/// An input event, as listeners get it. The window draws a new frame after any listener has run.
///
/// Pointer events go to all elements under the pointer, siblings too, from the front to the first one that occludes.
/// Their `capture` listeners are called first, back to front, then the others, front to back, until one calls `stop`.
/// `Outside` and `Anywhere` listeners are called afterwards, even if the event was stopped.
///
/// Keys are offered in this order: to an input method that is composing; to bindings without a context; to `capture`
/// listeners from the root inwards; to key listeners from the focused element outwards; to bindings of key contexts; to
/// the focused text input. The root gets keys even when nothing has the focus. If an input method sends text without a
/// key, listeners get the first text of each composition as a key.
struct Event {
    enum Type : uint8_t {
        Press,
        Release,
        Move,
        Wheel, ///< unless stopped, it then scrolls the innermost box that can scroll
        Click, ///< left press and release on one element with no drag between, or Enter or Space while focused
        Key,
        Drag, ///< a move while an element with a `drag` payload is being dragged
        Drop, ///< the end of a drag, just before the `Release`
    };

    Type type = Move;
    float x = 0, y = 0;
    float dx = 0, dy = 0; ///< of the wheel, in pixels; positive towards the content's end
    Button button = Button::None;
    int clicks = 0; ///< 2 for the second press of a double click
    bool left_held = false;
    bool shift = false, ctrl = false, alt = false, super = false;
    bool by_key = false;    ///< a click made with the keyboard
    std::string_view key;   ///< "a", "1", ",", "enter", "escape", "tab", "space", "up", "pageup", "backspace", "f5"
    std::string_view typed; ///< the text that the key would insert, if any
    uint64_t payload = 0;   ///< of a drag

    // About the element whose listener is called:
    Rect bounds;
    bool inside = false;   ///< the pointer is over the element and nothing occludes it
    bool slipped = false;  ///< the element has just moved under the pointer, so the user may have aimed at another
    size_t text_index = 0; ///< of a text: the character boundary nearest to the pointer, in bytes
    bool on_text = false;  ///< the pointer is exactly on a character
    size_t char_index = 0; ///< if `on_text`, the first byte of the character under the pointer

    Window* window = nullptr;
    mutable bool stopped = false;

    Point position() const { return {x, y}; }
    void stop() const { stopped = true; }
};

using Listener = Fn<void(Event const&)>;

/// Where the pointer must be, relative to an element, for the element's listener to be called.
enum class Where : uint8_t { Inside, Outside, Anywhere };

/// Names something that can hold the keyboard focus. The default value names nothing.
struct FocusHandle {
    uint32_t id = 0;

    explicit operator bool() const { return id != 0; }
    bool operator==(FocusHandle const&) const = default;
};

FocusHandle new_focus();

/// Tells `changed` at once whenever the handle gains (true) or loses (false) the focus of a window.
Subscription watch_focus(FocusHandle, std::function<void(bool)> changed);

} // namespace toolkit
