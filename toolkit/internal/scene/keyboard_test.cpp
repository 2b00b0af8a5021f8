/*
 * Tests the route of keys, compositions and menu commands through a window with a root, a text
 * editor and a nearly invisible button. Listeners write short notes to a journal, and the tests
 * compare the notes and their order, so a missing, doubled or misplaced call shows up. The root
 * stops the key "s" and moves the focus to the editor on "/", which several tests rely on.
 */
#include "toolkit/testing/journal.h"
#include "toolkit/testing/line_editor.h"
#include "toolkit/testing/test_window.h"

#include <gtest/gtest.h>

namespace toolkit {
namespace {

class Keyboard : public testing::Test {
protected:
    Element view()
    {
        ++drawn;
        auto const on_key = [this](Event const& event) {
            journal.add("root");
            // The note is written first, so a test can tell that the root heard the key and that
            // it went no further.
            if (event.key == "s")
                event.stop();
            // Modifiers are not compared, so ctrl-/ moves the focus too.
            if (event.key == "/")
                event.window->focus(editor->focus);
        };
        return div()
            .on_key(on_key)
            .on_action("Act", journal.notes("outer-action"))
            .child(editor->view()
                       .key_context("Editor")
                       .on_key(journal.notes("editor"))
                       .on_action("Act", journal.notes("action")))
            .child(div().size(1, 1).opacity(0.001f).focus(button).on_click(
                [this](Event const& click) { journal.add(click.by_key ? "key-click" : "click"); }));
    }

    std::string heard(std::string_view keys)
    {
        // Taking the notes empties the journal, so the result also holds notes that earlier steps
        // left there.
        window.key(keys);
        return journal.take();
    }

