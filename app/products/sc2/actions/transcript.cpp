/*
 * Adds entries to the transcripts and groups joins and leaves, so that they don't flood the chat.
 * The size of the channel decides whether a change goes into a membership entry or a digest.
 * Either way, the helper returns the list of a fitting last entry, or pushes a new entry first.
 * Clicks name an entry by tab and number and are ignored if it can't be found.
 */
#include "app/products/sc2/actions/transcript.h"
#include "app/sessions/notices.h"

namespace app {
namespace {

using Digest = TranscriptEntry::Digest;
using Membership = TranscriptEntry::Membership;

// With 25 members a change still gets a membership entry, with 26 it goes into a digest.
constexpr std::size_t members_of_a_busy_channel = 26;
constexpr Duration membership_pause = 90s;
constexpr Duration digest_period = 60s;

template <class Kind>
Kind* last_entry_as(OpenChannel& channel)
{
    return channel.transcript.entries.empty() ? nullptr : channel.transcript.entries.back().as<Kind>();
}

// Returns null if the tab or the entry is not found, or if the entry is of another kind.
template <class Kind>
Kind* entry_as(OmbrivantelView& view, TabId tab_id, EntryNumber number)
{
    auto* const channel = view.sc2_ui->tabs.with_id(tab_id);
    auto* const entry = channel ? channel->transcript.entry(number) : nullptr;
    return entry ? entry->as<Kind>() : nullptr;
}

std::vector<ChannelMember>& open_membership_list(OmbrivantelView& view, OpenChannel& channel, bool left)
{
    auto const* const last = last_entry_as<Membership>(channel);
    // The pause counts from the latest change and not from the first. Joins at 0, 80 and 160
    // seconds share an entry, and one at 251 seconds starts another. An expanded entry is left as
    // it is, so it doesn't grow while the user reads it.
    if (!last || last->left != left || last->expanded || view.now() - last->changed > membership_pause)
        push_transcript_entry(view, channel, Membership{.left = left});

    channel.transcript.entries.back().time = view.timestamp();
    // Looked up again, because `last` may be null or point to an entry that is no longer the last
    // one.
    auto& membership = *last_entry_as<Membership>(channel);
    membership.changed = view.now();
    return membership.members;
}

std::vector<ChannelMember>& open_digest_list(OmbrivantelView& view, OpenChannel& channel, bool left)
{
    auto const* const last = last_entry_as<Digest>(channel);
    // Counts from the opening of the digest, unlike the pause above. A change after 59 seconds
    // still goes in, and one after 60 seconds opens a new digest. Joins and leaves share it.
    if (!last || view.now() - last->opened >= digest_period)
        push_transcript_entry(view, channel, Digest{.opened = view.now()});

    auto& digest = *last_entry_as<Digest>(channel);
    return left ? digest.left : digest.joined;
}

} // namespace

void push_transcript_entry(OmbrivantelView& view, OpenChannel& channel, TranscriptEntry::Content content)
{
    TranscriptEntry entry{view.timestamp(), std::move(content)};
    if (&channel == view.sc2_ui->selected_channel())
        channel.transcript.append_in_view(std::move(entry), view.now());
    else
        channel.transcript.append(std::move(entry));
}

void append_notice(OmbrivantelView& view, std::string text)
{
    show_status_line(view, ProductKind::StarCraft2, std::move(text));
}

void record_membership_change(OmbrivantelView& view, OpenChannel& channel, MembershipChange change,
                              ChannelMember member)
{
    bool const left = change == MembershipChange::Left;
    bool const busy = channel.members.size() >= members_of_a_busy_channel;
    // Once set, the flag stays set here, even if later members have their details.
    channel.details_pending |= lacks_details(member);
    auto& list = busy ? open_digest_list(view, channel, left) : open_membership_list(view, channel, left);
    list.push_back(std::move(member));
}

void toggle_membership_entry(OmbrivantelView& view, TabId tab_id, EntryNumber number)
{
    if (auto* const membership = entry_as<Membership>(view, tab_id, number))
        membership->expanded = !membership->expanded;
}

void toggle_digest(OmbrivantelView& view, TabId tab_id, EntryNumber number)
{
    auto& toggle = view.sc2_ui->digest_toggle;
    // A click on another digest replaces the open one. A second click on the same digest starts
    // its collapse, and further clicks during the collapse change nothing.
    if (!toggle || toggle->tab_id != tab_id || toggle->entry != number) {
        toggle = DigestToggle{tab_id, number, view.now()};
    } else if (!toggle->collapsing) {
        toggle->collapsing = true;
        toggle->started = view.now();
    }
}

void select_transcript_member(OmbrivantelView& view, TabId tab_id, EntryNumber number, std::size_t position)
{
    std::span<ChannelMember const> people;
    if (auto const* membership = entry_as<Membership>(view, tab_id, number))
        people = membership->members;
    if (auto const* digest = entry_as<Digest>(view, tab_id, number))
        people = digest->joined;
    // An entry of another kind leaves `people` empty, so no position passes. If one does pass, the
    // tab was found above, and with_id can't return null.
    if (position < people.size())
        view.sc2_ui->tabs.with_id(tab_id)->roster.selection = people[position].member_id;
}

} // namespace app
