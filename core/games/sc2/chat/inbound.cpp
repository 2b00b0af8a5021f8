/*
 * Takes inbound records into the session one at a time and turns them into events.
 * `take_in_next_record` reads a record, and `take_in` first settles any overdue rosters, then
 * offers the record to `people`, dispatches it to its handler and finally completes whispers and
 * refreshes members. While more bytes are buffered, roster updates for large channels can be put
 * off; `records_put_off` counts the records that still wait for one. Steps find out what was
 * reported by comparing the size of `link.events`, so their order matters.
 */
#include "core/games/sc2/chat/inbound.h"

#include "core/games/sc2/chat/diagnostics.h"
#include "core/games/sc2/chat/inviter.h"
#include "core/games/sc2/chat/lobby.h"
#include "core/games/sc2/native/records/error_codes.h"

namespace sc2::chat {
namespace {

template <class... Kinds>
bool is_one_of(NativeRecord const& record)
{
    return (std::holds_alternative<Kinds>(record) || ...);
}

/// Whether the record may change the members or their appearance. Chat lines don't, so they cost the same in a channel
/// of any size.
bool may_change_appearances(NativeRecord const& record)
{
    return is_one_of<PresenceFields, PresenceUpdate, ProfileReadResponse, ChatMembership, FriendsPage, FriendToonPage>(
        record);
}

/// A roster update takes time for every member. In large channels, one update per `members /
/// members_refreshed_per_record` records keeps the cost of filling a channel linear.
constexpr std::size_t members_refreshed_per_record = 16;
// With fewer members in all channels together, rosters are refreshed after every record that may
// change them.
constexpr std::size_t smallest_crowd = 100;

bool can_put_off(SessionState const& session, NativeRecord const& record)
{
    auto const* const membership = std::get_if<ChatMembership>(&record);
    // Without buffered bytes there may be no next record soon to trigger the refresh. The end of
    // the initial member list isn't put off either.
    if (!session.link.client.has_buffered_bytes() || (membership && membership->end_of_initial))
        return false;
    std::size_t members = 0;
    for (auto const& [index, slot] : session.channels.slots())
        members += slot.members.size();
    // The division rounds down: 100 members allow 6 records to be put off, so the seventh
    // refreshes; 160 members allow 10.
    return members >= smallest_crowd && session.records_put_off < members / members_refreshed_per_record;
}

CoreResult<> bring_rosters_up_to_date(SessionState& session)
{
    session.records_put_off = 0;
    for (auto& [index, slot] : session.channels.slots()) {
        // `refresh_slot` must come first, since a roster that is owed would otherwise skip the
        // refresh and be reported with old appearances.
        if (session.people.refresh_slot(slot) || slot.roster_owed)
            session.channels.report_roster(index);
    }
    if (auto* party = session.party.channel(); party && session.people.refresh_slot(*party))
        session.party.report_roster();
    return session.people.look_after_friends();
}

/// Passes each kind of record to its handler.
class Dispatch {
public:
    explicit Dispatch(SessionState& session) : session_(session), link_(session.link) {}

    CoreResult<> operator()(ChatJoin const& join)
    {
        party_trace(link_.environment,
                    fmt::format("chat join success={} index={} member={} type={} locator={} shard={} token={}",
                                join.success, optional_text(join.channel_index), optional_text(join.member_handle),
                                optional_text(join.channel_type), optional_text(join.channel_name_id),
                                optional_text(join.channel_shard_index), optional_text(join.token)));
        // The party sees the answer first, and an answer that concerns it never reaches the
        // channels.
        if (session_.party.concerns(join))
            return session_.party.on_join(join);
        TRY(session_.channels.on_join_answer(join));
        // The service reuses the index of an ended party for the next channel.
        if (join.success && session_.channels.find(*join.channel_index)->key)
            session_.party.release(*join.channel_index);
        return {};
    }

    CoreResult<> operator()(ChatMembership const& membership)
    {
        auto const index = membership.channel_index;
        if (session_.party.concerns(membership))
            TRY(session_.party.on_membership(membership));
        else
            session_.channels.on_membership(membership);
        // Checked after the handlers have run, because they may drop the slot. An index that
        // neither the party nor a channel holds any more means that the user is out.
        if (!session_.party.is_on(index) && !session_.channels.find(index))
            session_.lines.on_user_removed(index);
        return {};
    }

    // Takes every kind without an overload of its own above. The `take` functions can't fail, so
    // this returns success.
    CoreResult<> operator()(auto const& record)
    {
        take(record);
        return {};
    }

private:
    void take(ChatMessage const& message)
    {
        scan_lobby_links(link_, session_.people.presence(), message.body);
        session_.lines.on_message(message);
    }

    void take(ChatInvite const& invitation)
    {
        auto const index = invitation.channel_index;
        auto const party = session_.party.on_invitation(index);
        auto const* channel = session_.channels.find(index);
        // The slot may be missing, in which case the trace shows no local member.
        party_trace(link_.environment, fmt::format("received party invitation type {} for channel {}; local member {}",
                                                   invitation.channel_type, index,
                                                   optional_text(channel ? channel->local_member : std::nullopt)));
        link_.report(PartyInvitation{inviter_label(invitation, session_.channels, session_.party, session_.people),
                                     index, party});
    }

    void take(CommandResponse const& response)
    {
        // Zero means success. Nothing is reported, so `dispatch` adds a `NoChange`.
        if (response.result == 0)
            return;
        auto const reason = battlenet_error_text(response.result);
        chat_trace(fmt::format("command {} response: {}", response.command_id, reason));
        if (response.command_id == request_route::chat_whisper.command)
            session_.whispers.on_refusal(reason);
        // The response names the command but not the line, hence the general text. Refusals of
        // other commands are only traced.
        if (response.command_id == request_route::chat_message.command) {
            link_.report(WordsRefused{"A line was not delivered: " + reason});
            session_.lines.on_refusal();
        }
    }

