#pragma once

#include "app/products/sc2/composer/command.h"
#include "app/products/sc2/model/channel_member.h"
#include "app/state/social_model.h"
#include "core/games/sc2/conversation_key.h"

#include <variant>

namespace app {

/// In the order in which they are offered.
enum class ChannelCandidateSource : std::uint8_t { OwnGroup, FoundGroup, PublicChannel };

/// A channel or group that "/join" offers.
struct ChannelCandidate {
    sc2::ConversationKey key;
    std::string name;
    ChannelCandidateSource source;
    std::optional<std::uint64_t> member_count;
    std::string_view label; ///< A group's kind; empty for a public channel, as is the icon.
    std::string_view icon;
};

/// Someone whom "/w" or "@" offers.
struct PersonCompletion {
    std::string name; ///< Without clan prefix and number.
    std::optional<std::string> clan_tag;
    std::optional<PortraitImage> portrait;
    std::string subtitle;
    PresenceStatus presence = PresenceStatus::Unknown;
    bool offline = false;
    Addressee addressee;
};

using CompletionEntry = std::variant<ChannelCandidate, PersonCompletion>;

/// What the popup above the composer lists.
struct ComposerPopupModel {
    static constexpr std::size_t max_entries = 6;

    ComposerToken token;
    std::vector<CompletionEntry> entries;
    /// What the typed name itself leads to, where that isn't offered anyway: one more row, "Create channel".
    std::optional<sc2::ConversationKey> direct_key;

    std::size_t row_count() const { return entries.size() + (direct_key ? 1 : 0); }
    /// A row that has gone since it was pointed at counts as the first.
    std::size_t existing_row(std::size_t row) const { return row < row_count() ? row : 0; }
};

} // namespace app
