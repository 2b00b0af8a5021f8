/*
 * Feeds encoded notifications to `ScrSession::apply` and checks the state they leave: roster,
 * messages, friends and revisions. The fixture starts in channel 9 with Ann and Bo. `tell` encodes
 * a message struct and requires success; where the exact bytes matter, tests pass hex or
 * hand-built buffers to `apply` themselves. `roster` writes the members as one line, with "@"
 * before an operator and "*" after a member with an avatar.
 */
#include "core/games/scr/session.h"

#include "core/testing/hostile_texts.h"
#include "system/strings.h"
#include "system/testing/results.h"
#include "system/testing/seeded_random.h"
#include "system/unicode.h"

#include <gmock/gmock.h>

namespace scr {
namespace {

using namespace message;
using testing::ElementsAre;

struct RemasteredSession : testing::Test {
    RemasteredSession()
    {
        tell(method::channel_entered, ChannelEntered{{9, "pub", "Public", true, {{"Ann"}, {"Bo"}}}});
    }

    void tell(classic::Method method, auto const& news) { must(session.apply(method, proto::encode(news))); }

    // Needs a snapshot. The fixture's entry supplies one, and it remains after the user has left.
    std::string roster() const
    {
        std::vector<std::string> names;
        for (auto const& member : session.channel.snapshot()->members)
            names.push_back((member.is_operator ? "@" : "") + member.name + (member.avatar ? "*" : ""));
        return strings::join(names, " ");
    }

