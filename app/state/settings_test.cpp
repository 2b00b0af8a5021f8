/*
 * Checks that a switch's knob keeps its place when it is flipped back midway, and that each
 * setting survives being saved and loaded again.
 */
#include "app/state/settings.h"

#include "system/testing/temporary_folder.h"

#include <gtest/gtest.h>

namespace app {
namespace {

TEST(Settings, FlippingBackDuringTheAnimationStartsFromTheKnobsPosition)
{
    Preferences const nowhere(std::nullopt);
    Settings settings;
    Instant const start{1h};
    settings.toggle(Setting::Timestamps, nowhere, start);
    settings.toggle(Setting::Timestamps, nowhere, start + 50ms);

    EXPECT_NEAR(settings.knob_position(Setting::Timestamps, start + 50ms), 0.653f, 0.001f);
    // The second flip comes at 50 ms and has just the way from 0.653 back to 1 to cover. It takes
    // 60 ms, so the animation still runs at 109 ms and is over at 110 ms.
    EXPECT_TRUE(settings.settle(start + 109ms));
    EXPECT_FALSE(settings.settle(start + 110ms));
    EXPECT_EQ(settings.knob_position(Setting::Timestamps, start + 110ms), 1);
}

TEST(Settings, SavesEachSettingSeparately)
{
    TemporaryFolder const home;
    Preferences const preferences(home.path());
    Settings settings;
    settings.toggle(Setting::JoinLeaveNotifications, preferences, {});
    settings.toggle(Setting::LiveUplink, preferences, {});
    settings.choose_chat_background(ProductKind::Warcraft3, 3, preferences);
    settings.choose_chat_background(ProductKind::StarCraft2, 12, preferences);

    // The same values are expected in memory and after loading. The timestamps were not toggled,
    // so they must keep their default.
    for (auto const& each : {settings, Settings{preferences.load_settings()}}) {
        EXPECT_TRUE(each.show_chat_timestamps);
        EXPECT_FALSE(each.show_join_leave_notifications);
        EXPECT_TRUE(each.live_uplink_enabled);
        EXPECT_EQ(each.chat_background_path(ProductKind::Warcraft3), "images/backgrounds/wc3-orc-standard.png");
        EXPECT_EQ(each.chat_background_path(ProductKind::StarCraft2), "images/backgrounds/deep-nebula.png");
    }
}

} // namespace
} // namespace app
