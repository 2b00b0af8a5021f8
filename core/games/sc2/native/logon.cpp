/*
 * Signs in to the native server using the handoff from an earlier logon. `sign_in` checks the
 * handoff, connects and closes the front door, and `resume_session` then runs the exchange on the
 * new connection. The client sends a resume request, reads the configuration and the proof
 * request, answers with its proof, and checks the server's own proof in the resume response. Only
 * then does it ask for encryption and switch protection on. The order is fixed, and the first
 * failing step ends the sign-in with its error.
 */
#include "core/games/sc2/native/logon.h"

#include "core/bgs/native_handoff.h"
#include "core/games/sc2/bsn/expect.h"
#include "core/games/sc2/native/endpoint.h"
#include "core/games/sc2/native/proof.h"
#include "core/secret.h"

#include <algorithm>

namespace sc2::native {
namespace {

using bsn::elements;
using bsn::members;

/// The program, platform and component versions that the client reports.
constexpr std::string_view program = "S2";
constexpr std::string_view platform = "Mc64";
constexpr std::string_view locale = "enUS";

struct ComponentVersion {
    std::string_view program;
    std::string_view component;
    std::uint32_t version;
};

// `platform` is also sent as `m_platform`, so changing it alters the last entry here as well.
constexpr ComponentVersion component_versions[] = {
    {program, "NGD1", 1539890369}, {program, "NGD2", 4208867890}, {program, "NGD3", 202543973},
    {program, "NGD4", 2260189421}, {"Bnet", platform, 661159},
};

// Indexes of the "m_result" choices. A refusal uses the failure tag at two levels, as
// `refusal_detail` shows.
constexpr Int128 success_tag = 0;
constexpr Int128 failure_tag = 1;

BsnFourCc code(std::string_view text)
{
    return {bsn::fourcc(text)};
}

// The game-account region is the one that `check_front_logon_response` returned, while the mail
// and the name come from the handoff.
CoreResult<Bytes> encode_resume_request(NativeProtocol const& protocol, bgs::NativeHandoff const& handoff,
                                        std::uint8_t game_account_region)
{
    std::vector<bsn::Draft> versions;
    for (auto const& part : component_versions) {
        versions.push_back(members({
            {"m_programId", code(part.program)},
            {"m_component", code(part.component)},
            {"m_version", part.version},
        }));
    }
    auto common = members({
        {"m_program", code(program)},
        {"m_platform", code(platform)},
        {"m_locale", code(locale)},
        {"m_versions", elements(std::move(versions))},
    });
    return protocol.encode_struct(request_route::resume, protocol.types().resume_request,
                                  {
                                      {"RequestCommon", std::move(common)},
                                      {"m_account", to_bytes(handoff.account_mail)},
                                      {"m_gameAccountRegion", game_account_region},
                                      {"m_gameAccountName", to_bytes(handoff.game_account_name)},
                                  });
}

CoreResult<Bytes> encode_proof_response(NativeProtocol const& protocol, NativeSessionKeys const& keys)
{
    auto session_module = members({{"m_data", to_bytes(keys.client_proof())}});
    return protocol.encode_struct(request_route::proof_response, protocol.types().proof_response,
                                  {{"m_response", elements({std::move(session_module)})}});
}

// The request has no members, and `decode_client_record` likewise reads no body for it.
CoreResult<Bytes> encode_enable_encryption(NativeProtocol const& protocol)
{
    return protocol.encode_struct(request_route::enable_encryption, protocol.types().enable_encryption);
}

// Works only for records decoded by the schema; one that has a type of its own is reported as not
// being a struct. The struct is copied out, so it doesn't depend on `inbound` afterwards.
CoreResult<BsnStruct> expect_reflected_struct(InboundNativeRecord const& inbound, std::string_view label)
{
    auto const* reflected = std::get_if<Reflected>(&inbound.record);
    if (!reflected)
        return fail(CoreError::Native, "{} is not a struct", label);
    return *TRY(bsn::expect_struct(reflected->value, label));
}

/// Reads a record. Fails if it is a Boom record, with which the server may end the logon at any point.
CoreResult<InboundNativeRecord> read_unless_boom(NativeClient& client)
{
    auto inbound = TRY(client.read_record());
    if (inbound.header.route() != logon_route::boom)
        return inbound;
    auto const boom = TRY(expect_reflected_struct(inbound, "Connection/Boom"));
    return fail(CoreError::native_server_rejected(TRY(bsn::integer_field(boom, "m_error"))));
}

// The error names the route that arrived, not the one that was expected.
CoreResult<BsnStruct> expect_record(InboundNativeRecord const& inbound, Route route, std::string_view label)
{
    if (inbound.header.route() != route)
        return fail(CoreError::Native, "unexpected native record route slot={} command={}", inbound.header.slot_text(),
                    inbound.header.command_id);
    return expect_reflected_struct(inbound, label);
}

CoreResult<BsnStruct> read_expected(NativeClient& client, Route route, std::string_view label)
{
    return expect_record(TRY(read_unless_boom(client)), route, label);
}

CoreResult<BsnStruct> read_resume_response(NativeClient& client)
{
    auto inbound = TRY(read_unless_boom(client));
    // One regulator update may come before the response. A second one would fail the route check
    // below.
    if (inbound.header.route() == logon_route::regulator_update)
        inbound = TRY(read_unless_boom(client));
    return expect_record(inbound, logon_route::resume_response, "resume response");
}

/// Checks the server's proof of its address, and returns the server's challenge.
CoreResult<ByteView> challenge_in(BsnStruct const& proof_request, LogonConstants const& constants,
                                  net::Address const& server)
{
    // The modules may come in either order, but each must appear exactly once, and an unknown id
    // is refused. The returned challenge is a view of data inside `proof_request`, which therefore
    // has to outlive it.
    bool is_address_proved = false;
    std::optional<ByteView> challenge;

    for (auto const& element : *TRY(bsn::array_field(proof_request, "m_request", "proof request modules"))) {
        auto const& input = *TRY(bsn::expect_struct(element, "proof module"));
        auto const id = TRY(bsn::bytes_field(input, "m_id", "proof module id"));
        auto const data = TRY(bsn::bytes_field(input, "m_data", "proof module data"));

        if (std::ranges::equal(id, constants.thumbprint_module_id)) {
            if (is_address_proved)
                return fail(CoreError::Native, "proof request repeats the thumbprint module");
            // The proof is checked against the address of the connected peer, so a proof made for
            // another address fails.
            is_address_proved = verify_server_thumbprint(constants, server, data);
            if (!is_address_proved)
                return fail(CoreError::Native, "native server thumbprint proof failed");
        } else if (std::ranges::equal(id, constants.session_module_id)) {
            if (challenge)
                return fail(CoreError::Native, "proof request repeats the session module");
            // Empty if the data doesn't have the expected phase and size, so a later step can't
            // receive a challenge of the wrong length.
            challenge = phase_content(data, ProofPhase::ServerChallenge, NativeSessionKeys::challenge_size);
            if (!challenge)
                return fail(CoreError::Native, "unsupported native session-proof phase");
        } else {
            return fail(CoreError::Native, "server requested an unknown auth module");
        }
    }

    // Catches an empty list, and a list with just one of the two modules.
    if (!is_address_proved || !challenge)
        return fail(CoreError::Native, "proof request is missing a required auth module");
    return *challenge;
}

CoreResult<> check_server_proof(BsnValue const& result, LogonConstants const& constants, NativeSessionKeys const& keys)
{
    auto const& success = *TRY(bsn::expect_struct(result, "resume success"));
    auto const& common = *TRY(bsn::struct_field(success, "ResponseSuccessCommon", "resume success common state"));
    auto const& modules = *TRY(bsn::array_field(common, "m_finalRequest", "resume final auth modules"));
    // Exactly one module is expected, which also makes the call to `front` valid.
    if (modules.size() != 1)
        return fail(CoreError::Native, "resume response has an unexpected final auth-module set");

    auto const& input = *TRY(bsn::expect_struct(modules.front(), "resume final auth module"));
    auto const id = TRY(bsn::bytes_field(input, "m_id", "resume module id"));
    auto const data = TRY(bsn::bytes_field(input, "m_data", "resume module data"));
    if (!std::ranges::equal(id, constants.session_module_id))
        return fail(CoreError::Native, "resume response used an unknown final auth module");
    // Only tests the phase and the size. The comparison below uses the whole of `data`, not just
    // the content.
    if (!phase_content(data, ProofPhase::ServerProof, NativeSessionKeys::proof_size))
        return fail(CoreError::Native, "resume response has an invalid session-proof phase");
    // The time this takes doesn't depend on where the first difference is, so it tells nothing
    // about the expected proof.
    if (!crypto::equal_in_constant_time(data, keys.server_proof()))
        return fail(CoreError::Native, "native server session proof failed");
    return {};
}

/// The struct with the error code and the waiting time. Null if the refusal has none.
BsnStruct const* refusal_detail(BsnChoice const& result)
{
    // Each step passes a null on, so a refusal of another shape ends as null instead of an error.
    // The path is the failure struct, its "m_result" choice, and the struct under that choice's
    // failure tag.
    auto const* failure = result.index == failure_tag ? result.value->get_if<BsnStruct>() : nullptr;
    auto const* field = failure ? failure->field_named("m_result") : nullptr;
    auto const* detail = field ? field->value.get_if<BsnChoice>() : nullptr;
    return detail && detail->index == failure_tag ? detail->value->get_if<BsnStruct>() : nullptr;
}

CoreResult<> check_resume_result(BsnStruct const& response, LogonConstants const& constants,
                                 NativeSessionKeys const& keys)
{
    auto const& result = *TRY(bsn::choice_field(response, "m_result", "resume result"));
    if (result.index == success_tag)
        return check_server_proof(*result.value, constants, keys);

    // Every index other than success counts as a refusal. Without the detail struct only the index
    // can be reported; with it, both the error code and the waiting time must be present.
    auto const* detail = refusal_detail(result);
    if (!detail)
        return fail(CoreError::Native, "native Battle.net resume was rejected (choice={})", result.index);
    auto const error_code = TRY(bsn::integer_field(*detail, "m_error"));
    auto const wait = TRY(bsn::integer_field(*detail, "m_wait"));
    return fail(CoreError::native_resume_rejected(error_code, wait));
}

} // namespace

CoreResult<NativeSignIn> sign_in(NativeProtocol const& protocol, ServiceProfile const& profile,
                                 bgs::NativeHandoff const& handoff,
                                 std::function<CoreResult<>()> const& close_front_door, Duration timeout,
                                 Random& random)
{
    // This and the next three checks need no network, so a bad handoff fails before a connection
    // is opened.
    if (handoff.session_key.size() != NativeSessionKeys::seed_size)
        return fail(CoreError::Native, "GameUtilities session seed is not 64 bytes");
    auto const constants = TRY(LogonConstants::read_from(profile));
    auto const game_account_region = TRY(check_front_logon_response(protocol, handoff));
    auto const endpoint = TRY(parse_native_endpoint(handoff.address));

    auto stream = TRY(connect_native_endpoint(endpoint, timeout));
    NativeClient client(protocol, std::make_unique<net::TcpStream>(std::move(stream)), timeout);
    // Called only once the native connection stands. If connecting fails, the front door hasn't
    // been closed, and if closing it fails, the new connection is dropped with `client`.
    TRY(close_front_door());
    return resume_session(std::move(client), constants, handoff, game_account_region, random);
}

// Takes over the client, so on any error the connection ends with this function. It is handed back
// only inside a complete `NativeSignIn`.
CoreResult<NativeSignIn> resume_session(NativeClient client, LogonConstants const& constants,
                                        bgs::NativeHandoff const& handoff, std::uint8_t game_account_region,
                                        Random& random)
{
    auto const& protocol = client.protocol();
    TRY(client.send_bytes(TRY(encode_resume_request(protocol, handoff, game_account_region))));

    auto const configuration = TRY(read_expected(client, logon_route::configuration, "configuration response"));
    auto const use_s3_depot = TRY(bsn::bool_field(configuration, "m_useS3Depot"));

    auto const proof_request = TRY(read_expected(client, logon_route::proof_request, "proof request"));
    // A view into `proof_request`, which stays in scope until the keys have been derived.
    auto const server_challenge = TRY(challenge_in(proof_request, constants, client.peer()));
    // New random bytes for each sign-in, so the same session seed gives different keys each time.
    auto const client_challenge = random.bytes<NativeSessionKeys::challenge_size>();
    auto const keys = TRY(NativeSessionKeys::derive(handoff.session_key.view(), client_challenge, server_challenge));
    TRY(client.send_bytes(TRY(encode_proof_response(protocol, keys))));

    auto const resume_response = TRY(read_resume_response(client));
    // The server's proof must match before encryption is requested, so the session isn't used with
    // a server that doesn't know the keys.
    TRY(check_resume_result(resume_response, constants, keys));

    // This request must go out before protection is switched on, since it is itself sent without
    // it. Swapping the two lines would protect a message that the server still expects in the
    // clear.
    TRY(client.send_bytes(TRY(encode_enable_encryption(protocol))));
    TRY(client.enable_protection(keys.key_material(), constants.protection));
    // The caller gets the same key material that protects the connection, copied into a secret
    // because `keys` ends with this function.
    auto session_key = TRY(make_secret(keys.key_material()));
    return NativeSignIn{std::move(client), std::move(session_key), use_s3_depot};
}

} // namespace sc2::native
