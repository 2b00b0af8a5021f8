/*
 * Drives a text input in a test window through keys, pointer, menu actions and the input method,
 * then compares the line, the clipboard or single pixels with what is expected. The fixture
 * focuses the input and draws one frame before each test, because the input method answers from
 * the painted line. Tests that change the text or the focus draw another frame before they rely on
 * what is painted. Counters for frames and for calls of `changed` show what happened without a
 * visible result.
 */
#include "ui/foundation/text_input.h"

#include "toolkit/testing/test_window.h"
#include "ui/foundation/text_input_actions.h"

#include <cmath>
#include <gtest/gtest.h>

namespace ui {
namespace {

using namespace toolkit;

constexpr Rect field{20, 20, 200, 40};
constexpr Color ground = rgb(0x000000);

class TextInput : public testing::Test {
protected:
    TextInput()
    {
        text_input::default_key_bindings();
        input->changed = [this] { ++changes; };
        input->focus(window.window());
        window.frame();
    }

    Element view()
    {
        ++frames;
        auto const box = div().absolute().left(field.x).top(field.y).size(field.w, field.h).font_size(14);
        return div().bg(ground).child(box.child(input->render()));
    }

    /// The text with "|" for the caret and "^" for the other end of a selection.
    std::string line() const
    {
        auto const& state = input->state;
        auto marked = state.text;
        if (state.selected_range.empty())
            return marked.insert(state.caret(), "|");
        // The mark at the end goes in first, so that the offset of the start still fits. With
        // "abc" and the range {1, 2}, this gives "ab|c" and then "a^b|c".
        marked.insert(state.selected_range.end, state.selection_reversed ? "^" : "|");
        return marked.insert(state.selected_range.start, state.selection_reversed ? "|" : "^");
    }

    void keys(std::vector<std::string_view> const& names)
    {
        for (auto const name : names)
            window.key(name);
    }

    /// The position of the caret at this UTF-16 offset.
    Point place_of(size_t offset) const
    {
        // This works only while the input has the focus, since the window has no input method
        // otherwise.
        auto const caret = *window.input()->bounds({offset, offset});
        return {caret.x, caret.center().y};
    }

    bool caret_shows_at(size_t offset)
    {
        auto const place = place_of(offset);
        // The caret may lie between two pixels, so its position is rounded to the column where it
        // is drawn.
        return window.pixel({std::round(place.x), place.y}) == input->style.caret_color;
    }

