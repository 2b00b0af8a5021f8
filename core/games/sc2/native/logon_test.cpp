/*
 * Tests the client's native sign-in against two kinds of server. `NativeLogon` runs a real gate on
 * a local listener, with a hand-off and profile built from that gate, so the server side needs its
 * own thread, started before the blocking sign-in. `ScriptedLogon` instead queues all server
 * records in advance and runs the client on the test thread with predictable random bytes, which
 * allows exact comparison of sent bytes, keys and captures. Tests that need a failure change one
 * part of the matching state and then check the error text.
 */
#include "core/games/sc2/native/logon.h"

#include "core/bgs/native_handoff.h"
#include "core/capture/capture_store.h"
#include "core/games/sc2/native/records/testing/record_bits.h"
#include "core/games/sc2/native/requests.h"
#include "core/games/sc2/native/testing/connection.h"
#include "realm/admissions.h"
#include "realm/native/gate.h"
#include "realm/native/logon_records.h"
#include "system/service_profile.h"
#include "system/testing/results.h"
#include "system/testing/temporary_folder.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <future>

namespace sc2::native {
namespace {

namespace says = realm::logon_record;
using ::testing::HasSubstr;
using testing::patience;

SecretBytes secret(ByteView bytes)
{
    return *SecretBytes::copy_of(bytes);
}

class NativeLogon : public ::testing::Test {
protected:
    // The members are complete when this body runs, so the gate can fill the profile with the
    // values it uses itself. Without them the client couldn't verify the gate.
    NativeLogon() { gate.describe(profile); }

    // Hides the free function of the same name, hence the qualified call. `closing` is what the
    // front-door callback returns; the default is success.
    CoreResult<NativeSignIn> sign_in(CoreResult<> closing = {})
    {
        return native::sign_in(
            protocol, profile, handoff, [&] { return closing; }, patience);
    }

    // Accepts and admits one client on another thread, because `sign_in` blocks until the server
    // answers. Call it first and keep the future: its destructor waits for the task, which uses
    // the fixture's members.
    std::future<CoreResult<realm::NativeGuest>> admit_one()
    {
        return std::async(std::launch::async,
                          [this] { return gate.admit(must(listener.accept(patience)), admissions); });
    }

    // Both directions are checked because each has its own key label. The client's record carries
    // the value 3 in 3 bits. In the server's record the last 3 bits hold 2, which becomes the
    // first member of `ChatMessage`.
    void expect_records_both_ways(NativeClient& client, realm::NativeLink& link)
    {
        must(client.send_bytes(must(encode_chat_leave(3))));
        EXPECT_EQ(must(link.read([](Route, bsn::BitReader& body) { return body.read_bits(3); }, patience)), 3u);

        must(link.send(testing::RecordBits(5, 11).bits(32, 17).text(10, "welcome").bits(3, 2).written()));
        EXPECT_EQ(must(client.read_record()).record, NativeRecord(ChatMessage{2, 17, "welcome"}));
    }

