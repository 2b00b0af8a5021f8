/*
 * Fills a transcript with generated lines and shows it above a text input. `render` describes the
 * rows through callbacks that give the key, the element and a guessed height for an index. Key
 * events reach `on_key` through the frame, which appends the typed text to `lines_` or copies the
 * selection. The selection and the scroll position are members, so they last from one render to
 * the next.
 */
#include "ui/testing/sample_chat.h"

#include "toolkit/application.h"
#include "ui/foundation/fonts.h"
#include "ui/patterns/presets.h"
#include "ui/products/chat_links.h"
#include "ui/products/sc2/palette.h"

#include <fmt/core.h>

namespace ui {

using namespace toolkit;

namespace {

constexpr std::string_view sayings[] = {
    "anyone up for a relaxed 3v3? I can host until midnight",
    "yes! give me five minutes, the kettle is on",
    "the patch notes are out: https://example.org/notes/58, and the second half is the good part",
    "καλησπέρα! is there room for one more?",
    "always. You take the left lane, I will watch the ramp and whoever loses a base first buys the next round of tea; "
    "those are the rules and they have never once been followed",
    "Привет! я тоже с вами, если можно",
    "gg",
};

} // namespace

std::string sample_line(size_t number)
{
    return fmt::format("{} (#{})", sayings[number % std::size(sayings)], number);
}

SampleChat::SampleChat(size_t line_count)
{
    for (size_t number = 0; number < line_count; ++number)
        lines_.push_back({number, sample_line(number)});
}

Element SampleChat::render()
{
    // The index can serve as the key because lines are only appended, so an index keeps meaning
    // the same line. The callbacks hold `this`, so the object must stay in place while they are in
    // use.
    TranscriptViewport const viewport{
        .id = "transcript",
        .font = fonts::body,
        .selection = selection_,
        .scroll = scroll_,
        .rows = {
            .count = lines_.size(),
            .key = [](size_t index) { return index; },
            .item = [this](size_t index) { return line(index); },
            .guess = [this](size_t index,
                            float width) { return transcript::guess_row_height(lines_[index].text.size(), width); }},
    };
    auto const field =
        pattern_search_field_style(input->focused()).font(fonts::body).font_size(13).child(input->render());
    return pattern_frame_style()
        .on_key([this](Event const& key) { on_key(key); })
        .child(div().flex1().child(viewport.render()))
        .child(div().pad(0, 18, 18, 18).child(field));
}

Element SampleChat::line(size_t index) const
{
    auto const& [key, words] = lines_[index];
    TranscriptText source{.text = words, .links = web_links(words), .row_key = key, .selection = selection_};
    // Each link's range becomes a coloured run of the text; a line without links gets no runs.
    for (auto const& link : source.links)
        source.runs.push_back({.begin = link.range.start, .end = link.range.end, .color = sc2::palette::green});
    return transcript::row(
        {.timestamp = transcript::timestamp_cell("[9:41 PM]", fonts::eurostile, sc2::palette::text_dim),
         .text_color = sc2::palette::text,
         .text = selectable_text("text", std::move(source))});
}

void SampleChat::on_key(Event const& key)
{
    if (key.key == "enter") {
        // The size before the append is the index of the new line, so its key continues the
        // sequence without a gap.
        lines_.push_back({lines_.size(), input->text()});
        input->clear();
    } else if (key.ctrl && key.key == "c" && selection_->has_selection()) {
        write_clipboard(selection_->selected_text(lines_).value_or(""));
    }
}

} // namespace ui
