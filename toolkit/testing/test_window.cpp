/*
 * Drives one window as a user would and reads back what it shows. Input calls build an event, hand
 * it straight to the scene and end in `frame`, which runs the desktop's tasks and draws, so that
 * the next query sees the result. Queries walk the scene's node tree or rasterize it. The window
 * is held by a weak pointer, since an event may close it: `scene` throws once it is gone, and
 * `is_open` guards steps that can follow such a closing.
 */
#include "toolkit/testing/test_window.h"

#include "system/files.h"
#include "system/strings.h"
#include "system/unicode.h"
#include "toolkit/internal/desktop/application_state.h"
#include "toolkit/internal/drawing/renderer.h"
#include "toolkit/internal/drawing/surface.h"
#include "toolkit/internal/scene/keystroke.h"
#include "toolkit/internal/scene/scene.h"
#include "toolkit/testing/tree_text.h"

#include <fmt/core.h>
#include <gtest/gtest.h>

#include <cmath>

namespace toolkit {
namespace {

// Lies left of and above the window's origin. Lookups that have failed the test return it, so that
// pointer calls still get a point.
constexpr Point nowhere{-1, -1};

std::shared_ptr<Scene> scene_of(Window& window)
{
    for (auto const& scene : application_state().windows)
        if (scene.get() == &window)
            return scene;
    panic("this window is not open");
}

// Takes the first match in the order of `subtree`, so the earlier of two equal ids wins. Nodes
// without an id never match.
Node const* find(Node const& root, Id id)
{
    for (Node const* node : subtree(root))
        if (node->id == id)
            return node;
    return nullptr;
}

/// The character that a key types on an English keyboard.
std::string typed_by(Event const& key)
{
    if (key.ctrl || key.alt || key.super)
        return {};
    if (key.key == "space")
        return " ";
    // Named keys such as "enter" have several characters and type nothing, while "a" with shift
    // types "A".
    if (unicode::character_count(key.key) != 1)
        return {};
    return key.shift ? unicode::to_upper(key.key) : std::string(key.key);
}

// Has the form of cairo's write callback; `bytes` is the buffer that `png` hands over.
cairo_status_t append_bytes(void* bytes, unsigned char const* data, unsigned length)
{
    append(*static_cast<Bytes*>(bytes), {data, length});
    return CAIRO_STATUS_SUCCESS;
}

} // namespace

void PrintTo(Rect rect, std::ostream* out)
{
    *out << fmt::format("{} x {} at {}, {}", rect.w, rect.h, rect.x, rect.y);
}

void PrintTo(Color color, std::ostream* out)
{
    *out << fmt::format("0x{:08x}", color.rgba);
}

// `own_desktop_` is declared before `scene_` and so initialized first: the desktop must exist when
// `open_window` runs. If a test has made one already, nothing is owned here.
TestWindow::TestWindow(View view, float width, float height)
    : own_desktop_(TestDesktop::current_ ? nullptr : std::make_unique<TestDesktop>()),
      scene_(scene_of(open_window({.size = {width, height}}, std::move(view)))), opened_here_(true)
{
    frame();
}

TestWindow::TestWindow(Window& window) : scene_(scene_of(window))
{
    frame();
}

TestWindow::~TestWindow()
{
    // Closes only a window that this object opened; one opened by the code under test stays.
    if (auto const scene = scene_.lock(); scene && opened_here_)
        std::erase(application_state().windows, scene);
}

Scene& TestWindow::scene() const
{
    if (!is_open())
        throw std::logic_error("the window has been closed");
    // The temporary lock ends with this statement, so the reference is valid only while the
    // application keeps the window. Fetch it again after a step that may close the window.
    return *scene_.lock();
}

Window& TestWindow::window() const
{
    return scene();
}

TestDesktop& TestWindow::desktop() const
{
    return *TestDesktop::current_;
}

bool TestWindow::is_open() const
{
    return !scene_.expired();
}

// What the window shows.

Node const* TestWindow::require(Id id) const
{
    // A missing id marks the test as failed but does not stop it, so callers must cope with null,
    // as `bounds` does with an empty rectangle.
    Node const* node = find(*scene().root(), id);
    if (!node)
        ADD_FAILURE() << "no element has the id " << print_id(id) << "; the window reads: " << read();
    return node;
}

bool TestWindow::has(Id id) const
{
    return find(*scene().root(), id) != nullptr;
}

bool TestWindow::is_in_sight(Id id) const
{
    // Asks `has` first, because `require` alone would fail the test for an absent element.
    auto const* const node = has(id) ? require(id) : nullptr;
    return node && !node->visible_bounds().empty();
}

Rect TestWindow::bounds(Id id) const
{
    Node const* node = require(id);
    return node ? node->bounds : Rect{};
}

std::string TestWindow::read(Id id) const
{
    Node const* node = require(id);
    return node ? read_texts(*node) : "";
}

std::string TestWindow::read() const
{
    return read_texts(*scene().root());
}

bool TestWindow::shows(std::string_view part) const
{
    return std::ranges::any_of(subtree(*scene().root()),
                               [=](Node const* node) { return node->text.find(part) != std::string_view::npos; });
}

Rect TestWindow::text_bounds(std::string_view part) const
{
    auto const nodes = subtree(*scene().root());
    // Goes backwards to meet the frontmost text first. Nodes without content are passed over, as
    // it is the content that measures the text.
    for (auto node = nodes.rbegin(); node != nodes.rend(); ++node)
        if (size_t const begin = (*node)->text.find(part); begin != std::string_view::npos && (*node)->content)
            return (*node)->content->text_bounds(**node, begin, begin + part.size());
    ADD_FAILURE() << "no text contains " << strings::quoted(part) << "; the window reads: " << read();
    return {nowhere.x, nowhere.y, 0, 0};
}

std::string TestWindow::tree() const
{
    std::string layers;
    // Starts below the root, so the root gets no line and each layer begins without indentation.
    for (Node const* layer = scene().root()->first_child; layer; layer = layer->next)
        layers += print_tree(*layer);
    return layers;
}

std::string TestWindow::tree(Id id) const
{
    Node const* node = require(id);
    return node ? print_tree(*node) : "";
}

Cursor TestWindow::cursor() const
{
    return scene().pointer().cursor();
}

Color TestWindow::pixel(Point point)
{
    // Rounds down to the pixel that holds the point: (10.7, 3.2) reads the pixel at (10, 3). The
    // first of its four bytes becomes the highest of the number.
    return {read_big_endian<uint32_t>(pixels({std::floor(point.x), std::floor(point.y), 1, 1}).rgba)};
}

Pixels TestWindow::pixels()
{
    return pixels(scene().viewport());
}

Pixels TestWindow::pixels(Rect part)
{
    return scene().renderer().rasterize(part);
}

Result<void> TestWindow::png(std::string const& path)
{
    Surface const surface = TRY(to_surface(pixels()));
    Bytes file;
    // Success is zero, so any other status is an error. The picture is gathered in memory, and the
    // file is replaced only after the encoding has succeeded.
    if (cairo_status_t const status = cairo_surface_write_to_png_stream(surface.get(), append_bytes, &file))
        return fail(cairo_status_to_string(status));
    return files::replace(path, file);
}

bool TestWindow::wants_frame() const
{
    return scene().wants_frame();
}

FrameCounts TestWindow::counts() const
{
    return scene().counts();
}

// The pointer.

Point TestWindow::middle_of(Id id) const
{
    Node const* node = require(id);
    if (node && !node->visible_bounds().empty())
        return node->visible_bounds().center();
    if (node)
        ADD_FAILURE() << "nothing is visible of " << print_id(id);
    return nowhere;
}

void TestWindow::send(Event event)
{
    // The held state overwrites whatever the caller has set in these fields.
    event.shift = held_.shift;
    event.ctrl = held_.ctrl;
    event.alt = held_.alt;
    event.super = held_.super;
    event.left_held = held_.left_held;
    scene().handle_pointer(event);
    frame();
}

void TestWindow::move(Point to)
{
    send({.type = Event::Move, .x = to.x, .y = to.y});
}

void TestWindow::hover(Id id)
{
    move(middle_of(id));
}

void TestWindow::press(Point at, Button button, int clicks)
{
    // Moves there first unless the pointer is there already, so that hovering is up to date before
    // the press.
    if (scene().pointer().position() != at)
        move(at);
    window().activate();
    // Set before sending, so the press itself reports the button as held.
    held_.left_held |= button == Button::Left;
    send({.type = Event::Press, .x = at.x, .y = at.y, .button = button, .clicks = clicks});
}

void TestWindow::release(Point at, Button button)
{
    // Other buttons leave the state as it is. It is cleared even if the press has closed the
    // window, in which case no event is sent.
    held_.left_held &= button != Button::Left;
    if (is_open())
        send({.type = Event::Release, .x = at.x, .y = at.y, .button = button});
}

void TestWindow::click(Point at, int clicks)
{
    // A double click is a press with count 1, a release, a press with count 2 and a release. If an
    // earlier click closes the window, the next press throws.
    for (int count = 1; count <= clicks; ++count) {
        press(at, Button::Left, count);
        release(at);
    }
}

void TestWindow::click(Id id, int clicks)
{
    click(middle_of(id), clicks);
}

void TestWindow::click_text(std::string_view part)
{
    click(text_bounds(part).center());
}

void TestWindow::drag(Point from, Point to)
{
    press(from);
    // Stops halfway, so listeners get two moves with the button held: from (0, 0) to (10, 20) by
    // way of (5, 10).
    move({(from.x + to.x) / 2, (from.y + to.y) / 2});
    move(to);
    release(to);
}

void TestWindow::wheel(Point at, float dy)
{
    send({.type = Event::Wheel, .x = at.x, .y = at.y, .dy = dy});
}

void TestWindow::wheel(Id id, float dy)
{
    wheel(middle_of(id), dy);
}

void TestWindow::hold(std::string_view modifiers)
{
    bool const left_held = held_.left_held;
    // The added dash turns "ctrl-shift" into "ctrl-shift-", a keystroke of modifiers alone.
    held_ = parse_keystroke(std::string(modifiers) + "-");
    // Drops the key, which could refer to the temporary string above.
    held_.key = {};
    // The button survives, so modifiers can change during a drag.
    held_.left_held = left_held;
}

// The keyboard.

bool TestWindow::is_left_for_typing(Event key, std::string const& typed)
{
    key.typed = typed;
    window().activate();
    // The scene gets the key first and may move the focus, so the text input is looked up only
    // afterwards. The key is left for typing if nothing took it, it types something and an input
    // has the focus.
    return !scene().handle_key(key) && !typed.empty() && scene().input();
}

void TestWindow::strike(Event const& key, std::string const& typed)
{
    if (is_left_for_typing(key, typed))
        scene().commit(typed);
    frame();
}

void TestWindow::key(std::string_view keys)
{
    Event const event = parse_keystroke(keys);
    strike(event, typed_by(event));
}

void TestWindow::type(std::string_view text)
{
    for (char32_t const character : unicode::characters(text)) {
        // "A" becomes the key "a" with shift and types "A". The event only views `lower`, which
        // therefore has to live until `strike` returns.
        std::string const typed = unicode::encode(character), lower = unicode::to_lower(typed);
        strike({.type = Event::Key, .shift = lower != typed, .key = typed == " " ? "space" : std::string_view(lower)},
               typed);
    }
}

InputHandler* TestWindow::input() const
{
    return scene().input().get();
}

void TestWindow::compose(std::string_view unfinished, std::string_view first_key)
{
    Event const key = parse_keystroke(first_key);
    // Without a first key the text goes straight to the scene. With one, the composition starts
    // only if the window has left that key for typing. The offset marks the end of the text in
    // UTF-16 units, not bytes.
    if (first_key.empty() || is_left_for_typing(key, typed_by(key)))
        scene().compose(unfinished, unicode::utf16_offset(unfinished, unfinished.size()));
    if (unfinished.empty())
        scene().end_composition();
    frame();
}

void TestWindow::commit(std::string_view text)
{
    scene().commit(text);
    frame();
}

// Time and size.

void TestWindow::frame()
{
    // A task may close the window, so `is_open` is asked after this, and again after the draw.
    desktop().run_tasks();
    if (is_open())
        scene().draw();
    // A hover listener or focus change during the draw may have outdated the frame already.
    if (is_open())
        scene().catch_up();
}

void TestWindow::advance(Duration span)
{
    desktop().advance(span);
    // The desktop draws only windows that want a frame; this draws the window in any case.
    frame();
}

void TestWindow::resize(float width, float height)
{
    scene().resize({width, height});
    frame();
}

} // namespace toolkit