    ScrSession session;
};

TEST_F(RemasteredSession, MembersAreMatchedWithoutRegardToCase)
{
    tell(method::member_joined, MemberNews{9, {"Älf"}});
    tell(method::member_left, MemberLeft{9, "ANN"});
    // Differs from "Älf" in the case of a non-ASCII letter too, and must replace that member, not
    // add a second.
    tell(method::member_updated, MemberNews{9, {"äLF", true}});
    EXPECT_EQ(roster(), "Bo @äLF");

    auto const revision = session.channel.revision();
    // None of these four may count as a change: Bo is sent as already stored, two name channel 8,
    // and 2^32 + 9 would be 9 if cut to 32 bits.
    tell(method::member_updated, MemberNews{9, {"Bo"}});
    tell(method::member_joined, MemberNews{8, {"Elsewhere"}});
    tell(method::member_left, MemberLeft{(1ULL << 32) + 9, "Bo"});
    tell(method::channel_left, ChannelLeft{8});
    EXPECT_EQ(session.channel.revision(), revision);

    // The same id without a member list renames the channel but keeps its roster.
    tell(method::channel_entered, ChannelEntered{{9, "pub", "Renamed"}});
    EXPECT_EQ(roster(), "Bo @äLF");
    tell(method::channel_left, ChannelLeft{9});
    // The id is that of the channel just left, so the news must be ignored.
    tell(method::member_joined, MemberNews{9, {"Late"}});
    EXPECT_EQ(roster(), "");
    EXPECT_THAT(session.chat_messages,
                ElementsAre(ScrChatMessage{.kind = ScrChatKind::Alert, .text = "You are no longer in Renamed."}));
}

TEST_F(RemasteredSession, MalformedListItemsAreSkipped)
{
    // Each of these messages has a number in place of a text.
    auto const bad_member = hex("10 01"), bad_attribute = hex("08 01"), bad_update = hex("0A 02 10 01");
    SecretBuffer odd, channel, entered;
    // Cy has a good name and one bad attribute, so the member must survive. The member before it
    // has no readable name and is dropped whole.
    proto::put_bytes(odd, 2, as_bytes("Cy"));
    proto::put_bytes(odd, 5, bad_attribute);
    // Built from the inside out, since `put_bytes` takes the finished bytes of the inner message.
    proto::put_varint(channel, 1, 9);
    proto::put_bytes(channel, 5, bad_member);
    proto::put_bytes(channel, 5, odd);
    proto::put_bytes(entered, 1, channel);
    must(session.apply(method::channel_entered, entered));
    EXPECT_EQ(roster(), "Cy");

    auto friends = proto::encode(BatchFriendUpdated{{{{7, "Bo#1"}}}});
    // Appended to an encoded batch, because a repeated field may simply occur again. The good
    // entry before it must still be applied.
    proto::put_bytes(friends, 1, bad_update);
    must(session.apply(classic::method::batch_friend_updated, friends));
    EXPECT_EQ(session.friends.size(), 1U);
}

TEST_F(RemasteredSession, AChannelHoldsALimitedNumberOfMembers)
{
    ChannelEntered crowd{{10}};
    // 4100 is four more than fit, so the entry itself must be cut. The numbers give each member a
    // different name. The join afterwards shows that a full roster takes nobody else.
    for (int number = 0; number < 4100; ++number)
        crowd.channel.member.push_back({std::to_string(number)});
    tell(method::channel_entered, crowd);
    tell(method::member_joined, MemberNews{10, {"One more"}});
    EXPECT_EQ(session.channel.snapshot()->members.size(), 4096U);
}

TEST_F(RemasteredSession, EachMissingAvatarIsRequestedOnce)
{
    auto& channel = session.channel;
    // Cy's attribute already names an avatar and Bo leaves, so the only wish left is Ann's.
    tell(method::member_joined, MemberNews{9, {"Cy", {}, {{"avatar_id", "x"}}}});
    tell(method::member_updated, MemberNews{9, {"Ann", true}});
    tell(method::member_left, MemberLeft{9, "Bo"});
    EXPECT_EQ(channel.take_avatar_wish(), "Ann");
    channel.learn_avatar("Ann", ScrProfileAvatar{"a.png"});
    EXPECT_EQ(roster(), "@Ann* Cy");

    // The avatar learned for "Ann" carries over to another channel and another case of the name,
    // so "ANN" shows it at once and leaves no wish.
    tell(method::channel_entered, ChannelEntered{{10, "den", {}, {}, {{"ANN"}}}});
    EXPECT_EQ(roster(), "ANN*");
    EXPECT_EQ(channel.take_avatar_wish(), std::nullopt);
}

TEST_F(RemasteredSession, UnsafeTextsAreCleanedNotRejected)
{
    for (auto const& [label, sent, shown] : hostile_texts()) {
        SCOPED_TRACE(label);
        // This drops the fixture's channel too, so each round has to enter it again.
        session = {};
        tell(method::channel_entered, ChannelEntered{{9, sent, sent, true, {{sent, {}, {{sent, sent}}}}}});
        tell(method::message_received, MessageReceived{1, sent, sent});
        tell(classic::method::whisper_received, AccountWhisper{7, sent, sent});
        tell(classic::method::batch_friend_updated, BatchFriendUpdated{{{{7, sent, 1, {}, sent}}}});
        EXPECT_EQ(session.channel.snapshot(), (ScrChannelSnapshot{9, shown, shown, true, {{shown, {{shown, shown}}}}}));
        EXPECT_THAT(session.chat_messages, ElementsAre(ScrChatMessage{ScrChatKind::Talk, shown, shown},
                                                       ScrChatMessage{ScrChatKind::Whisper, shown, shown, 7}));
        EXPECT_EQ(session.friends.at(7), (ScrFriend{shown, shown, 7}));
        // The raw name must remove the member stored under the cleaned one.
        tell(method::member_left, MemberLeft{9, sent});
        EXPECT_EQ(roster(), "");
    }

    session = {};
    // Kind 257 would become 1, Talk, if it were cut to eight bits before the range check. In the
    // text, tab, CR and LF each turn into a space, the control characters vanish, and the stray
    // byte FF becomes U+FFFD. The id 2^32 is one too large and is dropped.
    tell(method::message_received, MessageReceived{257, "A\x1B", "a\tb\r\nc\x7F\xC2\x9B\xFF", 1ULL << 32});
    // The two bytes of "é" would take the text from 4095 to 4097 bytes. The letter goes as a
    // whole, since half of it would be invalid UTF-8. The empty sender becomes absent.
    tell(method::message_received, MessageReceived{5, "", std::string(4095, 'x') + "é", 4, true});
    EXPECT_THAT(session.chat_messages,
                ElementsAre(ScrChatMessage{ScrChatKind::Alert, "A", "a b  c\uFFFD"},
                            ScrChatMessage{ScrChatKind::Emote, {}, std::string(4095, 'x'), 4, true}));
}

TEST_F(RemasteredSession, AMessageOfUnknownKindIsAnAlert)
{
    // The first line has no kind and the second has 6, one above Emote, the last known kind.
    tell(method::message_received, MessageReceived{{}, "Bo", "between us"});
    tell(method::message_received, MessageReceived{6, "Bo", "between us"});
    EXPECT_THAT(session.chat_messages, testing::Each(ScrChatMessage{ScrChatKind::Alert, "Bo", "between us"}));
}

TEST_F(RemasteredSession, AWhisperHasTheLastKnownNameOfItsAccount)
{
    // The first whisper brings no name and gets the fallback. The second brings "K", which the
    // echo then reuses, while the line already stored keeps the fallback.
    must(session.apply(classic::method::whisper_received, hex("08 07 12 01 61")));
    must(session.apply(classic::method::whisper_received, hex("08 07 12 01 62 1A 01 4B")));
    must(session.apply(classic::method::whisper_echo_received, hex("08 07 12 01 63")));
    using enum ScrChatKind;
    EXPECT_THAT(session.chat_messages,
                ElementsAre(ScrChatMessage{Whisper, "Battle.net account 7", "a", 7},
                            ScrChatMessage{Whisper, "K", "b", 7}, ScrChatMessage{Whisper, "K", "c", 7, true}));
}

TEST_F(RemasteredSession, AWhisperByNameIsMatchedWithAFriendInTheChannel)
{
    tell(classic::method::batch_friend_updated, BatchFriendUpdated{{{{2, "Bo#1", 1}}}});
    // The tag differs from the friend's "Bo#1" only in case and must match. Ann's "Bo#2" belongs
    // to no friend.
    tell(method::member_updated, MemberNews{9, {"Bo", {}, {{"battle_tag", "bo#1"}}}});
    tell(method::member_updated, MemberNews{9, {"Ann", {}, {{"battle_tag", "Bo#2"}}}});
    auto const whisper = [&](char const* name, bool outgoing) {
        tell(method::message_received, MessageReceived{0, name, "psst", {}, outgoing});
        // Empties the list, so `at(0)` is the new line at each call.
        return std::exchange(session.chat_messages, {}).at(0).account_id;
    };
    EXPECT_EQ(whisper("BO", false), 2);
    EXPECT_EQ(whisper("Bo", true), 2);
    EXPECT_EQ(whisper("Ann", false), std::nullopt);
    // The earlier whispers stored "bo" with id 2 while Bo was still here, and the next lookup
    // relies on that.
    tell(method::member_left, MemberLeft{9, "Bo"});
    EXPECT_EQ(whisper("Bo", false), 2) << "the name is remembered";
}

TEST_F(RemasteredSession, TheFriendsRevisionGrowsOncePerNotification)
{
    using enum ScrFriendStatus;
    auto const updated = classic::method::batch_friend_updated;
    must(session.apply(updated, hex("0A 09 0A 07 08 01 12 01 41 28 01")));
    // Three new friends in one notification raise the revision by one, to 2. C is offline despite
    // its activity, and friend 2^40 keeps the full id as its key but has no `account_id`.
    tell(updated, BatchFriendUpdated{{{{2, "B", 1, 1}}, {{3, "C", 0, 1}}, {{1ULL << 40, "D", 1, 3, "x"}, 0}}});
    EXPECT_THAT(session.friends, ElementsAre(testing::Pair(1, ScrFriend{"A", {}, 1, Online}),
                                             testing::Pair(2, ScrFriend{"B", {}, 2, InGame}),
                                             testing::Pair(3, ScrFriend{"C", {}, 3, Offline}),
                                             testing::Pair(1ULL << 40, ScrFriend{"D", "x", {}, InOtherProgram})));

    // A is sent as stored, role 2 is unknown, friend 9 doesn't exist, and the last update has no
    // id.
    tell(updated, BatchFriendUpdated{{{{1, "A", 1}}, {{2}, 2}, {{9}, 1}, {{}}}});
    EXPECT_EQ(session.friends_revision, 2U) << "nothing changed";
    // Two changes, one step of the revision. Friend 1 is sent without name or `online`, so it
    // keeps "A" and goes offline.
    tell(updated, BatchFriendUpdated{{{{1}}, {{2}, 1}}});
    EXPECT_EQ(session.friends.at(1), (ScrFriend{"A", {}, 1, Offline}));
    EXPECT_FALSE(session.friends.contains(2));
    EXPECT_EQ(session.friends_revision, 3U);
}

TEST_F(RemasteredSession, SurvivesTruncatedAndDamagedNotifications)
{
    ChannelMember const member{"Zoë", true, {{"battle_tag", "Zoë#1"}}};
    std::pair<classic::Method, SecretBuffer> const specimens[] = {
        {method::channel_left, proto::encode(ChannelLeft{9})},
        {method::channel_entered, proto::encode(ChannelEntered{{9, "pub", "Public", true, {member, {"Bo"}}}})},
        {method::member_updated, proto::encode(MemberNews{9, member})},
        {method::member_left, proto::encode(MemberLeft{9, "Bo"})},
        {method::message_received, proto::encode(MessageReceived{1, "Bo", "héllo", 5, false})},
        {classic::method::whisper_received, proto::encode(AccountWhisper{5, "psst", "Bo#1"})},
        {classic::method::batch_friend_updated, proto::encode(BatchFriendUpdated{{{{2, "B", 1, 1, "x"}, 0}}})},
    };
    SeededRandom random;
    for (std::size_t round = 0; round < 500; ++round) {
        // Each specimen is sent cut short, replaced by random bytes, and with one byte
        // overwritten. The cut moves with the round: of a body of 20 bytes, round 23 sends the
        // first 3. Results are ignored, because a damaged body may fail or still decode.
        for (auto const& [method, whole] : specimens) {
            (void)session.apply(method, to_bytes(ByteView(whole).first(round % whole.size())));
            (void)session.apply(method, random.bytes<12>());
            auto damaged = whole;
            auto const [where, what] = random.bytes<2>();
            // The remainder keeps the position inside the buffer, which needs a specimen that
            // isn't empty.
            damaged[where % damaged.size()] = what;
            (void)session.apply(method, damaged);
        }
        (void)session.channel.take_avatar_wish();
        // The session is kept from round to round, so this checks the state after all the damage
        // so far.
        ASSERT_TRUE(unicode::is_valid(roster()));
    }
    // `value()` throws on a line without text, so this also checks that no such line was stored.
    for (auto const& line : session.chat_messages)
        ASSERT_TRUE(unicode::is_valid(line.text.value()));
}

} // namespace
} // namespace scr
