#include "toolkit/internal/gtk/window_host.h"

#include "toolkit/internal/drawing/renderer.h"
#include "toolkit/internal/gtk/events.h"
#include "toolkit/internal/gtk/input_method.h"
#include "toolkit/internal/gtk/signals.h"
#include "toolkit/internal/scene/scene.h"

#include <gdk/wayland/gdkwayland.h>

#include <array>
#include <cmath>

namespace toolkit {
namespace {

/// A window with its own title bar has no frame, so it is resized by dragging this margin along its edges.
constexpr float resize_margin = 5;

/// A press that slips farther than this is a drag: no tap of a finger, and on X11 a move of the window by its title
/// bar.
constexpr float drag_threshold = 8;

struct ResizeEdge {
    GdkSurfaceEdge edge;
    char const* cursor;
};

/// By row and column of the window; the middle has no edge.
constexpr std::optional<ResizeEdge> resize_edges[3][3] = {
    {{{GDK_SURFACE_EDGE_NORTH_WEST, "nw-resize"}},
     {{GDK_SURFACE_EDGE_NORTH, "n-resize"}},
     {{GDK_SURFACE_EDGE_NORTH_EAST, "ne-resize"}}},
    {{{GDK_SURFACE_EDGE_WEST, "w-resize"}}, {}, {{GDK_SURFACE_EDGE_EAST, "e-resize"}}},
    {{{GDK_SURFACE_EDGE_SOUTH_WEST, "sw-resize"}},
     {{GDK_SURFACE_EDGE_SOUTH, "s-resize"}},
     {{GDK_SURFACE_EDGE_SOUTH_EAST, "se-resize"}}},
};

char const* cursor_name(Cursor cursor)
{
    switch (cursor) {
    case Cursor::Hand: return "pointer";
    case Cursor::Text: return "text";
    case Cursor::ResizeX: return "ew-resize";
    case Cursor::ResizeY: return "ns-resize";
    case Cursor::Forbidden: return "not-allowed";
    case Cursor::Arrow: break;
    }
    return "default";
}

/// A window with a single widget, which receives all events and draws the scene's render nodes.
class GtkHost final : public WindowHost {
public:
    explicit GtkHost(Scene& scene) : scene_(scene), window_(GTK_WINDOW(gtk_window_new())), canvas_(new_canvas(this))
    {
        WindowOptions const& options = scene.options();
        gtk_window_set_title(window_, options.title.c_str());
        gtk_window_set_default_size(window_, static_cast<int>(options.size.w), static_cast<int>(options.size.h));
        gtk_window_set_decorated(window_, options.title_bar == TitleBar::System);
        gtk_window_set_handle_menubar_accel(window_, FALSE);
        gtk_widget_set_size_request(canvas_, static_cast<int>(options.min_size.w),
                                    static_cast<int>(options.min_size.h));
        gtk_widget_set_focusable(canvas_, TRUE);
        gtk_window_set_child(window_, canvas_);
        input_method_.emplace(scene, canvas_);

        gtk_widget_add_controller(canvas_, controller_);
        connect<&GtkHost::on_event>(controller_, "event", this);
        gtk_widget_add_controller(canvas_, crossings_);
        connect<&GtkHost::on_enter>(crossings_, "enter", this);
        connect<&GtkHost::on_leave>(crossings_, "leave", this);
        connect<&GtkHost::on_close_request>(window_, "close-request", this);
        connect<&GtkHost::on_state_changed>(window_, "notify::is-active", this);
        connect<&GtkHost::on_state_changed>(window_, "notify::maximized", this);
        if (options.title_bar == TitleBar::Own && is_on_wayland())
            refuse_title_bar();
        gtk_widget_grab_focus(canvas_);
        gtk_window_present(window_);
    }

    ~GtkHost() override
    {
        input_method_.reset();
        for (gpointer sender : std::array<gpointer, 3>{controller_, crossings_, window_})
            g_signal_handlers_disconnect_by_data(sender, this);
        if (tick_)
            gtk_widget_remove_tick_callback(canvas_, tick_);
        gtk_window_destroy(window_);
    }

