/*
 * Plain structs for the logon exchange, each declaring a static `schema` for its wire form. The
 * client opens with a `LogonRequest`, and the server ends with a `LogonResult`. In between, it may
 * send a `ChallengeExternalRequest`, whose web ticket goes back in a
 * `VerifyWebCredentialsRequest`. Optional fields keep "absent" apart from zero or empty, and the
 * sign-in treats the two differently.
 */
#pragma once
#include "core/bgs/entity_id.h"
#include "core/wire/proto_schema.h"

namespace bgs {

struct LogonRequest {
    std::optional<std::string> program;
    std::optional<std::string> platform;
    std::optional<std::string> locale;
    std::optional<std::string> version;
    std::optional<std::int32_t> application_version;
    std::optional<bool> allow_logon_queue_notifications;
    // Set only when a cached credential is offered; otherwise the field is left out of the
    // message.
    std::optional<SecretBuffer> cached_web_credentials;

    static proto::Schema const schema;
};

struct LogonResult {
    // Zero means success, and a message without the field keeps this default.
    std::uint32_t error_code = 0;
    std::optional<EntityId> account_id;
    // The native hand-off request names the first entry, so the order matters.
    std::vector<EntityId> game_account_id;
    std::optional<std::string> email;
    std::vector<std::uint32_t> available_region;
    std::optional<std::uint32_t> connected_region;
    std::optional<std::string> battle_tag;
    std::optional<std::string> geoip_country;
    std::optional<SecretBuffer> session_key;
    std::optional<bool> restricted_mode;
    std::optional<std::string> client_id;

    static proto::Schema const schema;
};

struct LogonUpdateRequest {
    std::uint32_t error_code = 0;

    static proto::Schema const schema;
};

struct GameAccountSelectedRequest {
    std::uint32_t result = 0;
    std::optional<EntityId> game_account_id;

    static proto::Schema const schema;
};

/// Requires the user to sign in on a web page, whose URL is in `payload`.
struct ChallengeExternalRequest {
    std::optional<std::string> request_token;
    std::optional<std::string> payload_type;
    std::optional<Bytes> payload;

    // A challenge of another type, or of none, is refused.
    static constexpr std::string_view web_payload_type = "web_auth_url";
    static proto::Schema const schema;
};

struct ChallengeExternalResult {
    std::optional<std::string> request_token;
    // Only an explicit `false` counts as a rejection.
    std::optional<bool> passed;

    static proto::Schema const schema;
};

struct VerifyWebCredentialsRequest {
    std::optional<SecretBuffer> web_credentials;

    static proto::Schema const schema;
};

struct GenerateWebCredentialsRequest {
    std::optional<std::uint32_t> program;

    static proto::Schema const schema;
};

struct GenerateWebCredentialsResponse {
    std::optional<SecretBuffer> web_credentials;

    static proto::Schema const schema;
};

} // namespace bgs
