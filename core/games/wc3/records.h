#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <variant>
#include <vector>

/// What a Warcraft III session tells the client.
namespace wc3 {

struct Wc3ChannelMember {
    std::uint64_t id = 0;
    std::string name;
    std::optional<std::string> alias;
};

/// One joined channel.
struct Wc3ChannelRoster {
    std::string name;
    std::vector<Wc3ChannelMember> members;
    std::uint8_t slot = 0;
};

/// Something that happened in chat.
struct Wc3Activity {
    struct ChannelEntered {
        std::string channel;
        std::size_t member_count = 0;
        std::uint8_t slot = 0;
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
    std::uint8_t status = 0;
};

struct Wc3ClanMember {
    std::string name;
    std::uint64_t account_id = 0;
    std::uint32_t rank = 0;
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
    };

    std::vector<Wc3ClanMember> members;
    std::optional<std::string> failure;
    std::variant<None, Pending, Member> state = Pending{};
};

} // namespace wc3
