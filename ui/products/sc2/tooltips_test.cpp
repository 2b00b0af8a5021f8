/*
 * Checks the words of both tooltips, with and without their optional details, and samples the
 * opening animation at chosen moments.
 */
#include "ui/products/sc2/tooltips.h"

#include "toolkit/testing/test_window.h"
#include "ui/products/popup.h"

#include <gtest/gtest.h>

namespace ui::sc2 {
namespace {

std::string read(auto const& tooltip)
{
    // The window is a temporary that lives just long enough for its text to be read.
    return toolkit::TestWindow([&](toolkit::Window&) { return tooltip.render(); }).read();
}

TEST(Tooltips, DescribeChannelsAndPeopleWithMissingDetails)
{
    // Shard 0 has to appear as a number, unlike the missing shard in the next case.
    EXPECT_EQ(read(ChannelTooltip{"General", "Public", "public:1028", 0}),
              "General | TYPE | Public | SHARD | 0 | IDENTITY | public:1028");
    EXPECT_EQ(read(ChannelTooltip{"Owls", "Group", "club:7"}),
              "Owls | TYPE | Group | SHARD | Not reported | IDENTITY | club:7");
    EXPECT_EQ(
        read(RosterTooltip{{.name = "<OWLS> Ilka", .presence_id = 42, .presence = PresenceStatus::InGame}, "General"}),
        "<OWLS> Ilka | In Game | CHANNEL | General | PRESENCE | In Game · #42");
    EXPECT_EQ(read(RosterTooltip{{.name = "Pim", .presence = PresenceStatus::Away}, "General"}),
              "Pim | Away | CHANNEL | General | PRESENCE | Away");
}

TEST(Tooltips, FadeInFasterThanTheySlideIn)
{
    // Halfway, the slide still has -4 of its -8 to go, while the opacity is past 0.6 and reaches 1
    // by 0.9.
    auto const halfway = tooltip_pose(0.5f, -8);
    EXPECT_EQ(halfway.x, -4);
    EXPECT_EQ(halfway.y, 1.5f);
    EXPECT_NEAR(halfway.opacity, 0.633f, 0.001f);
    EXPECT_EQ(tooltip_pose(0.9f, -8).opacity, 1);
}

} // namespace
} // namespace ui::sc2
