#pragma once

#include "ui/products/classic/transcript_rows.h"

#include <variant>

namespace ui::scr {

enum class ChatLineKind : uint8_t { Talk, Whisper, Emote };

struct ScrTranscriptEntry {
    struct JoinNotice {
        std::string channel;
    };
    struct ChatLine {
        std::string speaker, text;
        ChatLineKind kind = ChatLineKind::Talk;
    };
    struct Notice {
        std::string text;
        bool plain = true; ///< false for a broadcast
    };
    struct Alert {
        std::string text;
    };
    using Content = std::variant<JoinNotice, ChatLine, Notice, Alert>;

    std::string time;
    Content content;
};

/// An entry, with data from the channel's current state that its row shows too.
struct ScrTranscriptLine {
    ScrTranscriptEntry const& entry;
    size_t online = 0;
    toolkit::Image avatar; ///< of a chat line's speaker
};

classic::EntryText entry_text(ScrTranscriptLine const&);
toolkit::Element transcript_body(ScrTranscriptLine const&, classic::RowPlace);
toolkit::Element no_channel_hint();

} // namespace ui::scr
