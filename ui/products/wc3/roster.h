/*
 * Holds what a roster row shows of one member as plain data, and offers the builders for such a
 * row and for the heading with the count.
 */
#pragma once

#include "toolkit/image.h"

namespace ui::wc3 {

inline constexpr float roster_row_height = 42;

// The order must match the `statuses` table in roster.cpp, which is indexed by these values.
enum class Wc3MemberStatus : uint8_t { Offline, Online, Away, Busy };

// The texts are views, so their strings must live at least until `roster_row` has returned.
struct Wc3RosterRowModel {
    toolkit::Image portrait;
    std::string_view display_name;
    std::optional<std::string_view> clan_tag;
    uint64_t id = 0;
    Wc3MemberStatus status = Wc3MemberStatus::Online;
};

/// Without a listener, the row ignores the pointer.
toolkit::Element roster_row(Wc3RosterRowModel const&, bool selected, toolkit::Listener on_click = {});
toolkit::Element header_row(size_t count);

} // namespace ui::wc3
