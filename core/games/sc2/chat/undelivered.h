#pragma once

#include <string>
#include <vector>

namespace sc2::chat {

/// What the user has said without a sign that it arrived.
struct Undelivered {
    struct Line {
        std::string text;
        std::string audience;
    };
    struct Whisper {
        std::string peer;
        std::string text;
    };

    std::vector<Line> lines;
    std::vector<Whisper> whispers;
};

} // namespace sc2::chat
