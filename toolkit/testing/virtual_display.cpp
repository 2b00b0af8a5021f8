/*
 * Runs a separate desktop for tests with real windows: an X server, a bus and a window manager,
 * and on request a Wayland compositor and an input method. The constructor starts them in the
 * order of their needs, and most steps add to `environment_` what later processes need to find the
 * service. Tests launch programs, look up windows by title, and then work the pointer, keyboard
 * and clipboard through command line tools such as xdotool. Under Wayland the compositor is itself
 * one X window, so the same tools reach the windows inside it.
 */
#include "toolkit/testing/virtual_display.h"

#include "system/files.h"
#include "system/strings.h"
#include "system/testing/results.h"
#include "system/testing/tools.h"

#include <fmt/core.h>

#include <cmath>
#include <unistd.h>

namespace toolkit {
namespace {

constexpr char const* screen = "1600x1000x24";

// X treats the wheel as buttons: each notch up is a click of button 4, each notch down one of
// button 5.
constexpr char const *left_button = "1", *wheel_up = "4", *wheel_down = "5";

/// A bus that can start no services, so that no process outlives the bus.
constexpr char const* bus_configuration = R"(<busconfig>
  <type>session</type>
  <listen>unix:path={}</listen>
  <policy context="default"><allow send_destination="*"/><allow receive_sender="*"/><allow own="*"/></policy>
</busconfig>)";

// Windows without borders at 0, 0 have the same coordinates as the compositor's own X window, so
// pointer positions need no conversion. The echoed word is the line that `start_compositor` waits
// for.
constexpr char const* compositor_configuration = R"(
xwayland disable
for_window [title=".*"] floating enable, border none, move absolute position 0 0
focus_on_window_activation focus
output * resolution 1600x1000
exec echo ready
)";

constexpr std::string_view fcitx_profile = R"([Groups/0]
Name=Default
Default Layout=us
DefaultIM=hangul

[Groups/0/Items/0]
Name=keyboard-us

[Groups/0/Items/1]
Name=hangul

[GroupOrder]
0=Default
)";

// Together with `DefaultIM=hangul` above, this makes Korean input active without a switching key.
constexpr std::string_view fcitx_configuration = R"([Behavior]
ActiveByDefault=True
)";

std::string whole(float number)
{
    // The tools get whole pixels, rounded to the nearest: 10.6 becomes "11".
    return std::to_string(std::lround(number));
}

// Titles are looked up by regular expression. Escapes and anchors make the pattern match the whole
// title literally: "Chat (2)" becomes "^Chat \(2\)$".
std::string exact_pattern(std::string_view text)
{
    std::string pattern = "^";
    for (char const character : text) {
        if (std::string_view(R"(\^$.|?*+()[]{})").find(character) != std::string_view::npos)
            pattern += '\\';
        pattern += character;
    }
    return pattern + "$";
}

} // namespace

// Keeps the settings, caches and data of the started programs under `home_`. Some entries are only
// defaults: `start_compositor` replaces the runtime folder and the GDK backend, `start_fcitx` the
// input module.
VirtualDisplay::VirtualDisplay(InputMethod input_method, Protocol protocol)
    : environment_{{"HOME", home_.path()},
                   {"APPDATA", ""},
                   {"XDG_RUNTIME_DIR", home_.path()},
                   {"XDG_CONFIG_HOME", home_ / "config"},
                   {"XDG_CACHE_HOME", home_ / "cache"},
                   {"XDG_DATA_HOME", home_ / "data"},
                   {"LC_ALL", "C.UTF-8"},
                   {"GDK_BACKEND", "x11"},
                   {"GDK_DEBUG", "gl-disable"}, // Loading a software OpenGL only to reject it takes long.
                   {"G_DEBUG", "fatal-criticals"},
                   {"GIO_USE_VFS", "local"},
                   {"GSETTINGS_BACKEND", "memory"},
                   {"GTK_A11Y", "none"},
                   {"GTK_IM_MODULE", input_method == InputMethod::None ? "gtk-im-context-simple" : "ibus"}}
{
    // The order matters: the window manager needs the display, the compositor opens a window on
    // it, and the input method comes last because it needs the bus and, under Wayland, the
    // compositor.
    start_server();
    start_bus();
    start_window_manager();
    if (protocol == Protocol::Wayland)
        start_compositor();
    if (input_method == InputMethod::Hangul)
        protocol == Protocol::Wayland ? start_fcitx() : start_ibus();
}