    NativeProtocol const& protocol = NativeProtocol::builtin();
    TemporaryFolder folder;
    realm::NativeGate gate = must(realm::NativeGate::open(folder.path()));
    realm::Admissions admissions;
    realm::Account account{.id = 1, .mail = "a@b", .game_account_name = "1#1", .region = 1};
    net::Listener listener = must(net::Listener::open());
    ServiceProfile profile;
    // Stays below the other members, since members are initialized in declaration order and this
    // one reads the listener's port, issues a seed and asks the gate for a logon response.
    bgs::NativeHandoff handoff{
        .address = fmt::format("localhost:{}", listener.port()),
        .session_key = admissions.issue(account),
        .game_account_name = account.game_account_name,
        .account_mail = account.mail,
        .logon_response = secret(gate.logon_response(account)),
        .account_region = account.region,
    };
};

TEST_F(NativeLogon, EstablishesAProtectedConnection)
{
    auto admitted = admit_one();
    auto signed_in = must(sign_in());
    auto const guest = must(admitted.get());
    EXPECT_EQ(guest.account, account);
    expect_records_both_ways(signed_in.client, *guest.link);

    // Protection is already running here, so the end of the connection must still be reported as a
    // close and not as a malformed record.
    guest.link->cut();
    EXPECT_EQ(error_text(signed_in.client.read_record()), "native Battle.net connection closed");
}

TEST_F(NativeLogon, WorksWithRecordsSplitAtEveryByte)
{
    auto ends = testing::connect_ends();
    auto admitted = std::async(std::launch::async,
                               [&] { return gate.admit(testing::byte_by_byte(std::move(ends.server)), admissions); });
    // Bypasses `sign_in`, which would open its own connection, so the region must be passed by
    // hand. The 1 equals `account.region`.
    NativeClient client(protocol, testing::byte_by_byte(std::move(ends.client)), patience);
    auto signed_in = must(resume_session(std::move(client), gate.constants(), handoff, 1, secure_random()));
    expect_records_both_ways(signed_in.client, *must(admitted.get()).link);
}

TEST_F(NativeLogon, FailsForAStaleSeedAndAnUnknownAccount)
{
    // A second seed for the same account makes the one in the hand-off stale. The gate then
    // answers the resume with error 10.
    admissions.issue(account);
    auto admitted = admit_one();
    EXPECT_EQ(error_text(sign_in()), "native Battle.net resume was rejected (error=10 wait=0)");
    EXPECT_FALSE(admitted.get());

    // The seed is still stale, but the unknown mail now decides the outcome: error 64 rejects the
    // connection instead of the resume.
    handoff.account_mail = "x@y";
    admitted = admit_one();
    EXPECT_EQ(error_text(sign_in()), "native server rejected the connection: error=64");
    EXPECT_FALSE(admitted.get());
}

TEST_F(NativeLogon, EndsWhenEitherConnectionFails)
{
    // Closing a TCP socket with unread input resets the connection instead of ending it normally.
    // Reading a single byte proves that the client has sent something and leaves the rest unread.
    auto const hanging_up = std::async(std::launch::async, [this] {
        auto stream = must(listener.accept(patience));
        testing::read_exactly(stream, 1);
    });
    EXPECT_THAT(error_text(sign_in()), HasSubstr("reset by peer")) << "the server had unread bytes";
    // Nobody accepts this connection. The listening socket's backlog completes it, and the
    // callback's error ends the sign-in before a server answer is needed.
    EXPECT_EQ(error_text(sign_in(fail(CoreError::WebSocket, "no close"))), "no close");

    listener.shutdown_handle().shutdown();
    EXPECT_THAT(error_text(sign_in()), HasSubstr("refused"));
}

TEST_F(NativeLogon, NeedsEveryValueOfTheProfile)
{
    using namespace service_field;
    for (auto const field : {native_thumbprint_module_id, native_session_module_id, native_server_proof_key,
                             native_thumbprint_label, native_inbound_key_label, native_outbound_key_label}) {
        for (auto const* unfit : {"", "00"}) {
            // Restores the field spoilt in the previous round, so that just one field is unfit at
            // a time and the error must name that one.
            gate.describe(profile);
            profile.set(field, unfit);
            EXPECT_THAT(error_text(sign_in()), HasSubstr(std::string(field.name)));
        }
    }
}

TEST_F(NativeLogon, RefusesAHandoffThatContradictsItsLogonResponse)
{
    // Swaps in a logon response for `other` and leaves the rest of the hand-off alone, so any
    // difference from `account` is a contradiction. `trailer` is given in hex digits. Yields the
    // region as text, or the error detail.
    auto const verdict = [&](realm::Account const& other, std::string_view trailer = "") {
        auto response = gate.logon_response(other);
        append(response, hex(trailer));
        handoff.logon_response = secret(response);
        auto const region = check_front_logon_response(protocol, handoff);
        return region ? std::to_string(*region) : region.error().detail();
    };
    // One zero byte after the response counts as padding, and region 1 is returned; the same byte
    // with value 1 is an error.
    EXPECT_EQ(verdict(account, "00"), "1");
    EXPECT_EQ(verdict(account, "01"), "Front logon response has non-zero trailing padding");
    EXPECT_EQ(verdict({.game_account_name = "1#1", .region = 2}), "Front logon account region is inconsistent");
    EXPECT_EQ(verdict({.game_account_name = "2#1"}), "Front logon game-account name is inconsistent");

    handoff.logon_response = secret(hex("01"));
    EXPECT_EQ(sign_in().error().detail(), "Front native logon was rejected");
    // The rejected response is still in the hand-off, so getting this message shows that the
    // seed's length is checked first.
    handoff.session_key = secret(Bytes(63));
    EXPECT_EQ(sign_in().error().detail(), "GameUtilities session seed is not 64 bytes");
}

TEST_F(NativeLogon, ThumbprintIsValidForOneAddressOnly)
{
    // Both addresses use port 1 and differ only in the IP address, so the second check can fail
    // only because of that.
    EXPECT_TRUE(verify_server_thumbprint(gate.constants(), net::Address::loopback(1), gate.thumbprint()));
    EXPECT_FALSE(verify_server_thumbprint(gate.constants(), *net::Address::parse("10.0.0.1", 1), gate.thumbprint()));
}

/// Runs the logon against a server that sends all its records at once. The seed is all ones, the client's challenge all
/// twos and the server's all threes. The expected key material and proofs were computed without the code under test.
class ScriptedLogon : public NativeLogon {
protected:
    using Script = std::vector<CoreResult<Bytes>>;

