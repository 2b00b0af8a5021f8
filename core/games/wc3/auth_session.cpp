/*
 * Builds the request that authenticates a classic connection and judges the reply to it. A reply
 * with encrypted statistics is accepted if they decrypt, under a key derived from the session key,
 * to something that parses as a message. A well-formed reply without them counts as a rejection,
 * which callers can later tell from other authentication errors by its text. The request tag is
 * made on its own, from random bytes alone.
 */
#include "core/games/wc3/auth_session.h"

#include "core/games/wc3/fields.h"
#include "core/games/wc3/game.h"
#include "system/crypto.h"
#include "system/strings.h"

namespace wc3 {
namespace {

// Written into the error by check_auth_session_reply and searched for by is_session_rejection, so
// both must use this one constant.
constexpr std::string_view rejection = "Classic AuthSession rejected";

// Four letters each, read as a big-endian number.
constexpr std::uint32_t en_us = 0x656E5553;
constexpr std::uint32_t ddct = 0x44444354;

/// Returns the number, type and size of each field: "3:wire(0), 3:bytes(48)". Omits the values, which may be secret.
CoreResult<std::string> describe_shape(ByteView message)
{
    std::vector<std::string> fields;
    TRY(for_each_field(message, [&](proto::Field const& field) -> CoreResult<> {
        fields.push_back(field.type == proto::WireType::Bytes
                             ? fmt::format("{}:bytes({})", field.number, field.bytes.size())
                             : fmt::format("{}:wire({})", field.number, static_cast<int>(field.type)));
        return {};
    }));
    return strings::join(fields, ", ");
}

CoreResult<> check_online_stats(ByteView encrypted, ByteView session_key)
{
    // A block has 16 bytes, so 48 pass and 17 don't. The check comes before the decryption, which
    // works on whole blocks.
    if (encrypted.empty() || encrypted.size() % sizeof(crypto::AesBlock) != 0)
        return wire_fault("encrypted OnlineStats is not an AES block sequence");

    auto key = crypto::sha512_256({session_key});
    auto stats = crypto::aes256_decrypt_blocks(key, encrypted);
    // The derived key is as secret as the session key, so this local copy is erased as soon as the
    // blocks are decrypted.
    wipe(key.data(), key.size());
    // Zeros fill the last block up and aren't part of the message, so they go before it is parsed.
    // If nothing else was there, the reply proves nothing.
    while (!stats.empty() && stats.back() == 0)
        stats.pop_back();
    if (stats.empty())
        return wire_fault("decrypted OnlineStats is empty");
    // The values aren't used. A wrong key turns the blocks into noise, which is recognised by not
    // parsing as fields.
    return for_each_field(stats, [](proto::Field const&) { return CoreResult<>(); });
}

} // namespace

Message auth_session_request(SessionProof const& proof)
{
    // Built from the inside out: a nested message is written as bytes behind its length, so it
    // must be complete before the outer one takes it.
    Message game_account;
    game_account.number(1, proof.account_id)
        .number(2, proof.connected_region)
        .number(3, proof.game_account.id)
        .number(4, proof.game_account.title_id);

    Message session;
    session.bytes(1, proof.session_key)
        .number(2, game.application_version)
        .number(3, en_us)
        .number(4, classic::platform_code)
        .bytes(6, game_account)
        .number(7, ddct)
        .bytes(8, proof.ciid);

    Message request;
    request.bytes(1, proof.ticket)
        .bytes(2, session)
        .number(3, game.title_id)
        .text(4, game.client_version)
        .bytes(5, proof.host_identity)
        .number(6, 0x30100)
        .number(7, classic::platform_code)
        .number(8, 1);
    // Without a cookie the field is left out altogether, not sent with length zero.
    if (!proof.offline_cookie.empty())
        request.bytes(10, proof.offline_cookie);
    return request;
}

std::string make_request_tag(Random& random)
{
    auto digits = strings::ascii_upper(to_hex(random.bytes<16>()));
    // Going from the back keeps the smaller positions valid while the string grows. The 32 digits
    // become groups of 8, 4, 4, 4 and 12.
    for (auto const place : {20u, 16u, 12u, 8u})
        digits.insert(place, "-");
    return "RT-" + digits;
}

CoreResult<> check_auth_session_reply(ByteView body, ByteView session_key)
{
    // Walks the whole body, so a damaged reply fails here as a protocol error and isn't mistaken
    // for a rejection, even if its statistics are intact.
    auto const shape = TRY(describe_shape(body));
    if (auto const stats = proto::find_bytes_field(body, 3))
        return check_online_stats(*stats, session_key);
    return fail(CoreError::Authentication,
                "WC3: {} this Battle.net session ({}-byte response; fields [{}]); retry to sign in with the same "
                "Battle.net account used by retail Warcraft III",
                rejection, body.size(), shape);
}

bool is_session_rejection(CoreError const& error)
{
    return error.is(CoreError::Authentication) && error.detail().find(rejection) != std::string::npos;
}

} // namespace wc3
