#include "core/games/sc2/chat/channel_slot.h"

#include <gtest/gtest.h>

namespace sc2::chat {
namespace {

using enum MembershipChangeKind;

TEST(ChannelSlot, KeepsTheJoinOrderAndReportsNoEventsUntilTheRosterIsComplete)
{
    ChannelSlot slot;
    EXPECT_TRUE(apply_membership_changes(slot, {0, true, {{Join, 9, 90, "Nine"}, {Join, 2, 20, "Two"}}}, 3).empty());
    slot.members.at(9).clan_tag = "OLD";

    MemberEntry const again{.display_name = "Again", .presence_id = 91, .member_handle = 9};
    auto const events = apply_membership_changes(
        slot, {0, false, {{Status, 1, {}, "One"}, {Join, 9, 91, "Again"}, {Status, 2}, {Leave, 7}}}, 3);
    EXPECT_EQ(events, (std::vector<Sc2ChatEvent>{MemberJoined{again, 3}, MemberLeft{{.member_handle = 7}, {}, 3}}));
    EXPECT_EQ(channel_roster(slot, 3),
              (ChannelRoster{{again, {"Two", {}, {}, 20, 2}, {"One", {}, {}, {}, 1}}, true, 3}));
}

} // namespace
} // namespace sc2::chat