    void take(AccountBlockPage const& page)
    {
        session_.blocks.add(page);
        link_.report(session_.blocks.list());
    }

    void take(ChatWhisper const& whisper) { session_.whispers.on_whisper(whisper); }
    void take(ChatWhisperEcho const& echo) { session_.whispers.on_echo(echo.whisper); }
    void take(ClubInviteAction const& invitation) { session_.clubs.on_invitation(invitation); }
    void take(ClubSearch const& results) { session_.clubs.on_search_results(results); }
    void take(ClubSummaries const& list) { session_.clubs.on_own_clubs(list); }
    void take(ClubInfo const& info) { session_.clubs.on_details(info); }
    // The page itself isn't used, because `take_in` has already offered the record to `people`.
    void take(FriendsPage const&) { link_.report(session_.people.friends_snapshot()); }
    void take(FriendToonPage const&) { link_.report(session_.people.friends_snapshot()); }
    void take(ConferenceDescriptions const& page) { link_.report(ConferenceDirectory{page.entries, page.is_last}); }
    // The record and the event share a name; the qualified one is the record.
    void take(sc2::ConferenceMemberCounts const& page)
    {
        link_.report(ConferenceMemberCounts{page.entries, page.is_last});
    }
    // Kinds without a handler report nothing here and end as `NoChange`.
    void take(auto const&) {}

    SessionState& session_;
    Link& link_;
};

/// Replaces the record's `first` event if that is `NoChange`, otherwise adds an event.
void report_friends_if_changed(SessionState& session, Sc2ChatEvent& first)
{
    // An empty friends list isn't reported from here, only one that a page brought.
    if (!session.people.take_friends_change() || session.people.friends().empty())
        return;
    auto snapshot = session.people.friends_snapshot();
    // A change that doesn't show in the list causes no event.
    if (snapshot == session.last_friends_snapshot)
        return;
    session.last_friends_snapshot = snapshot;
    if (std::holds_alternative<NoChange>(first))
        first = std::move(snapshot);
    else
        session.link.report(std::move(snapshot));
}

CoreResult<> take_in(SessionState& session, InboundNativeRecord const& inbound)
{
    session.last_record_at = session.link.clock.now();
    session.probe.note_route(route_of(inbound));
    TRY(prepare_for(session, inbound.record));
    // Counted after `prepare_for`, which may report overdue rosters. Those events must not be
    // mistaken for this record's first one.
    auto const reported_before = session.link.events.size();
    session.people.offer_record(inbound.record);
    TRY(dispatch(session, inbound));

    // The element exists because a successful `dispatch` leaves at least one event.
    auto& first = session.link.events[reported_before];
    // A failed join ends the work here, without a roster refresh or profile reads.
    if (std::holds_alternative<JoinFailed>(first))
        return {};
    // Remembers a list that a handler has just reported, so that the next step doesn't repeat it.
    if (auto const* snapshot = std::get_if<FriendsSnapshot>(&first))
        session.last_friends_snapshot = *snapshot;

    // Report a new friend before the whisper through which the friend was found.
    report_friends_if_changed(session, first);
    TRY(session.whispers.complete(inbound.record));
    TRY(refresh_appearances(session, inbound.record));
    // Completing whispers and refreshing may have changed friends again. A list equal to the last
    // one isn't repeated.
    report_friends_if_changed(session, first);
    return {};
}

} // namespace

InboundRoute route_of(InboundNativeRecord const& inbound)
{
    return {inbound.header.service_slot, inbound.header.command_id};
}

CoreResult<> dispatch(SessionState& session, InboundNativeRecord const& inbound)
{
    auto const reported_before = session.link.events.size();
    TRY(std::visit(Dispatch(session), inbound.record));
    // Guarantees an event for every record that was handled without an error.
    if (session.link.events.size() == reported_before)
        session.link.report(NoChange{route_of(inbound)});
    return {};
}

CoreResult<> prepare_for(SessionState& session, NativeRecord const& record)
{
    // Records that may change appearances can join those already waiting. Any other record, such
    // as a chat line, needs current rosters first, because its events may refer to members.
    if (session.records_put_off == 0 || may_change_appearances(record))
        return {};
    return bring_rosters_up_to_date(session);
}

CoreResult<> refresh_appearances(SessionState& session, NativeRecord const& record)
{
    if (may_change_appearances(record)) {
        if (can_put_off(session, record))
            ++session.records_put_off;
        else
            TRY(bring_rosters_up_to_date(session));
    }
    // Due profile reads go out even if the rosters were put off.
    return session.people.send_due_profile_reads();
}

CoreResult<> take_in_next_record(SessionState& session)
{
    auto& client = session.link.client;
    // With nothing put off, waiting for the usual time delays no roster.
    if (session.records_put_off == 0)
        return take_in(session, TRY(client.read_record()));

    // The buffered bytes may be an incomplete record, or one that the connection skips, so don't wait for more.
    auto const usual_wait = client.read_timeout();
    client.set_read_timeout(0s);
    auto inbound = client.read_record();
    // Restored before the result is examined, so that no error leaves the connection with a zero
    // timeout.
    client.set_read_timeout(usual_wait);
    // Only a timeout is absorbed; `TRY` passes other errors on.
    if (inbound || !inbound.error().is_timeout())
        return take_in(session, TRY(std::move(inbound)));

    // No record arrived, so the event has an empty route.
    session.link.report(NoChange{});
    // Also resets the counter, so the next call waits normally again.
    TRY(bring_rosters_up_to_date(session));
    return session.people.send_due_profile_reads();
}

} // namespace sc2::chat
