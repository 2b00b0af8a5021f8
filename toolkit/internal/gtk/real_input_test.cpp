/*
 * Starts the probe program on a virtual display, sends it pointer and key input from outside, and
 * compares the lines it prints with the expected ones. Where output alone does not settle a
 * matter, the tests look at screenshots, window bounds or the clipboard. Reading consumes the
 * output, so the expected lines have to be awaited in the order in which the probe prints them.
 * The derived fixtures run the same probe with a Hangul input method, on X11 or on Wayland.
 */
#include "system/files.h"
#include "system/folders.h"
#include "system/testing/results.h"
#include "toolkit/image.h"
#include "toolkit/testing/probe/probe.h"
#include "toolkit/testing/virtual_display.h"

#include <csignal>
#include <gmock/gmock.h>

namespace toolkit {
namespace {

Command probe_command(Environment::Variables environment = {})
{
    return {.program = folders::executable().parent_path() / "toolkit_probe",
            .environment = std::move(environment),
            .output = Command::Output::Piped};
}

class RealInput : public testing::Test {
protected:
    explicit RealInput(VirtualDisplay::InputMethod input_method = VirtualDisplay::InputMethod::None,
                       VirtualDisplay::Protocol protocol = VirtualDisplay::Protocol::X11)
        : display(input_method, protocol)
    {
        // Start-up output is consumed here, so the lines that a test gets back from its first read
        // come from its own input.
        read_until("picture decoded");
    }

    /// Reads the output of the probe up to this line. Returns the lines before it.
    std::vector<std::string> read_until(std::string const& wanted)
    {
        std::vector<std::string> before;
        for (;;) {
            // The time limit applies to each line anew, not to the whole search.
            auto const line = program.read_line(VirtualDisplay::patience);
            if (!line)
                throw std::runtime_error("no \"" + wanted + "\" after " + testing::PrintToString(before));
            if (*line == wanted)
                return before;
            before.push_back(*line);
        }
    }

    Color pixel(Point at)
    {
        TemporaryFolder const folder;
        display.screenshot(window, folder / "window.png");
        Pixels const pixels = must(decode_pixels(must(files::read(folder / "window.png"))));
        // Four bytes per pixel, row by row: in a picture 100 pixels wide, the point (3, 2) starts
        // at byte (2 * 100 + 3) * 4 = 812. The point must lie inside the window.
        auto const offset = static_cast<size_t>(static_cast<int>(at.y) * pixels.width + static_cast<int>(at.x)) * 4;
        return {read_big_endian<uint32_t>(ByteView(pixels.rgba).subspan(offset, 4))};
    }

    /// Drags in small steps until the window has followed: the window manager takes over a moment after the press.
    void drag_window(Point from, Point step, std::function<bool(Rect)> const& done)
    {
        display.move(window, from);
        display.press();
        // The step is part of the condition, so the pointer moves on with every check until `done`
        // accepts the bounds.
        VirtualDisplay::wait_for("the window to follow", [&] {
            display.move_by(step);
            return done(display.bounds(window));
        });
        display.release();
    }

    /// Stops a process while `act` runs, like a process on a busy machine.
    static void while_stopped(int process, std::function<void()> const& act)
    {
        ::kill(process, SIGSTOP);
        // Must not wait for an answer from the stopped process, which handles its input only after
        // SIGCONT.
        act();
        ::kill(process, SIGCONT);
    }

    /// With the sanitizers, the exit status also reports leaks.
    void expect_clean_end() { EXPECT_EQ(must(program.wait(VirtualDisplay::patience)), 0); }

    void quit()
    {
        display.key("ctrl+q");
        expect_clean_end();
    }

