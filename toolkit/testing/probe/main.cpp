// A window that prints a line for each event and change, for tests that drive it with real input.

#include "toolkit/testing/line_editor.h"
#include "toolkit/testing/probe/probe.h"

#include <fmt/core.h>

#include <map>

namespace {

using namespace toolkit;

// Output to a pipe is buffered in blocks, so without the flush a test waiting for a line might not
// see it until much later.
void report(std::string_view line)
{
    fmt::print("{}\n", line);
    std::fflush(stdout);
}

// Takes the element out of the flow, so that the fixed coordinates in probe.h hold whatever the
// other elements do.
Element at(Rect place, Element element)
{
    return element.absolute().left(place.x).top(place.y).size(place.w, place.h);
}

// Holds the state of one window and rebuilds its elements for each frame. Events report directly,
// while lasting values such as the size or the texts are compared with the last report when the
// view is built, so a change prints a line only once a frame follows it.
class Probe {
public:
    Element view(Window& window)
    {
        ++frames_;
        report_change("size", fmt::format("{} {}", window.viewport().w, window.viewport().h));
        report_change("maximized", window.maximized() ? "yes" : "no");
        report_change("text", fmt::format("{}[{}]", editor_->committed, editor_->composed));
        report_change("note", fmt::format("{}[{}]", note_->committed, note_->composed));
        // Turns the negative offset into a positive distance. A plain minus sign would print "-0"
        // for an offset of 0.
        report_change("scrolled", fmt::format("{}", 0 - scroll_->y));
        report_change("picture", picture_.size() ? "decoded" : "pending");

        return div()
            .bg(probe::ground)
            .on_key([this](Event const& event) { begin_line(event); })
            .child(at(probe::title_bar, div().area(Area::Drag)))
            .child(at(probe::maximise_button, div().area(Area::Maximise)))
            .child(at(probe::close_button, div().area(Area::Close)))
            .child(at(probe::button, button()))
            .child(at(probe::drag_source, div().drag(probe::payload)))
            .child(at(probe::drop_target,
                      div().on(Event::Drop, [](Event const& drop) { report(fmt::format("drop {}", drop.payload)); })))
            .child(at(probe::list, list()))
            .child(at(probe::editor, editor()))
            .child(at(probe::note, note_->view()));
    }

private:
    static Element button()
    {
        return div()
            .hover([](Refinement look) { look.bg(probe::hovered); })
            .on_hover([](bool over) { report(over ? "hover in" : "hover out"); })
            .on_click([](Event const& click) { report(fmt::format("click {}", click.clicks)); });
    }

    /// Each notch of the wheel reports the number of frames since the previous notch.
    Element list()
    {
        // The rows are 2000 high in all and the box is 100 high, so the list can scroll by up to
        // 1900.
        return uniform_list(scroll_, 100, 20, [](size_t index) { return text(std::to_string(index)); })
            .on(Event::Wheel, [this] { report(fmt::format("frames {}", std::exchange(frames_, 0))); });
    }

    Element editor()
    {
        // The key context makes the Copy and Paste shortcuts apply here; `note` has none. The
        // actions hold the editor by shared pointer, so that it still exists when the clipboard
        // delivers its text.
        return editor_->view()
            .key_context("Editor")
            .on_action("Copy", [editor = editor_] { write_clipboard(editor->committed); })
            .on_action(
                "Paste",
                [editor = editor_] { read_clipboard([editor](std::string text) { editor->replace({}, text); }); })
            .on_key([editor = editor_](Event const& event) {
                if (!event.typed.empty())
                    report(fmt::format("heard {}", event.typed));
                // Reports the text before Enter clears it. Page Down reports too, but leaves the
                // text alone.
                if (event.key == "enter" || event.key == "pagedown")
                    report(fmt::format("{} on {}", event.key, editor->committed));
                if (event.key == "enter")
                    editor->committed.clear();
            });
    }

    /// With no text input focused, a letter goes to the editor, unless it is the shortcut.
    void begin_line(Event const& event)
    {
        // Keys that type nothing, and keys pressed while an input has the focus, are left to
        // others.
        if (event.typed.empty() || event.window->focused())
            return;
        // Moves the focus but doesn't stop the event; only the shortcut is stopped, and it leaves
        // the focus where it was.
        if (event.typed != probe::shortcut)
            return event.window->focus(editor_->focus);
        report("shortcut");
        event.stop();
    }

    void report_change(std::string const& what, std::string const& value)
    {
        // Stores the new value and compares the old one in a single step. A name not seen before
        // starts as an empty string, so its first value is reported as long as it isn't empty; the
        // texts carry brackets and therefore never are.
        if (std::exchange(reported_[what], value) != value)
            report(what + " " + value);
    }

    std::shared_ptr<LineEditor> editor_ = std::make_shared<LineEditor>(), note_ = std::make_shared<LineEditor>();
    Scroll scroll_ = new_scroll();
    Image picture_ = asset("images/icons/friends.png");
    std::map<std::string, std::string> reported_;
    int frames_ = 0;
};

void open_probe(std::string const& title)
{
    // The view function owns the probe, so each window has its own state, which lives as long as
    // that function.
    open_window({.title = title,
                 .size = probe::size,
                 .min_size = probe::min_size,
                 .closed = [title] { report("closed " + title); }},
                [probe = std::make_shared<Probe>()](Window& window) { return probe->view(window); });
}

} // namespace

int main()
{
    // Must outlive the action that assigns it: a task cancels its function when destroyed, so one
    // local to the "Quit" handler would never fire.
    Task quitting;
    auto const result = run({"com.ombrivantel.probe", "Probe"}, [&quitting] {
        // These two are bound within the "Editor" context, the others everywhere.
        bind_key("ctrl-c", "Copy", "Editor");
        bind_key("ctrl-v", "Paste", "Editor");
        bind_key("ctrl-n", "New");
        bind_key("ctrl-q", "Quit");
        bind_key("ctrl-,", "Settings");
        on_action("Settings", [] { report("settings"); });
        on_action("New", [] { open_probe("Second"); });
        on_action("Quit", [&quitting] { quitting = after(10ms, quit); });
        on_action("About", [] { show_message("About", "A window for tests."); });
        set_menus({{"Probe", {{"About", "About"}}}});
        open_probe("Probe");
    });
    if (!result)
        report(result.error().text);
    // A failed start prints its error as a line like any other and gives a nonzero exit status.
    return result ? 0 : 1;
}
