/*
 * Drives a recorder with hand-made chat events and compares the text of what it sends. The fixture
 * joins the recorder to a tap on its outlet. Reading the tap empties it, so each check sees only
 * what came since the one before, and an event that nobody expected makes the next check fail.
 */
#include "app/uplink/sc2_recorder.h"

#include "app/uplink/testing/feed_tap.h"

#include <gmock/gmock.h>

namespace app {
namespace {

namespace chat = sc2::chat;
using Key = sc2::ConversationKey;
using Texts = FeedTap::Texts;
using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;

constexpr std::uint32_t own_handle = 5;

chat::MemberEntry member(std::uint32_t handle, sc2::PresenceKind presence = sc2::PresenceKind::Available)
{
    return {.member_handle = handle, .presence = presence};
}

// As a base, the tap is built before `recorder` and destroyed after it, so the channel, clock and
// random source outlive the recorder that uses them.
struct Sc2Recorder : testing::Test, FeedTap {
    // Can be called again within a test: the new recorder replaces the old one but writes to the
    // same channel and shares the same state.
    void start(std::vector<Key> const& rejoined = {}) { recorder = new_live_feed_recorder(outlet(), rejoined); }
    void hear(sc2::Sc2ChatEvent const& event) { recorder->on_chat_event(event); }
    void join(Key key, std::uint8_t slot) { hear(chat::ChannelJoined{std::move(key), {}, own_handle, slot}); }
    // The `true` marks the list as complete. Without it, a channel gets no roster.
    void list(std::uint8_t slot, std::vector<chat::MemberEntry> members = {member(own_handle)})
    {
        hear(chat::RosterUpdate{std::move(members), true, slot});
    }

    void start_in_a_party()
    {
        start();
        join(Key::Party{}, 1);
        list(1);
        // Drops the events of the setup, so that a test sees only its own.
        events();
    }

