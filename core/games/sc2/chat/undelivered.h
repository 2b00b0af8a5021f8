#pragma once

#include "core/session/audience.h"

#include <string>
#include <vector>

namespace sc2::chat {

/// What the user has said without a sign that it arrived.
struct Undelivered {
    struct Line {
        std::string text;
        session::Audience audience;
    };
    struct Whisper {
        std::string peer;
        std::string text;
    };

    std::vector<Line> lines;
    std::vector<Whisper> whispers;
};

} // namespace sc2::chat
