// All numbers of this game's protocol, few of which are known. "Borrowed" numbers are those of Warcraft III, whose
// messages are similar; "assumed" ones are guesses. When a true number becomes known, change only this file.

#include "core/games/scr/protocol.h"

namespace scr {

// Assumed: each hash, including that of the service LegacyChat, is the 32-bit FNV-1a of its name.
namespace method {

using classic::service::authentication;
using classic::service::game_account;
constexpr std::uint32_t legacy_chat = 0x501C6660;

constexpr classic::NamedMethod ping{{authentication, 0x3A95EA21}, "Authentication.Ping"};
constexpr classic::NamedMethod get_profile_avatar{{game_account, 0x814BCB44}, "GameAccount.GetProfileAvatar"};
constexpr classic::NamedMethod connect{{legacy_chat, 0x07304168}, "LegacyChat.Connect"};
constexpr classic::NamedMethod disconnect{{legacy_chat, 0x90CB2AEC}, "LegacyChat.Disconnect"};
constexpr classic::NamedMethod join_channel{{legacy_chat, 0x741155D1}, "LegacyChat.JoinChannel"};
constexpr classic::NamedMethod send_message{{legacy_chat, 0x3AE5AFBF}, "LegacyChat.SendMessage"};
constexpr classic::NamedMethod send_command{{legacy_chat, 0xE55A20C1}, "LegacyChat.SendCommand"};
constexpr classic::NamedMethod send_whisper{{legacy_chat, 0x38121A62}, "LegacyChat.SendWhisper"};
constexpr classic::NamedMethod channel_entered{{legacy_chat, 0xE9EBA50C}, "LegacyChat.ChannelEntered"};
constexpr classic::NamedMethod channel_left{{legacy_chat, 0x003C17D8}, "LegacyChat.ChannelLeft"};
constexpr classic::NamedMethod member_joined{{legacy_chat, 0x296011D5}, "LegacyChat.MemberJoined"};
constexpr classic::NamedMethod member_updated{{legacy_chat, 0x04483ED3}, "LegacyChat.MemberUpdated"};
constexpr classic::NamedMethod member_left{{legacy_chat, 0x07322145}, "LegacyChat.MemberLeft"};
constexpr classic::NamedMethod message_received{{legacy_chat, 0x73FA2B16}, "LegacyChat.MessageReceived"};

constexpr classic::NamedMethod all[] = {ping,          get_profile_avatar, connect,      disconnect,      join_channel,
                                        send_message,  send_command,       send_whisper, channel_entered, channel_left,
                                        member_joined, member_updated,     member_left,  message_received};

} // namespace method

constexpr classic::ClassicGame game{
    .product = ProductKind::Remastered,
    .dialect = classic::Dialect::Aurora,
    .name = "StarCraft: Remastered",
    .error_prefix = "",
    .host = service_field::front_door_host,
    .sub_protocol = service_field::aurora_sub_protocol,
    .title_id = 0x5331,
    .application_version = 65559,
    .client_version = "1.0.0.0",      // Assumed.
    .session_key_size = std::nullopt, // Assumed.
    .path_suffix = "/S1/v2/rpc/client",
    .ticket_size = std::nullopt, // Assumed.
    .own_methods = method::all,
};

constexpr bool own_lines_echoed = false; // Assumed.

namespace message {

using proto::field;

template <auto member>
constexpr proto::FieldSchema text(std::uint32_t number, std::string_view name)
{
    return field<member, proto::Coding::LooseText>(number, name);
}

template <auto member>
constexpr proto::FieldSchema items(std::uint32_t number, std::string_view name)
{
    return field<member, proto::Coding::SoundItems>(number, name);
}

// Borrowed. Warcraft III's message has more fields.
constexpr proto::FieldSchema auth_session_request_fields[] = {
    field<&AuthSessionRequest::ticket>(1, "ticket"),
    field<&AuthSessionRequest::program>(3, "program"),
    text<&AuthSessionRequest::client_version>(4, "client_version"),
    field<&AuthSessionRequest::platform>(7, "platform"),
};
constinit proto::Schema const AuthSessionRequest::schema{"AuthSessionRequest", auth_session_request_fields};

// Assumed.
constexpr proto::FieldSchema auth_session_response_fields[] = {
    field<&AuthSessionResponse::account_id>(1, "account_id"),
    field<&AuthSessionResponse::region>(2, "region"),
    text<&AuthSessionResponse::battle_tag>(4, "battle_tag"),
};
constinit proto::Schema const AuthSessionResponse::schema{"AuthSessionResponse", auth_session_response_fields};

// Assumed.
constexpr proto::FieldSchema member_attribute_fields[] = {
    text<&MemberAttribute::name>(1, "name"),
    text<&MemberAttribute::value>(2, "value"),
};
constinit proto::Schema const MemberAttribute::schema{"MemberAttribute", member_attribute_fields};

// Assumed; `name` is borrowed.
constexpr proto::FieldSchema channel_member_fields[] = {
    text<&ChannelMember::name>(2, "name"),
    field<&ChannelMember::is_operator>(3, "is_operator"),
    items<&ChannelMember::attribute>(5, "attribute"),
};
constinit proto::Schema const ChannelMember::schema{"ChannelMember", channel_member_fields};

// Assumed; `name` and `member` are borrowed.
constexpr proto::FieldSchema channel_info_fields[] = {
    field<&ChannelInfo::id>(1, "id"),
    text<&ChannelInfo::name>(2, "name"),
    text<&ChannelInfo::display_name>(3, "display_name"),
    field<&ChannelInfo::is_public>(4, "is_public"),
    items<&ChannelInfo::member>(5, "member"),
};
constinit proto::Schema const ChannelInfo::schema{"ChannelInfo", channel_info_fields};

// Assumed.
constexpr proto::FieldSchema connect_response_fields[] = {
    items<&ConnectResponse::channel>(1, "channel"),
};
constinit proto::Schema const ConnectResponse::schema{"ConnectResponse", connect_response_fields};

// Assumed.
constexpr proto::FieldSchema join_channel_request_fields[] = {
    field<&JoinChannelRequest::id>(1, "id"),
    text<&JoinChannelRequest::name>(2, "name"),
};
constinit proto::Schema const JoinChannelRequest::schema{"JoinChannelRequest", join_channel_request_fields};

// Borrowed.
constexpr proto::FieldSchema channel_entered_fields[] = {
    field<&ChannelEntered::channel>(1, "channel"),
};
constinit proto::Schema const ChannelEntered::schema{"ChannelEntered", channel_entered_fields};

// Borrowed.
constexpr proto::FieldSchema channel_left_fields[] = {
    field<&ChannelLeft::id>(1, "id"),
};
constinit proto::Schema const ChannelLeft::schema{"ChannelLeft", channel_left_fields};

// Assumed.
constexpr proto::FieldSchema line_fields[] = {
    field<&Line::id>(1, "id"),
    text<&Line::text>(2, "text"),
};
constinit proto::Schema const Line::schema{"Line", line_fields};

// Assumed.
constexpr proto::FieldSchema whisper_by_name_fields[] = {
    text<&WhisperByName::name>(1, "name"),
    text<&WhisperByName::text>(2, "text"),
};
constinit proto::Schema const WhisperByName::schema{"WhisperByName", whisper_by_name_fields};

// Assumed.
constexpr proto::FieldSchema member_news_fields[] = {
    field<&MemberNews::id>(1, "id"),
    field<&MemberNews::member>(2, "member"),
};
constinit proto::Schema const MemberNews::schema{"MemberNews", member_news_fields};

// Assumed.
constexpr proto::FieldSchema member_left_fields[] = {
    field<&MemberLeft::id>(1, "id"),
    text<&MemberLeft::name>(2, "name"),
};
constinit proto::Schema const MemberLeft::schema{"MemberLeft", member_left_fields};

// Assumed.
constexpr proto::FieldSchema message_received_fields[] = {
    field<&MessageReceived::kind>(1, "kind"),         text<&MessageReceived::sender>(2, "sender"),
    text<&MessageReceived::text>(3, "text"),          field<&MessageReceived::account_id>(4, "account_id"),
    field<&MessageReceived::outgoing>(5, "outgoing"),
};
constinit proto::Schema const MessageReceived::schema{"MessageReceived", message_received_fields};

// Known.
constexpr proto::FieldSchema account_whisper_fields[] = {
    field<&AccountWhisper::account_id>(1, "account_id"),
    text<&AccountWhisper::text>(2, "text"),
    text<&AccountWhisper::name>(3, "name"),
};
constinit proto::Schema const AccountWhisper::schema{"AccountWhisper", account_whisper_fields};

// Known; `activity` and `detail` are assumed.
constexpr proto::FieldSchema friend_info_fields[] = {
    field<&FriendInfo::account_id>(1, "account_id"), text<&FriendInfo::battle_tag>(2, "battle_tag"),
    field<&FriendInfo::online>(5, "online"),         field<&FriendInfo::activity>(6, "activity"),
    text<&FriendInfo::detail>(7, "detail"),
};
constinit proto::Schema const FriendInfo::schema{"FriendInfo", friend_info_fields};

// Known.
constexpr proto::FieldSchema friend_update_fields[] = {
    field<&FriendUpdate::info>(1, "info"),
    field<&FriendUpdate::role>(2, "role"),
};
constinit proto::Schema const FriendUpdate::schema{"FriendUpdate", friend_update_fields};

// Known.
constexpr proto::FieldSchema batch_friend_updated_fields[] = {
    items<&BatchFriendUpdated::update>(1, "update"),
};
constinit proto::Schema const BatchFriendUpdated::schema{"BatchFriendUpdated", batch_friend_updated_fields};

// Assumed.
constexpr proto::FieldSchema avatar_request_fields[] = {
    text<&AvatarRequest::name>(1, "name"),
};
constinit proto::Schema const AvatarRequest::schema{"AvatarRequest", avatar_request_fields};

// Assumed.
constexpr proto::FieldSchema avatar_response_fields[] = {
    text<&AvatarResponse::avatar_id>(1, "avatar_id"),
    text<&AvatarResponse::avatar_url>(2, "avatar_url"),
};
constinit proto::Schema const AvatarResponse::schema{"AvatarResponse", avatar_response_fields};

// Assumed.
constexpr proto::FieldSchema refusal_fields[] = {
    text<&Refusal::reason>(1, "reason"),
};
constinit proto::Schema const Refusal::schema{"Refusal", refusal_fields};

} // namespace message
} // namespace scr
