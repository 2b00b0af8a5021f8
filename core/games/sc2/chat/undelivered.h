#pragma once

#include "core/conversation_id.h"
#include "core/session/audience.h"
#include "core/whisper_target.h"

#include <string>
#include <vector>

namespace sc2::chat {

/// What the user has said without a sign that it arrived.
struct Undelivered {
    struct Line {
        std::string text;
        session::Audience audience;
    };
    /// As it was asked for.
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
