/*
 * Signs a native client in on a new connection. admit matches the resume request with an admission
 * from the front door, sends a random challenge, checks the client's proof against keys derived
 * from the admission's seed, answers with the server's own proof and then turns on encryption. The
 * order is fixed, because read_request fails on any route but the expected one. The two readers
 * return an error for a request they can't read and an empty optional for one they refuse; only a
 * refusal is answered with an error code.
 */
#include "realm/native/gate.h"

#include "core/games/sc2/bsn/expect.h"
#include "core/games/sc2/native/dispatch.h"
#include "realm/admissions.h"
#include "realm/native/logon_records.h"
#include "system/files.h"
#include "system/random.h"
#include "system/signatures.h"

#include <algorithm>

namespace realm {
namespace {

using sc2::LogonConstants;
using sc2::NativeSessionKeys;
namespace bsn = sc2::bsn;

constexpr auto key_file_name = "native-proof-key.pem";
/// The highest number of primes for an RSA key of this size. With two, generating the key would take seconds.
constexpr unsigned key_primes = 4;

// Limits each wait for more bytes, not a whole request or the whole sign-in.
constexpr Duration io_timeout = 30s;

Result<crypto::RsaPrivateKey> kept_key(Path const& file)
{
    if (!files::exists(file)) {
        // The key size is kept in bytes, and generate takes bits, hence the factor 8.
        auto const key = crypto::RsaPrivateKey::generate(8 * LogonConstants::server_key_size, key_primes);
        TRY(files::create_once(file, as_bytes(key.pem), files::Access::OwnerOnly));
    }
    // Read back in the first run too, so the key in use is the one on disk.
    return crypto::RsaPrivateKey{TRY(files::read_text(file))};
}

Bytes module_id(std::string_view name)
{
    // 8 bytes of prefix and 32 of SHA-256 make an id of 40 bytes. It depends on the name alone, so
    // it stays the same across restarts.
    Bytes id{'a', 'u', 't', 'h', 0, 0, 0, 0};
    append(id, crypto::sha256({as_bytes(name)}));
    return id;
}

Bytes lowest_byte_first(Bytes number)
{
    std::ranges::reverse(number);
    return number;
}

CoreResult<sc2::BsnValue> read_request(NativeLink& link, sc2::Route expected)
{
    auto const decode = [&](sc2::Route route, bsn::BitReader& reader) -> CoreResult<sc2::DecodedRecord> {
        // Checked before the body is decoded. This error isn't IncompleteFrame, so the link's read
        // returns it at once instead of waiting for more bytes.
        if (route != expected)
            return fail(CoreError::Native, "request {}/{} comes out of turn", route.service, route.command);
        return decode_client_record(sc2::NativeProtocol::builtin(), sc2::RoutingHeader::of(route), reader);
    };
    return std::get<sc2::Reflected>(TRY(link.read(decode, io_timeout)).record).value;
}

/// Returns the admission of the account in the client's resume request, if there is one.
CoreResult<std::optional<Admission>> read_resume_request(NativeLink& link, Admissions const& admissions)
{
    auto const value = TRY(read_request(link, sc2::request_route::resume));
    auto const& request = *TRY(bsn::expect_struct(value, "resume request"));
    auto const mail = TRY(bsn::bytes_field(request, "m_account", "account"));
    auto const game_account = TRY(bsn::bytes_field(request, "m_gameAccountName", "game-account name"));
    auto const region = TRY(bsn::integer_field(request, "m_gameAccountRegion"));

    auto admission = admissions.find(as_text(mail));
    // The mail address finds the admission, but the game account's name and region must match it
    // too.
    if (!admission || admission->account.game_account_name != as_text(game_account) ||
        admission->account.region != region)
        return std::nullopt;
    return admission;
}

/// Returns the session's keys if the client's proof is correct.
CoreResult<std::optional<NativeSessionKeys>> read_proof_response(NativeLink& link, ByteView seed, ByteView challenge)
{
    auto const value = TRY(read_request(link, sc2::request_route::proof_response));
    auto const& response = *TRY(bsn::expect_struct(value, "proof response"));
    auto const& outputs = *TRY(bsn::array_field(response, "m_response", "proof response modules"));
    // The proof request names two modules, yet exactly one output is accepted.
    if (outputs.size() != 1)
        return std::nullopt;

    auto const& output = *TRY(bsn::expect_struct(outputs.front(), "module output"));
    auto const proof = TRY(bsn::bytes_field(output, "m_data", "module data"));
    // After the phase, the content holds the client's own challenge and then its proof.
    auto const content = sc2::phase_content(proof, sc2::ProofPhase::ClientProof,
                                            NativeSessionKeys::challenge_size + NativeSessionKeys::proof_size);
    if (!content)
        return std::nullopt;

    // Both challenges go into the keys, so a proof recorded in an earlier sign-in doesn't fit the
    // new server challenge.
    auto keys = TRY(NativeSessionKeys::derive(seed, content->first(NativeSessionKeys::challenge_size), challenge));
    // Compares the module data as a whole. Constant time keeps the duration from telling how many
    // leading bytes were right.
    if (!crypto::equal_in_constant_time(proof, keys.client_proof()))
        return std::nullopt;
    return keys;
}

// Never returns a guest. The client gets the refusal record, while the reason goes only to the
// caller. If the refusal can't be built or sent, that error is returned instead.
CoreResult<NativeGuest> turn_away(NativeLink& link, CoreResult<Bytes> refusal, std::string reason)
{
    TRY(link.send(TRY(refusal)));
    return fail(CoreError::Authentication, std::move(reason));
}

} // namespace

NativeGate::NativeGate(LogonConstants constants, Bytes thumbprint)
    : constants_(std::move(constants)), thumbprint_(std::move(thumbprint))
{}

Result<NativeGate> NativeGate::open(Path const& folder)
{
    auto const key = TRY(kept_key(folder / key_file_name));
    auto public_key = TRY(key.public_key());
    LogonConstants constants{
        .thumbprint_module_id = module_id("thumbprint"),
        .session_module_id = module_id("session"),
        .server_proof_key = lowest_byte_first(std::move(public_key.modulus)),
        .thumbprint_label = to_bytes("the local realm"),
        .protection = {.inbound = to_bytes("realm, to client"), .outbound = to_bytes("client, to realm")},
    };
    // The signature covers the constants, so they must be complete by now. It is made once and
    // sent to each client that gets a proof request.
    auto signature = TRY(key.sign(crypto::Hash::Sha512, thumbprint_digest(constants, net::Address::loopback(0))));
    return NativeGate(std::move(constants), lowest_byte_first(std::move(signature)));
}

void NativeGate::describe(ServiceProfile& profile) const
{
    constants_.write_to(profile);
}

Bytes NativeGate::logon_response(Account const& account) const
{
    auto response = logon_record::front_logon_response(account);
    if (!response)
        panic(response.error().to_string());
    return *std::move(response);
}

CoreResult<NativeGuest> NativeGate::admit(net::TcpStream stream, Admissions const& admissions) const
{
    return admit(std::make_unique<net::TcpStream>(std::move(stream)), admissions);
}

CoreResult<NativeGuest> NativeGate::admit(std::unique_ptr<net::Stream> stream, Admissions const& admissions) const
{
    auto const link = std::make_shared<NativeLink>(std::move(stream));
    auto const admission = TRY(read_resume_request(*link, admissions));
    if (!admission)
        return turn_away(*link, logon_record::boom(not_admitted_code), "the front door didn't admit this account");

    auto const challenge = secure_random().bytes<NativeSessionKeys::challenge_size>();
    Bytes challenge_message{static_cast<std::uint8_t>(sc2::ProofPhase::ServerChallenge)};
    append(challenge_message, challenge);
    TRY(link->send(TRY(logon_record::configuration(false))));
    TRY(link->send(TRY(logon_record::proof_request({
        {constants_.thumbprint_module_id, thumbprint_},
        {constants_.session_module_id, challenge_message},
    }))));

    auto const keys = TRY(read_proof_response(*link, admission->seed.view(), challenge));
    if (!keys)
        return turn_away(*link, logon_record::resume_failure(wrong_proof_code, 0), "the client's proof is wrong");
    TRY(link->send(TRY(logon_record::regulator_update())));
    TRY(link->send(
        TRY(logon_record::resume_success({{constants_.session_module_id, to_bytes(keys->server_proof())}}))));

    // Only the request's arrival in turn matters here; its content is dropped. The records up to
    // this one travel unencrypted.
    TRY(read_request(*link, sc2::request_route::enable_encryption));
    // The labels are written from the client's side: its inbound one is "realm, to client". The
    // server therefore needs them swapped.
    TRY(link->enable_protection(keys->key_material(), constants_.protection.for_other_end()));
    return NativeGuest{admission->account, link};
}

} // namespace realm
