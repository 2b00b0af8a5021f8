#include "ui/products/release_notes/view.h"

#include "toolkit/testing/test_window.h"

#include <gmock/gmock.h>

namespace ui {
namespace {

using namespace toolkit;

class ReleaseNotesView : public testing::Test {
protected:
    void show(std::string_view markdown)
    {
        notes.replace(release_notes::markdown_blocks(markdown, "markdown"));
        window.frame();
    }

    Rect block(std::uint64_t index) { return window.bounds({"release-notes-text", index}); }

    Point before(std::string_view part)
    {
        auto const bounds = window.text_bounds(part);
        return {bounds.x + 1, bounds.center().y};
    }

    ReleaseNotes notes;
    TestWindow window{[this](Window&) { return div().child(release_notes_view(notes, ProductKind::StarCraft2)); }, 400,
                      600};
};

TEST_F(ReleaseNotesView, IndentsByKindAndWrapsWithinItsColumn)
{
    show("plain\n\n## heading\n\n>>> quoted\n\n---\n\n> - a\n>   - b\n>     - an item so long that it cannot stay on "
         "one line in a column as narrow as this one");
    EXPECT_EQ(block(1).y - block(0).bottom(), 16 + 22);
    EXPECT_EQ(block(2).x, 38);
    EXPECT_FALSE(window.has({"release-notes-text", 3}));
    EXPECT_EQ(block(6).x, 74 + 22);
    EXPECT_EQ(block(6).h, 2 * 22);
    EXPECT_LE(block(6).right(), 400);
}

TEST_F(ReleaseNotesView, DeepNestingLeavesRoomForTheText)
{
    std::string list;
    for (int level = 0; level < 60; ++level)
        list += "> - ";
    show(std::string(60, '>') + " quoted\n\n" + list + "listed\n\n" + std::string(60, '>') + "     code");
    for (std::uint64_t index = 0; index < 3; ++index)
        EXPECT_GT(block(index).w, 100) << index;
}

TEST_F(ReleaseNotesView, DragSelectsAcrossBlocksUntilTheNotesChange)
{
    show("first line\n\n---\n\n- **größer**\n\nlast words");
    window.drag(before("line"), before("words"));
    EXPECT_EQ(notes.selected_text(), "line\ngrößer\nlast ");
    window.drag(before("words"), before("line"));
    EXPECT_EQ(notes.selected_text(), "line\ngrößer\nlast ");

    show("other notes\n\nof about\n\nthe same\n\nlength");
    EXPECT_EQ(notes.selected_text(), std::nullopt);
}

TEST_F(ReleaseNotesView, OpensWebLinksAndNoOthers)
{
    show("[changes](https://example.org/changes) [local](file:///etc/passwd) [hostless](https://) text");
    for (auto const* word : {"changes", "local", "hostless", "text"})
        window.click_text(word);
    EXPECT_THAT(window.desktop().opened_addresses, testing::ElementsAre("https://example.org/changes"));
}

} // namespace
} // namespace ui
