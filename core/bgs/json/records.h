/*
 * Holds the JSON messages as plain data, filled by the reader or handed to the writer. Single
 * values are optional, so an absent or null field stays distinct from zero or an empty text, and
 * users must test them first. Binary values use `SecretBytes`.
 */
#pragma once
#include "system/secret.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

/// Messages of the front door's JSON-RPC, which StarCraft: Remastered and Warcraft III use.
namespace bgs::json {

struct ConnectResponse {
    std::optional<std::string> ciid;
    std::optional<std::uint32_t> connected_region;
};

struct GenerateAuthTokenResponse {
    std::optional<SecretBytes> auth_token;
};

struct GameAccountHandle {
    std::optional<std::uint64_t> id;
    std::optional<std::uint32_t> region;
    std::optional<std::uint32_t> title_id;
};

struct LogonOptions {
    std::optional<SecretBytes> auth_token;
};

// `game_account` is empty both when the server omits it and when it sends an empty list.
struct LogonRecord {
    std::optional<std::uint64_t> account_id;
    std::vector<GameAccountHandle> game_account;
    std::optional<std::string> battle_tag;
    std::optional<SecretBytes> session_key;
    std::optional<bool> employee_only_mode;
};

struct LogonCompleteNotification {
    std::optional<std::uint32_t> error_code;
    std::optional<LogonRecord> record;
};

struct LogonQueueState {
    std::optional<std::uint32_t> position;
};

struct LogonQueueUpdateNotification {
    std::optional<LogonQueueState> state;
};

struct ExternalChallengeNotification {
    std::optional<std::string> payload_type;
    std::optional<SecretBytes> payload;
};

// Nothing enforces that exactly one member is set: the writer emits whichever are present, even
// both or neither.
struct Variant {
    std::optional<std::string> string_value;
    std::optional<SecretBytes> blob_value;
};

struct Attribute {
    std::optional<std::string> name;
    std::optional<Variant> value;
};

struct ProcessTaskResponse {
    std::vector<Attribute> result;
};

} // namespace bgs::json
