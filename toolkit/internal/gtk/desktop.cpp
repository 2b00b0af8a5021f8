#include "system/environment.h"
#include "system/files.h"
#include "toolkit/internal/desktop/application_state.h"
#include "toolkit/internal/drawing/owned.h"
#include "toolkit/internal/gtk/activation.h"
#include "toolkit/internal/gtk/window_host.h"

#include <epoxy/gl.h>

#include <clocale>
#include <malloc.h>

namespace toolkit {
namespace {

constexpr int decoding_threads = 2;

/// By default, the allocator keeps the pixels of dropped pictures for reuse, which costs tens of megabytes.
void return_large_blocks_to_system()
{
    mallopt(M_MMAP_THRESHOLD, 1 << 20);
}

/// Runs the task queue from GLib's main loop, which sleeps until the next task is due.
class TaskSource {
public:
    TaskSource()
    {
        g_source_attach(source_.get(), nullptr);
        g_source_set_ready_time(source_.get(), 0);
        application_state().tasks.set_waker([source = source_.get()] { g_source_set_ready_time(source, 0); });
    }

    ~TaskSource()
    {
        application_state().tasks.set_waker({});
        g_source_destroy(source_.get());
    }

private:
    static gboolean dispatch(GSource* source, GSourceFunc, gpointer)
    {
        // IBus runs the main loop while it handles a key. A task run now could close the key's window.
        if (g_main_depth() > 1) {
            g_source_set_ready_time(source, g_get_monotonic_time() + G_TIME_SPAN_MILLISECOND);
            return G_SOURCE_CONTINUE;
        }
        TaskQueue& tasks = application_state().tasks;
        tasks.run(now());
        if (auto const due = tasks.next_due())
            g_source_set_ready_time(
                source, g_get_monotonic_time() +
                            std::chrono::ceil<std::chrono::microseconds>(std::max(*due, now()) - now()).count());
        else
            g_source_set_ready_time(source, never);
        // If another thread has posted meanwhile, the lines above have overwritten its wake-up.
        if (tasks.next_due() == Instant::min())
            g_source_set_ready_time(source, 0);
        return G_SOURCE_CONTINUE;
    }

    static constexpr gint64 never = -1;
    static inline GSourceFuncs functions{.dispatch = dispatch};

    Owned<GSource, g_source_unref> source_{g_source_new(&functions, sizeof(GSource))};
};

class GtkDesktop final : public Desktop {
public:
    ~GtkDesktop() override { g_thread_pool_free(workers_, FALSE, TRUE); }

    void run()
    {
        while (!has_quit_)
            g_main_context_iteration(nullptr, TRUE);
    }

    Instant now() const override { return real_clock().now(); }
    std::unique_ptr<WindowHost> host(Scene& scene) override { return make_gtk_host(scene); }
    void quit() override { has_quit_ = true; }

    bool start_in_background(std::function<void()> work) override
    {
        g_thread_pool_push(workers_, new Work(std::move(work)), nullptr);
        return true;
    }

    void read_clipboard(std::function<void(std::string)> receive) override
    {
        using Receive = decltype(receive);
        auto const finish = [](GObject* board, GAsyncResult* result, gpointer data) {
            std::unique_ptr<Receive> const receiver(static_cast<Receive*>(data));
            if (OwnedText const text{gdk_clipboard_read_text_finish(GDK_CLIPBOARD(board), result, nullptr)})
                (*receiver)(text.get());
        };
        gdk_clipboard_read_text_async(clipboard(), nullptr, finish, new Receive(std::move(receive)));
    }

    void write_clipboard(std::string const& text) override { gdk_clipboard_set_text(clipboard(), text.c_str()); }

    Result<void> open_address(std::string const& address) override
    {
        GError* error = nullptr;
        GRef<GdkAppLaunchContext> const context(gdk_display_get_app_launch_context(gdk_display_get_default()));
        if (g_app_info_launch_default_for_uri(address.c_str(), G_APP_LAUNCH_CONTEXT(context.get()), &error))
            return {};
        return fail(std::string("could not open the address: ") + Owned<GError, g_error_free>(error)->message);
    }

