#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <variant>
#include <vector>

/// Records that a Warcraft III session passes to the client.
namespace wc3 {

/// Identifies a player regardless of their name.
struct Wc3ToonIdentity {
    std::uint64_t account_id = 0;
    std::uint32_t title_id = 0;
    std::uint32_t region = 0;

    auto operator<=>(Wc3ToonIdentity const&) const = default;
};

enum class Wc3Status : std::uint8_t { Offline, Online, Away, Busy };

struct Wc3ChannelMember {
    std::string name;
    /// "p" and three digits.
    std::optional<std::string> avatar_id;
    std::optional<std::string> clan_abbreviation;
    std::uint64_t handle = 0;
    Wc3ToonIdentity identity;
    Wc3Status status = Wc3Status::Online;

    bool operator==(Wc3ChannelMember const&) const = default;
};

struct Wc3ChannelRoster {
    std::string name;
    /// Sorted by their names in lower case.
    std::vector<Wc3ChannelMember> members;
    std::uint8_t slot = 0;

    bool operator==(Wc3ChannelRoster const&) const = default;
};

struct Wc3Activity {
    struct ChannelEntered {
        std::string channel;
        std::size_t member_count = 0;
        std::uint8_t slot = 0;
        /// Reported again, since the service refused to let the user leave.
        bool still_there = false;
    };
    struct ChannelLeft {
        std::uint8_t slot = 0;
        std::string channel;
        std::vector<Wc3ChannelMember> last_members;
    };
    struct MemberJoined {
        std::string name;
        std::uint8_t slot = 0;
    };
    struct MemberLeft {
        std::optional<std::string> name;
        std::uint8_t slot = 0;
    };
    /// A line in a channel. The service sends the speaker's name only as part of the text.
    struct ChannelNotice {
        std::string text;
        std::uint8_t slot = 0;
    };
    struct Whisper {
        std::string peer;
        std::string text;
        std::uint64_t account_id = 0;
        /// The user's own whisper, sent back by the service.
        bool echo = false;
    };
    struct Notice {
        std::string text;
    };

    std::variant<ChannelEntered, ChannelLeft, MemberJoined, MemberLeft, ChannelNotice, Whisper, Notice> what;
};

struct Wc3Friend {
    std::string battle_tag;
    std::uint64_t account_id = 0;
    bool offline = false;

    bool operator==(Wc3Friend const&) const = default;
};

struct Wc3ClanMember {
    static constexpr std::uint32_t chieftain_rank = 1;

    std::string name;
    std::uint64_t account_id = 0;
    std::uint32_t rank = 0;

    bool operator==(Wc3ClanMember const&) const = default;
};

struct Wc3ClanSnapshot {
    struct None {};
    /// The service has not said yet whether the user has a clan.
    struct Pending {};
    struct Member {
        std::uint64_t id = 0;
        std::string tag;
        std::string name;
        std::string message_of_the_day;
        std::string description;

        bool operator==(Member const&) const = default;
    };
    using State = std::variant<None, Pending, Member>;

    /// Sorted by account id.
    std::vector<Wc3ClanMember> members;
    /// Why the last attempt to load the clan or its members failed.
    std::optional<std::string> failure;
    State state = Pending{};
};

} // namespace wc3
