/*
 * Models one entry of the Warcraft III transcript as a time and one of four kinds of content, and
 * declares how it becomes text or an element.
 */
#pragma once

#include "ui/products/classic/transcript_rows.h"

#include <variant>

namespace ui::wc3 {

struct Wc3TranscriptEntry {
    struct Entered {
        std::string channel;
        size_t players = 0; ///< when the user entered
    };
    struct ChatLine {
        std::string text;
        // Without a speaker, the text is shown alone, with no name or colon before it.
        std::optional<std::string> speaker;
    };
    struct Notice {
        std::string text;
    };
    struct Alert {
        std::string text;
    };
    using Content = std::variant<Entered, ChatLine, Notice, Alert>;

    std::string time;
    Content content;
};

classic::EntryText entry_text(Wc3TranscriptEntry const&);
toolkit::Element transcript_body(Wc3TranscriptEntry const&, classic::RowPlace);
toolkit::Element no_channel_hint();

} // namespace ui::wc3
