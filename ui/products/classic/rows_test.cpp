/*
 * Tests the transcript and roster rows of the two classic games. The wording of entries is
 * compared as plain strings, with `marked` making the emphasis visible, while the tests of layout
 * and roster rows draw them in a test window and read back positions or text.
 */
#include "toolkit/testing/test_window.h"
#include "ui/products/scr/roster.h"
#include "ui/products/scr/transcript.h"
#include "ui/products/wc3/roster.h"
#include "ui/products/wc3/transcript.h"

#include <gtest/gtest.h>

namespace ui::classic {
namespace {

using namespace toolkit;
using Scr = scr::ScrTranscriptEntry;
using Wc3 = wc3::Wc3TranscriptEntry;

/// The text of the line, with braces around the emphasised part.
std::string marked(EntryText line)
{
    // The end goes in first, because a brace at the start would shift it by one. In "Åsa: hi" the
    // emphasis covers bytes 0 to 5, as "Å" takes two bytes in UTF-8.
    if (line.emphasis)
        line.text.insert(line.emphasis->end, "}").insert(line.emphasis->start, "{");
    return line.text;
}

TEST(ClassicTranscript, EntriesUseTheWordingOfTheirGame)
{
    // The channel name has letters outside ASCII on purpose: "ß" must grow to "SS" and "é" become
    // "É", which a bytewise conversion to capitals would miss.
    std::pair<Scr::Content, char const*> const remastered[] = {
        {Scr::ChatLine{"Åsa", "hi"}, "{Åsa:} hi"},
        {Scr::ChatLine{"Åsa", "hi", scr::ChatLineKind::Whisper}, "WHISPER  {Åsa:} hi"},
        {Scr::ChatLine{"Åsa", "waves", scr::ChatLineKind::Emote}, "* {Åsa} waves"},
        {Scr::Notice{"Welcome"}, "Welcome"},
        {Scr::Notice{"Restart soon", false}, "{BROADCAST:} Restart soon"},
        {Scr::Alert{"Full"}, "{!}  Full"},
        {Scr::JoinNotice{"Straße é"}, "YOU JOINED STRASSE É /// 7 ONLINE"},
    };
    // The 7 is the member count, passed beside the entry; among these cases just the join notice
    // shows it.
    for (auto const& [content, words] : remastered)
        EXPECT_EQ(marked(scr::entry_text({{"9:41 PM", content}, 7})), words);

    std::pair<Wc3::Content, char const*> const warcraft[] = {
        {Wc3::ChatLine{"hi", "Åsa"}, "{Åsa:} hi"},
        {Wc3::ChatLine{"hi"}, "hi"},
        {Wc3::Notice{"Welcome"}, "Welcome"},
        {Wc3::Alert{"Full"}, "{!}  Full"},
        {Wc3::Entered{"The Tavern", 7}, "You entered The Tavern · 7 players"},
    };
    // No count is passed here, since `Entered` carries its own.
    for (auto const& [content, words] : warcraft)
        EXPECT_EQ(marked(wc3::entry_text({"9:41 PM", content})), words);
}

TEST(ClassicTranscript, LongChannelNameLeavesRoomForTheMemberCount)
{
    // 200 letters cannot fit into a width of 400, so the name has to give way: the time must not
    // start left of 0, nor the count end beyond 400.
    Scr const entry{"9:41 PM", Scr::JoinNotice{std::string(200, 'w')}};
    TestWindow window([&](Window&) { return scr::transcript_body({entry, 7}, {}); }, 400, 40);
    EXPECT_GE(window.text_bounds("9:41 PM").x, 0);
    EXPECT_LE(window.text_bounds("7 ONLINE").right(), 400);
}

TEST(ClassicRoster, RowsShowStatusClanTagAndOperatorMark)
{
    using enum wc3::Wc3MemberStatus;
    // Each case holds a function instead of an element, so that the row is built inside the
    // window's own callback.
    std::pair<std::function<Element()>, char const*> const cases[] = {
        {[] { return scr::roster_row({.name = "Pim"}, false); }, "Pim"},
        {[] {
             return scr::roster_row({{}, "Pim", 1, true, scr::ScrMemberStatus::InLobby}, false);
         },
         "Pim | In lobby | OP"},
        {[] {
             // `Online` is expected to add no words, whereas the other statuses used here are
             // spelled out.
             return wc3::roster_row({{}, "Pim", {}, 1, Online}, false);
         },
         "Pim"},
        {[] {
             return wc3::roster_row({{}, "Pim", {}, 1, Away}, false);
         },
         "Pim | Away"},
        {[] {
             return wc3::roster_row({{}, "Pim", "OWLS", 1, Online}, false);
         },
         "Pim | [OWLS]"},
        {[] {
             // Clan tag and status share one piece of text, joined by a dot; the bars in the
             // expected strings separate pieces.
             return wc3::roster_row({{}, "Pim", "OWLS", 1, Busy}, false);
         },
         "Pim | [OWLS] · Busy"},
    };
    for (auto const& test : cases)
        EXPECT_EQ(TestWindow([&](Window&) { return test.first(); }, 300, 50).read(), test.second);
}

} // namespace
} // namespace ui::classic