// Stops the services in reverse order, since each needs the earlier ones.
VirtualDisplay::~VirtualDisplay()
{
    // A container does not promise to destroy its elements from back to front, so they are popped
    // one by one.
    while (!services_.empty())
        services_.pop_back();
}

Process& VirtualDisplay::start_service(Path const& program, std::vector<std::string> arguments, Command::Output output)
{
    // The process stays in `services_` until the destructor pops it. With a piped output the
    // caller can read the line that tells when the service is ready.
    return services_.emplace_back(start({program, std::move(arguments), {}, {}, output, Command::Output::Discarded}));
}

void VirtualDisplay::start_server()
{
    // "-r" turns off key repeat, which would start on a loaded machine before the release arrives.
    Process& server =
        start_service("Xvfb", {"-r", "-displayfd", "1", "-screen", "0", screen, "-nolisten", "tcp", "-noreset"},
                      Command::Output::Piped);
    // Xvfb chooses a free display and writes its number to descriptor 1 once it is ready, so a
    // line "99" gives ":99" and ends the wait.
    environment_["DISPLAY"] = ":" + must(server.read_line(patience));
    // The pointer starts in the middle of the screen, where it would hover over a new window.
    xdotool({"mousemove", "0", "0"});
}

void VirtualDisplay::start_bus()
{
    Path const configuration = home_ / "bus.conf";
    must(files::replace(configuration, as_bytes(fmt::format(bus_configuration, (home_ / "bus").string()))));
    Process& bus = start_service("dbus-daemon", {"--config-file", configuration, "--nofork", "--print-address"},
                                 Command::Output::Piped);
    // Reading the printed address also waits until the bus is listening.
    environment_["DBUS_SESSION_BUS_ADDRESS"] = must(bus.read_line(patience));
}

void VirtualDisplay::start_window_manager()
{
    // openbox runs the startup command once it is ready. A window that opens earlier is never shown.
    must(start_service("openbox", {"--sm-disable", "--startup", "echo ready"}, Command::Output::Piped)
             .read_line(patience));
}

void VirtualDisplay::start_compositor()
{
    Path const folder = home_ / "compositor", configuration = home_ / "sway.conf";
    create_directory(folder);
    must(files::replace(configuration, as_bytes(compositor_configuration)));
    environment_["XDG_RUNTIME_DIR"] = folder;
    environment_["SWAYSOCK"] = folder / "control";
    // These are arguments of `env`, so the assignments hold for this command alone and must
    // precede it. Sway then opens its output as an X window and draws it without OpenGL.
    std::vector<std::string> arguments{"WLR_BACKENDS=x11", "WLR_RENDERER=pixman"};
    if (geteuid() == 0) {
        // Sway refuses to run as root, so `nobody` runs it and needs access to these files.
        using std::filesystem::perms;
        permissions(folder, perms::all);
        permissions(configuration, perms::others_read, std::filesystem::perm_options::add);
        // The right to execute lets `nobody` pass through the folder to the files in it, without
        // the right to list it.
        permissions(home_.path(), perms::others_exec, std::filesystem::perm_options::add);
        arguments.insert(arguments.end(), {"setpriv", "--reuid=nobody", "--regid=nogroup", "--clear-groups"});
    }
    arguments.insert(arguments.end(), {"sway", "--config", configuration});
    must(start_service("env", std::move(arguments), Command::Output::Piped).read_line(patience));
    // Clients look for this socket in `XDG_RUNTIME_DIR`. That folder is new and holds no other
    // socket, so sway takes its first name.
    environment_["WAYLAND_DISPLAY"] = "wayland-1";
    environment_["GDK_BACKEND"] = "wayland";
    // Sway can be ready before its X window is active, hence the polling. No other window has been
    // opened so far, so the active one is the compositor's. A set `compositor_` later tells the
    // other methods that they are dealing with Wayland.
    wait_for("the compositor's window", [this] {
        auto const active = run("xdotool", {"getactivewindow"});
        if (active)
            compositor_ = {active->at(0)};
        return active.has_value();
    });
}

