#pragma once
#include "core/classic/game.h"

namespace wc3 {

/// The methods that only this game uses. Where the service's name for a method is not known, the name is ours.
namespace method {

using namespace classic::method;
using classic::NamedMethod;
using classic::service::voraza_zovi;

constexpr std::uint32_t clan_service = 0x122F0B4B;

// Called by the client.
constexpr NamedMethod list_public_channels{{voraza_zovi, 0x1D5C7428}, "VorazaZovi.ListPublicChannels"};
constexpr NamedMethod leave_channel{{voraza_zovi, 0x8112AF72}, "VorazaZovi.LeaveChannel"};
constexpr NamedMethod get_clan_members{{clan_service, 0x18D12EF6}, "Clan.GetClanMembers"};

// Called by the server.
constexpr NamedMethod subscribed{{voraza_zovi, 0xF90D37BF}, "VorazaZovi.Subscribed"};
constexpr NamedMethod channel_removed{{voraza_zovi, 0xAD995A17}, "VorazaZovi.ChannelRemoved"};
constexpr NamedMethod member_joined{{voraza_zovi, 0x55F573C2}, "VorazaZovi.MemberJoined"};
constexpr NamedMethod member_left{{voraza_zovi, 0x8CA0DB7A}, "VorazaZovi.MemberLeft"};
constexpr NamedMethod member_presence{{voraza_zovi, 0x061DFC04}, "VorazaZovi.MemberPresence"};
constexpr NamedMethod channel_message{{voraza_zovi, 0x1D6B1DC2}, "VorazaZovi.ChannelMessage"};
constexpr NamedMethod received_my_clan{{clan_service, 0x904CD17E}, "Clan.ReceivedMyClanOnLogin"};
/// Each signals that the clan's members have changed. How the three differ is not known.
constexpr NamedMethod clan_roster_signals[] = {{{clan_service, 0xF23B93BD}, "Clan.RosterSignal1"},
                                               {{clan_service, 0xF7668051}, "Clan.RosterSignal2"},
                                               {{clan_service, 0x3625E7F1}, "Clan.RosterSignal3"}};

inline constexpr NamedMethod own[] = {
    list_public_channels,
    leave_channel,
    get_clan_members,
    subscribed,
    channel_removed,
    member_joined,
    member_left,
    member_presence,
    channel_message,
    received_my_clan,
    clan_roster_signals[0],
    clan_roster_signals[1],
    clan_roster_signals[2],
};

} // namespace method

inline constexpr classic::ClassicGame game{
    .product = ProductKind::Warcraft3,
    .dialect = classic::Dialect::Bgs,
    .name = "WC3",
    .error_prefix = "WC3: ",
    .host = service_field::warcraft3_host,
    .sub_protocol = service_field::json_rpc_sub_protocol,
    .title_id = 22323,
    .application_version = 131072,
    .client_version = "2.0.4.23745",
    .session_key_size = 64,
    .path_suffix = "/W3/v2/rpc/client",
    .ticket_size = 56,
    .own_methods = method::own,
};

} // namespace wc3