    int drawn = 0;
    Journal journal;
    std::shared_ptr<LineEditor> editor = std::make_shared<LineEditor>();
    FocusHandle button = new_focus();
    // Declared last, so that it is built after the members that `view` uses and destroyed before
    // them.
    TestWindow window{[this](Window&) { return view(); }};
};

TEST_F(Keyboard, AKeyGoesToGlobalBindingsThenListenersThenContextBindingsThenTheText)
{
    bind_key("g", "Act");
    bind_key("c", "Act", "Editor");
    bind_key("s", "Act", "Editor");
    // Nothing listens for this action, so the letter must still reach the text when it is typed
    // below.
    bind_key("u", "Unheard");
    bind_key("ctrl-shift--", "Act");
    EXPECT_EQ(heard("c"), "root") << "without a focus, only the root gets the key";

    window.click("editor");
    EXPECT_EQ(heard("g"), "action");
    // The root stops the key, so the editor's binding for it does not run.
    EXPECT_EQ(heard("s"), "editor root");
    EXPECT_EQ(heard("c"), "editor root action");
    // The modifiers come in another order than in the binding, and the last "-" is the key itself.
    EXPECT_EQ(heard("shift-ctrl--"), "action");
    // The binding for a plain "c" must not match while ctrl is held.
    EXPECT_EQ(heard("ctrl-c"), "editor root");
    EXPECT_EQ(editor->committed, "");
    window.type("u Ж");
    EXPECT_EQ(window.read("editor"), "u Ж");
}

TEST_F(Keyboard, TypingALetterDrawsOneFrame)
{
    window.click("editor");
    // Leaves out the frames that were drawn for the click.
    drawn = 0;
    window.type("x");
    EXPECT_EQ(drawn, 1);
}

TEST_F(Keyboard, AKeyThatMovesTheFocusActsOnTheNewlyFocusedElement)
{
    bind_key("ctrl-/", "Act", "Editor");
    // The editor's own key listener stays silent, because the key set out before the editor had
    // the focus. Its binding is looked up afterwards and does run.
    EXPECT_EQ(heard("ctrl-/"), "root action");
    window.window().focus({});
    // The slash moves the focus to the editor and is then typed there itself.
    window.type("/x");
    EXPECT_EQ(editor->committed, "/x");
}

TEST_F(Keyboard, ACompositionWithoutAFocusedInputReachesListenersAsAKey)
{
    // Without a focus, the root hears the unfinished text and the finished one as a key each.
    window.compose("S");
    window.commit("s");
    EXPECT_EQ(journal.take(), "root root");
    EXPECT_EQ(window.input(), nullptr);
    window.commit("/");
    window.compose("に");
    EXPECT_EQ(journal.take(), "root editor root");
    EXPECT_EQ(window.read("editor"), "/に");
}

TEST_F(Keyboard, ListenersGetTheFirstKeyOfEachCompositionOnce)
{
    // `write` plays the input method, `heard` is the expected journal, and `written` is the
    // editor's finished and unfinished text together.
    struct Case {
        char const* name;
        std::function<void()> write;
        char const* heard;
        char const* written;
    };
    Case const cases[] = {
        {"a composition in several steps",
         [this] {
             // These steps and the commit after them form one composition, so the listeners hear a
             // single key.
             for (auto const* const unfinished : {"ㅈ", "지", "직"})
                 window.compose(unfinished);
             window.commit("지");
         },
         "editor root", "지"},
        {"a composition whose key came first",
         [this] {
             // The key "w" comes with the first step, and the listeners must not hear it a second
             // time as text.
             window.compose("ㅈ", "w");
             window.compose("지");
             window.commit("지");
         },
         "editor root", "지"},
        {"several compositions in a row",
         [this] {
             window.compose("지");
             window.commit("지");
             window.compose("그");
             window.commit("금");
             window.commit(" ");
         },
         "editor root editor root editor root", "지금 "},
        {"a composition after the application has ended another",
         [this] {
             window.compose("지");
             reset_input_method();
             // The unfinished text stays in the editor as finished text, and the next composition
             // is written after it.
             editor->unmark();
             window.compose("금");
             window.commit("금");
         },
         "editor root editor root", "지금"},
        {"a composition after a cancelled one",
         [this] {
             window.compose("ㅈ");
             // An empty text cancels the composition, so the next one counts as new and is heard
             // again.
             window.compose("");
             window.compose("금");
             window.commit("금");
         },
         "editor root editor root", "금"},
        {"a word that is the name of a key", [this] { window.commit("enter"); }, "editor root", "enter"},
        {"a shortcut", [this] { window.commit("s"); }, "editor root", ""},
    };
    // Would add "action" to the journal if the committed word "enter" were taken for the Enter
    // key.
    bind_key("enter", "Act", "Editor");
    window.click("editor");
    for (auto const& [name, write, heard, written] : cases) {
        SCOPED_TRACE(name);
        editor->committed.clear();
        write();
        EXPECT_EQ(journal.take(), heard);
        EXPECT_EQ(editor->committed + editor->composed, written);
    }
}

TEST_F(Keyboard, EnterClicksTheFocusedButtonEvenAnInvisibleOne)
{
    window.window().focus(button);
    // The listeners hear the key first, and the click follows because none of them stopped it.
    EXPECT_EQ(heard("enter"), "root key-click");
    EXPECT_EQ(heard("x"), "root");
    EXPECT_EQ(window.input(), nullptr);
}

TEST_F(Keyboard, FocusChangesAreReportedAndEndAComposition)
{
    Subscription watch = watch_focus(editor->focus, [this](bool gained) { journal.add(gained ? "in" : "out"); });
    window.click("editor");
    // The editor already has the focus, so this click must not report "in" again.
    window.click("editor");
    window.compose("に");
    // Losing the focus ends the composition, and its text stays as finished text.
    window.window().focus({});
    EXPECT_EQ(journal.take(), "in editor root out");
    EXPECT_EQ(editor->committed, "に");
    watch.cancel();
    window.click("editor");
    EXPECT_EQ(journal.take(), "");
}

TEST_F(Keyboard, AMenuActsOnTheFocusedElementWithoutTakingTheFocus)
{
    set_menus({{"Edit", {{"Other", "Other"}, {}, {"Do it", "Act"}}}});
    window.click("editor");
    window.window().show_menus({300, 300});
    window.frame();
    window.click_text("Do it");
    EXPECT_EQ(journal.take(), "action");
    EXPECT_EQ(window.window().focused(), editor->focus);
    EXPECT_FALSE(window.has("menu"));

    heard("f10");
    // Moves to the last item, the one that performs Act.
    window.key("up");
    EXPECT_EQ(heard("enter"), "action");

    heard("f10");
    // A typed letter closes the menu and still reaches the editor.
    window.type("x");
    EXPECT_FALSE(window.has("menu"));
    EXPECT_EQ(editor->committed, "x");
}

TEST_F(Keyboard, AMenuItemDoesWhatItsKeyDoes)
{
    bind_key("ctrl-/", "Act", "Editor");
    set_menus({{"Edit", {{"Do it", "Act"}}}});
    // Nothing has the focus yet. Had the item skipped its key, the root's note would be missing
    // from the journal.
    window.window().show_menus({300, 300});
    window.frame();
    window.click_text("Do it");
    EXPECT_EQ(journal.take(), "root action") << "the root focuses the editor when it hears the key";
}

} // namespace
} // namespace toolkit
