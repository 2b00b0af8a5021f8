#include "app/application/actions.h"
#include "app/testing/scripted_client.h"
#include "system/files.h"
#include "system/testing/results.h"

#include <gmock/gmock.h>

namespace app {
namespace {

using testing::ElementsAre;
using testing::StartsWith;
using toolkit::Id;
using toolkit::Point;

constexpr std::size_t switches_page = 3;

class SettingsModal : public testing::Test, public ScriptedClient {
protected:
    SettingsModal()
    {
        install_application_actions();
        install_window_actions(window().window(), view());
        connect({"S2", "W3"});
    }

    void open_settings()
    {
        window().key("ctrl-,");
        advance(500ms);
    }

    void turn_to(std::size_t page)
    {
        window().click({"settings-page", page});
        advance(300ms);
    }

    void close_settings()
    {
        window().key("escape");
        advance(300ms);
    }
};

TEST_F(SettingsModal, EachGameKeepsItsOwnBackgroundWhichShowsAtOnce)
{
    constexpr Point in_the_chat{400, 200};
    enter();
    auto const before = window().pixel(in_the_chat);
    open_settings();
    window().click({"settings-background", 7});
    turn_to(2);
    window().click({"settings-background", 11});
    close_settings();
    EXPECT_NE(window().pixel(in_the_chat), before);

    restart();
    EXPECT_THAT(view().settings.chat_backgrounds, ElementsAre(7, 0, 11));
}

TEST_F(SettingsModal, SwitchesAnimateTakeEffectAndAreStored)
{
    enter();
    chat(sc2::chat::MemberJoined{sample_member(3, "Tobin"), 0});
    auto const stamp = view().timestamp();
    ASSERT_TRUE(window().shows(stamp) && window().shows("Tobin"));

    open_settings();
    turn_to(switches_page);
    for (Id const row : {Id{"settings-chat-row", 0}, Id{"settings-chat-row", 1}, Id{"settings-live-row"}}) {
        window().hover(row);
        advance(300ms);
        window().click(row);
        EXPECT_TRUE(window().wants_frame());
    }
    close_settings();
    EXPECT_FALSE(window().shows(stamp));
    EXPECT_FALSE(window().shows("Tobin"));

    restart();
    auto const& settings = view().settings;
    EXPECT_FALSE(settings.show_chat_timestamps);
    EXPECT_FALSE(settings.show_join_leave_notifications);
    EXPECT_TRUE(settings.live_uplink_enabled);
}

TEST_F(SettingsModal, LiveRowShowsStatusOrAddressAndCopiesOnlyTheAddress)
{
    auto& link = *view().live_link;
    auto const row = [this] {
        desktop().settle();
        return window().read("live-link");
    };
    open_settings();
    turn_to(switches_page);
    link.set_status_text("The service is down.");
    EXPECT_EQ(row(), "Switch on Live to get a link.");
    window().click("settings-live-row");
    advance(1s);
    EXPECT_EQ(row(), "The service is down.");
    link.set_status_text({});
    EXPECT_EQ(row(), "Waiting for your Live link…");

    desktop().clipboard = "mine";
    window().click("live-copy");
    EXPECT_EQ(desktop().clipboard, "mine");

    auto const url = "https://live.example.org/" + std::string(200, 'f');
    link.set_link_url(url);
    link.set_status_text("HTTP 503");
    EXPECT_EQ(row(), url);
    EXPECT_EQ(window().read("live-problem"), "HTTP 503");
    window().click("settings-live-row");
    EXPECT_FALSE(window().has("live-problem"));
    window().click("live-copy");
    EXPECT_EQ(desktop().clipboard, url);
}

TEST_F(SettingsModal, ReportsIfLiveCannotBeStoredAsOffAndRetriesAtExit)
{
    auto const folder = view().surroundings.data_folder.value();
    auto const elsewhere = folder.string() + " elsewhere";
    open_settings();
    turn_to(switches_page);
    window().click("settings-live-row");
    must(files::rename(folder, elsewhere));
    must(files::replace(folder, as_bytes("no folder")));

    window().click("settings-live-row");
    EXPECT_FALSE(view().settings.live_uplink_enabled);
    EXPECT_THAT(window().read("warning-message"), StartsWith("Live is off now, but"));

    must(files::remove(folder));
    must(files::rename(elsewhere, folder));
    EXPECT_TRUE(view().preferences.load_settings().live_uplink_enabled);
    restart();
    EXPECT_FALSE(view().settings.live_uplink_enabled);
}

TEST_F(SettingsModal, HelpFollowsThePointer)
{
    open_settings();
    for (auto const& [tile, name] : {std::pair{5u, "Ringed Giant"}, std::pair{4u, "Ice Moon"}}) {
        window().hover({"settings-background", tile});
        EXPECT_THAT(window().read("settings-help"), StartsWith(name));
    }
    turn_to(switches_page);
    EXPECT_FALSE(window().has("settings-help"));
    window().hover({"settings-chat-row", 1});
    EXPECT_THAT(window().read("settings-help"), StartsWith("Join / leave notifications"));
}

TEST_F(SettingsModal, OpensOnTheGameSelectedInTheGamesListAndBlocksItsKeys)
{
    advance(2s);
    window().key("right");
    open_settings();
    window().key("1");
    window().click({"settings-background", 3});
    EXPECT_THAT(view().settings.chat_backgrounds, ElementsAre(0, 0, 3));

    window().click(Point{20, 400});
    advance(300ms);
    EXPECT_FALSE(window().has("settings-modal"));
    EXPECT_TRUE(view().games.mode.is<GamesScreenMode::Idle>());
}

TEST_F(SettingsModal, ReopeningWhileClosingKeepsItOpen)
{
    open_settings();
    window().key("escape");
    advance(100ms);
    open_settings();
    EXPECT_TRUE(window().has("settings-modal"));
}

TEST_F(SettingsModal, EverythingIsReachableInTheSmallestWindow)
{
    window().resize(860, 540);
    open_settings();
    window().wheel("settings-scroll", 1000);
    window().click({"settings-background", 11});
    EXPECT_EQ(view().settings.chat_backgrounds[0], 11);

    window().click(Point{5, 20});
    advance(300ms);
    EXPECT_TRUE(window().has("settings-modal")) << "a click on the title bar must not close the settings";
    window().click("settings-close");
    advance(300ms);
    EXPECT_FALSE(window().has("settings-modal"));
    EXPECT_TRUE(window().is_open());
}

} // namespace
} // namespace app
