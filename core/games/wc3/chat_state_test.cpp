/*
 * Feeds notifications to a chat state and compares the resulting activities, rosters, friends and
 * clan as text. The fixture's helper returns either the error or the queued activities, so one
 * string shows the outcome of a step. Steps build on each other within a test, so their order
 * matters, and revisions are checked to tell real changes from repeats. The last tests send
 * malformed, hostile and randomly damaged input to show that the state stays usable.
 */
#include "core/games/wc3/chat_state.h"

#include "core/games/wc3/game.h"
#include "core/games/wc3/testing/event_text.h"
#include "core/games/wc3/testing/messages.h"
#include "core/testing/hostile_texts.h"
#include "system/testing/results.h"

#include <gtest/gtest.h>

#include <random>

namespace wc3 {
namespace {

using namespace samples;

struct Wc3State : testing::Test {
    /// The error's text, or else the resulting activities.
    std::string told(classic::Method called, ByteView body)
    {
        auto const applied = state.apply_notification(called, body);
        // Taking the activities empties the queue, so each call shows what is new, plus whatever
        // direct calls or failed ones left there. An error leaves the queue as it is.
        return applied ? text_of(std::exchange(state.activities, {})) : applied.error().detail();
    }

    // Needs a channel with a roster, since roster_ready is null otherwise. The same holds for
    // selected.
    std::string roster() const { return text_of(state.channels.roster_ready()->roster); }
    std::string selected() const { return state.channels.roster_ready()->roster.name; }
    // The one member is the same person, with handle 1, in each channel entered this way.
    void enter(std::string_view name) { told(method::channel_added, channel(name, {member("Mira", 1)})); }

    void load_members(CoreResult<ByteView> const& reply)
    {
        // Follows the order that the clan expects: it wants members, is told that they were asked
        // for, then gets the reply.
        ASSERT_TRUE(state.clan.needs_members());
        state.clan.ask_for_members();
        state.clan.on_members(reply);
    }