    // GTK ignores a draw that is queued during a draw, so frames are requested through the frame clock.
    void schedule_frame() override
    {
        auto const on_tick = [](GtkWidget* canvas, GdkFrameClock*, gpointer host) -> gboolean {
            static_cast<GtkHost*>(host)->tick_ = 0;
            gtk_widget_queue_draw(canvas);
            return G_SOURCE_REMOVE;
        };
        if (!tick_)
            tick_ = gtk_widget_add_tick_callback(canvas_, on_tick, this, nullptr);
    }

    void activate() override { gtk_window_present(window_); }
    bool active() const override { return gtk_window_is_active(window_); }
    void minimize() override { gtk_window_minimize(window_); }
    void toggle_maximized() override { (maximized() ? gtk_window_unmaximize : gtk_window_maximize)(window_); }
    bool maximized() const override { return gtk_window_is_maximized(window_); }
    void reset_input_method() override { input_method_->reset(); }

private:
    struct Canvas {
        GtkWidget widget;
        GtkHost* host;
    };

    static GtkWidget* new_canvas(GtkHost* host)
    {
        auto const set_up_class = [](gpointer type, gpointer) {
            GTK_WIDGET_CLASS(type)->snapshot = [](GtkWidget* widget, GtkSnapshot* snapshot) {
                reinterpret_cast<Canvas*>(widget)->host->on_snapshot(snapshot);
            };
        };
        static GType const type =
            g_type_register_static_simple(GTK_TYPE_WIDGET, "ToolkitCanvas", sizeof(GtkWidgetClass), set_up_class,
                                          sizeof(Canvas), nullptr, G_TYPE_FLAG_FINAL);
        auto* canvas = static_cast<Canvas*>(g_object_new(type, nullptr));
        canvas->host = host;
        return &canvas->widget;
    }

    void on_snapshot(GtkSnapshot* snapshot)
    {
        scene_.resize(
            {static_cast<float>(gtk_widget_get_width(canvas_)), static_cast<float>(gtk_widget_get_height(canvas_))},
            static_cast<float>(gtk_widget_get_scale_factor(canvas_)));
        // The last frame is still current if an event has just drawn it, or if GTK redraws an uncovered window.
        if (scene_.wants_frame())
            scene_.draw();
        if (GskRenderNode* frame = scene_.renderer().frame())
            gtk_snapshot_append_node(snapshot, frame);
        input_method_->follow(active());
        show_cursor();
    }

    bool is_on_wayland() const { return GDK_IS_WAYLAND_DISPLAY(gtk_widget_get_display(canvas_)); }

    /// On Wayland, GTK asks the desktop for a title bar unless the window has one of GTK's, even if it is undecorated.
    void refuse_title_bar()
    {
        GtkWidget* const hidden_bar = gtk_box_new(GTK_ORIENTATION_HORIZONTAL, 0);
        gtk_widget_set_visible(hidden_bar, FALSE);
        gtk_window_set_titlebar(window_, hidden_bar);
        gtk_widget_remove_css_class(GTK_WIDGET(window_), "csd"); // has round corners
    }

    bool on_close_request()
    {
        scene_.close();
        return true;
    }

    void on_state_changed(GParamSpec*)
    {
        // The button of a drag may have been released while another window or workspace was in front.
        GdkSeat* const seat = gdk_display_get_default_seat(gtk_widget_get_display(canvas_));
        if (scene_.pointer().is_pressed() && !is_left_held(gdk_seat_get_pointer(seat)))
            scene_.handle_pointer({.type = Event::Move, .x = pointer_.x, .y = pointer_.y});
        scene_.request_frame();
    }

    void on_enter(double x, double y)
    {
        pointer_ = {static_cast<float>(x), static_cast<float>(y)};
        if (!scene_.pointer().is_pressed())
            scene_.handle_pointer({.type = Event::Move, .x = pointer_.x, .y = pointer_.y});
    }

    void on_leave() { scene_.pointer_left(); }

    using Handler = void (GtkHost::*)(GdkEvent*);

