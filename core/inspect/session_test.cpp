#include "core/games/sc2/native/protocol.h"
#include "core/inspect/inspect.h"
#include "core/inspect/testing/captured_session.h"
#include "core/inspect/testing/rows.h"
#include "system/overloaded.h"
#include "system/testing/seeded_random.h"

#include <gmock/gmock.h>

#include <set>

namespace inspect {
namespace {

using testing::HasSubstr;
using testing::Not;

struct InspectedSession : testing::Test {
    static std::optional<InspectedRecord> inspected(CapturedRecord const& record)
    {
        return inspect_traffic(record, sc2::NativeProtocol::builtin());
    }

    CapturedSession const session = capture_a_session();
};

TEST_F(InspectedSession, ShowsEveryRecordAndNoSecret)
{
    ASSERT_LT(session.records.size(), CaptureStore::capacity);
    std::set<std::string> summaries;
    std::set<std::string> with_secrets;
    for (auto const& captured : session.records) {
        auto const* const native = std::get_if<NativeCapture>(captured.traffic.get());
        auto const record = inspected(captured);
        ASSERT_EQ(record.has_value(), !native || native->routing.service_slot) << to_hex(native->bytes);
        if (!record)
            continue;

        auto const rows = rows_text(record->fields);
        SCOPED_TRACE(record->message_name + "\n" + rows);
        EXPECT_EQ(stray_rows(*record), "");
        EXPECT_THAT(rows, Not(HasSubstr("raw outgoing payload")));
        EXPECT_LT(8 * record->payload.size() - record->bit_length, 8u);
        // The realm's tickets begin with "web-".
        for (auto const& secret : {session.credential, std::string("web-")})
            EXPECT_THAT(rows + std::string(as_text(record->payload)), Not(HasSubstr(secret)));
        EXPECT_THAT(rows, Not(HasSubstr("****")));

        summaries.insert(record->summary);
        if (rows.find("<redacted>") != rows.npos)
            with_secrets.insert(record->summary);
    }
    EXPECT_THAT(summaries, testing::IsSupersetOf({"Connect response", "ResumeRequest", "GetStreamItemsRequest",
                                                  "JoinRequest", "SendMessage", "MessageRecv", "SendWhisper",
                                                  "InviteAcceptRequest", "SearchClubsRequest", "MessageFrame"}));
    EXPECT_THAT(summaries, testing::Contains(testing::StartsWith("200 OK · GET /")));
    EXPECT_THAT(with_secrets,
                testing::IsSupersetOf({"VerifyWebCredentials", "OnLogonComplete", "GenerateWebCredentials response",
                                       "ProcessClientRequest", "ProcessClientRequest response", "ProofRequest",
                                       "ProofResponse"}));
}

TEST_F(InspectedSession, SurvivesTruncatedAndDamagedRecords)
{
    SeededRandom random;
    auto const spoil = [&](Bytes& bytes, int round) {
        if (round % 2 == 0 || bytes.empty())
            bytes.resize(random.below(bytes.size() + 1));
        else
            random.fill(std::span(bytes).subspan(random.below(bytes.size())).first(1));
    };
    for (auto const& original : session.records) {
        for (int round = 0; round < 20; ++round) {
            auto traffic = *original.traffic;
            std::visit(Overloaded{
                           [&](HttpCapture& http) { spoil(http.body, round); },
                           [&](BgsCapture& bgs) { spoil(bgs.bytes, round); },
                           [&](NativeCapture& native) {
                               spoil(native.bytes, round);
                               native.bit_length = 8 * native.bytes.size();
                           },
                       },
                       traffic);
            if (auto const record = inspected({std::make_shared<CapturedTraffic const>(std::move(traffic))})) {
                ASSERT_EQ(stray_rows(*record), "") << to_hex(record->payload) << "\n" << rows_text(record->fields);
            }
        }
    }
}

} // namespace
} // namespace inspect
