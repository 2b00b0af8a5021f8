/*
 * Builds the rows that the transcript draws from the stored entries. The kind of entry selects the
 * kind of row, and people pass through member_row, which picks the best data at hand and ranks it
 * against the current relations. The plain text of the visible entries comes from the same row
 * models, so it follows what is drawn.
 */
#include "app/products/sc2/model/transcript_model.h"

#include "system/overloaded.h"
#include "ui/products/sc2/chat_text.h"

namespace app {
namespace {

using Entry = TranscriptEntry;
using Row = ui::sc2::TranscriptRowModel;
using RowContent = decltype(Row::content);

std::string invitation_text(Entry::PartyInvitation const& invitation)
{
    switch (invitation.outcome) {
    case InvitationOutcome::Declined: return "You declined " + invitation.inviter + "'s invitation.";
    case InvitationOutcome::Joined: return "You joined " + invitation.inviter + "'s party.";
    case InvitationOutcome::Accepted: return "You accepted " + invitation.inviter + "'s invitation.";
    case InvitationOutcome::Withdrawn: return invitation.inviter + "'s invitation is no longer open.";
    // A pending invitation leaves the switch and gets the inviter's name and the text it came
    // with. As there is no default case, a compiler can warn when an outcome is added but not
    // handled.
    case InvitationOutcome::Pending: break;
    }
    return invitation.inviter + " " + invitation.text;
}

} // namespace

ChannelMember member_row(ChannelMember const& copy, OpenChannel const& channel, RelationContext const& relations)
{
    // A copy that has a portrait is complete, so the member list is not searched for it.
    auto const* const current = copy.portrait ? nullptr : find_member(channel.members, copy.member_id);
    // A matching id is not enough, as it may stand for somebody else by now. The current member
    // must be the same person and have a portrait, or else the copy stays.
    auto row = current && current->portrait && is_same_person(copy, *current) ? *current : copy;
    // The rank is set after the choice and on each call, so an old entry shows today's relations
    // and not those at the time it was recorded.
    row.relation_rank = relations.rank_of(row);
    relations.distinguish_from_friends(row);
    return row;
}

Row transcript_row_model(Entry const& entry, OpenChannel const& channel, RelationContext const& relations)
{
    auto const rows = [&](std::vector<ChannelMember> const& copies) {
        std::vector<ui::sc2::Sc2RosterEntry> people;
        for (auto const& copy : copies)
            people.push_back(member_row(copy, channel, relations));
        return people;
    };
    auto const content = Overloaded{
        [&](Entry::Info const& e) -> RowContent { return Row::Info{e.text}; },
        [&](Entry::Joined const& e) -> RowContent {
            // This is the number of members now, not at the time of joining, so the row changes
            // with the roster.
            return Row::Joined{e.channel, channel.members.size()};
        },
        [&](Entry::Membership const& e) -> RowContent {
            return Row::Membership{rows(e.members), e.left, e.expanded};
        },
        [&](Entry::Digest const& e) -> RowContent {
            return Row::Digest{rows(e.joined), rows(e.left)};
        },
        [&](Entry::Chat const& e) -> RowContent {
            // Member ids of the party are not valid in other conversations.
            bool const is_copied = e.in_party && !channel.is_party();
            // A copied speaker skips member_row and keeps the rank and portrait stored in the
            // entry.
            return Row::Chat{is_copied ? e.speaker : member_row(e.speaker, channel, relations), e.text, e.in_party};
        },
        [&](Entry::Notice const& e) -> RowContent { return Row::Notice{e.text}; },
        [&](Entry::PartyInvitation const& e) -> RowContent { return Row::Info{invitation_text(e)}; },
    };
    // The visit compiles only if each kind of content has a lambda above, so a new kind must get
    // one. The lambdas name RowContent as their result because std::visit needs one common type.
    return {entry.time, std::visit(content, entry.content)};
}

std::vector<std::size_t> related_members(std::span<ChannelMember const> people, OpenChannel const& channel,
                                         RelationContext const& relations)
{
    // These are indexes into people, not member ids. A stranger, a clanmate and a friend, in that
    // order, give 1 and 2.
    std::vector<std::size_t> positions;
    for (std::size_t position = 0; position < people.size(); ++position) {
        auto const row = member_row(people[position], channel, relations);
        if (row.relation_rank == RelationRank::Clanmate || relations.is_friend(row))
            positions.push_back(position);
    }
    return positions;
}

std::vector<ui::RowText> visible_entries(OpenChannel const& channel, RelationContext const& relations,
                                         bool show_join_leave)
{
    return channel.transcript.row_texts([&](Entry const& entry) -> std::optional<std::string> {
        // This check comes first so that no row model is built for a hidden entry.
        if (!entry.is_visible(show_join_leave))
            return std::nullopt;
        return ui::sc2::membership_line_text(transcript_row_model(entry, channel, relations));
    });
}

} // namespace app