    static Handler handler_of(GdkEvent* event)
    {
        switch (gdk_event_get_event_type(event)) {
        case GDK_MOTION_NOTIFY: return &GtkHost::on_motion;
        case GDK_BUTTON_PRESS: return &GtkHost::on_press;
        case GDK_BUTTON_RELEASE: return &GtkHost::on_release;
        case GDK_SCROLL: return &GtkHost::on_wheel;
        case GDK_TOUCH_BEGIN: return &GtkHost::on_touch;
        case GDK_TOUCH_END: return &GtkHost::on_lift;
        case GDK_KEY_PRESS: return &GtkHost::on_key;
        case GDK_KEY_RELEASE: return &GtkHost::on_key_release;
        default: return nullptr;
        }
    }

    /// IBus runs the main loop while it handles a key. Events that arrive meanwhile are queued.
    bool on_event(GdkEvent* event)
    {
        if (!handler_of(event))
            return false;
        queued_events_.emplace_back(gdk_event_ref(event));
        if (queued_events_.size() > 1)
            return true;
        for (; !queued_events_.empty(); queued_events_.pop_front()) {
            GdkEvent* const next = queued_events_.front().get();
            (this->*handler_of(next))(next);
            show_cursor();
        }
        return true;
    }

    /// Event positions are relative to the surface, which may have a shadow and a title bar around the canvas.
    Event at_pointer(Event::Type type, GdkEvent* source)
    {
        double x = 0, y = 0, shadow_x = 0, shadow_y = 0;
        if (gdk_event_get_position(source, &x, &y)) {
            gtk_native_get_surface_transform(GTK_NATIVE(window_), &shadow_x, &shadow_y);
            gtk_widget_translate_coordinates(GTK_WIDGET(window_), canvas_, x - shadow_x, y - shadow_y, &x, &y);
            pointer_ = {static_cast<float>(x), static_cast<float>(y)};
        }
        Event event = with_modifiers(type, source);
        event.x = pointer_.x;
        event.y = pointer_.y;
        return event;
    }

    /// GDK reports the buttons held before the event; `left_held` is the state after the event.
    Event button_event(Event::Type type, GdkEvent* source)
    {
        Event event = at_pointer(type, source);
        event.button = button_of(source);
        if (event.button == Button::Left)
            event.left_held = type == Event::Press;
        return event;
    }

    void on_motion(GdkEvent* source)
    {
        Event const move = at_pointer(Event::Move, source);
        if (!move.left_held)
            title_press_.reset();
        if (!title_press_)
            scene_.handle_pointer(move);
        else if (has_slipped())
            drag_window(std::exchange(title_press_, {}).get(), {});
    }

    void on_release(GdkEvent* source)
    {
        if (!std::exchange(title_press_, {}))
            scene_.handle_pointer(button_event(Event::Release, source));
    }

    void on_press(GdkEvent* source)
    {
        Event press = button_event(Event::Press, source);
        pressed_ = pointer_;
        press.clicks = clicks_.count(press, gdk_event_get_time(source));
        if (scene_.pointer().position() != pointer_)
            scene_.handle_pointer(at_pointer(Event::Move, source));
        // A press that the window manager takes over is not sent to the scene, since no release would follow.
        if (press.button != Button::Left || !hand_to_window_manager(source, press.clicks))
            scene_.handle_pointer(press);
    }

    void on_touch(GdkEvent* source) { pressed_ = at_pointer(Event::Move, source).position(); }

    /// GTK sends no button events for a tap.
    void on_lift(GdkEvent* source)
    {
        Event press = button_event(Event::Press, source);
        if (has_slipped())
            return;
        press.clicks = clicks_.count(press, gdk_event_get_time(source));
        on_motion(source);
        scene_.handle_pointer(press);
        on_release(source);
    }

    bool has_slipped() const { return std::hypot(pointer_.x - pressed_.x, pointer_.y - pressed_.y) > drag_threshold; }

