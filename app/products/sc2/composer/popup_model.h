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

/// What a row of the popup stands for, wherever it comes to stand. None is no row.
using Choice = std::variant<std::monostate, sc2::ConversationKey, Addressee>;

/// What the popup above the composer lists.
struct ComposerPopupModel {
    static constexpr std::size_t max_entries = 6;

    ComposerToken token;
    std::vector<CompletionEntry> entries;
    /// What the typed name itself leads to, where that isn't offered anyway: one more row, "Create channel".
    std::optional<sc2::ConversationKey> direct_key;
    bool is_open = false; ///< The typed name is that of an open tab, so it stands for no part of another.

    /// Several people are called so, and the user has to point at one.
    bool in_doubt = false;
    /// What the user has already typed for whoever that is.
    std::string message;

    std::size_t row_count() const { return entries.size() + (direct_key ? 1 : 0); }
    Choice choice_at(std::size_t row) const;
    /// Where the choice stands now. None if it has gone.
    std::optional<std::size_t> row_of(Choice const&) const;
    /// What is lit when nobody has pointed at a row yet.
    Choice first_choice() const { return in_doubt ? Choice() : choice_at(is_open ? entries.size() : 0); }
};

} // namespace app
