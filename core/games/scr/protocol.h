#pragma once
#include "core/classic/game.h"
#include "core/wire/proto_schema.h"

/// The messages of StarCraft: Remastered on the classic channel, for the client and the realm. All numbers are in
/// `protocol.cpp`.
namespace scr {

extern classic::ClassicGame const game;

/// Whether the service sends a user's own chat lines back.
extern bool const own_lines_echoed;

namespace method {
// Called by the client.
extern classic::NamedMethod const ping;
extern classic::NamedMethod const get_profile_avatar;
extern classic::NamedMethod const connect;
extern classic::NamedMethod const disconnect;
extern classic::NamedMethod const join_channel;
extern classic::NamedMethod const send_message;
extern classic::NamedMethod const send_command;
extern classic::NamedMethod const send_whisper;

// Called by the server.
extern classic::NamedMethod const channel_entered;
extern classic::NamedMethod const channel_left;
extern classic::NamedMethod const member_joined;
extern classic::NamedMethod const member_updated;
extern classic::NamedMethod const member_left;
extern classic::NamedMethod const message_received;
} // namespace method

/// Unchecked values: texts may hold any bytes, and ids may need more than 32 bits.
namespace message {

struct AuthSessionRequest {
    SecretBuffer ticket = {};
    std::uint32_t program = 0;
    std::string client_version = {};
    std::uint32_t platform = 0;

    static proto::Schema const schema;
};

struct AuthSessionResponse {
    std::optional<std::uint64_t> account_id = {};
    std::optional<std::uint64_t> region = {};
    std::optional<std::string> battle_tag = {};

    static proto::Schema const schema;
};

struct MemberAttribute {
    std::string name = {};
    std::string value = {};

    static proto::Schema const schema;
};

struct ChannelMember {
    std::string name = {};
    std::optional<bool> is_operator = {};
    std::vector<MemberAttribute> attribute = {};

    static proto::Schema const schema;
};

struct ChannelInfo {
    std::optional<std::uint64_t> id = {};
    std::string name = {};
    std::optional<std::string> display_name = {};
    std::optional<bool> is_public = {};
    std::vector<ChannelMember> member = {};

    static proto::Schema const schema;
};

struct ConnectResponse {
    std::vector<ChannelInfo> channel = {};

    static proto::Schema const schema;
};

/// Has either an id or a name.
struct JoinChannelRequest {
    std::optional<std::uint64_t> id = {};
    std::optional<std::string> name = {};

    static proto::Schema const schema;
};

/// Also the reply to `join_channel`.
struct ChannelEntered {
    ChannelInfo channel = {};

    static proto::Schema const schema;
};

struct ChannelLeft {
    std::optional<std::uint64_t> id = {};

    static proto::Schema const schema;
};

/// A chat line or a slash command. `id` is the channel's, and absent outside a channel.
struct Line {
    std::optional<std::uint64_t> id = {};
    std::string text = {};

    static proto::Schema const schema;
};

struct WhisperByName {
    std::string name = {};
    std::string text = {};

    static proto::Schema const schema;
};

/// Sent when a member has joined or changed.
struct MemberNews {
    std::optional<std::uint64_t> id = {};
    ChannelMember member = {};

    static proto::Schema const schema;
};

struct MemberLeft {
    std::optional<std::uint64_t> id = {};
    std::string name = {};

    static proto::Schema const schema;
};

struct MessageReceived {
    std::optional<std::uint64_t> kind = {};
    std::optional<std::string> sender = {};
    std::optional<std::string> text = {};
    std::optional<std::uint64_t> account_id = {};
    std::optional<bool> outgoing = {};

    static proto::Schema const schema;
};

/// A whisper in either direction, or an echo. Only the server sets `name`, the other person's.
struct AccountWhisper {
    std::optional<std::uint64_t> account_id = {};
    std::string text = {};
    std::optional<std::string> name = {};

    static proto::Schema const schema;
};

struct FriendInfo {
    enum Activity : std::uint64_t { InGame = 1, InOtherProgram = 3 };

    std::optional<std::uint64_t> account_id = {};
    std::optional<std::string> battle_tag = {};
    std::optional<std::uint64_t> online = {};
    std::optional<std::uint64_t> activity = {};
    std::optional<std::string> detail = {};

    static proto::Schema const schema;
};

struct FriendUpdate {
    enum Role : std::uint64_t { Keep = 0, Remove = 1 };

    FriendInfo info = {};
    std::optional<std::uint64_t> role = {};

    static proto::Schema const schema;
};

struct BatchFriendUpdated {
    std::vector<FriendUpdate> update = {};

    static proto::Schema const schema;
};

struct AvatarRequest {
    std::string name = {};

    static proto::Schema const schema;
};

struct AvatarResponse {
    std::optional<std::string> avatar_id = {};
    std::optional<std::string> avatar_url = {};

    static proto::Schema const schema;
};

/// The body of any reply whose status is not 0.
struct Refusal {
    std::optional<std::string> reason = {};

    static proto::Schema const schema;
};

} // namespace message
} // namespace scr