    bool hand_to_window_manager(GdkEvent* press, int clicks)
    {
        auto const resize = edge_under_pointer();
        if (!resize && scene_.pointer().area() != Area::Drag)
            return false;
        if (resize)
            drag_window(press, resize->edge);
        else if (clicks == 2)
            toggle_maximized();
        else if (is_on_wayland())
            drag_window(press, {});
        else // An X11 window manager would miss the release of a quick click, and keep moving the window.
            title_press_.reset(gdk_event_ref(press));
        return true;
    }

    bool is_left_held(GdkDevice* pointer) const
    {
        GdkModifierType held{};
        gdk_surface_get_device_position(gtk_native_get_surface(GTK_NATIVE(window_)), pointer, nullptr, nullptr, &held);
        return held & GDK_BUTTON1_MASK;
    }

    /// Resizes the window at an edge, or moves it. Does nothing if the button is already released, since the window
    /// would then stick to the pointer.
    void drag_window(GdkEvent* press, std::optional<GdkSurfaceEdge> edge)
    {
        auto* toplevel = GDK_TOPLEVEL(gtk_native_get_surface(GTK_NATIVE(window_)));
        GdkDevice* device = gdk_event_get_device(press);
        if (!is_left_held(device))
            return;
        double x = 0, y = 0;
        gdk_event_get_position(press, &x, &y);
        if (edge)
            gdk_toplevel_begin_resize(toplevel, *edge, device, GDK_BUTTON_PRIMARY, x, y, gdk_event_get_time(press));
        else
            gdk_toplevel_begin_move(toplevel, device, GDK_BUTTON_PRIMARY, x, y, gdk_event_get_time(press));
    }

    std::optional<ResizeEdge> edge_under_pointer() const
    {
        if (scene_.options().title_bar == TitleBar::System || maximized() || scene_.pointer().is_pressed())
            return {};
        auto const third = [](float at, float length) {
            return at < resize_margin ? 0 : at < length - resize_margin ? 1 : 2;
        };
        return resize_edges[third(pointer_.y, scene_.viewport().h)][third(pointer_.x, scene_.viewport().w)];
    }

    void on_wheel(GdkEvent* source)
    {
        Event wheel = at_pointer(Event::Wheel, source);
        Point const distance = wheel_distance(source);
        wheel.dx = distance.x;
        wheel.dy = distance.y;
        scene_.handle_pointer(wheel);
    }

    void on_key(GdkEvent* source)
    {
        bool const composing = input_method_->is_composing();
        if (composing && input_method_->filter(source))
            return;
        std::string const name = key_name(source), typed = typed_character(source);
        Event key = with_modifiers(Event::Key, source);
        key.key = name;
        key.typed = typed;
        if (!name.empty() && scene_.handle_key(key))
            return;
        input_method_->follow(true);
        // Without a focused text input, a letter needs no input method: listeners have already received it as a key.
        if (!composing && (scene_.input() || typed.empty()))
            input_method_->filter(source);
    }

    void on_key_release(GdkEvent* source) { input_method_->filter(source); }

    void show_cursor()
    {
        auto const resize = edge_under_pointer();
        char const* name = resize ? resize->cursor : cursor_name(scene_.pointer().cursor());
        if (std::exchange(cursor_, name) != name)
            gtk_widget_set_cursor_from_name(canvas_, name);
    }

    Scene& scene_;
    GtkWindow* window_; ///< owns the canvas, which owns the controllers
    GtkWidget* canvas_;
    GtkEventController* controller_ = gtk_event_controller_legacy_new();
    GtkEventController* crossings_ = gtk_event_controller_motion_new();
    std::optional<GtkInputMethod> input_method_;
    Owned<GdkEvent, gdk_event_unref> title_press_;               ///< the window moves once the pointer has slipped
    std::deque<Owned<GdkEvent, gdk_event_unref>> queued_events_; ///< the first one is being handled
    ClickCounter clicks_;
    Point pointer_; ///< wheel events have no position
    Point pressed_; ///< where a button or a finger came down
    std::string_view cursor_;
    guint tick_ = 0;
};

} // namespace

std::unique_ptr<WindowHost> make_gtk_host(Scene& scene)
{
    return std::make_unique<GtkHost>(scene);
}

} // namespace toolkit
