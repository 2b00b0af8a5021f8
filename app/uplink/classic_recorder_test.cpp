/*
 * Feeds snapshots, messages and activity to the recorders and compares the published events as
 * text. `FeedTap` supplies the outlet, and `shared` switches the link on and off. `events` and
 * `kinds` return what came since the previous call, so a call without a check discards the events
 * of the setup.
 */
#include "app/uplink/classic_recorder.h"

#include "app/uplink/testing/feed_tap.h"

#include <gmock/gmock.h>

namespace app {
namespace {

using Activity = wc3::Wc3Activity;
using Texts = FeedTap::Texts;
using testing::ElementsAre;
using testing::StartsWith;

struct ScrRecorder : testing::Test, FeedTap {
    void say(scr::ScrChatKind kind, std::optional<std::string> sender = "FooBar")
    {
        recorder->on_scr_chat_message({kind, std::move(sender), "hi"});
    }

    // A public channel with a title and a private one without, for which the name is shown.
    scr::ScrChannelSnapshot const lobby{7, "lobby", "The Lobby", true}, den{9, "Den"};
    // The tag differs from the one in the snapshot in case and in spaces, and still has to match.
    std::unique_ptr<session::LiveFeedRecorder> recorder =
        new_classic_feed_recorder(outlet(), ProductKind::Remastered, " élan#1234");
};

TEST_F(ScrRecorder, PublishesTheCurrentChannelAndItsMembers)
{
    // Without a channel, neither a message nor a heartbeat starts a feed session.
    say(scr::ScrChatKind::Talk);
    recorder->heartbeat();
    EXPECT_EQ(kinds(), "");

    auto channel = lobby;
    channel.members = {{"FooBar", {{"Battle_Tag", "ÉLAN#1234 "}, {"avatar", "zealot.png?v=2"}}, {}, true}};
    recorder->on_scr_channel_snapshot(channel);
    EXPECT_THAT(events(), ElementsAre("header,scr", "session_started", "joined,channel:{key:public:7,name:The Lobby}",
                                      "roster,channel:{key:public:7,name:The Lobby},complete:true,count:1,users:[{"
                                      "handle:3214735720,name:FooBar,presence:available,is_local:true,avatar:zealot,"
                                      "is_operator:true}]"));

    // The same snapshot again publishes nothing, so the first event expected below comes from the
    // new attributes.
    recorder->on_scr_channel_snapshot(channel);
    // Replaces the whole list: with the battle tag and the avatar gone, `is_local` turns false and
    // the avatar is left out.
    channel.members[0].attributes = {{"lobby_info", "1v1"}};
    recorder->on_scr_channel_snapshot(channel);
    // The handle is derived from the name, so a new name counts as another member and brings a
    // full roster.
    channel.members[0].name = "Kestrel";
    recorder->on_scr_channel_snapshot(channel);
    EXPECT_THAT(events(), ElementsAre("roster_delta,channel:{key:public:7,name:The Lobby},users:[{handle:3214735720,"
                                      "name:FooBar,presence:in_lobby,is_local:false,is_operator:true}]",
                                      StartsWith("roster,")));

    recorder->on_scr_channel_snapshot(den);
    EXPECT_EQ(events(), (Texts{"left,channel:{key:public:7}", "joined,channel:{key:private:Den,name:Den}",
                               "roster,channel:{key:private:Den,name:Den},complete:true,count:0,users:[]"}));

    auto left = den;
    left.left = true;
    recorder->on_scr_channel_snapshot(left);
    // The second departure finds no channel, and the message after it has none to go to.
    recorder->on_scr_channel_snapshot(left);
    say(scr::ScrChatKind::Talk);
    EXPECT_EQ(events(), Texts{"left,channel:{key:private:Den}"});
    recorder->on_scr_channel_snapshot(den);
    EXPECT_EQ(kinds(), "joined roster");
}

TEST_F(ScrRecorder, PublishesNeitherWhispersNorAlerts)
{
    using enum scr::ScrChatKind;
    recorder->on_scr_channel_snapshot(lobby);
    events();
    // Of these six, the whisper and the alert stay out, and the two notices lose the sender.
    for (auto const kind : {Whisper, Talk, Broadcast, Information, Alert, Emote})
        say(kind);
    say(Talk, std::nullopt);
    EXPECT_THAT(events(), ElementsAre("message,channel:{key:public:7},sender:{handle:3214735720,name:FooBar},body:hi",
                                      "notice,channel:{key:public:7},subkind:broadcast,body:hi",
                                      "notice,channel:{key:public:7},subkind:information,body:hi",
                                      StartsWith("message,channel:{key:public:7},subkind:emote,sender:")));
}

TEST_F(ScrRecorder, PublishesMessagesUnderTheChannelJoinedWhileTheLinkWasOff)
{
    recorder->on_scr_channel_snapshot(lobby);
    events();
    shared->set_enabled(false);
    recorder->on_scr_channel_snapshot(den);
    say(scr::ScrChatKind::Talk);
    recorder->heartbeat();
    EXPECT_EQ(kinds(), "session_ended");

    shared->set_enabled(true);
    // First brings the held snapshot, so that the message is published under "Den" and not under
    // the lobby. The message from before the switch is lost.
    say(scr::ScrChatKind::Talk);
    EXPECT_THAT(events(), ElementsAre("header,scr", "session_started", StartsWith("left"), StartsWith("joined"),
                                      StartsWith("roster"), StartsWith("message,channel:{key:private:Den}")));
}

struct Wc3Recorder : testing::Test, FeedTap {
    void hear(auto item) { recorder->on_wc3_activity({std::move(item)}); }

