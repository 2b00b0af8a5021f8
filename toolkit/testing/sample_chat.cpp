/*
 * Builds a made-up chat window, with tabs, a transcript, a list of members and a text input, from
 * the plain data in a `SampleChat`. The constructor fills in names and lines by fixed arithmetic,
 * so equal counts give equal content. `view` assembles the window anew from smaller functions.
 * Their listeners hold a bare pointer to the chat and write the selected tab, the selected member
 * or a new line back into it, where the next `view` picks them up.
 */
#include "toolkit/testing/sample_chat.h"

#include <fmt/core.h>

#include <array>
#include <cmath>

namespace toolkit {
namespace {

Family const title_face = family("Eurostile Extd");
Family const caption_face = family("Eurostile");

namespace palette {
constexpr Color ink = rgb(0xd6e0f0), muted = rgb(0x7d8fa8), name = rgb(0x6bc2f2), accent = rgb(0x33a8f0);
constexpr Color link = rgb(0x47d184), panel = rgb(0x0b121a), edge = rgba(0x133e5bb3), veil = rgba(0x04070b99);
constexpr Color selected = rgba(0x12315ef5), hovered = rgba(0x12315e59), badge = rgb(0x4565b7);
} // namespace palette

// The constructor numbers the names when it needs more members than there are entries.
constexpr std::array handles{"Marrow",    "Ilka Dun", "Quillfeather", "Tobin",    "Sable", "Otterby",
                             "Juno Vale", "Wren",     "Pim",          "Halloway", "Korrin"};
// Chosen to exercise text layout: a remark long enough to wrap, Greek and Cyrillic letters, a very
// short one and one that opens with a link.
constexpr std::array remarks{
    "anyone up for a relaxed 3v3? I can host until midnight",
    "yes! give me five minutes, the kettle is on",
    "evening all. new patch notes are out, they finally fixed the ladder timer",
    "link? I only see the old ones",
    "https://example.org/notes/58 the second half is the good part",
    "καλησπέρα! is there room for one more?",
    "always. you take the left lane, I will watch the ramp and whoever is last to load buys the snacks, those are the "
    "rules and they have never once been followed",
    "Привет! я тоже с вами, если можно",
    "kettle done, inviting now",
    "good luck! I am casting the cup final at ten, come and watch when you are done",
    "if we lose",
    "lobby is up, password is the usual",
    "on call until half past, keep a seat warm?",
};
// The position of a title is the value that `selected_tab` holds for it.
constexpr std::array tab_titles{"GENERAL", "LATE NIGHT CREW", "TRADE & BARTER", "WREN"};
constexpr std::array presences{"available", "in-game", "available", "away", "busy"};

constexpr uint64_t lines_per_minute = 2;
// `member_height` is the exact height of each roster row, as `uniform_list` requires, but
// `average_letter_width` only feeds the guess for rows not yet measured.
constexpr float bar_height = 43, member_height = 41, line_height = 19, average_letter_width = 6.4f;

Image art(std::string_view name)
{
    return asset(fmt::format("images/{}.png", name));
}

// Cuts a cell out of an atlas of 6 by 6 portraits. Member 8 is in column 2 of row 1, so its cell
// starts at 128, 64; the second modulo makes member 36 start over at the first cell. The inset
// grows with the size, 1 at 16 and 4 at 56, to keep the picture within its frame.
Element portrait(size_t member, float size)
{
    constexpr size_t columns = 6;
    constexpr float cell = 64;
    Rect const part{cell * static_cast<float>(member % columns), cell * static_cast<float>(member / columns % columns),
                    cell, cell};
    return div()
        .size(size, size)
        .fixed()
        .child(image(art("products/sc2/portraits/atlas-00").cell(part)).absolute().inset(std::round(size / 14)))
        .child(image(art("nine-patch/portraits/frame")).cover());
}

// The listener keeps `chat` beyond this call, so the chat must outlive the elements built from it.
Element tab(SampleChat* chat, size_t index)
{
    bool const selected = index == chat->selected_tab;
    auto const box = div()
                         .id({"tab", index})
                         .row()
                         .center()
                         .min_w(182)
                         .pad_x(40)
                         .cursor(Cursor::Hand)
                         .color(selected ? rgb(0xffffff) : palette::muted)
                         .hover([](Refinement look) { look.color(palette::ink); })
                         .on_click([chat, index] { chat->selected_tab = index; });
    // The results can be dropped because the setters change the element that `box` refers to. The
    // pictures are added ahead of the title, which puts the title on top of them.
    if (selected)
        box.child(image(art("curated/controls/top-nav-selected")).absolute().inset(4))
            .child(image(art("curated/controls/top-nav-selected-line")).absolute().left(0).right(0).bottom(0).h(5));
    return box.child(text(tab_titles[index]).font(title_face).font_size(12.5f).nowrap().top(3))
        .child(image(art("curated/controls/top-nav-divider")).absolute().right(0).top(8).size(1, 32));
}

// The glyph is one connected line in the coordinates of a 10 by 10 box. The area tells the window
// what the button does, so no click listener is needed.
Element window_button(Id id, Area area, std::vector<Point> glyph)
{
    return div()
        .id(id)
        .w(46)
        .center()
        .area(area)
        .hover([](Refinement look) { look.bg(palette::selected); })
        .child(canvas([glyph](Painter& painter, Rect box) {
                   // Works on a copy, because the captured glyph must stay relative to the box for
                   // the next time it is painted.
                   auto points = glyph;
                   for (Point& point : points)
                       point = {box.x + point.x, box.y + point.y};
                   painter.stroke(points, 1, painter.text_color());
               }).size(10, 10));
}

Element top_bar(SampleChat* chat)
{
    auto const bar = div()
                         .row()
                         .h(bar_height)
                         .fixed()
                         .child(image(art("curated/controls/top-nav-background")).cover())
                         .child(portrait(7, bar_height - 1));
    // Adds to `bar` itself, so the order of the calls is the order from left to right: portrait,
    // tabs, drag area, buttons.
    for (size_t index = 0; index < tab_titles.size(); ++index)
        bar.child(tab(chat, index));
    // The drag area takes all the width left over and so pushes the buttons to the right edge. As
    // a glyph is a single line, the cross returns to its centre at 5, 5 before it draws the second
    // diagonal. Coordinates ending in .5 let a line of width 1 fill whole pixels.
    return bar.child(div().id("title-area").grow().area(Area::Drag))
        .child(window_button("minimise", Area::Minimise, {{0, 5.5f}, {10, 5.5f}}))
        .child(window_button("maximise", Area::Maximise, {{0, .5f}, {9.5f, .5f}, {9.5f, 9.5f}, {.5f, 9.5f}, {.5f, 0}}))
        .child(window_button("close", Area::Close, {{0, 0}, {10, 10}, {5, 5}, {10, 0}, {0, 10}}));
}

Element transcript_row(SampleChat const& chat, SampleChat::Line const& line)
{
    // `line.speaker` must be an index in `members`. Runs count bytes of the joined text, so those
    // for the remark are shifted by the length of this prefix.
    std::string const speaker = chat.members[line.speaker] + ": ";
    std::vector<Run> runs{{.end = speaker.size(), .color = palette::name, .weight = 700}};
    // The link ends at the first space. After "Wren: ", which is 6 bytes, a link of 28 bytes
    // covers the bytes from 6 to 34.
    if (line.text.starts_with("https://"))
        runs.push_back({.begin = speaker.size(),
                        .end = speaker.size() + line.text.find(' '),
                        .color = palette::link,
                        .cursor = Cursor::Hand});
    // The key rather than the position identifies the row, so it stays the same element when lines
    // are added. The time and the portrait have fixed widths, and the text wraps in what remains.
    return div()
        .id({"line", line.key})
        .row()
        .items(Align::Start)
        .gap(7)
        .child(text(line.time).font(caption_face).font_size(12).color(palette::muted).w(40).fixed())
        .child(portrait(line.speaker, 16).margin_top(2))
        .child(text(speaker + line.text, runs).flex1().cursor(Cursor::Text));
}

Element transcript_list(SampleChat* chat)
{
    // The functions look the lines up by index when they are called, so they see the current
    // contents of `lines`.
    return rows(chat->transcript, {.count = chat->lines.size(),
                                   .key = [chat](size_t index) { return chat->lines[index].key; },
                                   .item = [chat](size_t index) { return transcript_row(*chat, chat->lines[index]); },
                                   .guess =
                                       [chat](size_t index, float width) {
                                           // Estimates the number of wrapped lines: 150 bytes at
                                           // 6.4 make 960, which at a width of 400 is 2.4 and
                                           // rounds up to 3 lines, or 57 high. It counts bytes, so
                                           // it guesses too high for Greek or Cyrillic, and it
                                           // leaves out the speaker's name. The measured height
                                           // replaces the guess.
                                           return line_height *
                                                  std::ceil(static_cast<float>(chat->lines[index].text.size()) *
                                                            average_letter_width / width);
                                       }})
        .id("transcript")
        .flex1()
        .gap(5)
        .line_height(line_height);
}

// The content of a member's tooltip. Only the portrait and the name depend on the member; the
// facts are the same for all.
Element member_card(SampleChat const& chat, size_t member)
{
    // Label and value go to opposite ends of the row. They differ in font size, so they are
    // aligned by baseline rather than by box.
    auto const fact = [](std::string_view label, std::string_view value) {
        return div()
            .row()
            .justify(Justify::Between)
            .items(Align::Baseline)
            .font(caption_face)
            .child(text(label).font_size(10).color(palette::muted))
            .child(text(value).font_size(12));
    };
    return div()
        .w(286)
        .pad(14)
        .color(palette::ink)
        .border(1, palette::edge)
        .shadow({.color = rgba(0x000000c0), .dy = 6, .blur = 24})
        .child(image(art("settings/tooltip-fill")).cover())
        .child(div()
                   .row()
                   .gap(12)
                   .items(Align::Center)
                   .margin_bottom(8)
                   .child(portrait(member, 56))
                   .child(text(chat.members[member]).font(caption_face).weight(700).font_size(15)))
        .child(fact("CHANNEL", "General"))
        .child(fact("SEEN", "a moment ago"));
}

Element member_row(SampleChat* chat, size_t member)
{
    // Derived from the index, so it stays the same from frame to frame: members 3, 8, 13 and so on
    // are away. The word is also part of the icon's file name, so a new presence needs a picture
    // of its own.
    std::string_view const presence = presences[member % presences.size()];
    auto const row = div()
                         .id({"member", member})
                         .row()
                         .items(Align::Center)
                         .gap(10)
                         .pad_x(10)
                         .radius(2)
                         .cursor(Cursor::Hand)
                         .tooltip([chat, member] { return member_card(*chat, member); })
                         .on_click([chat, member] { chat->selected_member = member; })
                         .child(portrait(member, 28))
                         .child(text(chat->members[member]).flex1().ellipsis().font_size(12.5f))
                         .child(image(art(fmt::format("icons/status-{}", presence))).size(13, 13));
    // Fades the whole row, with portrait and icon. Hovering restores full opacity below.
    if (presence == "away")
        row.opacity(0.55f);
    // Returns before the hover style is added, so the selection colour stays under the pointer,
    // and a selected member who is away stays faded.
    if (member == chat->selected_member)
        return row.bg(palette::selected);
    return row.hover([](Refinement look) { look.bg(palette::hovered).opacity(1); });
}

Element roster_panel(SampleChat* chat)
{
    // The header has a fixed height and the list takes the rest. That gives the list the definite
    // size it needs to build only the rows in view.
    return div()
        .col()
        .w(300)
        .fixed()
        .bg(palette::panel)
        .border(1, palette::edge)
        .child(div()
                   .row()
                   .h(41)
                   .fixed()
                   .items(Align::Center)
                   .justify(Justify::Between)
                   .pad_x(14)
                   .font(caption_face)
                   .border(0, 0, 1, 0, palette::edge)
                   .child(text("GENERAL").weight(700))
                   .child(text(fmt::format("{} online", chat->members.size())).font_size(12).color(palette::muted)))
        .child(uniform_list(chat->roster, chat->members.size(), member_height,
                            [chat](size_t index) { return member_row(chat, index); })
                   .id("roster")
                   .flex1()
                   .pad(8));
}

Element composer_bar(SampleChat* chat)
{
    // Sends as member 0, the first one. The exchange empties the input in the same step that takes
    // its text; a composition still in progress is neither sent nor cleared.
    auto const send = [chat](Event const& event) {
        if (event.key == "enter")
            chat->say(0, std::exchange(chat->composer->committed, {}));
    };
    // The listener sits on the box around the input, so it hears the keys that the focused input
    // passes up. The count on the right is placed with negative distances so that it overlaps the
    // corner of its button.
    return div()
        .row()
        .h(42)
        .fixed()
        .gap(8)
        .child(div()
                   .row()
                   .flex1()
                   .items(Align::Center)
                   .pad_x(12)
                   .bg(palette::veil)
                   .border(1, palette::accent)
                   .shadow({.color = palette::accent.fade(0.2f), .blur = 12})
                   .on_key(send)
                   .child(chat->composer->view().flex1()))
        .child(div()
                   .w(56)
                   .center()
                   .bg(palette::panel)
                   .border(1, palette::edge)
                   .child(image(art("icons/friends")).size(28, 28))
                   .child(text("4")
                              .absolute()
                              .top(-8)
                              .right(-5)
                              .min_w(19)
                              .font_size(10.5f)
                              .text_align(Align::Center)
                              .bg(palette::badge)
                              .border(1, palette::name)));
}

} // namespace

// With 13 remarks, the last line has `left` 1 and takes remark 12, the one before takes 11. When
// `left` is a multiple of 13 the subtraction gives 13, which the outer modulo turns into 0. Only
// speakers and remarks match between lengths; keys and times count from the start.
SampleChat::SampleChat(size_t line_count, size_t member_count)
{
    // Appends the index from the twelfth member on, giving "Marrow11", so that repeated names stay
    // distinct.
    for (size_t index = 0; index < member_count; ++index)
        members.push_back(handles[index % handles.size()] + (index < handles.size() ? "" : std::to_string(index)));
    // Counts from the end, so that transcripts of any length end with the same lines.
    for (size_t left = line_count; left > 0; --left)
        say(left % handles.size(), remarks[(remarks.size() - left % remarks.size()) % remarks.size()]);
}

void SampleChat::say(size_t speaker, std::string text)
{
    // One more than the last key, so keys are unique and rising as long as lines are only
    // appended. The list relies on them to recognise its rows.
    uint64_t const key = lines.empty() ? 0 : lines.back().key + 1;
    // The time is made up from the key, not read from a clock: key 125 is minute 62 and shows as
    // [01:02]. The hours start again at 00 after 2880 lines.
    uint64_t const minute = key / lines_per_minute;
    lines.push_back({key, speaker, fmt::format("[{:02}:{:02}]", minute / 60 % 24, minute % 60), std::move(text)});
}

Element SampleChat::view()
{
    // The background picture and the veil that darkens it both cover the column and come before
    // the content, so that they lie beneath it. The bars above and below keep their heights, and
    // the row with transcript and roster takes what is left.
    return div()
        .col()
        .bg(palette::panel)
        .color(palette::ink)
        .font_size(13)
        .child(top_bar(this))
        .child(div()
                   .col()
                   .flex1()
                   .gap(22)
                   .pad(19, 22, 22, 22)
                   .child(image(art("backgrounds/deep-nebula"), Fit::Cover).cover())
                   .child(div().cover().bg(palette::veil))
                   .child(div().row().flex1().gap(22).child(transcript_list(this)).child(roster_panel(this)))
                   .child(composer_bar(this)));
}

} // namespace toolkit