    TestDesktop desktop;
    // The input and the frame counter stand before the window, because the window's callback uses
    // both.
    std::shared_ptr<TextInputView> input = TextInputView::create("Say something");
    int frames = 0;
    TestWindow window{[this](Window&) { return view(); }, 400, 100};
    int changes = 0;
};

TEST_F(TextInput, KeysMoveSelectAndErase)
{
    struct Case {
        std::string_view text;
        std::vector<std::string_view> keys;
        std::string_view line;
    };
    // Each case starts with the caret at the end of its text. A flag, a family emoji or a letter
    // with a combining accent counts as one step for the keys, though it consists of several code
    // points. Undo brings back the selection together with the text.
    Case const cases[] = {
        {"abc", {"left", "backspace"}, "a|c"},
        {"abc", {"shift-backspace"}, "ab|"},
        {"abc", {"home", "delete", "right"}, "b|c"},
        {"abc", {"home", "left", "backspace", "end", "right", "delete"}, "abc|"},
        {"a🇳🇴", {"backspace"}, "a|"},
        {"👨‍👩‍👧b", {"home", "delete"}, "|b"},
        {"ae\u0301", {"shift-left"}, "a|e\u0301^"},
        {"foo, bar", {"ctrl-left"}, "foo, |bar"},
        {"foo, bar", {"ctrl-left", "ctrl-left"}, "|foo, bar"},
        {"foo, bar", {"home", "ctrl-right"}, "foo|, bar"},
        {"foo, bar!", {"home", "ctrl-right", "ctrl-shift-right"}, "foo^, bar|!"},
        {"foo, bar", {"ctrl-shift-left", "backspace"}, "foo, |"},
        {"abc", {"left", "shift-right", "shift-left", "shift-left"}, "a|b^c"},
        {"abc", {"left", "shift-home", "shift-end"}, "ab^c|"},
        {"abc", {"ctrl-a", "left"}, "|abc"},
        {"abc", {"shift-home", "right"}, "abc|"},
        {"abc", {"home", "ctrl-a"}, "^abc|"},
        {"abc", {"ctrl-a", "delete", "ctrl-z"}, "^abc|"},
        {"abc", {"enter", "tab", "escape", "ctrl-."}, "abc|"},
    };
    for (auto const& c : cases) {
        // All cases share one input, so `set_text` must also replace the selection that the case
        // before has left.
        input->set_text(c.text);
        keys(c.keys);
        EXPECT_EQ(line(), c.line);
    }
}

TEST_F(TextInput, EachTypedCharacterIsOneUndoStep)
{
    window.type("ab");
    keys({"ctrl-z"});
    EXPECT_EQ(line(), "a|");
    // The first undo empties the line and the second finds nothing to undo, so it does not call
    // `changed`. Two typed characters, two undo steps and two redo steps make the six calls.
    keys({"ctrl-z", "ctrl-z", "ctrl-shift-z", "ctrl-shift-z"});
    EXPECT_EQ(line(), "ab|");
    EXPECT_EQ(changes, 6);

    keys({"ctrl-z", "x", "ctrl-shift-z"});
    EXPECT_EQ(line(), "ax|") << "an edit clears the redo history";
}

TEST_F(TextInput, UndoesUpToAHundredSteps)
{
    // The first of the 101 steps, which led from the empty line to "x", falls out of the history.
    // The last undo therefore does nothing.
    window.type(std::string(101, 'x'));
    keys(std::vector<std::string_view>(101, "ctrl-z"));
    EXPECT_EQ(line(), "x|");
}

TEST_F(TextInput, CutsCopiesAndPastesByKeyAndByMenu)
{
    desktop.clipboard = "one\r\ttwo";
    // Without a selection, copy and cut leave the clipboard alone. The paste turns the carriage
    // return and the tab into one space each.
    keys({"ctrl-c", "ctrl-x", "ctrl-v"});
    EXPECT_EQ(line(), "one  two|");

    keys({"ctrl-shift-left", "ctrl-x", "home", "ctrl-v"});
    EXPECT_EQ(line(), "two|one  ");
    // The two pastes and the one cut that removed text count as changes.
    EXPECT_EQ(changes, 3);

    perform(text_input::select_all_action);
    perform(text_input::copy_action);
    EXPECT_EQ(desktop.clipboard, "twoone  ");
}

TEST_F(TextInput, EditsByTheOwnerCanBeUndoneAndDoNotCallChanged)
{
    input->clear();
    EXPECT_TRUE(input->state.undo.empty());
    input->set_text("a\nb");
    input->set_text("a b");
    input->clear();
    // Clearing an empty line adds no step, and neither does setting "a b", because "a\nb" has
    // already become that text. The first `set_text` and the last `clear` remain.
    EXPECT_EQ(input->state.undo.size(), 2u);
    EXPECT_EQ(changes, 0);

    keys({"ctrl-z"});
    EXPECT_EQ(line(), "a b|");
}

TEST_F(TextInput, AWholeCompositionIsOneUndoStep)
{
    window.type("ab");
    window.compose("に");
    window.compose("にほ");
    // The mark covers two UTF-16 units here, though the state holds it as the bytes 2 to 8.
    EXPECT_EQ(window.input()->marked(), (Range{2, 4}));
    window.commit("日本");
    EXPECT_EQ(line(), "ab日本|");
    EXPECT_EQ(window.input()->marked(), std::nullopt);

    keys({"ctrl-z"});
    EXPECT_EQ(line(), "ab|");
}

TEST_F(TextInput, ResetDiscardsAPendingPaste)
{
    desktop.clipboard = "secret";
    perform(text_input::paste_action);
    // The paste has been requested but has not reached the line yet. Only that one is dropped: the
    // later paste arrives as usual.
    input->reset();
    window.frame();
    EXPECT_EQ(line(), "|");
    keys({"ctrl-v"});
    EXPECT_EQ(line(), "secret|");
}

TEST_F(TextInput, OtherEditsEndTheComposition)
{
    window.type("ab");
    window.compose("に");
    // Undo first ends the composition, which makes "ab" the latest step, and then returns to it.
    // That is why redo can bring back the unfinished character.
    perform(text_input::undo_action);
    EXPECT_EQ(line(), "ab|");
    perform(text_input::redo_action);
    EXPECT_EQ(line(), "abに|");

    window.compose("ほ");
    input->clear();
    // The composition ended with `clear`, so this is ordinary typing with an undo step of its own,
    // and undoing it leads to the empty line.
    window.commit("x");
    perform(text_input::undo_action);
    EXPECT_EQ(line(), "|");
}

TEST_F(TextInput, GivesTheInputMethodUtf16Offsets)
{
    window.type("a😀é");
    auto& method = *window.input();
    Range used;
    // The emoji takes two units and the other characters one each.
    EXPECT_EQ(method.length(), 4u);
    EXPECT_EQ(method.text({1, 99}, used), "😀é");
    EXPECT_EQ(used, (Range{1, 4}));
    EXPECT_EQ(method.text({3, 1}, used), std::nullopt);
    // One pixel to the right of a character's left edge is still on that character, while the same
    // distance past the last one hits nothing.
    EXPECT_EQ(method.index_at({place_of(3).x + 1, 0}), 3u);
    EXPECT_EQ(method.index_at({place_of(4).x + 1, 0}), std::nullopt);

    method.select({3, 1});
    EXPECT_EQ(line(), "a^😀|é");
    method.replace_and_mark(Range{3, 99}, "x\ny", Range{1, 2});
    EXPECT_EQ(line(), "a😀x^ |y");
    method.unmark();
    EXPECT_EQ(method.marked(), std::nullopt);
}

TEST_F(TextInput, ThePointerPlacesTheCaretAndSelects)
{
    window.type("hello world");
    window.click(place_of(2));
    EXPECT_EQ(line(), "he|llo world");

    window.hold("shift");
    window.click(place_of(5));
    window.hold({});
    EXPECT_EQ(line(), "he^llo| world");

    // The drag starts near the top of the field and ends below it.
    window.drag({place_of(6).x, field.y + 1}, {place_of(9).x, field.bottom() + 30});
    EXPECT_EQ(line(), "hello ^wor|ld") << "only the horizontal position counts";

    window.drag(place_of(6), {field.x - 10, place_of(0).y});
    window.move(place_of(3));
    EXPECT_EQ(line(), "|hello ^world") << "a release outside ends the drag";
}

TEST_F(TextInput, ALongLineScrollsToKeepTheCaretInView)
{
    window.type(std::string(60, 'w'));
    // The line is wider than the field, so it scrolls until the caret stands just inside the right
    // edge. The pixel left of the field shows that the hidden part is clipped.
    EXPECT_NEAR(place_of(60).x, field.right() - 2, 0.01f);
    EXPECT_TRUE(caret_shows_at(60));
    EXPECT_EQ(window.pixel({field.x - 5, place_of(0).y}), ground);

    keys(std::vector<std::string_view>(40, "left"));
    // The caret has moved out past the left edge by now, and the line scrolls back just far enough
    // to show it there.
    EXPECT_NEAR(place_of(20).x, field.x, 0.01f);
    input->set_text("short");
    window.frame();
    EXPECT_EQ(place_of(0).x, field.x);
}

TEST_F(TextInput, TheCaretBlinksOnlyWhileFocused)
{
    window.type("a ");
    EXPECT_TRUE(caret_shows_at(2));
    window.advance(500ms);
    EXPECT_FALSE(caret_shows_at(2));
    window.type(" ");
    // Typing starts a new visible phase of 500 ms, so the caret still shows 499 ms later, although
    // it was hidden before the key.
    window.advance(499ms);
    EXPECT_TRUE(caret_shows_at(3));

    window.window().focus({});
    window.frame();
    desktop.settle();
    // Frames are counted from here, after the redraws for the lost focus, so that a blink timer
    // still running would show up.
    frames = 0;
    desktop.advance(3s);
    EXPECT_EQ(frames, 0);
    EXPECT_EQ(window.input(), nullptr);
}

TEST_F(TextInput, CaretIsHiddenWhileAnotherWindowIsActive)
{
    window.type("a ");
    // The new window takes over as the active one, which hides the caret and stops its blinking.
    TestWindow other([](Window&) { return div(); });
    window.frame();
    desktop.settle();
    EXPECT_FALSE(caret_shows_at(2));
    frames = 0;
    desktop.advance(3s);
    EXPECT_EQ(frames, 0);

    window.window().activate();
    window.frame();
    EXPECT_TRUE(caret_shows_at(2));
}

TEST_F(TextInput, TheCaretRedrawsOnlyItsOwnWindow)
{
    int other_frames = 0;
    TestWindow other([&other_frames](Window&) { return ++other_frames, div(); });
    window.window().activate();
    window.frame();
    desktop.settle();
    frames = other_frames = 0;
    desktop.advance(2s);
    // The caret changes every 500 ms, which makes four frames in two seconds.
    EXPECT_EQ(frames, 4);
    EXPECT_EQ(other_frames, 0);
}

TEST_F(TextInput, ShowsThePlaceholderOrTheHighlightedText)
{
    constexpr Color mark = rgb(0x204060);
    // The highlight starts inside the two bytes of "é" and ends far past the text, and it is set
    // while the line is still empty. None of this may disturb the placeholder or the text.
    input->highlights = {{.start = 1, .end = 99, .color = rgb(0xff0000), .background = mark}};
    window.frame();
    EXPECT_EQ(window.read(), "Say something");

    window.type("é  ");
    EXPECT_EQ(window.read(), "é  ");
    EXPECT_EQ(window.pixel(place_of(2)), mark);
}

TEST_F(TextInput, ASelectionShowsInBothWritingDirections)
{
    for (char const* text : {"ab    cd", "אב    גד"}) {
        input->set_text(text);
        window.frame();
        // Offset 4 lies in the middle of the four spaces, where no letter covers the background in
        // either direction.
        auto const between_the_words = place_of(4);
        EXPECT_EQ(window.pixel(between_the_words), ground) << text;
        window.key("ctrl-a");
        EXPECT_NE(window.pixel(between_the_words), ground) << text;
    }
}

TEST_F(TextInput, CopyReplacesNulAndInvalidUtf8)
{
    // The explicit length keeps the NUL byte, at which a plain literal would end.
    input->set_text(std::string("a\0b\xff!", 5));
    keys({"ctrl-a", "ctrl-c"});
    EXPECT_EQ(desktop.clipboard, "a\ufffdb\ufffd!");
}

} // namespace
} // namespace ui
