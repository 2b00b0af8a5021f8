/*
 * Draws a transcript in a window of 400 by 300, and checks it through positions, visible text and
 * pointer events. The fixture's view is built from `lines`, `selection` and `scroll`, so a test
 * changes these members and lets the window draw a frame before it looks. Points are found by the
 * text that stands there, so most steps name letters instead of coordinates. The tests go from
 * layout through selection and links to long transcripts.
 */
#include "ui/patterns/transcript.h"

#include "toolkit/testing/test_window.h"
#include "ui/foundation/fonts.h"

#include <gtest/gtest.h>

namespace ui {
namespace {

using namespace toolkit;

constexpr std::string_view link_label = "the notes";

class Transcript : public testing::Test {
protected:
    Element line(size_t index) const
    {
        auto const& [key, words] = lines[index];
        TranscriptText source{.text = words, .row_key = key, .selection = selection};
        if (size_t const link = words.find(link_label); link != words.npos)
            source.links.push_back({{link, link + link_label.size()}, "https://example.org/notes"});
        return transcript::row({.timestamp = transcript::timestamp_cell("[9:41]", fonts::eurostile, rgb(0x808080)),
                                .text_color = rgb(0xffffff),
                                .text = selectable_text({"text", key}, source)})
            .id({"row", key});
    }

    Element view() const
    {
        // The callbacks read `lines` through the fixture when they are called, so they must not
        // outlive it.
        Rows const rows{.count = lines.size(),
                        .key = [this](size_t index) { return lines[index].row_key; },
                        .item = [this](size_t index) { return line(index); }};
        return div().child(
            TranscriptViewport{.id = "log", .selection = selection, .scroll = scroll, .rows = rows}.render());
    }

    Point before(std::string_view part) const
    {
        auto const place = window.text_bounds(part);
        // One unit inside the left edge, so that the nearest gap between letters is the one before
        // this part.
        return {place.x + 1, place.center().y};
    }

    void fill_up_to(size_t count)
    {
        while (lines.size() < count)
            lines.push_back({lines.back().row_key + 1, "line " + std::to_string(lines.size())});
        window.frame();
    }