void VirtualDisplay::start_ibus()
{
    std::string const address = "unix:path=" + (home_ / "ibus").string();
    // The daemon and its clients get the same fixed address, so that no client has to search for
    // it.
    environment_["IBUS_ADDRESS"] = address;
    environment_["ASAN_OPTIONS"] = "fast_unwind_on_malloc=0"; // See scripts/leaks.supp.
    Process const& daemon =
        start_service("ibus-daemon", {"--address", address, "--panel", "disable", "--emoji-extension", "disable",
                                      "--config", "/usr/libexec/ibus-memconf"});
    input_method_ = daemon.id();
    wait_for("the input method", [this] {
        // The daemon may not answer yet, so a failure here is ignored; only reading the engine
        // back ends the wait.
        std::ignore = run("ibus", {"engine", "hangul"});
        return run("ibus", {"engine"}) == std::vector<std::string>{"hangul"};
    });
}

void VirtualDisplay::start_fcitx()
{
    Path const folder = home_ / "config/fcitx5";
    create_directories(folder);
    must(files::replace(folder / "profile", as_bytes(fcitx_profile)));
    must(files::replace(folder / "config", as_bytes(fcitx_configuration)));
    // GTK now reaches the input method through the compositor, not through ibus.
    environment_["GTK_IM_MODULE"] = "wayland";
    input_method_ = start_service("fcitx5", {"--disable=classicui,kimpanel,notificationitem,notifications"}).id();
}

Process VirtualDisplay::start(Command command) const
{
    // `insert` keeps entries that exist, so a variable set by the command itself wins over the one
    // of the display.
    command.environment.insert(environment_.begin(), environment_.end());
    return must(Process::start(command));
}

Result<std::vector<std::string>> VirtualDisplay::run(Path const& program, std::vector<std::string> arguments) const
{
    Process process = start({program, arguments, {}, {}, Command::Output::Piped, Command::Output::Discarded});
    std::vector<std::string> lines;
    // The output is read before the wait, since a program that has filled its pipe could not end.
    // The first read that yields no line ends the loop.
    while (auto const line = process.read_line(patience))
        lines.push_back(*line);
    if (int const status = TRY(process.wait(patience)))
        return fail(fmt::format("{} {} ended with status {}", program.string(), strings::join(arguments, " "), status));
    return lines;
}

void VirtualDisplay::wait_for(std::string_view what, std::function<bool()> const& holds)
{
    eventually(what, holds);
}

std::vector<std::string> VirtualDisplay::xdotool(std::vector<std::string> arguments) const
{
    return must(run("xdotool", std::move(arguments)));
}

bool VirtualDisplay::command_window(std::string_view title, std::string command) const
{
    // Success also tells that a window with this title exists, which `find` uses with "nop", a
    // command that does nothing.
    return run("swaymsg", {fmt::format("[title=\"{}\"]", exact_pattern(title)), std::move(command)}).has_value();
}

std::optional<VirtualDisplay::WindowId> VirtualDisplay::find(std::string_view title) const
{
    // Windows under Wayland have no X number of their own, so the compositor's stands for each of
    // them once the title is found.
    if (compositor_)
        return command_window(title, "nop") ? compositor_ : std::nullopt;
    auto const found = run("xdotool", {"search", "--onlyvisible", "--name", exact_pattern(title)});
    return found && !found->empty() ? std::optional(WindowId{found->front()}) : std::nullopt;
}

bool VirtualDisplay::shows(std::string_view title) const
{
    return find(title).has_value();
}

VirtualDisplay::WindowId VirtualDisplay::window(std::string_view title) const
{
    std::optional<WindowId> found;
    wait_for(fmt::format("the window \"{}\"", title), [&] { return (found = find(title)).has_value(); });
    // Under Wayland this gives the keyboard to the compositor, and the "focus" command then passes
    // it on to the titled window.
    xdotool({"windowactivate", "--sync", found->number});
    if (compositor_)
        command_window(title, "focus");
    return *found;
}

