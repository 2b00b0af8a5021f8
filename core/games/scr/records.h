#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

/// Records that a StarCraft: Remastered session passes to the client.
namespace scr {

struct ScrProfileAvatar {
    /// The file name of a picture.
    std::optional<std::string> avatar_id = {};
    std::optional<std::string> avatar_url = {};

    bool operator==(ScrProfileAvatar const&) const = default;
};

struct ScrMember {
    std::string name;
    /// Such as ("battle_tag", "Mira#1234"). `attributes.h` reads them.
    std::vector<std::pair<std::string, std::string>> attributes = {};
    std::optional<ScrProfileAvatar> avatar = {};
    bool is_operator = false;

    bool operator==(ScrMember const&) const = default;
};

/// The service gives members no id, so this one is a hash of the lower-cased name.
std::uint32_t scr_member_id(std::string_view name);

/// A snapshot with the id of the channel already shown is an update, not a new join.
struct ScrChannelSnapshot {
    std::uint32_t id = 0;
    std::string name = {};
    std::optional<std::string> display_name = {};
    bool is_public = false;
    std::vector<ScrMember> members = {};
    /// The service has removed the user from the channel.
    bool left = false;

    std::string const& title() const { return display_name ? *display_name : name; }
    /// Identifies the channel, even across reconnects.
    std::string key() const { return std::to_string(id) + ' ' + title(); }

    bool operator==(ScrChannelSnapshot const&) const = default;
};

enum class ScrChatKind : std::uint8_t { Whisper, Talk, Broadcast, Information, Alert, Emote };

struct ScrChatMessage {
    ScrChatKind kind = ScrChatKind::Information;
    /// For a whisper in either direction, the other person.
    std::optional<std::string> sender = {};
    std::optional<std::string> text = {};
    std::optional<std::uint32_t> account_id = {};
    bool outgoing = false;

    bool operator==(ScrChatMessage const&) const = default;
};

enum class ScrFriendStatus : std::uint8_t { Online, InGame, Offline, InOtherProgram };

struct ScrFriend {
    /// The BattleTag.
    std::string name;
    std::optional<std::string> detail = {};
    /// Absent when the id needs more than 32 bits.
    std::optional<std::uint32_t> account_id = {};
    ScrFriendStatus status = ScrFriendStatus::Online;

    bool operator==(ScrFriend const&) const = default;
};

} // namespace scr
