#pragma once

#include "toolkit/scroll.h"
#include "ui/products/sc2/person.h"

#include <span>

namespace ui::sc2 {

/// The fields that `MembershipRow` and `DigestRow` have in common.
struct MembershipNotice {
    toolkit::Id id;
    std::optional<std::string_view> time; ///< none while timestamps are off
    std::string_view channel;
    toolkit::Fn<void(size_t position)> on_member_click; ///< called for people who joined, not for those who left
    toolkit::Listener on_toggle;                        ///< if set, the row shows "SHOW" or "HIDE"
};

/// One or more people who joined, or who left. Several joiners are shown as a stack of portraits until the row is
/// expanded.
struct MembershipRow {
    MembershipNotice notice;
    std::span<Sc2RosterEntry const> members;
    bool left_channel = false;
    bool expanded = false;

    toolkit::Element render() const;
};

/// The joins and leaves of a busy channel as two counts, which expand into two lists.
struct DigestRow {
    MembershipNotice notice;
    std::span<Sc2RosterEntry const> joined, left;
    float expansion = 0;
    toolkit::Scroll joined_scroll, left_scroll; ///< needed while `expansion` is above 0

    toolkit::Element render() const;
};

} // namespace ui::sc2
