#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <utility>
#include <vector>

/// What a StarCraft: Remastered session tells the client.
namespace scr {

struct ScrChannelMember {
    std::string name;
    /// Such as ("battle_tag", "Mira#1234").
    std::vector<std::pair<std::string, std::string>> attributes;
    /// The file name of the profile's picture.
    std::optional<std::string> avatar;
};

/// The channel the user is in.
struct ScrChannelSnapshot {
    std::string name;
    std::vector<ScrChannelMember> members;
};

struct ScrChatMessage {
    std::optional<std::string> speaker;
    std::optional<std::string> message;
    std::uint8_t kind = 0;
};

struct ScrFriend {
    std::string name;
    std::optional<std::string> detail;
    std::optional<std::uint32_t> account_id;
    std::uint8_t status = 0;
};

} // namespace scr
