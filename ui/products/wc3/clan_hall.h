#pragma once

#include "toolkit/element.h"
#include "toolkit/scroll.h"

#include <optional>
#include <string>

namespace ui::wc3 {

inline constexpr toolkit::Size clan_hall_size{640, 520};

struct ClanMemberRow {
    std::string_view display_name;
    uint32_t rank = 0; ///< 1 leads the clan
    bool is_self = false;
    bool present = false; ///< in the channel that is shown
};

struct ClanRoll {
    std::string_view name, tag, description, message_of_the_day;
    size_t member_count = 0;
    toolkit::Fn<ClanMemberRow(size_t position)> member; ///< called only for the rows in view
    toolkit::Scroll scroll;
    std::optional<std::string> failure;
};

// The bodies of the clan hall's modal: while the clan is unknown, without a clan, and with one.

toolkit::Element clan_awaited(std::optional<std::string> const& failure);
toolkit::Element no_clan();
toolkit::Element clan_roll(ClanRoll const&);

} // namespace ui::wc3