    std::unique_ptr<session::LiveFeedRecorder> recorder;
};

TEST_F(Sc2Recorder, PublishesTheMembersOfAChannelAndTheirChanges)
{
    start();
    join(Key::Party{}, 1);
    // An incomplete list is tracked but publishes nothing, hence no roster among the kinds.
    hear(chat::RosterUpdate{{member(9)}, false, 1});
    EXPECT_EQ(kinds(), "header session_started joined");

    // Join orders follow the list, so 9 gets 0 and 5 gets 1, while the users are printed by
    // handle.
    list(1, {member(9), member(own_handle)});
    EXPECT_THAT(events(), ElementsAre("sync_started",
                                      "roster,channel:{key:party,name:Party},complete:true,count:2,users:["
                                      "{handle:5,presence:available,is_local:true,joined_order:1},"
                                      "{handle:9,presence:available,is_local:false,joined_order:0}]",
                                      "session_synced"));

    // The same list again publishes nothing. The next one differs only in the presence of 9, so
    // only 9 is sent.
    list(1, {member(9), member(own_handle)});
    list(1, {member(9, sc2::PresenceKind::InGame), member(own_handle)});
    hear(chat::MemberLeft{member(9), {}, 1});
    // A member who comes back gets the next unused number, here 2, and not the former 0.
    hear(chat::MemberJoined{member(9), 1});
    EXPECT_THAT(events(), ElementsAre(EndsWith("users:[{handle:9,presence:in_game,is_local:false,joined_order:0}]"),
                                      "member_left,channel:{key:party,name:Party},"
                                      "user:{handle:9,presence:in_game,is_local:false,joined_order:0}",
                                      EndsWith("user:{handle:9,presence:available,is_local:false,joined_order:2}")));

    // Joining again in the same slot starts over: the numbers begin at 0, and the next complete
    // list leads to a full sync.
    join(Key::Party{}, 1);
    list(1, {member(9)});
    EXPECT_THAT(events(), ElementsAre(HasSubstr("joined"), "sync_started", EndsWith("joined_order:0}]"), testing::_));
}

TEST_F(Sc2Recorder, PublishesChannelMessagesButNoWhispers)
{
    start_in_a_party();
    chat::MemberEntry const speaker{
        .display_name = "A#1#234", .clan_tag = "OWL", .member_handle = 9, .presence_detail = chat::PortraitRef{3, 17}};
    // Neither the whisper nor the message in slot 2, which holds no channel, yields an event.
    hear(chat::Whisper{"Kestrel", "psst"});
    hear(chat::Message{"in no channel", speaker, 2});
    hear(chat::Message{"hi", speaker, 1});
    // The limit counts characters and not bytes: é is the 4000th character, though it ends at byte
    // 4001. It stays, and the z is cut.
    hear(chat::Message{std::string(3999, 'a') + "éz", speaker, 1});
    EXPECT_THAT(events(), ElementsAre("message,channel:{key:party,name:Party},"
                                      "sender:{handle:9,name:A#1,clan_tag:OWL,portrait:{t:3,o:17}},body:hi",
                                      EndsWith("aé")));
}

TEST_F(Sc2Recorder, NamesChannelsByTheCatalogAndClubDetails)
{
    shared->set_enabled(false);
    start();
    // Heard by the first recorder while the link is off. The second recorder still knows the name,
    // as the joined event of club:8 shows.
    hear(chat::ClubDetails{.club_id = 8, .name = "Larks"});
    shared->set_enabled(true);
    start();
    events();

    hear(chat::PublicChannelCatalog{{{"Arcade", 2}}});
    std::uint8_t slot = 0;
    for (auto const& key : std::vector<Key>{Key::Public{2}, Key::Public{3}, Key::Club{7}, Key::Club{8}})
        join(key, slot++);
    // Club 7 is open without a name, so its joined event is sent again with one. Club 6 isn't
    // open, so its name yields nothing.
    hear(chat::ClubDetails{.club_id = 7, .name = "Owls"});
    hear(chat::ClubDetails{.club_id = 6, .name = "Not open"});
    // A channel can end by this call or by a chat event. Both give the same kind of event.
    recorder->conversation_left(0);
    hear(chat::RemovedFromChannel{{}, 1});
    EXPECT_EQ(events(),
              (Texts{"joined,channel:{key:public:2,name:Arcade}", "joined,channel:{key:public:3,name:Public 3}",
                     "joined,channel:{key:club:7}", "joined,channel:{key:club:8,name:Larks}",
                     "joined,channel:{key:club:7,name:Owls}", "left,channel:{key:public:2,name:Arcade}",
                     "left,channel:{key:public:3,name:Public 3}"}));
}

TEST_F(Sc2Recorder, DelaysTheFirstSyncUntilRejoinedConversationsAreSettled)
{
    std::function<void()> const ways_to_settle[] = {
        [&] { recorder->conversation_joined(Key::Club{7}); },
        [&] { recorder->settle_pending_conversations(); },
    };
    for (auto const& settle : ways_to_settle) {
        start({Key::Public{1}, Key::Club{7}});
        events();
        join(Key::Public{1}, 0);
        // This roster is complete, but the sync still waits for club:7.
        list(0);
        EXPECT_EQ(kinds(), "joined");
        settle();
        // The second call finds nothing pending and must not sync again.
        settle();
        EXPECT_EQ(kinds(), "sync_started roster session_synced");
        // Once the first sync is through, a new channel syncs at once, and the rosters of both
        // channels are sent.
        join(Key::Party{}, 1);
        list(1);
        EXPECT_EQ(kinds(), "joined sync_started roster roster session_synced");
    }
}

TEST_F(Sc2Recorder, EndsWhenSwitchedOffAndStartsAnewWhenSwitchedOn)
{
    start_in_a_party();
    recorder->heartbeat();
    shared->set_enabled(false);
    // Three calls follow the switch, yet the session ends just once, and the message is lost.
    hear(chat::Message{"unheard", member(9), 1});
    recorder->heartbeat();
    recorder->heartbeat();
    EXPECT_EQ(kinds(), "heartbeat session_ended");

    shared->set_enabled(true);
    recorder->heartbeat();
    EXPECT_EQ(kinds(), "header session_started sync_started roster session_synced");

    shared->set_enabled(false);
    recorder->heartbeat();
    shared->set_enabled(true);
    // An event can restart the session before a heartbeat does. The message then comes without a
    // sync in front.
    hear(chat::Message{"before the next heartbeat", member(9), 1});
    EXPECT_EQ(kinds(), "session_ended header session_started message");
}

TEST_F(Sc2Recorder, TracksOpenChannelsWhileTheLinkIsOff)
{
    start_in_a_party();
    shared->set_enabled(false);
    // The model follows both changes while the link is off, but the snapshot below is ignored.
    hear(chat::RemovedFromChannel{{}, 1});
    join(Key::Private{"Den"}, 2);
    std::vector<sc2::Sc2ChatEvent> const members{chat::RosterUpdate{{}, true, 2}};
    recorder->apply_snapshot(members);
    EXPECT_EQ(kinds(), "");

    shared->set_enabled(true);
    // Only Den is in the sync, since the party was forgotten while the link was off. An empty list
    // is enough for a roster, as long as it is complete.
    recorder->apply_snapshot(members);
    EXPECT_THAT(events(), ElementsAre("sync_started", HasSubstr("{key:private:Den,name:Den}"), "session_synced"));
}

} // namespace
} // namespace app
