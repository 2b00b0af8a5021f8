#include "core/wire/proto_schema.h"

#include "core/bgs/account_messages.h"
#include "core/bgs/attributes.h"
#include "core/bgs/connection_messages.h"
#include "core/bgs/logon_messages.h"
#include "system/testing/results.h"
#include "system/testing/seeded_random.h"

#include <gtest/gtest.h>

namespace proto {
namespace {

using namespace bgs;

TEST(ProtoSchema, MergesAsProtobufDoes)
{
    auto const state = must(decode<AccountState>(hex("0a 08  1a 02 0801  30 01  48 02" // first level info
                                                     "22 01 ff  4b 08 01 5b 5c 4c"     // unknown: bytes, groups
                                                     "0a 08  1a 00  30 8580808010"     // second level info
                                                     "1a 07  42 03 010001  40 00"      // packed, then not
                                                     "12 00")));
    auto const& level = state.account_level_info.value();
    ASSERT_EQ(level.licenses.size(), 2u);
    EXPECT_EQ(level.licenses[0].id, 1u);
    EXPECT_EQ(level.preferred_region, 5u);
    EXPECT_EQ(level.muted, true);
    EXPECT_EQ(state.parental_control_info.value().play_schedule, (std::vector{true, false, true, false}));
    EXPECT_TRUE(state.privacy_info);
    EXPECT_FALSE(state.security_status);
}

TEST(ProtoSchema, NamesTheFieldsInWhichItFailed)
{
    std::string const in_level = "AccountState.account_level_info: ";
    std::pair<std::string, std::string> const cases[] = {
        {"0a 02 2001", "AccountLevelInfo.default_currency: " + in_level + "wire type 0 in the place of 5"},
        {"0a 04 1a 02 1080", "AccountLicense.expires: AccountLevelInfo.licenses: " + in_level + "truncated varint"},
        {"0a 03 2a 01 ff", "AccountLevelInfo.country: " + in_level + "text is not UTF-8"},
        {"0a 02 2a 01 61", "AccountLevelInfo.country: " + in_level + "value runs past the end of its message"},
        {"00", "field number 0"},
        {"26", "unknown wire type 6"},
        {"8080808010", "key 4294967296 is out of range"},
        {"4b 54", "end of a group that never began"},
        {to_hex(Bytes(101, 0x4b)), "nested too deeply"},
    };
    for (auto const& [bytes, text] : cases)
        EXPECT_EQ(error_text(decode<AccountState>(hex(bytes))), "failed to decode Protobuf message: " + text);
}

TEST(ProtoSchema, LimitsTheMemoryOfLists)
{
    auto const flood = [](std::string_view element) {
        auto message = hex(element);
        while (message.size() < 4 << 20)
            append(message, Bytes(message));
        return message;
    };
    auto const game_levels = flood("2a 00"), attributes = flood("0a 00"), accounts = flood("3a 06 2200 2200 2200");
    for (auto const& text :
         {error_text(decode<AccountState>(game_levels)), error_text(decode<ClientResponse>(attributes)),
          error_text(decode<AccountState>(accounts))})
        EXPECT_TRUE(text.ends_with("lists are too long")) << text;
}

TEST(ProtoSchema, WritesEveryKindOfValue)
{
    Variant const all{true, -1, 1.5, "a", secret_copy(hex("ff")), SecretBuffer(), "S2", 300, EntityId{1, 0}};
    EXPECT_EQ(to_bytes(encode(all)), hex("1001 18ffffffffffffffffff01 21000000000000f83f 2a0161 3201ff 3a00 42025332"
                                         "48ac02 5212 090100000000000000 110000000000000000"));
    EXPECT_EQ(to_bytes(encode(LogonRequest{.application_version = -1})), hex("30 ffffffffffffffffff01"));
}

/// Damages a valid message at random. If the result still decodes, encoding and decoding it again must not change it.
template <Message M>
void expect_to_survive_damage(M const& sound)
{
    SeededRandom random;
    for (int round = 0; round < 2000; ++round) {
        auto bytes = round % 4 ? to_bytes(encode(sound)) : random.noise(40);
        for (auto changes = random.below(4); changes > 0 && !bytes.empty(); --changes)
            bytes[random.below(bytes.size())] = random.bytes<1>()[0];
        if (round % 3 == 0)
            bytes.resize(random.below(bytes.size() + 1));
        if (auto const message = decode<M>(bytes)) {
            ASSERT_EQ(encode(must(decode<M>(encode(*message)))), encode(*message)) << to_hex(bytes);
        }
    }
}

TEST(ProtoSchema, SurvivesDamageAndNoise)
{
    expect_to_survive_damage(Header{.error = {{}}, .service_hash = 1, .client_id = "c", .fanout_target = {{"t"}}});
    expect_to_survive_damage(ConnectResponse{.bind_response = BindResponse{{1, 2}}, .server_config_id = "x"});
    expect_to_survive_damage(LogonResult{.game_account_id = {{1, 2}}, .available_region = {1}, .battle_tag = "a#1"});
    expect_to_survive_damage(ClientResponse{{{"name", {.float_value = 1, .entity_id_value = EntityId{}}}}});
    expect_to_survive_damage(GetAccountStateResponse{
        AccountState{.game_level_info = {{.name = "n", .licenses = {{1, 2}}}}, .game_accounts = {{1, {{}}}}}});
}

} // namespace
} // namespace proto