    // The order of these members matters: the program is started on the display, and the window is
    // looked up once the program runs. Destruction goes the other way, so the display outlives the
    // program.
    VirtualDisplay display;
    Process program = display.start(probe_command());
    VirtualDisplay::WindowId window = display.window("Probe");
};

TEST_F(RealInput, PointerHoversClicksDragsAndScrolls)
{
    display.move(window, probe::button.center());
    read_until("hover in");
    // The line can arrive before the new look is on the screen, hence the polling.
    VirtualDisplay::wait_for("the hover look", [this] { return pixel(probe::button.center()) == probe::hovered; });
    display.click(window, probe::button.center(), 2);
    read_until("click 1");
    read_until("click 2");
    // A negative x lies to the left of the window, so the pointer leaves it.
    display.move(window, {-50, 80});
    read_until("hover out");

    display.move(window, probe::drag_source.center());
    display.press();
    display.move(window, probe::drop_target.center());
    display.release();
    read_until("drop 42");

    // Three notches scroll by 180, that is 60 each, so one notch back ends at 120. The frame
    // report must be the only line between the two positions.
    display.wheel(window, probe::list.center(), 3);
    read_until("scrolled 180");
    display.wheel(window, probe::list.center(), -1);
    EXPECT_THAT(read_until("scrolled 120"), testing::ElementsAre("frames 1"));
    quit();
}

TEST_F(RealInput, TypesByCodePointAndSharesTheClipboard)
{
    display.click(window, probe::editor.center());
    display.type("Hi, ");
    // GTK's entry of a character by its hexadecimal code: e9 is é, and the space ends the entry.
    // In the probe's output, the brackets enclose text that is still being composed.
    display.key("ctrl+shift+u");
    display.type("e9 ");
    read_until("text Hi, é[]");
    display.key("Next");
    read_until("pagedown on Hi, é");

    display.key("ctrl+c");
    VirtualDisplay::wait_for("the copy", [this] { return display.clipboard() == "Hi, é"; });
    display.set_clipboard(" wörld");
    display.key("ctrl+v");
    read_until("text Hi, é wörld[]");
    quit();
}

TEST_F(RealInput, DeadKeysComposeAndShortcutsWorkOnACyrillicLayout)
{
    // Key codes, because for a key name `xdotool` would switch to a layout that has the key.
    constexpr auto acute_key = "21", e_key = "26", c_key = "54", comma_key = "59";
    display.click(window, probe::editor.center());
    must(display.run("setxkbmap", {"de"}));
    // On the German layout this key is a dead acute, which yields é together with the next key.
    display.key(acute_key);
    display.key(e_key);
    read_until("text é[]");

    // The Russian layout comes first and is the active one, so the two keys type с and б. With
    // Ctrl, the same keys must still act as the shortcuts for c and comma.
    must(display.run("setxkbmap", {"ru,us"}));
    display.key(c_key);
    display.key(comma_key);
    read_until("text éсб[]");
    display.key(std::string("ctrl+") + c_key);
    VirtualDisplay::wait_for("the copy", [this] { return display.clipboard() == "éсб"; });
    display.key(std::string("ctrl+") + comma_key);
    // Page Down serves as an end mark: whatever the shortcut printed must come before its line.
    display.key("Next");
    EXPECT_THAT(read_until("pagedown on éсб"), testing::Contains("settings"));
}

TEST_F(RealInput, OwnTitleBarMovesResizesMaximisesAndCloses)
{
    Rect const opened = display.bounds(window);
    // Holds only if the window manager adds no frame around the window.
    EXPECT_EQ((Size{opened.w, opened.h}), probe::size);
    drag_window(probe::title_bar.center(), {-4, -4},
                [&](Rect now) { return now.x < opened.x - 20 && now.y < opened.y - 20; });
    // Two pixels from both edges is inside the host's resize margin of 5, so the press takes the
    // bottom right corner.
    drag_window({opened.w - 2, opened.h - 2}, {4, 4},
                [&](Rect now) { return now.w > opened.w + 20 && now.h > opened.h + 20; });

    display.click(window, probe::maximise_button.center());
    read_until("maximized yes");
    VirtualDisplay::wait_for("the whole screen", [this] { return display.bounds(window).x == 0; });
    display.click(window, probe::close_button.center());
    read_until("closed Probe");
    expect_clean_end();
}

TEST_F(RealInput, RunsUntilTheLastWindowCloses)
{
    display.key("ctrl+n");
    auto const second = display.window("Second");
    // The id is not needed, but the following Alt+F4 has to close this window and not the second
    // one.
    display.window("Probe");
    display.key("alt+F4");
    read_until("closed Probe");

    display.window("Second");
    // Works the menu by keyboard alone, up to the entry that opens the message box.
    for (char const* key : {"F10", "Down", "Return"})
        display.key(key);
    display.window("About");
    display.key("Return");
    VirtualDisplay::wait_for("the message box to close", [this] { return !display.shows("About"); });

    display.click(second, probe::close_button.center());
    read_until("closed Second");
    // The program kept running after its first window closed, and ends by itself now, without
    // Ctrl+Q.
    expect_clean_end();
}

class RealInputMethod : public RealInput {
protected:
    RealInputMethod() : RealInput(VirtualDisplay::InputMethod::Hangul) {}
};

TEST_F(RealInputMethod, ComposesSyllablesAndGetsKeysBeforeListenersDo)
{
    display.click(window, probe::editor.center());
    display.type("a");
    read_until("text a[]");
    // Switches to Hangul, where g, k, s are ㅎ, ㅏ, ㄴ and form 한.
    display.key("shift+space");
    display.type("gks");
    EXPECT_THAT(read_until("text a[한]"), testing::Not(testing::Contains("heard ㅎ")))
        << "listeners already got the key of the first letter";
    // ㄱ cannot join 한, so 한 is finished and a second syllable begins; r, m, f give ㄱ, ㅡ, ㄹ, hence
    // 글.
    display.type("rmf");
    EXPECT_THAT(read_until("text a한[글]"), testing::Contains("heard ㄱ"));
    // Takes back one letter of the syllable, not the whole: 글 becomes 그.
    display.key("BackSpace");
    read_until("text a한[그]");
    display.type(" rk");
    read_until("text a한그 [가]");
    // The first Return only finishes the composition; the second reaches the editor as a key.
    display.key("Return");
    EXPECT_THAT(read_until("text a한그 가[]"), testing::Not(testing::Contains(testing::StartsWith("enter"))));
    display.key("Return");
    read_until("enter on a한그 가");
    quit();
}

TEST_F(RealInputMethod, AFocusChangeKeepsUnfinishedTextInItsInput)
{
    display.click(window, probe::editor.center());
    display.key("shift+space");
    display.type("gks");
    read_until("text [한]");
    // The click must finish 한 in the editor before the note gets the focus.
    display.click(window, probe::note.center());
    read_until("text 한[]");
    display.type("r");
    EXPECT_THAT(read_until("note [ㄱ]"), testing::IsEmpty());
    display.type("k");
    read_until("note [가]");
    quit();
}

TEST_F(RealInputMethod, QueuesKeysAndClicksWhileTheInputMethodIsBusy)
{
    // Composes once first: an input method that is stopped before it knows the window would lose keys itself.
    display.click(window, probe::editor.center());
    display.key("shift+space");
    display.type("r");
    read_until("text [ㄱ]");
    // Switches back to Latin, which finishes ㄱ, so the slash and the words below arrive as plain
    // letters.
    display.key("shift+space");
    read_until("text ㄱ[]");
    while_stopped(display.input_method(), [this] {
        display.type("/w Kestrel psst");
        display.key("Return");
        display.key("shift+space");
        display.type("gks");
        display.click(window, probe::note.center());
        display.type("r");
    });
    // Keys and clicks must take effect in the order they were made: 한 stays in the editor, and the
    // last r goes to the note.
    read_until("enter on ㄱ/w Kestrel psst");
    read_until("text 한[]");
    read_until("note [ㄱ]");
    quit();
}

class RealWaylandInputMethod : public RealInput {
protected:
    RealWaylandInputMethod() : RealInput(VirtualDisplay::InputMethod::Hangul, VirtualDisplay::Protocol::Wayland)
    {
        // Without this wait, the first letters could arrive before Hangul is in use. No test here
        // presses Shift+Space.
        VirtualDisplay::wait_for("the input method to be asked", [this] {
            return display.run("fcitx5-remote", {"-n"}) == std::vector<std::string>{"hangul"};
        });
    }
};

TEST_F(RealWaylandInputMethod, ComposesFromTheFirstLetterAndInTheRightInput)
{
    while_stopped(program.id(), [this] {
        // Nothing is clicked first, so the first letter itself moves the focus. The keys give 한,
        // 글, /, ㅈ, a space, 가 and a space: seven pieces, of which listeners hear all but the
        // first, thus six.
        display.type("gksrmf/w rk ");
        display.key("Return");
        display.type("gks");
        display.click(window, probe::note.center());
        display.type("r");
    });
    EXPECT_THAT(read_until("enter on 한글/ㅈ 가 "), testing::Contains(testing::StartsWith("heard ")).Times(6))
        << "every syllable and character except the first syllable, which moved the focus to the editor";
    read_until("text 한[]");
    // The finished 한 must not turn up a second time when the focus moves on.
    display.click(window, probe::button.center());
    EXPECT_THAT(read_until("click 1"), testing::Not(testing::Contains(testing::HasSubstr("한"))));
    quit();
}

TEST_F(RealWaylandInputMethod, AShortcutInsertsNoText)
{
    display.type("z");
    read_until("shortcut");
    display.click(window, probe::editor.center());
    // On a busy machine, a key can get lost while the compositor cancels the composition.
    std::string line;
    // A second without output counts as a lost key, and Page Down is pressed again. Page Down
    // changes no text, so repeating it is harmless to the check below.
    VirtualDisplay::wait_for("a key in the editor", [&] {
        display.key("Next");
        line = program.read_line(1s).value_or("");
        return !line.empty();
    });
    // Nothing follows "on", so the z of the shortcut left no text behind.
    EXPECT_EQ(line, "pagedown on ");
    quit();
}

TEST(NoDisplay, IsReportedAsAnError)
{
    // Uses no fixture, so no virtual display is started. The backend is fixed to X11, which keeps
    // GTK from trying Wayland instead.
    Process program = must(Process::start(probe_command({{"DISPLAY", ""}, {"GDK_BACKEND", "x11"}})));
    EXPECT_EQ(must(program.read_line(VirtualDisplay::patience)), "could not connect to the display");
    EXPECT_EQ(must(program.wait(VirtualDisplay::patience)), 1);
}

} // namespace
} // namespace toolkit
