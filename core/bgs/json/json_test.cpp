#include "core/bgs/json/checks.h"
#include "core/bgs/json/reader.h"
#include "core/bgs/json/writer.h"
#include "system/testing/results.h"

#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

#include <ctime>

namespace bgs::json {
namespace {

CoreResult<LogonRecord> read_logon(std::string const& record)
{
    auto notification = TRY(read<LogonCompleteNotification>(Json::parse(R"({"record":)" + record + "}")));
    return std::move(notification.record.value());
}

std::optional<SecretBytes> secret(std::string_view text)
{
    return SecretBytes::copy_of(as_bytes(text));
}

TEST(JsonRecords, ReadTheSameByKeyAndByPosition)
{
    for (auto const* const text :
         {R"({"later":[{}],"account_id":"+18446744073709551615","game_account":[{"id":7,"region":2,"title_id":3}],
              "battle_tag":null,"session_key":"YQ==","employee_only_mode":"TRUE"})",
          R"([18446744073709551615,[["7",2,3]],null,"YQ==",true])"}) {
        auto const record = must(read_logon(text));
        EXPECT_EQ(record.account_id, 18446744073709551615u);
        EXPECT_EQ(must(complete_game_accounts(record.game_account)), (std::vector<GameAccountRef>{{7, 3, 2}}));
        EXPECT_FALSE(record.battle_tag);
        EXPECT_EQ(as_text(record.session_key.value().view()), "a");
        EXPECT_EQ(record.employee_only_mode, true);
    }
    EXPECT_TRUE(must(read<ProcessTaskResponse>(Json::array())).result.empty());
    EXPECT_EQ(must(read_logon(R"({"account_id":"no number","account_id":7})")).account_id, 7u) << "the last one counts";
}

TEST(JsonRecords, ReportInvalidFields)
{
    std::pair<char const*, char const*> const cases[] = {
        {R"({"account_id":7.0})", "uint64 is outside range"},
        {R"({"account_id":-7})", "uint64 is outside range"},
        {R"({"account_id":"18446744073709551616"})", "uint64 string is invalid"},
        {R"({"account_id":"-7"})", "uint64 string is invalid"},
        {R"({"account_id":""})", "uint64 string is invalid"},
        {R"({"account_id":true})", "uint64 has an invalid JSON type"},
        {R"({"employee_only_mode":0})", "bool has an invalid JSON value"},
        {R"({"session_key":"YQ"})", "bytes field is not valid base64"},
        {R"({"session_key":""})", "bytes field is empty"},
        {R"({"battle_tag":1})", "invalid type: number, expected a string"},
        {R"({"game_account":null})", "invalid type: null, expected a sequence"},
        {R"({"game_account":[null]})", "invalid type: null, expected struct GameAccountHandle"},
        {R"({"game_account":[{"region":4294967296}]})", "invalid value: 4294967296, expected u32"},
        {R"([1,[],"a"])", "invalid length 3, expected struct LogonRecord with 5 elements"},
        {R"([1,[],"a",null,true,6])", "invalid length 6, expected struct LogonRecord with 5 elements"},
    };
    for (auto const& [record, text] : cases)
        EXPECT_EQ(error_text(read_logon(record)), text);
    EXPECT_EQ(error_text(read<LogonQueueUpdateNotification>(Json::parse("[[]]"))),
              "invalid length 0, expected struct LogonQueueState with 1 element");
    EXPECT_EQ(error_text(complete_game_accounts(std::vector<GameAccountHandle>{{.id = 1}})),
              "authentication error: game account has no title id");
}

TEST(JsonRecords, WipeCredentialsFromTheInputEvenAfterAFailure)
{
    auto value = Json::parse(R"({"error_code":"bad","record":{"session_key":"YQ=="}})");
    EXPECT_FALSE(read<LogonCompleteNotification>(std::move(value)));
    EXPECT_EQ(value["record"]["session_key"], "");
}

TEST(JsonRecords, FindTheFirstAttributeThatHasAText)
{
    auto const attributes = Json::parse(R"([7, {"name":"x"}, {"name":"x","value":{"blob_value":1,"string_value":"s"}},
        {"name":"x","value":{"string_value":"t"}}, {"name":"y","value":{"string_value":"u","blob_value":"YQ=="}}])");
    EXPECT_EQ(find_attribute_value(attributes, "x"), "t");
    EXPECT_EQ(find_attribute_value(attributes, "y"), "YQ==");
    EXPECT_FALSE(find_attribute_value(attributes, "z"));
}

TEST(JsonText, IsRejectedWithTooManyLevelsOrValues)
{
    auto const nested = [](std::size_t levels) {
        return R"({"a\"]]":)" + std::string(levels - 1, '[') + std::string(levels - 1, ']') + R"(,"b":1,"c":2})";
    };
    EXPECT_TRUE(parse(nested(128)));
    EXPECT_TRUE(parse('"' + std::string(200, '[') + '"'));
    for (std::size_t const levels : {129, 1'000'000})
        EXPECT_EQ(parse(nested(levels)).error(), CoreError::json("recursion limit exceeded"));
    for (auto const* const value : {"0,", "[],", "{},"}) {
        std::string flood = "[";
        while (flood.size() < (1 << 20))
            flood += value;
        EXPECT_EQ(parse(flood + "0]").error(), CoreError::json("the message has too many values"));
    }
    EXPECT_EQ(parse(R"({"auth_token":"secret)").error(), CoreError::json("the message is not valid JSON"));
}

TEST(JsonText, IsParsedInLinearTime)
{
    auto const processor_time = [](std::string const& text) {
        auto const start = std::clock();
        EXPECT_TRUE(parse(text));
        return std::clock() - start;
    };
    std::string members, elements;
    for (int index = 0; index < 50'000; ++index) {
        members += fmt::format(R"("{}":1,)", index);
        elements += fmt::format(R"({{"{}":1}},)", index);
    }
    auto nested = "[" + elements + "0]";
    auto const expected = processor_time(nested);
    for (int level = 0; level < 100; ++level)
        nested = R"({"a":)" + nested + R"(,"b":1,"c":2})";
    EXPECT_LT(processor_time(nested), 10 * expected);
    EXPECT_LT(processor_time("{" + members + R"("":0})"), 10 * expected);
}

TEST(JsonWriter, WritesARequestCompactlyAndInOrder)
{
    std::vector<Attribute> attributes(3);
    attributes[1] = {"a\"[", Variant{.blob_value = secret("a")}};
    attributes[2].value = Variant{"s", secret("abc")};

    Writer out;
    write_rpc_header_json(out.open_array(), {18446744073709551615u, method::connect});
    out.open_object().key("bindless").boolean(true);
    write_logon_options_field(out, std::nullopt);
    write_logon_options_field(out, LogonOptions{});
    write_logon_options_field(out, LogonOptions{secret("ab")});
    write_attribute_list_field(out, "payload", attributes);
    EXPECT_EQ(out.close_object().close_array().document(),
              R"([{"method_id":1,"service_hash":1698982289,"service_id":0,"token":18446744073709551615},)"
              R"({"bindless":true,"logon_options":null,"logon_options":{},"logon_options":{"auth_token":"YWI="},)"
              R"("payload":[{},{"name":"a\"[","value":{"blob_value":"YQ=="}},)"
              R"({"value":{"string_value":"s","blob_value":"YWJj"}}]}])");
}

} // namespace
} // namespace bgs::json