Rect VirtualDisplay::bounds(WindowId const& window) const
{
    auto const facts = must(run("xwininfo", {"-id", window.number}));
    // Finds the line that starts with the label and reads the number after it, so "Width: 640"
    // gives 640.
    auto const fact = [&facts](std::string_view label) {
        for (std::string_view const line : facts)
            if (auto const trimmed = strings::trim_ascii(line); trimmed.starts_with(label))
                return static_cast<float>(
                    strings::parse_integer<int>(strings::trim_ascii(trimmed.substr(label.size()))).value());
        throw std::runtime_error(fmt::format("xwininfo did not tell \"{}\"", label));
    };
    return {fact("Absolute upper-left X:"), fact("Absolute upper-left Y:"), fact("Width:"), fact("Height:")};
}

void VirtualDisplay::screenshot(WindowId const& window, Path const& png) const
{
    must(run("import", {"-window", window.number, "png32:" + png.string()}));
}

Color VirtualDisplay::pixel(WindowId const& window, Point at) const
{
    // The last line reads "0,0: (1,2,3)  #010203  srgb(1,2,3)".
    auto const crop = fmt::format("1x1+{}+{}", whole(at.x), whole(at.y));
    auto const line =
        must(run("import", {"-silent", "-window", window.number, "-crop", crop, "-depth", "8", "txt:-"})).back();
    // Takes the six digits after "#", so "#010203" gives 0x010203. The depth of 8 above keeps each
    // channel at two digits.
    return rgb(strings::parse_integer<uint32_t>(line.substr(line.find('#') + 1, 6), 16).value());
}

void VirtualDisplay::move(WindowId const& window, Point to) const
{
    // xdotool wants screen coordinates: for a window at (100, 50), the point (10, 20) becomes
    // (110, 70). The place is asked each time, as the window may have moved.
    Rect const place = bounds(window);
    xdotool({"mousemove", whole(place.x + to.x), whole(place.y + to.y)});
}

void VirtualDisplay::click(WindowId const& window, Point at, int clicks) const
{
    move(window, at);
    xdotool({"click", "--repeat", std::to_string(clicks), "--delay", "20", left_button});
}

void VirtualDisplay::wheel(WindowId const& window, Point at, int notches) const
{
    move(window, at);
    // The sign chooses the button and the size the number of clicks: -3 gives three notches up.
    xdotool(
        {"click", "--repeat", std::to_string(std::abs(notches)), "--delay", "20", notches > 0 ? wheel_down : wheel_up});
}

// Presses wherever the pointer is. With `move_by` and `release` it makes up a drag.
void VirtualDisplay::press() const
{
    xdotool({"mousedown", left_button});
}

void VirtualDisplay::release() const
{
    xdotool({"mouseup", left_button});
}

void VirtualDisplay::move_by(Point distance) const
{
    // The "--" ends the options, so that a distance of -5 is not read as one. `type` needs it for
    // texts that begin with a dash.
    xdotool({"mousemove_relative", "--", whole(distance.x), whole(distance.y)});
}

void VirtualDisplay::key(std::string_view keys) const
{
    xdotool({"key", std::string(keys)});
}

void VirtualDisplay::type(std::string_view text) const
{
    xdotool({"type", "--", std::string(text)});
}

std::string VirtualDisplay::clipboard() const
{
    // A failure of xclip, as when nothing has been copied, counts as an empty clipboard.
    return strings::join(run("xclip", {"-selection", "clipboard", "-out"}).value_or(std::vector<std::string>{}), "\n");
}

void VirtualDisplay::set_clipboard(std::string_view text)
{
    Path const file = home_ / "clipboard";
    must(files::replace(file, as_bytes(text)));
    // X stores no clipboard text; the owner has to serve it on request. "-quiet" keeps xclip in
    // the foreground, so it goes on as a service of this display.
    start_service("xclip", {"-selection", "clipboard", "-quiet", "-in", file});
    // xclip takes the clipboard some time after its start, so this waits until the text can be
    // read back.
    wait_for("the clipboard", [&] { return clipboard() == text; });
}

} // namespace toolkit