    void accept_activation(std::string const& token) override { give_display_activation(token); }

private:
    using Work = std::function<void()>;

    static GdkClipboard* clipboard() { return gdk_display_get_clipboard(gdk_display_get_default()); }
    static void do_work(gpointer work, gpointer) { (*std::unique_ptr<Work>(static_cast<Work*>(work)))(); }

    GThreadPool* workers_ = g_thread_pool_new(do_work, nullptr, decoding_threads, FALSE, nullptr);
    TaskSource tasks_;
    bool has_quit_ = false;
};

/// Looks for devices of the kernel's drivers, of a vendor's own driver and of Linux under Windows.
bool has_graphics_device()
{
    return std::ranges::any_of(std::array{"/dev/dri", "/dev/nvidiactl", "/dev/dxg"},
                               [](char const* device) { return files::exists(device); });
}

/// Without a graphics device, GTK would load a software OpenGL: fifty megabytes that are never used or freed.
bool start_gtk(Environment const& environment)
{
    bool const disable_opengl =
        !environment.has("GSK_RENDERER") && !environment.non_empty("GDK_DEBUG") && !has_graphics_device();
    if (disable_opengl)
        g_setenv("GDK_DEBUG", "gl-disable", TRUE);
    bool const started = gtk_init_check();
    if (disable_opengl)
        g_unsetenv("GDK_DEBUG");
    return started;
}

bool has_gpu()
{
    GRef<GdkGLContext> const context(gdk_display_create_gl_context(gdk_display_get_default(), nullptr));
    if (!context || !gdk_gl_context_realize(context.get(), nullptr))
        return false;
    gdk_gl_context_make_current(context.get());
    auto const* name = reinterpret_cast<char const*>(glGetString(GL_RENDERER));
    bool const in_software = !name || g_str_has_prefix(name, "llvmpipe") || g_str_has_prefix(name, "softpipe");
    gdk_gl_context_clear_current();
    return !in_software;
}

bool has_session_bus(Environment const& environment)
{
    return environment.has("DBUS_SESSION_BUS_ADDRESS") || files::exists(Path(g_get_user_runtime_dir()) / "bus");
}

Result<void> open_display(Identity const& identity)
{
    Environment const environment = Environment::of_process();
    g_set_prgname(identity.id.c_str());
    g_set_application_name(identity.name.c_str());
    if (!has_session_bus(environment))
        g_setenv("GTK_A11Y", "none", FALSE);
    // The user's locale would change how the rest of the program reads and writes numbers.
    gtk_disable_setlocale();
    std::setlocale(LC_CTYPE, "");
    if (!start_gtk(environment))
        return fail("could not connect to the display");
    gtk_window_set_default_icon_name(identity.id.c_str());

    // Software OpenGL redraws the whole window for each typed letter, at twenty times the cost of Cairo.
    if (!environment.has("GSK_RENDERER") && !has_gpu())
        g_setenv("GSK_RENDERER", "cairo", TRUE);
    return {};
}

/// Hands copied text to the desktop's clipboard manager, since the text would otherwise go with this process.
void store_clipboard()
{
    constexpr guint longest_wait = 2000; // milliseconds
    // One of the two callbacks may come after this function has returned.
    static bool is_over = false;
    auto const finish = [](GObject*, GAsyncResult*, gpointer) { is_over = true; };
    auto const give_up = [](gpointer) { is_over = true; };
    gdk_clipboard_store_async(gdk_display_get_clipboard(gdk_display_get_default()), G_PRIORITY_DEFAULT, nullptr, finish,
                              nullptr);
    g_timeout_add_once(longest_wait, give_up, nullptr);
    while (!is_over)
        g_main_context_iteration(nullptr, TRUE);
}

} // namespace

Result<void> run(Identity const& identity, std::function<void()> const& start)
{
    return_large_blocks_to_system();
    TRY(open_display(identity));
    {
        GtkDesktop desktop;
        application_state().desktop = &desktop;
        start();
        desktop.run();
        application_state().leave_desktop();
    }
    gdk_display_flush(gdk_display_get_default());
    store_clipboard();
    return {};
}

} // namespace toolkit
