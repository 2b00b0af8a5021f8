#pragma once

#include "ui/products/sc2/person.h"

#include <string>
#include <variant>
#include <vector>

namespace ui::sc2 {

/// What one row of a transcript shows.
struct TranscriptRowModel {
    struct Info {
        std::string text;
    };
    struct Joined {
        std::string channel;
        size_t member_count = 0;
    };
    struct Membership {
        std::vector<Sc2RosterEntry> members;
        bool left = false;
        bool expanded = false;
    };
    struct Digest {
        std::vector<Sc2RosterEntry> joined, left;
    };
    struct Chat {
        Sc2RosterEntry speaker;
        std::string text;
        bool in_party = false; ///< said in the party, not just by one of its members
    };
    struct Notice {
        std::string text;
    };

    std::string time;
    std::variant<Info, Joined, Membership, Digest, Chat, Notice> content;
};

} // namespace ui::sc2
