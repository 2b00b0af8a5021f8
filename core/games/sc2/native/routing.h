#pragma once
#include "core/games/sc2/bsn/bits.h"

#include <array>
#include <compare>
#include <cstdint>
#include <optional>
#include <string>

namespace sc2 {

/// The slots of the services.
namespace service {
constexpr std::uint8_t authentication = 0;
constexpr std::uint8_t connection = 1;
constexpr std::uint8_t friends = 3;
constexpr std::uint8_t presence = 4;
constexpr std::uint8_t chat = 5;
constexpr std::uint8_t achievement = 8;
constexpr std::uint8_t s2_master = 10;
constexpr std::uint8_t cache = 11;
constexpr std::uint8_t party = 12;
constexpr std::uint8_t club = 13;
constexpr std::uint8_t profile = 14;
constexpr std::uint8_t toon = 15;
} // namespace service

/// Identifies the kind of a record. Each direction has its own command numbers.
struct Route {
    std::uint8_t service = 0;
    std::uint8_t command = 0;

    auto operator<=>(Route const&) const = default;
};

/// The routes of the client's requests.
namespace request_route {
constexpr Route logon{service::authentication, 0};
constexpr Route resume{service::authentication, 1};
constexpr Route proof_response{service::authentication, 2};
constexpr Route single_sign_on{service::authentication, 17};
constexpr Route enable_encryption{service::connection, 5};
constexpr Route ping{service::connection, 10};
constexpr Route message_frame{service::connection, 13};
constexpr Route toons_of_friends{service::friends, 6};
constexpr Route statistics_subscribe{service::presence, 2};
constexpr Route temporary_presence{service::presence, 4};
constexpr Route chat_join{service::chat, 0};
constexpr Route chat_leave{service::chat, 2};
constexpr Route chat_invite_accept{service::chat, 5};
constexpr Route chat_invite_decline{service::chat, 6};
constexpr Route status_change{service::chat, 9};
constexpr Route chat_message{service::chat, 11};
constexpr Route chat_whisper{service::chat, 19};
constexpr Route channel_list{service::chat, 21};
constexpr Route conference_descriptions{service::chat, 23};
constexpr Route conference_member_counts{service::chat, 25};
constexpr Route s2master_probe{service::s2_master, 40};
constexpr Route cache_stream{service::cache, 9};
constexpr Route toon_clubs{service::club, 46};
constexpr Route club_search{service::club, 51};
constexpr Route club_invitation_action{service::club, 54};
constexpr Route club_info{service::club, 55};
constexpr Route profile_read{service::profile, 0};
constexpr Route resolve_toon_name{service::profile, 3};
constexpr Route toon_select{service::toon, 5};
} // namespace request_route

/// The routes of the server's records during the sign-in.
namespace logon_route {
constexpr Route resume_response{service::authentication, 1};
constexpr Route proof_request{service::authentication, 2};
constexpr Route web_token{service::authentication, 16};
constexpr Route configuration{service::authentication, 18};
constexpr Route boom{service::connection, 1};
constexpr Route regulator_update{service::connection, 11};
} // namespace logon_route

/// The first bits of every record.
struct RoutingHeader {
    static constexpr std::uint64_t command_bits = 6;
    static constexpr std::uint64_t service_bits = 4;
    /// A header without a service is followed by a result code of this width, and by nothing else.
    static constexpr std::uint64_t result_bits = 9;
    /// The length of the shortest record. The header always fits into this many bytes.
    static constexpr std::size_t byte_length = 2;

    std::optional<std::uint8_t> service_slot;
    std::uint8_t command_id = 0;

    static constexpr RoutingHeader of(Route route) { return {route.service, route.command}; }

    std::optional<Route> route() const
    {
        return service_slot ? std::optional(Route{*service_slot, command_id}) : std::nullopt;
    }

    std::uint64_t bit_length() const { return command_bits + 1 + (service_slot ? service_bits : 0); }

    /// For diagnostics: "Some(5)" or "None".
    std::string slot_text() const;

    bool operator==(RoutingHeader const&) const = default;
};

/// A table with an optional value for each possible route.
template <typename T>
class RouteTable {
public:
    constexpr void set(Route route, T value) { entries_[route.service][route.command] = value; }

    T const* find(Route route) const
    {
        if (route.service >= service_count || route.command >= command_count)
            return nullptr;
        auto const& entry = entries_[route.service][route.command];
        return entry ? &*entry : nullptr;
    }

private:
    static constexpr std::size_t service_count = 1 << RoutingHeader::service_bits;
    static constexpr std::size_t command_count = 1 << RoutingHeader::command_bits;

    std::array<std::array<std::optional<T>, command_count>, service_count> entries_;
};

} // namespace sc2

namespace sc2::native {

[[gnu::always_inline]] inline CoreResult<RoutingHeader> read_routing_header(bsn::BitReader& reader)
{
    auto const command_id = static_cast<std::uint8_t>(TRY(reader.read_bits(RoutingHeader::command_bits)));
    if (TRY(reader.read_bits(1)) == 0)
        return CoreResult<RoutingHeader>(tl::in_place, std::nullopt, command_id);
    auto const service_slot = static_cast<std::uint8_t>(TRY(reader.read_bits(RoutingHeader::service_bits)));
    return CoreResult<RoutingHeader>(tl::in_place, service_slot, command_id);
}

/// Starts a new record with its routing header.
CoreResult<bsn::BitWriter> write_routing_header(Route);

} // namespace sc2::native
