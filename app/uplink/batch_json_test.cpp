/*
 * Compares the JSON of one batch, with each event kind in it, to the exact text expected, so key
 * order, omitted keys and escapes are checked together.
 */
#include "app/uplink/batch_json.h"

#include <gtest/gtest.h>

namespace app {
namespace {

TEST(BatchJson, WritesEveryKindAsTheServiceExpectsIt)
{
    // Without a name, the channel is written as its key alone.
    LiveFeedChannel const party{"party", "Party"}, nameless{"club:7"};
    // `bare` shows that absent fields leave no key, `whole` that a present false or 0 is still
    // written. 4294967295 is the largest unsigned 32-bit number.
    LiveFeedMember const bare{12}, whole{4294967295, "Mira", "OWL", "away", {{3, 17}}, false, 0, "p001", true};
    // The second message has neither subkind nor sender, and its body mixes characters to escape
    // with a byte that is not valid UTF-8. The empty user list and the empty notice body have to
    // appear as [] and "", and the dropped count does not fit in 32 bits.
    LiveFeedEvent const events[] = {
        feed::SessionStarted{},
        feed::SyncStarted{},
        feed::SessionSynced{},
        feed::Joined{nameless},
        feed::Left{party},
        feed::Roster{party, true, 2, {bare, whole}},
        feed::MemberJoined{nameless, bare},
        feed::MemberLeft{nameless, bare},
        feed::RosterDelta{nameless, {}},
        feed::Message{nameless, "emote", bare, "waves"},
        feed::Message{.channel = nameless, .body = "\"\t\x01/é\xFF"},
        feed::Notice{nameless, "broadcast", ""},
        feed::Dropped{5'000'000'000},
        feed::Heartbeat{},
        feed::SessionEnded{},
    };
    std::vector<StampedLiveFeedEvent> batch;
    // The size is read before the event is added, so the numbers run from 1 to 15.
    for (auto const& event : events)
        batch.push_back({batch.size() + 1, 9, event});

    // Quote, tab and control character come out escaped, the slash and é as they are, and the byte
    // FF as the replacement character.
    EXPECT_EQ(batch_json({"00ff", "sc2", "0.1.37", 1700000000123}, batch),
              R"({"v":1,"session":{"id":"00ff","product":"sc2","client_version":"0.1.37","started_at":1700000000123},)"
              R"("events":[{"seq":1,"ts":9,"kind":"session_started"},)"
              R"({"seq":2,"ts":9,"kind":"sync_started"},)"
              R"({"seq":3,"ts":9,"kind":"session_synced"},)"
              R"({"seq":4,"ts":9,"kind":"joined","channel":{"key":"club:7"}},)"
              R"({"seq":5,"ts":9,"kind":"left","channel":{"key":"party","name":"Party"}},)"
              R"({"seq":6,"ts":9,"kind":"roster","channel":{"key":"party","name":"Party"},"complete":true,"count":2,)"
              R"("users":[{"handle":12},{"handle":4294967295,"name":"Mira","clan_tag":"OWL","presence":"away",)"
              R"("portrait":{"t":3,"o":17},"is_local":false,"joined_order":0,"avatar":"p001","is_operator":true}]},)"
              R"({"seq":7,"ts":9,"kind":"member_joined","channel":{"key":"club:7"},"user":{"handle":12}},)"
              R"({"seq":8,"ts":9,"kind":"member_left","channel":{"key":"club:7"},"user":{"handle":12}},)"
              R"({"seq":9,"ts":9,"kind":"roster_delta","channel":{"key":"club:7"},"users":[]},)"
              R"({"seq":10,"ts":9,"kind":"message","channel":{"key":"club:7"},"subkind":"emote",)"
              R"("sender":{"handle":12},"body":"waves"},)"
              R"({"seq":11,"ts":9,"kind":"message","channel":{"key":"club:7"},"body":"\"\t\u0001/é�"},)"
              R"({"seq":12,"ts":9,"kind":"notice","channel":{"key":"club:7"},"subkind":"broadcast","body":""},)"
              R"({"seq":13,"ts":9,"kind":"dropped","count":5000000000},)"
              R"({"seq":14,"ts":9,"kind":"heartbeat"},)"
              R"({"seq":15,"ts":9,"kind":"session_ended"}]})");
}

} // namespace
} // namespace app
