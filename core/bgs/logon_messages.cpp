/*
 * Maps the members of the logon messages to protobuf field numbers and names. Each message has a
 * constant array of field entries, followed by the definition of its static `schema`, which is
 * built from that array. The numbers identify fields on the wire, so changing one breaks the
 * exchange with the peer, while the order of entries in an array does not set them.
 */
#include "core/bgs/logon_messages.h"

#include <array>

namespace bgs {

using proto::field;
// Passed as the second template argument of `field` where an entry must not use the default
// coding.
constexpr auto fixed = proto::Coding::Fixed;

// The numbers have gaps: 4, 7 to 9 and 11 are absent. An entry's number therefore can't be derived
// from its place, and a new entry needs the number that the protocol assigns to it.
constexpr std::array logon_request_fields{
    field<&LogonRequest::program>(1, "program"),
    field<&LogonRequest::platform>(2, "platform"),
    field<&LogonRequest::locale>(3, "locale"),
    field<&LogonRequest::version>(5, "version"),
    field<&LogonRequest::application_version>(6, "application_version"),
    field<&LogonRequest::allow_logon_queue_notifications>(10, "allow_logon_queue_notifications"),
    field<&LogonRequest::cached_web_credentials>(12, "cached_web_credentials"),
};
// `constinit` makes the compiler reject the schema unless it can be initialized at compile time.
// Code that runs during static initialization elsewhere can thus use it already.
constinit proto::Schema const LogonRequest::schema{"LogonRequest", logon_request_fields};

// The types come from the members themselves, so changing a member's type in the class can also
// change how its field is coded.
constexpr std::array logon_result_fields{
    field<&LogonResult::error_code>(1, "error_code"),
    field<&LogonResult::account_id>(2, "account_id"),
    field<&LogonResult::game_account_id>(3, "game_account_id"),
    field<&LogonResult::email>(4, "email"),
    field<&LogonResult::available_region>(5, "available_region"),
    field<&LogonResult::connected_region>(6, "connected_region"),
    field<&LogonResult::battle_tag>(7, "battle_tag"),
    field<&LogonResult::geoip_country>(8, "geoip_country"),
    field<&LogonResult::session_key>(9, "session_key"),
    field<&LogonResult::restricted_mode>(10, "restricted_mode"),
    field<&LogonResult::client_id>(11, "client_id"),
};
constinit proto::Schema const LogonResult::schema{"LogonResult", logon_result_fields};

constexpr std::array logon_update_request_fields{
    field<&LogonUpdateRequest::error_code>(1, "error_code"),
};
constinit proto::Schema const LogonUpdateRequest::schema{"LogonUpdateRequest", logon_update_request_fields};

constexpr std::array game_account_selected_request_fields{
    field<&GameAccountSelectedRequest::result>(1, "result"),
    field<&GameAccountSelectedRequest::game_account_id>(2, "game_account_id"),
};
constinit proto::Schema const GameAccountSelectedRequest::schema{"GameAccountSelectedRequest",
                                                                 game_account_selected_request_fields};

// `request_token` is field 1 here and in `ChallengeExternalResult`, which lets a result name the
// challenge it belongs to.
constexpr std::array challenge_external_request_fields{
    field<&ChallengeExternalRequest::request_token>(1, "request_token"),
    field<&ChallengeExternalRequest::payload_type>(2, "payload_type"),
    field<&ChallengeExternalRequest::payload>(3, "payload"),
};
constinit proto::Schema const ChallengeExternalRequest::schema{"ChallengeExternalRequest",
                                                               challenge_external_request_fields};

constexpr std::array challenge_external_result_fields{
    field<&ChallengeExternalResult::request_token>(1, "request_token"),
    field<&ChallengeExternalResult::passed>(2, "passed"),
};
constinit proto::Schema const ChallengeExternalResult::schema{"ChallengeExternalResult",
                                                              challenge_external_result_fields};

constexpr std::array verify_web_credentials_request_fields{
    field<&VerifyWebCredentialsRequest::web_credentials>(1, "web_credentials"),
};
constinit proto::Schema const VerifyWebCredentialsRequest::schema{"VerifyWebCredentialsRequest",
                                                                  verify_web_credentials_request_fields};

// The coding must match the peer's, because a protobuf tag contains the wire type: field number
// times 8, plus the type. Field 1 starts with 0x08 as a varint but with 0x0D as a 32-bit fixed
// value.
constexpr std::array generate_web_credentials_request_fields{
    field<&GenerateWebCredentialsRequest::program, fixed>(1, "program"),
};
constinit proto::Schema const GenerateWebCredentialsRequest::schema{"GenerateWebCredentialsRequest",
                                                                    generate_web_credentials_request_fields};

// The credentials are field 1 here as in `VerifyWebCredentialsRequest`, but each message has its
// own table, so a change to one does not reach the other.
constexpr std::array generate_web_credentials_response_fields{
    field<&GenerateWebCredentialsResponse::web_credentials>(1, "web_credentials"),
};
constinit proto::Schema const GenerateWebCredentialsResponse::schema{"GenerateWebCredentialsResponse",
                                                                     generate_web_credentials_response_fields};

} // namespace bgs
