#pragma once
#include "core/bgs/entity_id.h"
#include "core/wire/proto_schema.h"

namespace bgs {

struct AccountLicense {
    std::uint32_t id = 0;
    std::optional<std::uint64_t> expires;

    static proto::Schema const schema;
};

struct AccountLevelInfo {
    std::vector<AccountLicense> licenses;
    std::optional<std::uint32_t> default_currency;
    std::optional<std::string> country;
    std::optional<std::uint32_t> preferred_region;
    std::optional<std::string> full_name;
    std::optional<std::string> battle_tag;
    std::optional<bool> muted;
    std::optional<bool> manual_review;
    std::optional<bool> account_paid_any;
    std::optional<std::int32_t> identity_check_status;
    std::optional<std::string> email;
    std::optional<bool> headless_account;
    std::optional<bool> test_account;
    std::optional<bool> is_sms_protected;
    std::optional<std::uint32_t> ratings_board_minimum_age;

    static proto::Schema const schema;
};

struct PrivacyInfo {
    std::optional<bool> is_using_rid;
    std::optional<bool> is_visible_for_view_friends;
    std::optional<bool> is_hidden_from_friend_finder;
    std::optional<std::int32_t> game_info_privacy;
    std::optional<bool> only_allow_friend_whispers;

    static proto::Schema const schema;
};

struct ParentalControlInfo {
    std::optional<std::string> timezone;
    std::optional<std::uint32_t> minutes_per_day;
    std::optional<std::uint32_t> minutes_per_week;
    std::optional<bool> can_receive_voice;
    std::optional<bool> can_send_voice;
    std::vector<bool> play_schedule;
    std::optional<bool> can_join_group;
    std::optional<bool> can_use_profile;

    static proto::Schema const schema;
};

struct GameLevelInfo {
    std::optional<bool> is_trial;
    std::optional<bool> is_lifetime;
    std::optional<bool> is_restricted;
    std::optional<bool> is_beta;
    std::optional<std::string> name;
    std::optional<std::uint32_t> program;
    std::vector<AccountLicense> licenses;
    std::optional<std::uint32_t> realm_permissions;
    std::optional<std::uint64_t> last_logout_time_ms;

    static proto::Schema const schema;
};

struct GameStatus {
    std::optional<bool> is_suspended;
    std::optional<bool> is_banned;
    std::optional<std::uint64_t> suspension_expires;
    std::optional<std::uint32_t> program;
    std::optional<bool> is_locked;
    std::optional<bool> is_bam_unlockable;

    static proto::Schema const schema;
};

struct GameAccountHandle {
    std::uint32_t id = 0;
    std::uint32_t program = 0;
    std::uint32_t region = 0;

    static proto::Schema const schema;
};

struct GameAccountList {
    std::optional<std::uint32_t> region;
    std::vector<GameAccountHandle> handle;

    static proto::Schema const schema;
};

struct SecurityStatus {
    std::optional<bool> sms_protect_enabled;
    std::optional<bool> email_verified;
    std::optional<bool> authenticator_enabled;
    std::optional<bool> sqa_enabled;
    std::optional<bool> authenticator_required;

    static proto::Schema const schema;
};

/// Here and in the nested messages, `program` is a game's `program_number`.
struct AccountState {
    std::optional<AccountLevelInfo> account_level_info;
    std::optional<PrivacyInfo> privacy_info;
    std::optional<ParentalControlInfo> parental_control_info;
    std::vector<GameLevelInfo> game_level_info;
    std::vector<GameStatus> game_status;
    std::vector<GameAccountList> game_accounts;
    std::optional<SecurityStatus> security_status;

    static proto::Schema const schema;
};

struct ProgramTag {
    std::optional<std::uint32_t> program;
    std::optional<std::uint32_t> tag;

    static proto::Schema const schema;
};

struct RegionTag {
    std::optional<std::uint32_t> region;
    std::optional<std::uint32_t> tag;

    static proto::Schema const schema;
};

struct AccountFieldTags {
    std::optional<std::uint32_t> account_level_info_tag;
    std::optional<std::uint32_t> privacy_info_tag;
    std::optional<std::uint32_t> parental_control_info_tag;
    std::vector<ProgramTag> game_level_info_tags;
    std::vector<ProgramTag> game_status_tags;
    std::vector<RegionTag> game_account_tags;
    std::optional<std::uint32_t> security_status_tag;

    static proto::Schema const schema;
};

/// The parts of the account state that a request asks for.
struct AccountFieldSelection {
    std::optional<bool> account_level_info;
    std::optional<bool> game_level_info;
    std::optional<bool> game_accounts;

    static proto::Schema const schema;
};

struct GetAccountStateRequest {
    std::optional<EntityId> entity_id;
    std::optional<AccountFieldSelection> selection;

    static proto::Schema const schema;
};

struct GetAccountStateResponse {
    std::optional<AccountState> state;
    std::optional<AccountFieldTags> tags;

    static proto::Schema const schema;
};

} // namespace bgs
