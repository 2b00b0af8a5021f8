#pragma once

#include "core/conversation_id.h"
#include "core/session/audience.h"
#include "core/whisper_target.h"

#include <string>
#include <vector>

namespace sc2::chat {

/// Lines and whispers that the user has sent and that may not have arrived.
struct Undelivered {
    struct Line {
        std::string text;
        session::Audience audience;
    };
    /// The whisper as the user requested it.
    struct Whisper {
        std::string peer;
        std::string text;
        WhisperTarget target;
        ConversationId conversation = 0;
    };

    std::vector<Line> lines;
    std::vector<Whisper> whispers;
};

} // namespace sc2::chat