    ChatState state;
};

TEST_F(Wc3State, RosterIsSortedAndUpdatedAsMembersJoinAndLeave)
{
    // "twin" has the handle of "zed" and is dropped as a duplicate, which leaves four. "Ärne"
    // comes last because names are compared by bytes, and its first byte is greater than that of
    // "z".
    auto const crowd = {member("zed", 1), member("Ärne", 2), member("Zed", 3), member("twin", 1), member("Bo", 4)};
    EXPECT_EQ(told(method::channel_added, channel("A", crowd)), "entered A with 4 at 0");
    EXPECT_EQ(roster(), "A at 0: Bo, zed, Zed, Ärne");

    // The member is found in field 9, although field 2 holds other bytes. It sorts behind both
    // members whose names differ from it only in case.
    EXPECT_EQ(told(method::member_joined, about("A").text(2, "noise").bytes(9, member("ZED", 5))), "ZED joined 0");
    // The handle decides who goes: "Zed" and "ZED" stay.
    EXPECT_EQ(told(method::member_left, about("A").bytes(2, member("zed", 1))), "zed left 0");
    // There is no usable handle here, so the member is removed by the shown name.
    EXPECT_EQ(told(method::member_left, about("A").bytes(3, Message().text(2, "Bo").number(4, 0))), "Bo left 0");
    EXPECT_EQ(roster(), "A at 0: Zed, ZED, Ärne");

    // Nothing from here on changes a roster, so the revision must stay put, even where an activity
    // is reported.
    auto const revision = state.channels.roster_revision();
    // This handle is already in the roster: the join is reported, but no second entry is made.
    EXPECT_EQ(told(method::member_joined, about("A").bytes(2, member("Zed", 3))), "Zed joined 0");
    // A leave without any member is still reported, while a join without one is ignored.
    EXPECT_EQ(told(method::member_left, about("A")), "somebody left 0");
    EXPECT_EQ(told(method::member_joined, about("A")), "");
    EXPECT_EQ(told(method::member_joined, about("elsewhere").bytes(2, member("Nova", 6))), "");
    // The member is online already, so this presence repeats what is known.
    EXPECT_EQ(told(method::member_presence, presence(3).bytes(9, Message().number(1, 1))), "");
    // Nobody has handle 99, so the avatar id isn't looked at and causes no error.
    EXPECT_EQ(told(method::member_presence, presence(99).text(4, "unchecked")), "");
    EXPECT_EQ(state.channels.roster_revision(), revision);
}

TEST_F(Wc3State, NoTwoOpenChannelsShareAName)
{
    // Three different ids with one name become "A", "A (2)" and "A (3)".
    for (auto const* const id : {"1", "2", "3"})
        told(method::channel_added, Message().bytes(1, about(id).text(2, "A")));
    // Closing the first channel frees the plain "A", which the fourth then gets. The others keep
    // their numbers, and the list stays in the order of joining.
    told(method::channel_removed, about("1"));
    told(method::channel_added, Message().bytes(1, about("4").text(2, "A")));
    std::vector<std::string> names;
    for (auto const& joined : state.channels.list())
        names.push_back(joined.roster.name);
    EXPECT_EQ(names, (std::vector<std::string>{"A (2)", "A (3)", "A"}));
}

TEST_F(Wc3State, PresenceUpdatesTheMemberInEveryChannel)
{
    enter("A");
    enter("B");
    // Each step builds on the last. A field that isn't sent keeps its value, and an empty text
    // clears it. Away takes precedence if busy is set too, and a status without field 1 means
    // offline.
    std::pair<Message, char const*> const steps[] = {
        {presence(1).text(4, "p017").text(5, "NITE"), "Mira p017 <NITE>"},
        {presence(1).bytes(9, Message().number(1, 1).number(3, 1)), "Mira p017 <NITE> busy"},
        {presence(1).bytes(9, Message().number(1, 1).number(3, 1).number(4, 1)), "Mira p017 <NITE> away"},
        {presence(1).text(4, "").bytes(9, {}), "Mira <NITE> offline"},
        {presence(1).text(5, "").bytes(9, Message().number(1, 1)), "Mira"},
    };
    for (auto const& [message, expected] : steps) {
        // A presence changes the rosters without an activity, hence the empty text.
        EXPECT_EQ(told(method::member_presence, message), "");
        // Both channels hold their own copy of the member, and both must show the change.
        for (auto const& joined : state.channels.list())
            EXPECT_EQ(text_of(joined.roster.members[0]), expected);
    }
}

TEST_F(Wc3State, AMalformedUpdateDoesNotAffectTheRestOfItsBatch)
{
    enter("A");
    auto const revision = state.channels.roster_revision();
    // The first update has a bad avatar id and the second a good one. The error of the first is
    // returned, yet the second takes effect.
    EXPECT_EQ(told(method::batch_update_member_presence,
                   Message().bytes(1, presence(1).text(4, "../x")).bytes(1, presence(1).text(4, "p002"))),
              "WC3: member presence has an invalid avatar id");
    EXPECT_EQ(roster(), "A at 0: Mira p002");
    EXPECT_GT(state.channels.roster_revision(), revision);

    // The number in field 1 is an item of the wrong type. The friend after it is still added, and
    // the batch counts as one revision.
    EXPECT_EQ(told(method::batch_friend_updated, Message().number(1, 0).bytes(1, friend_update(7, "Nova#1", 1))),
              "WC3: BatchFriendUpdated contains a non-message update");
    EXPECT_EQ(text_of(state.friends.list()), "Nova#1");
    EXPECT_EQ(state.friends.revision(), 1u);
}

TEST_F(Wc3State, MalformedMembersAreSkipped)
{
    enter("A");
    // Has a name but no handle, and without an identity it can't be a member.
    auto const nobody = Message().text(2, "Bo");
    // A number among the members is skipped like a member without a handle. Channel A keeps its
    // name when none is sent, while the new channel B gets the default name and slot 1.
    std::pair<Message, char const*> const channels[] = {
        {channel("A", {member("Mira", 1), nobody, member("Nova", 2)}), "A at 0: Mira, Nova"},
        {Message().bytes(1, about("A").text(2, "A").number(5, 1).bytes(5, member("Mira", 1))), "A at 0: Mira"},
        {Message().bytes(1, about("A").bytes(5, member("Mira", 1))), "A at 0: Mira"},
        {Message().bytes(1, about("B").bytes(5, member("Mira", 1))), "WC3 channel at 1: Mira"},
    };
    for (auto const& [body, expected] : channels) {
        told(method::channel_added, body);
        // The channel just announced is the last in the list: A is alone until B is opened in the
        // final case.
        EXPECT_EQ(text_of(state.channels.list().back().roster), expected);
    }

    told(method::received_my_clan, my_clan(5, ""));
    // The member without a name is left out, and the other one is kept.
    load_members(repeated(2, {clan_member(9, "", 1), clan_member(7, "Bo", 3)}));
    EXPECT_EQ(text_of(state.clan.snapshot()), "NITE Night Shift (): Bo 3");
}

TEST_F(Wc3State, TheNumberOfMembersIsLimited)
{
    auto crowd = about("A").text(2, "A");
    Message clan;
    // Sends one member more than fit. The ids differ, so none is dropped as a duplicate despite
    // the shared name.
    for (std::uint64_t id = 1; id <= JoinedChannels::most_members + 1; ++id) {
        crowd.bytes(5, member("Peon", id));
        clan.bytes(2, clan_member(id, "Peon", 1));
    }
    told(method::channel_added, Message().bytes(1, crowd));
    // Joining a full channel must not make its roster grow.
    told(method::member_joined, about("A").bytes(2, member("Late", 9999)));
    EXPECT_EQ(state.channels.list().at(0).roster.members.size(), JoinedChannels::most_members);

    told(method::received_my_clan, my_clan(5, ""));
    load_members(clan);
    EXPECT_EQ(state.clan.snapshot().members.size(), Clan::most_members);
}

TEST_F(Wc3State, SlotsAreReusedAndTheSelectionMovesOn)
{
    for (auto const* const name : {"A", "B", "C", "D"})
        enter(name);
    // This join selects E, but E has no roster, so the first channel with one is shown instead.
    must(state.channels.join(as_bytes("no roster yet"), "E"));
    EXPECT_EQ(selected(), "A");

    // B is already open, so the new name has no effect and the join only selects it.
    must(state.channels.join(as_bytes("B"), "ignored"));
    state.channels.leave(as_bytes("B"), state.activities);
    // After a leave the selection goes to the last channel with a roster. That is D, since E
    // behind it has none.
    EXPECT_EQ(selected(), "D");
    // The leave above was called directly, so its activity is still queued and comes out first.
    EXPECT_EQ(told(method::channel_removed, about("D")), "left B at 1 | left D at 3");
    // After a removal by the service, the selection goes to the first channel with a roster.
    EXPECT_EQ(selected(), "A");
    // Slot 1 was freed by B and is lower than D's slot 3, so it is used first.
    EXPECT_EQ(told(method::channel_added, channel("F", {})), "entered F with 0 at 1");

    // The current size serves as the id, so each round opens a new channel until all 256 slots are
    // taken.
    while (state.channels.list().size() < 256)
        enter(std::to_string(state.channels.list().size()));
    EXPECT_EQ(told(method::channel_added, channel("G", {})), "WC3: too many simultaneous WC3 chat channels");
}

TEST_F(Wc3State, FriendsRevisionCountsBatchesThatChangeSomething)
{
    // Returns the revision and the list together, which shows whether a batch counted as a change.
    auto const batch = [&](std::initializer_list<Message> updates) {
        EXPECT_EQ(told(method::batch_friend_updated, repeated(1, updates)), "");
        return fmt::format("{}: {}", state.friends.revision(), text_of(state.friends.list()));
    };
    // Two friends arrive in one batch, which raises the revision once.
    EXPECT_EQ(batch({friend_update(9, "Nova#1", 1), friend_update(7, "Bo#2", 0)}), "1: Bo#2 offline, Nova#1");
    // Friend 9 is unchanged, and friend 8, marked as removed, was never there. Nothing changes, so
    // the revision stays at 1.
    EXPECT_EQ(batch({friend_update(9, "Nova#1", 1), friend_update(8, "", 0).number(2, 1)}), "1: Bo#2 offline, Nova#1");
    // A removal and a change of status in one batch again count once.
    EXPECT_EQ(batch({friend_update(9, "", 0).number(2, 1), friend_update(7, "Bo#2", 1)}), "2: Bo#2");
}

TEST_F(Wc3State, AnEchoHasTheLastKnownNameOfThePeer)
{
    // Carries the account id and the text but no name, so the first echo falls back on the account
    // number.
    auto const whisper = Message().number(1, 7).text(2, "hi");
    EXPECT_EQ(told(method::whisper_echo_received, whisper), "to Battle.net account 7 (7): hi");
    // This whisper brings the name, and the same echo shows it from then on.
    EXPECT_EQ(told(method::whisper_received, Message(whisper).text(3, "Nova#1")), "from Nova#1 (7): hi");
    EXPECT_EQ(told(method::whisper_echo_received, whisper), "to Nova#1 (7): hi");
}

TEST_F(Wc3State, ClanFollowsItsCallbacksAndKeepsFailuresAsText)
{
    auto const known = [&] { return fmt::format("{}: {}", state.clan.revision(), text_of(state.clan.snapshot())); };
    // Account 9 is listed twice; the first entry, "Nova", is the one that is kept.
    auto const members = repeated(2, {clan_member(9, "Nova", 1), clan_member(7, "Bo", 3), clan_member(9, "Twin", 2)});

    // A roster signal means nothing before the clan is known, so no members are wanted yet.
    told(method::clan_roster_signals[0], {});
    EXPECT_FALSE(state.clan.needs_members());
    told(method::received_my_clan, my_clan(5, "hello"));
    load_members(members);
    // The clan's arrival was revision 1 and its members were revision 2.
    EXPECT_EQ(known(), "2: NITE Night Shift (hello): Bo 3, Nova 1");

    // Repeating the same clan changes nothing, while the new message makes revision 3. Neither
    // calls for the members again.
    told(method::received_my_clan, my_clan(5, "hello"));
    told(method::received_my_clan, my_clan(5, "news"));
    EXPECT_FALSE(state.clan.needs_members());
    // Each of these signals must make the clan want its members again. The replies name clan 6
    // instead of 5, so they fail. The old members stay, and the repeated failure raises the
    // revision only once, to 4.
    for (auto const& signal : method::clan_roster_signals) {
        told(signal, {});
        load_members(Message(members).bytes(1, Message().number(2, 6)));
    }
    EXPECT_EQ(known(),
              "4: NITE Night Shift (news): Bo 3, Nova 1 ! classic protocol error: WC3: GetClanMembers returned "
              "a roster for a different clan");
    // A good reply clears the error, although the members are the same as before. That is revision
    // 5.
    told(method::clan_roster_signals[0], {});
    load_members(members);
    EXPECT_EQ(known(), "5: NITE Night Shift (news): Bo 3, Nova 1");

    // A different clan drops the old members at revision 6, and the failed load makes it 7.
    told(method::received_my_clan, my_clan(6, ""));
    load_members(ByteView());
    EXPECT_EQ(known(),
              "7: NITE Night Shift ():  ! classic protocol error: WC3: GetClanMembers returned an empty roster "
              "for active clan 6");
    // The signal asks for members, but the clan is gone before they are loaded, so the wish must
    // go too. The second empty notification repeats the first and doesn't count.
    told(method::clan_roster_signals[0], {});
    told(method::received_my_clan, {});
    told(method::received_my_clan, {});
    EXPECT_EQ(known(), "8: None");
    EXPECT_FALSE(state.clan.needs_members());
}

TEST_F(Wc3State, MalformedNotificationsAreReported)
{
    enter("A");
    // The region is one more than 32 bits can hold.
    auto const far_away = Message().number(1, 1).number(2, 1).number(3, 1ull << 32);

    // Each case runs on the state left by the ones before it. A channel without an id must not be
    // opened, and a roster with one bad member still takes the good one, so at the end A is the
    // only channel and Mira its only member.
    std::tuple<classic::Method, Message, char const*> const cases[] = {
        {method::channel_message, line("A", ""), "chat message is empty"},
        {method::channel_message, about("A"), "chat callback has no message"},
        {method::channel_added, channel("", {}), "channel has no id"},
        {method::channel_added, channel("A", {member("Mira", 1), Message().text(2, "Bo")}),
         "channel member has no handle"},
        {method::member_presence, Message().bytes(2, far_away), "toon identity has no valid region"},
        {method::member_presence, presence(1).text(4, "P001"), "member presence has an invalid avatar id"},
        {method::member_presence, presence(1).text(4, "p0a1"), "member presence has an invalid avatar id"},
        {method::member_presence, presence(1).bytes(9, Message().number(4, 2)),
         "OnlineStatusV3 contains a non-boolean value"},
        {method::batch_friend_updated, repeated(1, {friend_update(0, "Bo", 1)}), "FriendInfo has no account id"},
        {method::batch_friend_updated, repeated(1, {friend_update(7, "Bo", 1).number(2, 2)}),
         "friend update has an unknown FriendRole"},
        {method::whisper_received, Message().number(1, 7).text(2, "hi"), "received whisper has no sender BattleTag"},
        {method::cookie_update, Message().bytes(1, Bytes(16385)), "CookieUpdate has an invalid cookie"},
    };
    for (auto const& [called, body, complaint] : cases)
        EXPECT_EQ(told(called, body), std::string("WC3: ") + complaint);
    EXPECT_EQ(roster(), "A at 0: Mira");
    EXPECT_EQ(state.channels.list().size(), 1u);
}

TEST_F(Wc3State, UnsafeTextsAreCleanedNotRejected)
{
    auto const show = [&](std::string const& sent, std::string const& shown) {
        // A fresh state for each text, since slots, names and revisions of the last one would
        // otherwise show up in the results.
        state = {};
        auto const clan_id = Message().text(1, sent).number(2, 5);
        auto const clan = Message().bytes(1, clan_id).text(2, sent).text(3, sent).text(4, sent);
        auto const whisper = Message().number(1, 7).text(2, sent).text(3, sent);
        // The channel comes first because the notifications after it need it. Member 2 joins and
        // leaves again, so only member 1 is left for the roster check below.
        std::tuple<classic::Method, Message, std::string> const notifications[] = {
            {method::channel_added, Message().bytes(1, about("A").text(2, sent).bytes(5, member(sent, 1))),
             "entered {} with 1 at 0"},
            {method::channel_message, line("A", sent), "at 0: {}"},
            {method::member_joined, about("A").bytes(2, member(sent, 2)), "{} joined 0"},
            {method::member_left, about("A").bytes(2, member(sent, 2)), "{} left 0"},
            {method::member_presence, presence(1).text(5, sent), ""},
            {method::whisper_received, whisper, "from {0} (7): {0}"},
            {method::whisper_echo_received, whisper, "to {0} (7): {0}"},
            {method::batch_friend_updated, repeated(1, {friend_update(7, sent, 1)}), ""},
            {method::received_my_clan, Message().bytes(2, clan), ""},
        };
        // The template is chosen at run time, so fmt::runtime is needed. A template can use the
        // shown text twice by its index, or not at all.
        for (auto const& [called, body, expected] : notifications)
            EXPECT_EQ(told(called, body), fmt::format(fmt::runtime(expected), shown));
        load_members(repeated(2, {clan_member(9, sent, 1)}));
        // Channel name, member name and clan tag were all sent as the same text, so each must
        // appear in its cleaned form.
        EXPECT_EQ(roster(), fmt::format("{0} at 0: {0} <{0}>", shown));
        EXPECT_EQ(text_of(state.friends.list()), shown);
        EXPECT_EQ(text_of(state.clan.snapshot()), fmt::format("{0} {0} ({0}): {0} 1", shown));
    };
    for (auto const& [label, sent, shown] : hostile_texts()) {
        SCOPED_TRACE(label);
        show(sent, shown);
    }
    // Uses the channel A that the last call of show left in slot 0. The lone control character
    // turns into a replacement character.
    EXPECT_EQ(told(method::channel_message, line("A", "\a")), "at 0: \uFFFD") << "a line is never shown empty";
    // A line of 4097 characters is cut to 4096 instead of being refused.
    EXPECT_EQ(told(method::channel_message, line("A", std::string(4097, 'x'))), "at 0: " + std::string(4096, 'x'));
}

TEST_F(Wc3State, SurvivesTruncatedAndDamagedNotifications)
{
    auto const whisper = Message().number(1, 7).text(2, "hi").text(3, "Nova#1");
    auto const status = presence(1).text(4, "p017").text(5, "NITE").bytes(9, Message().number(1, 1));
    // Well-formed samples to be damaged below. The channel is opened first and removed last, so
    // the notifications between them have a channel to act on.
    std::pair<classic::Method, Message> const sound[] = {
        {method::channel_added, channel("A", {member("Mira", 1), member("Zoë", 2)})},
        {method::channel_message, line("A", "hello")},
        {method::member_joined, about("A").bytes(2, member("Bo", 3))},
        {method::member_left, about("A").bytes(2, member("Bo", 3))},
        {method::member_presence, status},
        {method::batch_update_member_presence, repeated(1, {status, status})},
        {method::whisper_received, whisper},
        {method::batch_friend_updated, repeated(1, {friend_update(7, "Bo#2", 1)})},
        {method::received_my_clan, my_clan(5, "hello")},
        {method::get_clan_members, repeated(2, {clan_member(9, "Nova", 1)})},
        {method::cookie_update, Message().text(1, "cookie")},
        {method::channel_removed, about("A")},
    };
    // Seeded by default, so each run damages the same bytes and a failure can be repeated.
    std::minstd_rand chance;
    for (auto const& [called, message] : sound) {
        auto const feed = [&, called = called](Bytes const& body) {
            // The result is ignored: damaged input may be refused or accepted, as long as the
            // state survives it.
            told(called, body);
            // This is a reply and not a notification, so apply_notification ignores it and the
            // clan has to get it directly.
            if (called == method::get_clan_members)
                state.clan.on_members(body);
        };
        ByteView const whole = message;
        for (int round = 0; round < 500; ++round) {
            // A new copy for each round, so damage doesn't add up within a message. The state is
            // kept, so its effects do.
            auto mangled = to_bytes(whole);
            // Changes 1 to 3 bytes, or 1 to 50 in every tenth round. A byte may be hit twice or
            // get its old value again.
            for (auto count = 1 + chance() % (round % 10 == 0 ? 50 : 3); count > 0; --count)
                mangled[chance() % mangled.size()] = static_cast<std::uint8_t>(chance());
            feed(mangled);
        }
        // Cuts the message at each length, from nothing up to the whole.
        for (std::size_t size = 0; size <= whole.size(); ++size)
            feed(to_bytes(whole.first(size)));
    }
    // Also drains what failed calls left in the queue, so the check below sees the whisper alone.
    enter("A");
    EXPECT_EQ(told(method::whisper_received, whisper), "from Nova#1 (7): hi");
}

} // namespace
} // namespace wc3