    // In little-endian order, the bytes of the handle spell "abcdefgh".
    wc3::Wc3ChannelRoster hall{"Hall", {{"Mira#1234", "p001", "OWL", 0x6867666564636261}}, 3};
    std::unique_ptr<session::LiveFeedRecorder> recorder =
        new_classic_feed_recorder(outlet(), ProductKind::Warcraft3, {});
};

TEST_F(Wc3Recorder, PublishesOnlyTheActivityOfOpenChannels)
{
    recorder->on_wc3_channel_members(hall);
    EXPECT_THAT(events(), ElementsAre("header,wc3", "session_started", "joined,channel:{key:private:Hall,name:Hall}",
                                      "roster,channel:{key:private:Hall,name:Hall},complete:true,count:1,users:[{"
                                      "handle:1994041997,name:Mira,clan_tag:OWL,presence:available,avatar:p001}]"));

    // The entry, the whisper and the notice have no place in the feed, and slot 4 is not open. Of
    // the nine items, four are published.
    hear(Activity::ChannelEntered{"Hall", 1, 3});
    hear(Activity::Whisper{"Kestrel", "psst"});
    hear(Activity::Notice{"for the user alone"});
    hear(Activity::ChannelNotice{"elsewhere", 4});
    hear(Activity::MemberJoined{"Kestrel#77", 3});
    hear(Activity::ChannelNotice{"Kestrel: hi", 3});
    hear(Activity::MemberLeft{{}, 3});
    hear(Activity::ChannelLeft{3});
    // The channel is already forgotten, so nothing follows.
    hear(Activity::ChannelLeft{3});
    EXPECT_EQ(events(),
              (Texts{"notice,channel:{key:private:Hall},subkind:information,body:Kestrel entered the channel.",
                     "message,channel:{key:private:Hall},body:Kestrel: hi",
                     "notice,channel:{key:private:Hall},subkind:information,body:A player left the channel.",
                     "left,channel:{key:private:Hall}"}));
}

TEST_F(Wc3Recorder, SendsACompleteRosterAfterTheLinkWasOff)
{
    recorder->on_wc3_channel_members(hall);
    events();
    shared->set_enabled(false);
    // This heartbeat, with the link off, ends the feed session.
    recorder->heartbeat();
    shared->set_enabled(true);
    // Restarts the session and sends no heartbeat of its own.
    recorder->heartbeat();
    // Both reports change the status alone. The first still gives a complete roster, as the new
    // session has none, the second a delta.
    for (auto const status : {wc3::Wc3Status::Away, wc3::Wc3Status::Busy}) {
        hall.members[0].status = status;
        recorder->on_wc3_channel_members(hall);
    }
    recorder->heartbeat();
    EXPECT_EQ(kinds(), "session_ended header session_started roster roster_delta heartbeat");
}

TEST_F(Wc3Recorder, ForgetsChannelsLeftWhileTheLinkWasOff)
{
    recorder->on_wc3_channel_members(hall);
    events();
    shared->set_enabled(false);
    hear(Activity::ChannelLeft{3});
    recorder->on_wc3_channel_members({"Visited in secret", {}, 4});
    // Deletes the held report, so the name of this channel does not reach the feed.
    hear(Activity::ChannelLeft{4});
    EXPECT_EQ(kinds(), "");

    shared->set_enabled(true);
    // No heartbeat came while the link was off, so the feed session goes on without a new header.
    recorder->heartbeat();
    EXPECT_EQ(events(), (Texts{"left,channel:{key:private:Hall}", "heartbeat"}));
}

} // namespace
} // namespace app
