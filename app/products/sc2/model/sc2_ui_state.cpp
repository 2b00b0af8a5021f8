/*
 * Answers questions about the open conversations and moves the window's animations along. The
 * lookups search the open tabs, while titles and typed names also draw on what the service has
 * reported about groups and public channels. The settle function passes one point in time to the
 * running animations and reports whether another frame is needed.
 */
#include "app/products/sc2/model/sc2_ui_state.h"

#include "system/decimal.h"
#include "system/find.h"
#include "system/unicode.h"

#include <algorithm>

namespace app {
namespace {

/// Removes the toggle once the digest has collapsed. Returns whether the digest is still expanding or collapsing.
bool advance_digest(std::optional<DigestToggle>& toggle, Instant now)
{
    if (toggle && toggle->collapsing)
        return runs_on(toggle, DigestToggle::length, now);
    // An expanded digest keeps its toggle after the 180 ms, because the toggle is what marks it as
    // expanded. Just the return value turns false then.
    return toggle && now - toggle->started < DigestToggle::length;
}

} // namespace

OpenChannel* Sc2UiState::channel_with_key(ConversationKey const& key)
{
    return first_with(tabs.open, key, &OpenChannel::key);
}

OpenChannel* Sc2UiState::channel_on_slot(std::uint8_t slot)
{
    return first_with(tabs.open, slot, &OpenChannel::channel_slot);
}

OpenChannel const* Sc2UiState::party() const
{
    return first_where(tabs.open, [](auto const& channel) { return channel.is_party(); });
}

std::vector<ConversationKey> Sc2UiState::tab_keys() const
{
    std::vector<ConversationKey> keys;
    for (auto const& channel : tabs.open)
        if (!channel.is_party())
            keys.push_back(channel.key);
    return keys;
}

std::string Sc2UiState::title_of(ConversationKey const& key) const
{
    if (auto const* open = key.get_if<ConversationKey::Public>(); open && directory.public_channels.contains(open->id))
        return directory.public_channels.at(open->id);
    auto const* const club = key.get_if<ConversationKey::Club>();
    return (club ? groups.name_of(club->id) : std::nullopt).value_or(key.fallback_title());
}

ConversationKey Sc2UiState::key_for_name(std::string_view typed) const
{
    // The order decides between equal names: an open group wins over a public channel, and a
    // number is tried last. Typing 1030 gives public channel 1030 unless a group or channel has
    // that name.
    for (auto const& tab : tabs.open)
        if (tab.key.is<ConversationKey::Club>() && unicode::to_lower(tab.title) == unicode::to_lower(typed))
            return tab.key;
    for (auto const& [id, name] : directory.public_channels)
        if (strings::equal_ignoring_ascii_case(name, typed))
            return ConversationKey::Public{id};
    if (auto const id = strings::parse_decimal<std::uint16_t>(typed))
        return ConversationKey::Public{*id};
    return ConversationKey::Private{std::string(typed)};
}

bool Sc2UiState::settle(Instant now)
{
    // The |= operator evaluates its right side even if something is already moving. With || the
    // later animations would not be settled while an earlier one runs.
    bool moving = tabs.motion.settle(now);
    moving |= runs_on(tab_transition, TabTransition::length, now);
    moving |= advance_digest(digest_toggle, now);
    moving |= runs_on(completion.closing, CompletionState::closing_time, now);
    // Rosters and transcripts of tabs in the background are not settled here, so they cannot keep
    // the window drawing.
    if (auto* const channel = selected_channel()) {
        moving |= channel->roster.settle(now);
        moving |= channel->transcript.settle(now);
    }
    return moving;
}

} // namespace app
