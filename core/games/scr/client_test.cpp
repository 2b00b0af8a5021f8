#include "core/games/scr/client.h"

#include "core/classic/testing/scripted_edge.h"

#include <gmock/gmock.h>

namespace scr {
namespace {

using namespace message;

struct RemasteredClient : testing::Test {
    void join(std::vector<ChannelMember> members = {})
    {
        edge.reply(method::join_channel, ++token, proto::encode(ChannelEntered{{9, "pub", {}, true, members}}));
        must(client.join_channel_by_id(9));
    }

    /// The requests sent so far, each as its service, method and body in hex.
    std::vector<std::string> requests() const
    {
        std::vector<std::string> texts;
        for (auto const& [header, body] : edge.heard_frames()) {
            if (!header.answers_a_request())
                texts.push_back(
                    fmt::format("{:08x} {:08x} {}", header.method.service_id, header.method.method_id, to_hex(body)));
        }
        return texts;
    }

    CoreResult<> pump() { return client.pump(edge.clock.now() + 1s, {}); }

    classic::ScriptedEdge edge;
    ScrClient client{edge.channel_for(game), {1, "Mira#12", 1}};
    std::uint32_t token = 0;
};

// The only test that depends on the assumed numbers. Update it when `protocol.cpp` gets the true ones.
TEST_F(RemasteredClient, EncodesRequestsAndDecodesResponses)
{
    edge.reply(classic::method::auth_session, 1, hex("08 05 10 80 80 80 80 10 22 01 4D"));
    edge.reply(method::connect, 2, hex("0A 02 08 09 0A 02 08 0A"));
    edge.reply(method::join_channel, 3,
               hex("0A 17 08 09 12 01 70 1A 01 50 20 01 2A 0B 12 01 41 18 01 2A 04 0A 00 12 00"));
    token = 3;
    for (auto const& asked : {method::send_message, method::send_command, method::send_whisper,
                              classic::method::send_whisper, method::ping})
        edge.reply(asked, ++token);

    must(client.start(*SecretBytes::copy_of(hex("AB"))));
    must(client.join_channel_by_name("p"));
    must(client.send_chat(" a"));
    must(client.set_status("/b"));
    must(client.whisper_by_name("A", "c"));
    must(client.whisper_by_account(7, "d"));
    must(client.ping());
    must(client.fetch_profile_avatar());

    EXPECT_THAT(requests(),
                testing::ElementsAre("17cdff07 95f59163 0a01ab18b1a6012207312e302e302e3038b4ec8ceb04",
                                     "501c6660 07304168 ", "501c6660 741155d1 120170", "501c6660 3ae5afbf 080912022061",
                                     "501c6660 e55a20c1 080912022f62", "501c6660 38121a62 0a0141120163",
                                     "924ccfda 6251ccd8 0807120164", "17cdff07 3a95ea21 ", "354252a4 814bcb44 0a0141"));
    EXPECT_EQ(client.account.id, 5U);
    EXPECT_EQ(client.account.battle_tag, "M");
    EXPECT_EQ(client.account.region, std::nullopt);
    EXPECT_EQ(client.session.channels.size(), 2U);
    EXPECT_EQ(client.session.channel.snapshot(),
              (ScrChannelSnapshot{9, "p", "P", true, {{"A", {{"", ""}}, {}, true}}}));
}

TEST_F(RemasteredClient, RejectsInvalidTextsWithoutSendingThem)
{
    EXPECT_EQ(client.send_chat("hi").error().detail(), "join a channel first");
    EXPECT_EQ(client.whisper_by_account(0, "hi").error().detail(), "whisper account id must be positive");
    for (auto const& text :
         std::vector<std::string>{"", " \u3000", "a\tb", "a\u0085b", "\xFF", std::string(4097, 'x')}) {
        EXPECT_EQ(client.send_chat(text).error().detail(), "chat message is empty, too long, or contains controls");
        EXPECT_THAT(client.whisper_by_name("Bo", text).error().detail(), testing::StartsWith("whisper message is"));
        EXPECT_THAT(client.join_channel_by_name(text).error().detail(), testing::StartsWith("channel name is"));
    }
    EXPECT_TRUE(edge.heard.empty());
}

TEST_F(RemasteredClient, ARefusalIsAnErrorAndChangesNothing)
{
    join({{"Bo"}});
    auto const before = client.session.channel.snapshot();
    edge.reply(method::join_channel, ++token, proto::encode(Refusal{"It is full."}), 2);
    edge.reply(method::join_channel, ++token);
    edge.reply(method::send_message, ++token, hex("FF"), 3);
    EXPECT_EQ(client.join_channel_by_id(10).error(), CoreError(CoreError::Server, "It is full."));
    EXPECT_EQ(client.join_channel_by_id(10).error().detail(), "JoinChannel returned no channel id");
    EXPECT_EQ(client.send_chat("hi").error().detail(), "LegacyChat.SendMessage failed with status 3");
    EXPECT_EQ(client.session.channel.snapshot(), before);
    EXPECT_TRUE(client.session.chat_messages.empty());
}

TEST_F(RemasteredClient, JoinsTheCurrentChannelAgainOnlyAfterARemoval)
{
    join();
    must(client.join_channel_by_id(9));
    EXPECT_EQ(requests().size(), 1U);
    edge.notify(method::channel_left, proto::encode(ChannelLeft{9}));
    must(pump());
    join();
    EXPECT_EQ(requests().size(), 2U);
}

TEST_F(RemasteredClient, TheUsersLineFollowsMessagesThatCameBeforeTheReply)
{
    join({{"Bo"}, {"Toon", {}, {{"Battle_Tag", " mira#12 "}}}});
    for (int number = 0; number < 300; ++number)
        edge.notify(method::message_received, proto::encode(MessageReceived{1, "Bo", std::to_string(number)}));
    edge.notify(method::message_received, hex("FF"));
    edge.notify({1, 2});
    edge.reply(method::send_message, ++token);
    must(client.send_chat("mine"));

    auto const& lines = client.session.chat_messages;
    ASSERT_EQ(lines.size(), 301U);
    for (int number = 0; number < 300; ++number)
        EXPECT_EQ(lines[number].text, std::to_string(number));
    EXPECT_EQ(lines.back(), (ScrChatMessage{ScrChatKind::Talk, "Toon", "mine"}));
    EXPECT_EQ(edge.heard_frames().size(), 2U + 302U) << "each is acknowledged, also the malformed and the unknown one";
}

TEST_F(RemasteredClient, AvatarLookupsDoNotBlockAndPauseAfterAFailure)
{
    join({{"Ann"}, {"Bo"}, {"Cy"}});
    auto const& members = client.session.channel.snapshot()->members;
    must(client.fetch_profile_avatar());
    edge.reply(method::get_profile_avatar, 2, proto::encode(AvatarResponse{"a.png"}));
    edge.reply(method::send_message, 3);
    must(client.send_chat("meanwhile"));
    must(client.fetch_profile_avatar());
    EXPECT_EQ(members[0].avatar, ScrProfileAvatar{"a.png"});

    EXPECT_EQ(client.next_avatar_turn(), edge.clock.now() + 5s);
    edge.clock.advance(5s);
    EXPECT_FALSE(client.fetch_profile_avatar());
    edge.reply(method::get_profile_avatar, 4, proto::encode(AvatarResponse{"late.png"}));
    must(pump());
    edge.clock.advance(59s);
    must(client.fetch_profile_avatar());
    EXPECT_EQ(requests().size(), 4U);

    edge.clock.advance(1s);
    must(client.fetch_profile_avatar());
    EXPECT_THAT(requests().back(), testing::EndsWith(to_hex(as_bytes("Cy"))));
    edge.reply(method::get_profile_avatar, 5);
    must(pump());
    must(client.fetch_profile_avatar());
    EXPECT_FALSE(members[1].avatar || members[2].avatar);
    EXPECT_EQ(client.next_avatar_turn(), std::nullopt);
}

} // namespace
} // namespace scr
