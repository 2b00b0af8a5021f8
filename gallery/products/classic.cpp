/*
 * Draws the chat and roster rows of Remastered and Warcraft III with sample data, and the clan
 * hall in several states. The rows come from the same functions for transcript, header and roster,
 * fed from local arrays that mix short, very long and non-Latin texts. A running key gives each
 * transcript row its place, and a fixed selection across two of those places shows how rows draw a
 * partial selection. The clan hall builds its member rows on demand from a function.
 */
#include "gallery/products/contact_sheet.h"
#include "ui/products/modal/contents.h"
#include "ui/products/scr/palette.h"
#include "ui/products/scr/roster.h"
#include "ui/products/scr/transcript.h"
#include "ui/products/wc3/clan_hall.h"
#include "ui/products/wc3/palette.h"
#include "ui/products/wc3/roster.h"
#include "ui/products/wc3/toggles.h"
#include "ui/products/wc3/transcript.h"

#include <fmt/core.h>

namespace gallery {
namespace {

using namespace toolkit;
using namespace ui;

// Shared by both rosters and the clan, and chosen to strain the layout with Cyrillic, Korean and a
// name too long for its column.
constexpr std::string_view names[] = {"Kestrel", "Ночная_Сова", "저그는내운명",
                                      "TheLongestNameThatAnybodyEverTypedIntoThatLittleBox", "Pim"};
constexpr auto long_line = "scout at 17 supply and don't panic, whatever you find, and mostly do not panic at all";

/// A row's place in a transcript whose second and third row are partly selected.
classic::RowPlace place(uint64_t key)
{
    // Keys count from 0, so the selection begins in the second row at offset 3 and ends in the
    // third at offset 22. Each row gets its own copy with equal values, and compares it with its
    // key to find its part.
    return {key, std::make_shared<TranscriptSelection>(TranscriptSelection{.anchor = {{1, 3}}, .head = {{2, 22}}})};
}

Element game_row(Color ground, Element lines, Element members)
{
    return div().row().gap(22).pad(18).bg(ground).child(lines.col().gap(5).w(520)).child(members.col());
}

Element remastered_rows()
{
    using Entry = scr::ScrTranscriptEntry;
    auto const avatar = asset("images/products/scr/avatars/avatar_zerg_queen.jpg");
    Entry::Content const contents[] = {
        Entry::JoinNotice{"Public Chat 1"},
        Entry::ChatLine{"Kestrel", long_line},
        Entry::ChatLine{"Pim", "are you there?", scr::ChatLineKind::Whisper},
        Entry::ChatLine{"저그는내운명", "waves", scr::ChatLineKind::Emote},
        Entry::Notice{"You are now marked as away."},
        Entry::Notice{"The ladder resets at midnight.", false},
        Entry::Alert{"That channel is full."},
        Entry::JoinNotice{long_line},
    };
    auto const lines = div(), members = div().w(288);
    // The key has to start at 0 and rise by one, or the selection falls on other rows.
    for (uint64_t key = 0; auto const& content : contents) {
        // Only spoken lines carry an avatar; notices and alerts get an empty image.
        bool const spoken = std::holds_alternative<Entry::ChatLine>(content);
        lines.child(scr::transcript_body({{"9:41 PM", content}, 23, spoken ? avatar : Image{}}, place(key++)));
    }
    members.child(div().h(41).child(scr::header_row(std::size(names))));
    // One number drives the whole row: it picks the name, serves as the id and is converted to the
    // status, so the five rows show five statuses. The flag from `id % 3` is set for 0 and 3.
    for (uint8_t id = 0; id < std::size(names); ++id)
        members.child(scr::roster_row({avatar, names[id], id, id % 3 == 0, scr::ScrMemberStatus{id}}, id == 0, [] {}));
    return game_row(scr::palette::ground, lines, members);
}

Element warcraft_rows()
{
    using Entry = wc3::Wc3TranscriptEntry;
    // A chat line here takes its text first and the speaker second, the reverse of the Remastered
    // entry above. The speaker may be left out, as in the line where the name is part of the text.
    Entry::Content const contents[] = {
        Entry::Entered{"The Tavern", 23},
        Entry::ChatLine{long_line, "Kestrel"},
        Entry::ChatLine{"Pim: anyone for a round?"},
        Entry::Notice{"Ночная_Сова entered the channel."},
        Entry::Alert{"Reforged supports /join <realm> in this client."},
    };
    auto const lines = div(), members = div().w(238);
    for (uint64_t key = 0; auto const& content : contents)
        lines.child(wc3::transcript_body({"9:41 PM", content}, place(key++)));
    lines.child(div().row().gap(8).margin_top(20).children({wc3::clan_toggle(true), wc3::social_toggle(12, false)}));
    members.child(div().h(43).child(wc3::header_row(std::size(names))));
    for (uint8_t id = 0; id < std::size(names); ++id) {
        // The portraits run from p004 to p008. Ids 0 and 3 have a clan tag, the others none, and
        // the statuses come out as 1, 2, 3, 0, 1.
        wc3::Wc3RosterRowModel const member{asset(fmt::format("images/products/wc3/portraits/p{:03}.png", id + 4)),
                                            names[id], id % 3 ? std::nullopt : std::optional("OWLS"), id,
                                            static_cast<wc3::Wc3MemberStatus>((id + 1) % 4)};
        members.child(wc3::roster_row(member, id == 0, [] {}));
    }
    return game_row(wc3::palette::ground, lines, members);
}

Element rows_view(Window&)
{
    return div().full().col().child(remastered_rows().flex1()).child(warcraft_rows().flex1());
}

wc3::ClanRoll clan_of(size_t members, std::optional<std::string> failure = {})
{
    // Computes a row from its position, so 300 members need no stored list. The names repeat after
    // five.
    auto const member = [](size_t at) {
        // The number goes 1, 2, 2, 3, 3 for the first five members, rising with every second one.
        // Only the second member has the first flag, and every third lacks the last one.
        return wc3::ClanMemberRow{names[at % std::size(names)], static_cast<uint32_t>(1 + (at + 1) / 2), at == 1,
                                  at % 3 != 2};
    };
    return {"Night Owls", "OWLS", "We play when the sun is down.", "Clan war on Friday at nine.", members, member,
            new_scroll(), failure};
}

View halls_view()
{
    // The texture cache belongs to the closure, so it survives from frame to frame and is shared
    // by the four panels.
    return [textures = std::make_shared<ModalTextureCache>()](Window&) {
        auto const sheet = stage().row().wrap().gap(12);
        // In order: no answer yet but a failure, no clan, a failure beside a single member, and a
        // roll long enough to scroll.
        for (auto const content :
             {wc3::clan_awaited("the service did not answer"), wc3::no_clan(),
              wc3::clan_roll(clan_of(1, "the service did not answer")), wc3::clan_roll(clan_of(300))})
            sheet.child(modal::titled_panel({ProductKind::Warcraft3, wc3::clan_hall_size}, *textures,
                                            modal::title(ProductKind::Warcraft3, "CLAN HALL"), content));
        return sheet;
    };
}

// `rows_view` is itself a view and needs a lambda around it, while `halls_view` makes one and is
// passed as it is.
Exhibit const rows{{.name = "classic-rows", .size = {870, 590}, .make_view = [] { return rows_view; }}};
Exhibit const halls{{.name = "clan-hall-states", .size = {1360, 1120}, .make_view = halls_view}};

} // namespace
} // namespace gallery