    struct Twos : Random {
        void fill(std::span<std::uint8_t> bytes) override { std::ranges::fill(bytes, 2); }
    };

    // Writes the configuration and the whole script before the client starts, so no server thread
    // is needed. A failed expectation therefore can't leave a thread waiting.
    CoreResult<NativeSignIn> play(Script const& script)
    {
        auto ends = testing::connect_ends();
        // Kept in the fixture so that the server's end stays open after this returns and a test
        // can read what the client sent.
        server = std::move(ends.server);
        Bytes all = must(says::configuration(true));
        for (auto const& record : script)
            append(all, must(record));
        must(server->write(all, patience));

        handoff.session_key = secret(Bytes(64, 1));
        Twos twos;
        return resume_session({protocol, std::move(ends.client), patience}, gate.constants(), handoff, 1, twos);
    }

    says::ModuleInput session(std::string_view digits) const
    {
        return {gate.constants().session_module_id, hex(digits)};
    }

    Bytes key_material = hex("c9f907ac27c6a142a7dbaf97ba589dd530bfc1b970d48521aa61cf4488245f2c"
                             "cbe23c70d90000662551c08ca098c3124a3065dc0c396b2a975594cc2d0b9326");
    std::string client_proof = "3e6b072232d2375938ea220be5711bfd08c516f16029ff5da90fa5d8d284fb5e";
    says::ModuleInput thumbprint{gate.constants().thumbprint_module_id, gate.thumbprint()};
    // Module data starts with a phase byte: 0 for the server's challenge, 1 for the client's
    // answer, 2 for the server's final proof. Here 1 + 16 bytes, below 1 + 32.
    says::ModuleInput challenge = session("00" + testing::repeated("03", 16));
    says::ModuleInput proof = session("02 5146213b9c962dde4919dc645cde2f99bf414255d87fd7745b7cb437a21e0263");
    std::unique_ptr<net::Stream> server;
};

TEST_F(ScriptedLogon, SendsTheExpectedBytesAndReadsEncryptedRecordsThatArriveEarly)
{
    auto early = hex("052a");
    // Encrypts with the client's inbound key, as the server would. The record follows the last
    // plain one directly, so the client has to keep the surplus bytes and decrypt them later.
    Rc4State(crypto::hmac_sha256(key_material, {gate.constants().protection.inbound})).apply(early);
    auto signed_in = must(play({says::proof_request({challenge, thumbprint}), says::resume_success({proof}), early}));

    EXPECT_EQ(to_bytes(signed_in.session_key.view()), key_material);
    EXPECT_TRUE(signed_in.use_s3_depot);
    EXPECT_TRUE(signed_in.client.has_buffered_bytes());
    EXPECT_EQ(must(signed_in.client.read_record()).record, NativeRecord(CommandResponse{5, 42}));

    std::string const resume_request =
        "4100000a664aac66c664adcaaa13010029994e23a2185be46e60010029994e23a219fa6f1d19000029994e23a2190d0949b2"
        "010029994e23a21a865be076433732ba4cb19b1a00050b5301006140620102312331";
    // The data is 49 bytes long: phase 1, the client's 16-byte challenge and its 32-byte proof.
    auto const proof_response = "420831 01" + testing::repeated("02", 16) + client_proof;
    auto const expected = hex(resume_request + proof_response + "4501");
    EXPECT_EQ(to_hex(testing::read_exactly(*server, expected.size())), to_hex(expected));
}

TEST_F(ScriptedLogon, CapturesContainNoProofs)
{
    // The store is shared by the whole process, so records of earlier tests must go first.
    inspect::capture_store().clear();
    // The modules come in the opposite order to the previous test; both orders must work.
    must(play({says::proof_request({thumbprint, challenge}), says::resume_success({proof})}));

    std::string captured;
    for (auto const& record : inspect::capture_store().records_since())
        captured += to_hex(std::get<inspect::NativeCapture>(*record.traffic).bytes) + "\n";
    // Skips the first byte, which is the phase in module data, and searches for the next 8 bytes.
    // Even a partly masked proof would be found.
    for (auto const& hidden : {client_proof, to_hex(proof.data), to_hex(challenge.data), to_hex(thumbprint.data)})
        EXPECT_THAT(captured, ::testing::Not(HasSubstr(hidden.substr(2, 16))));
    // The record keeps its header and length, with all 49 data bytes replaced by asterisks. The
    // newlines pin where it starts and ends.
    EXPECT_THAT(captured, HasSubstr("\n420831" + to_hex(Bytes(49, '*')) + "\n"));
    EXPECT_THAT(captured, HasSubstr(to_hex(proof.id)));
}

TEST_F(ScriptedLogon, RefusesAServerWithoutValidProofs)
{
    // Takes the input by value, so the fixture's valid modules stay unchanged for the other cases.
    auto const altered = [](says::ModuleInput input, auto change) {
        change(input);
        return input;
    };
    auto const flipped = [](auto& input) { input.data.back() ^= 1; };
    auto const shortened = [](auto& input) { input.data.pop_back(); };
    auto const out_of_phase = [](auto& input) { input.data.front() = 1; };
    auto const renamed = [](auto& input) { input.id.back() ^= 1; };

    auto const asking = [](std::vector<says::ModuleInput> inputs) { return Script{says::proof_request(inputs)}; };
    auto const request = says::proof_request({thumbprint, challenge});
    // Starts with a valid proof request, so the failure must come from the final response.
    auto const ending = [&](std::vector<says::ModuleInput> inputs) {
        return Script{request, says::resume_success(inputs)};
    };

    // The regulator cases belong together: one update after the proof request is accepted, as the
    // later error 3 is still reached, while a second one is an unexpected record.
    std::pair<Script, char const*> const cases[] = {
        {asking({altered(thumbprint, flipped), challenge}), "native server thumbprint proof failed"},
        {asking({altered(thumbprint, shortened), challenge}), "native server thumbprint proof failed"},
        {asking({challenge}), "proof request is missing a required auth module"},
        {asking({thumbprint}), "proof request is missing a required auth module"},
        {asking({thumbprint, thumbprint}), "proof request repeats the thumbprint module"},
        {asking({challenge, challenge}), "proof request repeats the session module"},
        {asking({altered(challenge, renamed)}), "server requested an unknown auth module"},
        {asking({altered(challenge, out_of_phase)}), "unsupported native session-proof phase"},
        {asking({altered(challenge, shortened)}), "unsupported native session-proof phase"},
        {ending({altered(proof, flipped)}), "native server session proof failed"},
        {ending({altered(proof, out_of_phase)}), "resume response has an invalid session-proof phase"},
        {ending({altered(proof, renamed)}), "resume response used an unknown final auth module"},
        {ending({}), "resume response has an unexpected final auth-module set"},
        {ending({proof, proof}), "resume response has an unexpected final auth-module set"},
        {{says::resume_success({proof})}, "unexpected native record route slot=Some(0) command=1"},
        {{hex("052a")}, "unexpected native record route slot=None command=5"},
        {{request, says::regulator_update(), says::regulator_update()},
         "unexpected native record route slot=Some(1) command=11"},
        {{request, says::regulator_update(), says::boom(3)}, "native server rejected the connection: error=3"},
        {{request, says::resume_failure(7, 30)}, "native Battle.net resume was rejected (error=7 wait=30)"},
        {{request, hex("4108")}, "native Battle.net resume was rejected (choice=1)"},
    };
    // Text in front of the message is allowed, but the end is pinned, so error=30 can't pass for
    // error=3.
    for (auto const& [script, failure] : cases)
        EXPECT_THAT(error_text(play(script)), ::testing::EndsWith(failure));
}

} // namespace
} // namespace sc2::native
