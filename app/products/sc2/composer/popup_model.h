#pragma once

#include "app/products/sc2/composer/command.h"
#include "app/products/sc2/model/channel_member.h"
#include "app/state/social_model.h"
#include "core/games/sc2/conversation_key.h"

#include <variant>

namespace app {

/// The sources of the suggestions for "/join", in the order in which the popup lists them.
enum class ChannelCandidateSource : std::uint8_t { OwnGroup, FoundGroup, PublicChannel };

/// A channel or group suggested for "/join".
struct ChannelCandidate {
    sc2::ConversationKey key;
    std::string name;
    ChannelCandidateSource source;
    std::optional<std::uint64_t> member_count;
    std::string_view label; ///< The kind of a group, or "Private". Label and icon are empty for a public channel.
    std::string_view icon;
};

/// A person suggested for "/w" or "@".
struct PersonCompletion {
    std::string name; ///< Without clan prefix. Has a number only if several suggested people share the name.
    std::optional<std::string> clan_tag;
    std::optional<PortraitImage> portrait;
    std::string subtitle;
    PresenceStatus presence = PresenceStatus::Unknown;
    bool offline = false;
    Addressee addressee;
};

using CompletionEntry = std::variant<ChannelCandidate, PersonCompletion>;

/// The channel or person of a popup row. Identifies the row even after the list has changed. `monostate` stands for no
/// row.
using Choice = std::variant<std::monostate, sc2::ConversationKey, Addressee>;

/// The contents of the popup above the composer.
struct ComposerPopupModel {
    static constexpr std::size_t max_entries = 6;

    ComposerToken token;
    std::vector<CompletionEntry> entries;
    /// The channel with exactly the typed name, unless the channel is already among the suggestions. Shown as an
    /// additional row, "Create channel".
    std::optional<sc2::ConversationKey> direct_key;
    bool is_open = false; ///< The typed name is that of an open tab. Enter goes to that tab, not to a partial match.

    /// The typed name matches several people, so the user has to choose one.
    bool is_ambiguous = false;
    /// The message that the user has already typed after the name.
    std::string message;

    std::size_t row_count() const { return entries.size() + (direct_key ? 1 : 0); }
    Choice choice_at(std::size_t row) const;
    /// Returns the current row of the choice. None if the popup no longer lists the choice.
    std::optional<std::size_t> row_of(Choice const&) const;
    /// The choice that is highlighted until the user moves the highlight.
    Choice first_choice() const { return is_ambiguous ? Choice() : choice_at(is_open ? entries.size() : 0); }
};

} // namespace app
