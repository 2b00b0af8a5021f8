#pragma once
#include "core/games/sc2/native/records/layouts/blocks.h"
#include "core/games/sc2/native/records/layouts/channel.h"
#include "core/games/sc2/native/records/layouts/chat_line.h"
#include "core/games/sc2/native/records/layouts/club.h"
#include "core/games/sc2/native/records/layouts/conference.h"
#include "core/games/sc2/native/records/layouts/connection.h"
#include "core/games/sc2/native/records/layouts/friends.h"
#include "core/games/sc2/native/records/layouts/membership.h"
#include "core/games/sc2/native/records/layouts/presence.h"
#include "core/games/sc2/native/records/layouts/profile.h"
#include "core/games/sc2/native/records/layouts/season.h"
#include "core/games/sc2/native/records/layouts/toon.h"
#include "core/games/sc2/native/records/record.h"

#include <array>

namespace sc2::layout {

/// A route whose records have a type of their own, and the layout of their body.
template <typename Wire>
struct TypedRoute {
    Route route;
    /// For routes whose record is a `StartupSummary`: the `kind` on this route.
    std::string_view summary_kind;
    bool (*holds_its_type)(NativeRecord const&);
    void (*walk)(Wire&, NativeRecord&);

    bool carries(NativeRecord const& record) const
    {
        auto const* summary = std::get_if<StartupSummary>(&record);
        return holds_its_type(record) && (!summary || summary->kind == summary_kind);
    }
};

template <typename Wire, typename Record>
Record record_of(void (*layout)(Wire&, Record&));

template <typename Wire, auto layout>
constexpr TypedRoute<Wire> typed_route(Route route, std::string_view summary_kind = {})
{
    using Record = decltype(record_of(layout));
    return {route, summary_kind, [](NativeRecord const& record) { return std::holds_alternative<Record>(record); },
            [](Wire& wire, NativeRecord& record) { layout(wire, held<Record>(record)); }};
}

template <typename W>
constexpr std::array typed_routes{
    typed_route<W, message_frame<W>>({service::connection, 13}),
    typed_route<W, game_site_info<W>>({service::connection, 14}, StartupSummary::game_site_info),
    typed_route<W, toons_of_friends_notify<W>>({service::friends, 6}),
    typed_route<W, friends_list_notify<W>>({service::friends, 30}),
    typed_route<W, account_block_added_notify<W>>({service::friends, 31}),
    typed_route<W, toon_block_notify<W>>({service::friends, 33}, StartupSummary::toon_blocks),
    typed_route<W, presence_update_notify<W>>({service::presence, 0}),
    typed_route<W, field_spec_announce<W>>({service::presence, 1}),
    typed_route<W, membership_change_notify<W>>({service::chat, 1}),
    typed_route<W, invite_notify<W>>({service::chat, 4}),
    typed_route<W, message_recv<W>>({service::chat, 11}),
    typed_route<W, whisper_recv<W>>({service::chat, 19}),
    typed_route<W, channel_list_response<W>>({service::chat, 22}),
    typed_route<W, conference_descriptions<W>>({service::chat, 24}),
    typed_route<W, conference_member_counts<W>>({service::chat, 26}),
    typed_route<W, join_notify<W>>({service::chat, 27}),
    typed_route<W, whisper_echo_recv<W>>({service::chat, 30}),
    typed_route<W, current_season_response<W>>({service::s2_master, 27}, StartupSummary::current_season),
    typed_route<W, current_season_response<W>>({service::s2_master, 27}, StartupSummary::current_season_error),
    typed_route<W, stream_items_response<W>>({service::cache, 9}),
    typed_route<W, toon_clubs_response<W>>({service::club, 46}),
    typed_route<W, search_clubs_response<W>>({service::club, 51}),
    typed_route<W, member_clan_tags_response<W>>({service::club, 53}),
    typed_route<W, club_invite_action<W>>({service::club, 54}),
    typed_route<W, club_info_response<W>>({service::club, 55}),
    typed_route<W, club_settings<W>>({service::club, 57}, StartupSummary::club_settings),
    typed_route<W, profile_read_response<W>>({service::profile, 0}),
    typed_route<W, address_query_response<W>>({service::profile, 1}),
    typed_route<W, resolve_toon_name_response<W>>({service::profile, 3}),
    typed_route<W, settings_available<W>>({service::profile, 4}, StartupSummary::profile_settings),
    typed_route<W, toon_list<W>>({service::toon, 0}),
    typed_route<W, toon_selected<W>>({service::toon, 6}),
    typed_route<W, toon_welcome<W>>({service::toon, 10}, StartupSummary::toon_welcome),
};

} // namespace sc2::layout
