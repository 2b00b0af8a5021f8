/*
 * Implements the channel's lookups, its roster and the end of a session. `members` is the source:
 * the roster's rows and the count in a join line are derived from it, so a change to it needs a
 * call of `refresh_roster`.
 */
#include "app/products/scr/scr_ui_state.h"

#include "app/chat/plain_roster.h"
#include "system/find.h"
#include "system/strings.h"

namespace app {
namespace {

/// Compares the lengths first for speed, since every row in view is compared with every member.
bool same_name(std::string_view a, std::string_view b)
{
    // Ignoring ASCII case doesn't change the length, so the first test rejects no match.
    return a.size() == b.size() && strings::equal_ignoring_ascii_case(a, b);
}

} // namespace

ScrChannelMember const* ScrChannel::member_by_name(std::string_view wanted) const
{
    return first_where(members, [wanted](auto const& member) { return same_name(member.name, wanted); });
}

ScrChannelMember const* ScrChannel::member_by_account_name(std::optional<std::string> const& account) const
{
    if (!account)
        return nullptr;
    // The stored tags were trimmed when the snapshot was applied, so the wanted one is trimmed as
    // well.
    return first_where(members, [wanted = unicode::trim(*account)](auto const& member) {
        return member.account_name && same_name(*member.account_name, wanted);
    });
}

void ScrChannel::refresh_roster(Instant now)
{
    auto const matches = [](auto const& member, auto const& query) { return ui::matches_filter(member.name, query); };
    auto const place_of = [](auto const& member) {
        return RosterPlace{member.status == ScrMemberStatus::Away, member.name};
    };
    roster.show(plain_roster_rows(members, roster.filter, matches, place_of), now);
}

std::string ScrChannel::text_of(ScrTranscriptEntry const& entry) const
{
    return ui::scr::entry_text({entry, members.size()}).text;
}

void ScrUiState::disconnect(Instant now)
{
    friend_avatars.clear();
    if (!channel)
        return;
    // `left` stops chat from being sent, and `disconnected` lets the next snapshot continue this
    // transcript even under another id.
    channel->left = channel->disconnected = true;
    channel->members.clear();
    channel->refresh_roster(now);
}

bool ScrUiState::settle(Instant now)
{
    return channel && settle_channel(*channel, now);
}

} // namespace app
