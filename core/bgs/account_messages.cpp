#include "core/bgs/account_messages.h"

#include <array>

namespace bgs {

using proto::field;
constexpr auto fixed = proto::Coding::Fixed;

constexpr std::array account_license_fields{
    field<&AccountLicense::id>(1, "id"),
    field<&AccountLicense::expires>(2, "expires"),
};
constinit proto::Schema const AccountLicense::schema{"AccountLicense", account_license_fields};

constexpr std::array account_level_info_fields{
    field<&AccountLevelInfo::licenses>(3, "licenses"),
    field<&AccountLevelInfo::default_currency, fixed>(4, "default_currency"),
    field<&AccountLevelInfo::country>(5, "country"),
    field<&AccountLevelInfo::preferred_region>(6, "preferred_region"),
    field<&AccountLevelInfo::full_name>(7, "full_name"),
    field<&AccountLevelInfo::battle_tag>(8, "battle_tag"),
    field<&AccountLevelInfo::muted>(9, "muted"),
    field<&AccountLevelInfo::manual_review>(10, "manual_review"),
    field<&AccountLevelInfo::account_paid_any>(11, "account_paid_any"),
    field<&AccountLevelInfo::identity_check_status>(12, "identity_check_status"),
    field<&AccountLevelInfo::email>(13, "email"),
    field<&AccountLevelInfo::headless_account>(14, "headless_account"),
    field<&AccountLevelInfo::test_account>(15, "test_account"),
    field<&AccountLevelInfo::is_sms_protected>(17, "is_sms_protected"),
    field<&AccountLevelInfo::ratings_board_minimum_age>(18, "ratings_board_minimum_age"),
};
constinit proto::Schema const AccountLevelInfo::schema{"AccountLevelInfo", account_level_info_fields};

constexpr std::array privacy_info_fields{
    field<&PrivacyInfo::is_using_rid>(3, "is_using_rid"),
    field<&PrivacyInfo::is_visible_for_view_friends>(4, "is_visible_for_view_friends"),
    field<&PrivacyInfo::is_hidden_from_friend_finder>(5, "is_hidden_from_friend_finder"),
    field<&PrivacyInfo::game_info_privacy>(6, "game_info_privacy"),
    field<&PrivacyInfo::only_allow_friend_whispers>(7, "only_allow_friend_whispers"),
};
constinit proto::Schema const PrivacyInfo::schema{"PrivacyInfo", privacy_info_fields};

constexpr std::array parental_control_info_fields{
    field<&ParentalControlInfo::timezone>(3, "timezone"),
    field<&ParentalControlInfo::minutes_per_day>(4, "minutes_per_day"),
    field<&ParentalControlInfo::minutes_per_week>(5, "minutes_per_week"),
    field<&ParentalControlInfo::can_receive_voice>(6, "can_receive_voice"),
    field<&ParentalControlInfo::can_send_voice>(7, "can_send_voice"),
    field<&ParentalControlInfo::play_schedule>(8, "play_schedule"),
    field<&ParentalControlInfo::can_join_group>(9, "can_join_group"),
    field<&ParentalControlInfo::can_use_profile>(10, "can_use_profile"),
};
constinit proto::Schema const ParentalControlInfo::schema{"ParentalControlInfo", parental_control_info_fields};

constexpr std::array game_level_info_fields{
    field<&GameLevelInfo::is_trial>(4, "is_trial"),
    field<&GameLevelInfo::is_lifetime>(5, "is_lifetime"),
    field<&GameLevelInfo::is_restricted>(6, "is_restricted"),
    field<&GameLevelInfo::is_beta>(7, "is_beta"),
    field<&GameLevelInfo::name>(8, "name"),
    field<&GameLevelInfo::program, fixed>(9, "program"),
    field<&GameLevelInfo::licenses>(10, "licenses"),
    field<&GameLevelInfo::realm_permissions>(11, "realm_permissions"),
    field<&GameLevelInfo::last_logout_time_ms>(12, "last_logout_time_ms"),
};
constinit proto::Schema const GameLevelInfo::schema{"GameLevelInfo", game_level_info_fields};

constexpr std::array game_status_fields{
    field<&GameStatus::is_suspended>(4, "is_suspended"),
    field<&GameStatus::is_banned>(5, "is_banned"),
    field<&GameStatus::suspension_expires>(6, "suspension_expires"),
    field<&GameStatus::program, fixed>(7, "program"),
    field<&GameStatus::is_locked>(8, "is_locked"),
    field<&GameStatus::is_bam_unlockable>(9, "is_bam_unlockable"),
};
constinit proto::Schema const GameStatus::schema{"GameStatus", game_status_fields};

constexpr std::array game_account_handle_fields{
    field<&GameAccountHandle::id, fixed>(1, "id"),
    field<&GameAccountHandle::program, fixed>(2, "program"),
    field<&GameAccountHandle::region>(3, "region"),
};
constinit proto::Schema const GameAccountHandle::schema{"GameAccountHandle", game_account_handle_fields};

constexpr std::array game_account_list_fields{
    field<&GameAccountList::region>(3, "region"),
    field<&GameAccountList::handle>(4, "handle"),
};
constinit proto::Schema const GameAccountList::schema{"GameAccountList", game_account_list_fields};

constexpr std::array security_status_fields{
    field<&SecurityStatus::sms_protect_enabled>(1, "sms_protect_enabled"),
    field<&SecurityStatus::email_verified>(2, "email_verified"),
    field<&SecurityStatus::authenticator_enabled>(3, "authenticator_enabled"),
    field<&SecurityStatus::sqa_enabled>(4, "sqa_enabled"),
    field<&SecurityStatus::authenticator_required>(5, "authenticator_required"),
};
constinit proto::Schema const SecurityStatus::schema{"SecurityStatus", security_status_fields};

constexpr std::array account_state_fields{
    field<&AccountState::account_level_info>(1, "account_level_info"),
    field<&AccountState::privacy_info>(2, "privacy_info"),
    field<&AccountState::parental_control_info>(3, "parental_control_info"),
    field<&AccountState::game_level_info>(5, "game_level_info"),
    field<&AccountState::game_status>(6, "game_status"),
    field<&AccountState::game_accounts>(7, "game_accounts"),
    field<&AccountState::security_status>(8, "security_status"),
};
constinit proto::Schema const AccountState::schema{"AccountState", account_state_fields};

constexpr std::array program_tag_fields{
    field<&ProgramTag::program, fixed>(1, "program"),
    field<&ProgramTag::tag, fixed>(2, "tag"),
};
constinit proto::Schema const ProgramTag::schema{"ProgramTag", program_tag_fields};

constexpr std::array region_tag_fields{
    field<&RegionTag::region, fixed>(1, "region"),
    field<&RegionTag::tag, fixed>(2, "tag"),
};
constinit proto::Schema const RegionTag::schema{"RegionTag", region_tag_fields};

constexpr std::array account_field_tags_fields{
    field<&AccountFieldTags::account_level_info_tag, fixed>(2, "account_level_info_tag"),
    field<&AccountFieldTags::privacy_info_tag, fixed>(3, "privacy_info_tag"),
    field<&AccountFieldTags::parental_control_info_tag, fixed>(4, "parental_control_info_tag"),
    field<&AccountFieldTags::game_level_info_tags>(7, "game_level_info_tags"),
    field<&AccountFieldTags::game_status_tags>(9, "game_status_tags"),
    field<&AccountFieldTags::game_account_tags>(11, "game_account_tags"),
    field<&AccountFieldTags::security_status_tag, fixed>(12, "security_status_tag"),
};
constinit proto::Schema const AccountFieldTags::schema{"AccountFieldTags", account_field_tags_fields};

constexpr std::array account_field_selection_fields{
    field<&AccountFieldSelection::account_level_info>(2, "account_level_info"),
    field<&AccountFieldSelection::game_level_info>(6, "game_level_info"),
    field<&AccountFieldSelection::game_accounts>(8, "game_accounts"),
};
constinit proto::Schema const AccountFieldSelection::schema{"AccountFieldSelection", account_field_selection_fields};

constexpr std::array get_account_state_request_fields{
    field<&GetAccountStateRequest::entity_id>(1, "entity_id"),
    field<&GetAccountStateRequest::selection>(10, "selection"),
};
constinit proto::Schema const GetAccountStateRequest::schema{"GetAccountStateRequest",
                                                             get_account_state_request_fields};

constexpr std::array get_account_state_response_fields{
    field<&GetAccountStateResponse::state>(1, "state"),
    field<&GetAccountStateResponse::tags>(2, "tags"),
};
constinit proto::Schema const GetAccountStateResponse::schema{"GetAccountStateResponse",
                                                              get_account_state_response_fields};

} // namespace bgs
