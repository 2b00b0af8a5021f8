#pragma once
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

namespace classic {

/// Identifies a remote procedure of the classic services by two hashes.
struct Method {
    std::uint32_t service_id = 0;
    std::uint32_t method_id = 0;

    bool operator==(Method const&) const = default;
};

struct NamedMethod : Method {
    /// "Service.Method"
    std::string_view name;
};

namespace service {
constexpr std::uint32_t authentication = 0x17CDFF07;
constexpr std::uint32_t game_account = 0x354252A4;
constexpr std::uint32_t game_version = 0x3D930F0E;
constexpr std::uint32_t voraza_zovi = 0x924CCFDA;
constexpr std::uint32_t aurora_friends = 0xAA4E1E00;
} // namespace service

/// The known methods. A game lists the methods that it assumes in its `ClassicGame`.
namespace method {
// Called by the client.
constexpr NamedMethod auth_session{{service::authentication, 0x95F59163}, "Authentication.AuthSession"};
constexpr NamedMethod get_toons{{service::game_account, 0xBC18EDE5}, "GameAccount.GetToons"};
constexpr NamedMethod set_game_version{{service::game_version, 0xD48DE460}, "GameVersion.SetGameVersion"};
constexpr NamedMethod send_whisper{{service::voraza_zovi, 0x6251CCD8}, "VorazaZovi.SendWhisper"};
constexpr NamedMethod join_channel{{service::voraza_zovi, 0x661D7CA1}, "VorazaZovi.JoinChannel"};
constexpr NamedMethod send_message{{service::voraza_zovi, 0x2FEED495}, "VorazaZovi.SendMessage"};

// Called by the server.
constexpr NamedMethod cookie_update{{service::authentication, 0xF2C64BA6}, "Authentication.CookieUpdate"};
constexpr NamedMethod whisper_received{{service::voraza_zovi, 0x7255E575}, "VorazaZovi.WhisperReceived"};
constexpr NamedMethod whisper_echo_received{{service::voraza_zovi, 0x82B844A8}, "VorazaZovi.WhisperEchoReceived"};
constexpr NamedMethod channel_added{{service::voraza_zovi, 0x4ADEAA27}, "VorazaZovi.ChannelAdded"};
constexpr NamedMethod batch_update_member_presence{{service::voraza_zovi, 0xF898F80E},
                                                   "VorazaZovi.BatchUpdateMemberPresence"};
constexpr NamedMethod batch_friend_updated{{service::aurora_friends, 0x412F3DBB}, "AuroraFriends.BatchFriendUpdated"};
} // namespace method

/// "Service.Method" of a known method or one of `more`, else both hashes: "924ccfda.8112af72".
std::string name_of(Method, std::span<NamedMethod const> more = {});

} // namespace classic