    std::vector<RowText> lines{{10, "first of all"}, {11, "read the notes today"}, {12, "and last"}};
    std::shared_ptr<TranscriptSelection> selection = std::make_shared<TranscriptSelection>();
    Scroll scroll = new_scroll();
    // Declared last, because its view reads the members above: they are constructed before the
    // window and destroyed after it.
    TestWindow window{[this](Window&) { return view(); }, 400, 300};
};

TEST_F(Transcript, RowsAlignToTheBottomAndWrapBesideTheirTimestamp)
{
    // The padding of 18 applies on all sides, which leaves 400 - 36 = 364 for the row and puts its
    // bottom edge at 282.
    EXPECT_EQ(window.bounds({"row", 12}), (Rect{18, 300 - 18 - 19, 364, 19}));
    EXPECT_EQ(window.bounds({"row", 11}).bottom(), window.bounds({"row", 12}).y - 5);

    // One long word without spaces has to break as well, and its further lines must start beside
    // the timestamp, not under it.
    lines.back().text = std::string(100, 'm');
    window.frame();
    auto const wrapped = window.bounds({"text", 12});
    EXPECT_EQ(wrapped.x, 18 + 68);
    EXPECT_EQ(wrapped.right(), 400 - 18);
    EXPECT_GE(wrapped.h, 3 * 19);
}

TEST_F(Transcript, ADragSelectsAcrossRowsUntilTheRelease)
{
    // This point lies in the space before "today", where no letter is drawn, so its pixel changes
    // only through the selection's background.
    auto const gap = window.text_bounds(" today");
    Point const between_letters{gap.x + 1, gap.center().y};
    auto const unselected = window.pixel(between_letters);

    Point const end = before("last");
    window.press(before("of all"));
    window.move(end);
    EXPECT_EQ(selection->selected_text(lines), "of all\nread the notes today\nand ");
    EXPECT_NE(window.pixel(between_letters), unselected);

    // Releasing another button must not end the drag. The new row has key 13, above the 12
    // recorded at the press, so it stays hidden until the matching release.
    window.release(end, Button::Right);
    EXPECT_TRUE(selection->dragging);
    lines.push_back({13, "a new line"});
    window.frame();
    EXPECT_FALSE(window.shows("a new line")) << "the text stands still until the release";
    window.move(end);
    window.release(end);
    EXPECT_TRUE(window.shows("a new line"));
    // After the release, a move must leave the selection as it is.
    window.move(before("today"));
    EXPECT_EQ(selection->selected_text(lines), "of all\nread the notes today\nand ");

    window.hold("shift");
    // With shift held, a click keeps the start of the old selection, before "of all", and moves
    // only its other end. The stretch between the two is "first ".
    window.click(before("first"));
    EXPECT_EQ(selection->selected_text(lines), "first ");
    window.hold({});
    window.click(before("today"));
    EXPECT_FALSE(selection->has_selection());
}

TEST_F(Transcript, DragBesideTheTextSelectsFromAndToTheNearestLetter)
{
    auto const first = window.bounds({"text", 10}), last = window.bounds({"text", 12});
    // The texts start at 86, so 40 to the left of them is over the timestamp.
    Point const first_time{first.x - 40, first.center().y}, last_time{last.x - 40, last.center().y};
    struct Case {
        Point from, to;
        std::string_view selected;
    };
    // The first two cases cover the same stretch in both directions. A point beside a row counts
    // as the nearer end of that row's text, and the last two cases begin and end above or below
    // all rows, which selects everything.
    Case const cases[] = {
        {before("all"), first_time, "first of "},
        {first_time, before("all"), "first of "},
        {{last.right(), last.center().y}, last_time, "and last"},
        {{last.right(), last.bottom() + 9}, {-50, first.y - 90}, "first of all\nread the notes today\nand last"},
        {{first.x, first.y - 90}, {last.right(), 999}, "first of all\nread the notes today\nand last"},
    };
    for (auto const& c : cases) {
        window.press(c.from);
        window.move(c.to);
        window.release(c.to);
        EXPECT_EQ(selection->selected_text(lines), c.selected);
    }
}

TEST_F(Transcript, RightToLeftNameKeepsItsRowLeftToRight)
{
    lines.back().text = "Not sent to דנה: 5 apples";
    window.frame();
    // Under the Unicode rules for mixed directions, a number that follows a right-to-left word can
    // be drawn to the left of it. Here the 5 has to stay on the right.
    EXPECT_GT(window.text_bounds("5").x, window.text_bounds("דנה").x);
    window.drag(before("5"), before("les"));
    EXPECT_EQ(selection->selected_text(lines), "5 app");
}

TEST_F(Transcript, ALinkOpensWhenClickedButNotWhenDragged)
{
    window.move(before("today"));
    EXPECT_EQ(window.cursor(), Cursor::Text);
    window.move(before("notes"));
    EXPECT_EQ(window.cursor(), Cursor::Hand);

    // Neither drag may open the link: the first only ends on it, and the second starts on it but
    // selects letters.
    window.drag(before("today"), before("notes"));
    window.drag(before("the notes"), before("tes"));
    EXPECT_EQ(selection->selected_text(lines), "the no");
    EXPECT_TRUE(window.desktop().opened_addresses.empty());

    auto const letter = before("otes");
    // A move of 3 that reaches no other letter selects nothing, and still counts as a click.
    window.drag(letter, {letter.x - 3, letter.y});
    EXPECT_EQ(window.desktop().opened_addresses, std::vector<std::string>{"https://example.org/notes"});
    EXPECT_FALSE(selection->has_selection());
}

TEST_F(Transcript, BuildsOnlyTheRowsInView)
{
    fill_up_to(200);
    // With 200 rows the view is already full, so ten times as many must not add a single node.
    auto const nodes = window.counts().nodes;
    fill_up_to(2000);
    EXPECT_TRUE(window.shows("line 1999"));
    EXPECT_EQ(window.counts().nodes, nodes);

    // The list already stands at its end, so the first step has nowhere to go. It must not be
    // saved up, or the step back would only cancel it and the last line would still show.
    window.wheel(Point{200, 150}, 400);
    window.wheel(Point{200, 150}, -400);
    EXPECT_FALSE(window.shows("line 1999"));
    scroll->to_end();
    window.frame();
    EXPECT_TRUE(window.shows("line 1999"));
}

TEST_F(Transcript, StaysAtItsEndWithoutAScrollHandle)
{
    // Clearing the handle here is enough, since `fill_up_to` draws a frame and the view then reads
    // the member anew.
    scroll = nullptr;
    fill_up_to(200);
    window.wheel(Point{200, 150}, -400);
    EXPECT_TRUE(window.shows("line 199"));
    EXPECT_FALSE(window.has("scrollbar-thumb"));
}

} // namespace
} // namespace ui
