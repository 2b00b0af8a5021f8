#pragma once

#include "toolkit/internal/scene/frame_counts.h"
#include "toolkit/testing/test_desktop.h"
#include "toolkit/toolkit.h"

#include <iosfwd>

namespace toolkit {

class Scene;

// For the messages of failed expectations.
void PrintTo(Rect, std::ostream*);
void PrintTo(Color, std::ostream*);

/// Drives a window without a display:
///
///     TestWindow window(view);
///     window.click({"member", 1002});
///     window.type("hi");
///     window.key("enter");
///     EXPECT_EQ(window.read({"row", 7}), "[19:00] | You: hi");
///
/// Every action ends by running posted functions and drawing a frame. An id stands for the first element of the last
/// frame that has this id; an unknown id fails the test. List items exist only while they are in view.
class TestWindow {
public:
    /// Opens a window on the `TestDesktop`, which is created if there is none, and draws the first frame.
    explicit TestWindow(View, float width = 1180, float height = 780);
    /// Drives a window that the code under test has opened.
    explicit TestWindow(Window&);
    ~TestWindow();

    Window& window() const;
    TestDesktop& desktop() const;
    bool is_open() const;

    // What the window shows.
    bool has(Id) const;
    /// Whether the element exists and is at least partly visible.
    bool is_in_sight(Id) const;
    Rect bounds(Id) const;
    Point middle_of(Id) const; ///< of the visible part
    /// The texts within an element or the whole window, joined by " | ". Lines painted by custom elements count.
    std::string read(Id) const;
    std::string read() const;
    /// Whether some text contains `part`.
    bool shows(std::string_view part) const;
    /// The bounds of `part` in the frontmost text that contains it; of its first line if `part` is wrapped.
    Rect text_bounds(std::string_view part) const;
    /// One line for each element, indented by depth.
    std::string tree() const;
    std::string tree(Id) const;
    Cursor cursor() const;
    Color pixel(Point);
    Pixels pixels();
    Pixels pixels(Rect part);
    Result<void> png(std::string const& path);
    /// Whether the window has asked for another frame.
    bool wants_frame() const;
    FrameCounts counts() const;

    // The pointer. An id stands for the middle of the visible part of its element.
    void move(Point);
    void hover(Id);
    void press(Point, Button = Button::Left, int clicks = 1);
    void release(Point, Button = Button::Left);
    void click(Point, int clicks = 1);
    void click(Id, int clicks = 1);
    void click_text(std::string_view part);
    void drag(Point from, Point to);
    void wheel(Point, float dy);
    void wheel(Id, float dy);
    /// Holds modifiers such as "shift" or "ctrl-shift" during pointer events, until called with an empty text.
    void hold(std::string_view modifiers);

    // The keyboard.
    void key(std::string_view keys); ///< as in `bind_key`: "enter", "ctrl-shift-z"
    void type(std::string_view);     ///< one key for each character
    InputHandler* input() const;     ///< of the focused text input, if any

    // An input method, which on Wayland sends nothing but text. On X11 the window gets the first key of a composition
    // before the input method does.
    void compose(std::string_view unfinished, std::string_view first_key = {}); ///< empty text cancels the composition
    void commit(std::string_view);

    // Time and size.
    void frame();
    void advance(Duration); ///< as `TestDesktop::advance`, then a frame
    void resize(float width, float height);

private:
    Scene& scene() const;
    Node const* require(Id) const;
    void send(Event);
    bool is_left_for_typing(Event key, std::string const& typed);
    void strike(Event const& key, std::string const& typed);

    std::unique_ptr<TestDesktop> own_desktop_;
    std::weak_ptr<Scene> scene_;
    bool opened_here_ = false;
    Event held_; ///< only its modifiers and `left_held` matter
};

} // namespace toolkit
