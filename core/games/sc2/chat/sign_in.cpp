/*
 * Brings a connection from the character choice to a seat in a channel. One loop reads a record,
 * applies it to the session state and then checks which requests have become due, so flags set by
 * earlier records, not a fixed order of arrival, decide what is sent next. The directory is
 * requested once a character is selected, and the join waits for the directory and, for a public
 * channel, also for the channel catalog. A refused join leads back to the same step with General
 * as the target. Events gather along the way and are handed over with the session once the loop
 * ends.
 */
#include "core/games/sc2/chat/catalogs.h"
#include "core/games/sc2/chat/depot.h"
#include "core/games/sc2/chat/diagnostics.h"
#include "core/games/sc2/chat/inbound.h"
#include "core/games/sc2/chat/session.h"
#include "core/games/sc2/native/requests.h"

#include <algorithm>
#include <list>

namespace sc2::chat {
namespace {

/// Excludes downloads. Needed because the service might keep sending records but never the expected ones.
constexpr auto time_limit = 60s;

// Both catalogs arrive as the same record type, so `handle` tells them apart by the token sent
// with the request. A page with another token goes on to `dispatch`.
constexpr std::uint32_t error_catalog_token = 1;
constexpr std::uint32_t channel_catalog_token = 2;

/// Identifies events that replace an earlier one: the friends list, and the roster of each channel.
std::optional<int> list_in(Sc2ChatEvent const& event)
{
    // Shares the keys of `latest_lists_` with the channel slots, so it must be a number that no
    // slot uses.
    constexpr int friends_list = -1;
    if (auto const* roster = std::get_if<ChannelRoster>(&event); roster && roster->channel_slot != party_slot)
        return roster->channel_slot;
    // The party's roster also ends up here and gets no key, so earlier versions of it are kept.
    return std::holds_alternative<FriendsSnapshot>(event) ? std::optional(friends_list) : std::nullopt;
}

/// Takes an authenticated connection into its first channel: selects the character, requests the directory, joins, and
/// waits for the roster. If even General refuses the user, the sign-in still succeeds, because friends, whispers and
/// groups need no channel. All other records are handled as in a running session.
class SignIn {
public:
    // The time limit runs from construction, not from `run`. `deadline_` reads the clock through
    // `link_`, so `link_` must stay declared before it.
    SignIn(SessionState& session, ServiceProfile const& profile, ConversationKey first)
        : session_(session), link_(session.link), profile_(profile), requested_(std::move(first)),
          deadline_(link_.clock.now() + time_limit)
    {}

    /// Returns the events of the sign-in.
    CoreResult<std::vector<Sc2ChatEvent>> run()
    {
        TRY(ask_for_catalog(error_catalog_token, "ERRS"));
        TRY(ask_for_catalog(channel_catalog_token, "CONF"));
        // A record is applied before the checks for due requests, so a request goes out in the
        // same round as the record that meets its last condition.
        while (!is_seated()) {
            auto const inbound = TRY(read_record());
            TRY(take_in(inbound));
            TRY(ask_for_directory_when_due());
            TRY(join_when_due());
            for (auto& event : std::exchange(link_.events, {}))
                keep(std::move(event));
        }
        // The join waits for the counts and the channel list but not for the character, so the
        // loop can also end without a toon list having arrived.
        if (!toon_select_sent_)
            return fail(CoreError::Native, "selected SC2 toon omitted its realm");
        // Moves the events out of `kept_`, so `run` can be used only once per object.
        return std::vector(std::move_iterator(kept_.begin()), std::move_iterator(kept_.end()));
    }

private:
    bool is_seated() const
    {
        // A seat needs both the join answer and the complete roster. `joined_index_` is set only
        // after the channel was entered, which is why the result of `find` is used directly.
        return turned_away_ || (joined_index_ && session_.channels.find(*joined_index_)->roster_complete);
    }

    /// The joined channel's roster is never a party's, even if members have a party status.
    bool is_of_a_party(ChatMembership const& members) const
    {
        // While `joined_index_` is empty it differs from every index, so `concerns` alone decides
        // until the join has succeeded.
        return members.channel_index != joined_index_ && session_.party.concerns(members);
    }

    // Waits for the shorter of the client's own timeout and the time left. With a usual wait of 30
    // s and 10 s left, the read waits 10 s and its timeout ends the sign-in as out of time. With
    // 50 s left it waits 30 s, and a timeout is returned as the client's own error.
    CoreResult<InboundNativeRecord> read_record()
    {
        auto const left = deadline_ - link_.clock.now();
        if (left <= 0s)
            return out_of_time();
        auto const usual_wait = link_.client.read_timeout();
        link_.client.set_read_timeout(std::min(usual_wait, left));
        auto inbound = link_.client.read_record();
        // Restored before the result is examined, because the client stays in use after the
        // sign-in and must not keep the shortened wait.
        link_.client.set_read_timeout(usual_wait);
        if (!inbound && inbound.error().is_timeout() && left <= usual_wait)
            return out_of_time();
        return inbound;
    }

    static tl::unexpected<CoreError> out_of_time()
    {
        return fail(CoreError::Server, "Battle.net did not finish the chat sign-in within {} seconds",
                    time_limit.count());
    }

    CoreResult<> take_in(InboundNativeRecord const& inbound)
    {
        TRY(prepare_for(session_, inbound.record));
        session_.people.offer_record(inbound.record);
        TRY(handle(inbound));
        TRY(session_.whispers.complete(inbound.record));
        TRY(refresh_appearances(session_, inbound.record));
        // A change that leaves `friends` empty reports no snapshot from here.
        if (session_.people.take_friends_change() && !session_.people.friends().empty())
            link_.report(session_.people.friends_snapshot());
        return {};
    }

    /// The events are returned at the end of the sign-in, so only the latest version of a list is kept.
    void keep(Sc2ChatEvent event)
    {
        // Must be determined before the event is moved from.
        auto const list = list_in(event);
        kept_.push_back(std::move(event));
        if (!list)
            return;
        // For a known list, the stored iterator is swapped for the new one and the old event is
        // erased. The events friends A, whisper, friends B thus become whisper, friends B: the
        // latest version stands where it arrived, not where the first one was.
        auto const [latest, is_first] = latest_lists_.try_emplace(*list, std::prev(kept_.end()));
        if (!is_first)
            kept_.erase(std::exchange(latest->second, std::prev(kept_.end())));
    }

    CoreResult<> handle(InboundNativeRecord const& inbound)
    {
        auto const& record = inbound.record;
        if (auto const* page = std::get_if<CacheStreamItems>(&record)) {
            if (page->token == error_catalog_token)
                return take_error_catalog(*page);
            if (page->token == channel_catalog_token)
                return take_channel_catalog(*page);
        }
        // Only the first list selects a character. Later ones fall through to `dispatch`.
        if (auto const* list = std::get_if<ToonList>(&record); list && !toon_select_sent_)
            return select_toon(*list);
        if (auto const* selected = std::get_if<ToonSelected>(&record))
            return take_selected_toon(*selected);
        if (auto const* join = std::get_if<ChatJoin>(&record))
            return take_join_answer(*join, inbound);
        if (auto const* members = std::get_if<ChatMembership>(&record); members && !is_of_a_party(*members))
            return take_members_quietly(*members);

        // The flag is only ever raised, so a later record that isn't the last can't take it back.
        // The record itself still goes to `dispatch`.
        if (auto const* counts = std::get_if<sc2::ConferenceMemberCounts>(&record))
            member_counts_complete_ |= counts->is_last;
        channel_list_seen_ |= std::holds_alternative<ChannelList>(record);
        return dispatch(session_, inbound);
    }

    // The catalogs

    CoreResult<> ask_for_catalog(std::uint32_t token, std::string_view item)
    {
        return link_.send(native::encode_cache_stream_request(link_.protocol(), token, "BNET", item, locale));
    }

    CoreResult<std::string> download(CacheStreamItems const& page, std::string_view label)
    {
        auto const start = link_.clock.now();
        auto content = fetch_depot_content(profile_, page.items, label);
        // Runs before the content is checked for failure, so a failed download moves the deadline
        // too. A download of 5 minutes moves it by 5 minutes, which leaves the time for records
        // unchanged.
        deadline_ += link_.clock.now() - start;
        return std::string(as_text(TRY(std::move(content))));
    }

    /// A missing catalog isn't an error: error codes are then shown by their symbolic names.
    CoreResult<> take_error_catalog(CacheStreamItems const& page)
    {
        // A failed download and an unreadable catalog both reach the branch below, which leaves
        // the previous texts in place.
        auto texts = download(page, "error").and_then(read_error_catalog);
        if (!texts) {
            chat_trace("could not load Battle.net error catalog: " + texts.error().to_string());
            return {};
        }
        chat_trace(fmt::format("Battle.net error catalog entries={}", texts->size()));
        ErrorCatalog::replace(*std::move(texts));
        return {};
    }

    CoreResult<> take_channel_catalog(CacheStreamItems const& page)
    {
        // A failure ends the sign-in here, unlike with the error catalog, because public joins
        // wait for `general_`.
        auto catalog = TRY(download(page, "public-channel").and_then(read_public_channel_catalog));
        general_ = ConversationKey::Public{TRY(general_channel_id(catalog))};

        if (auto const* wanted = requested_.get_if<ConversationKey::Public>()) {
            // The default id means General under whatever id the catalog gives it: if the catalog
            // names 1030 as General, a request for the default 1028 becomes 1030 even if 1028 is
            // listed too. An unlisted id is replaced without a `JoinFailed` event.
            bool const is_listed = std::ranges::count(catalog.entries, wanted->id, &PublicChannelEntry::id) > 0;
            if (wanted->id == default_public_channel || !is_listed)
                requested_ = *general_;
        }
        chat_trace(fmt::format("Battle.net public-channel catalog entries={} General={}", catalog.entries.size(),
                               general_->id));
        link_.report(std::move(catalog));
        return {};
    }

    // The character

    CoreResult<> select_toon(ToonList const& list)
    {
        // `front` below needs at least one entry. If there are several characters, the first is
        // taken.
        if (list.displays.empty())
            return fail(CoreError::Native, "the account has no selectable SC2 toon");
        toon_select_sent_ = true;
        auto const& [name, realm] = list.displays.front();
        return link_.send(native::encode_toon_select(link_.protocol(), name, realm));
    }

    CoreResult<> take_selected_toon(ToonSelected const& selected)
    {
        toon_selected_ = true;
        session_.clubs.set_own_toon(selected.handle);
        return {};
    }

    CoreResult<> ask_for_directory_when_due()
    {
        // The order of the conditions matters: `exchange` runs only once the character is
        // selected. If it came first, an early call would mark the directory as requested and it
        // would never be sent.
        if (!toon_select_sent_ || !toon_selected_ || std::exchange(directory_requested_, true))
            return {};
        auto const& protocol = link_.protocol();
        TRY(link_.send(native::encode_statistics_subscribe(protocol, true)));
        TRY(link_.send(native::encode_conference_descriptions_request(protocol)));
        TRY(link_.send(native::encode_conference_member_counts_request(protocol)));
        return link_.send(native::encode_channel_list_request(protocol));
    }

    // The first channel

    CoreResult<> join_when_due()
    {
        auto const* public_channel = requested_.get_if<ConversationKey::Public>();
        // A set token means that a join is pending or has succeeded, so no second one is sent. A
        // private channel or a club can be joined before the catalog arrives, but a public channel
        // needs `general_`, since the catalog may still change the id.
        if (join_token_ || !member_counts_complete_ || !channel_list_seen_ || (public_channel && !general_))
            return {};
        if (requested_.is<ConversationKey::Party>())
            return fail(CoreError::Native, "party channels cannot be restored directly");
        if (public_channel)
            chat_trace(fmt::format("joining public channel id={} locale={}", public_channel->id, locale));
        return send_join();
    }

    CoreResult<> send_join()
    {
        auto const token = link_.random_word();
        auto request = encode_join(requested_, token);
        // A remembered channel name that can't be encoded must not make every sign-in fail.
        if (!request && requested_.is<ConversationKey::Private>())
            return fall_back_to_general({});
        // Set only after the fallback check, because a channel given up without sending must not
        // leave a pending join behind.
        join_token_ = token;
        return link_.send(std::move(request));
    }

    // Reports the refused channel, then tries General. `refusal` is empty if the request was never
    // sent. If strategy is refused and then General too, the second call sets `turned_away_`,
    // which ends the loop after two joins.
    CoreResult<> fall_back_to_general(std::optional<std::uint16_t> refusal)
    {
        link_.report(JoinFailed{requested_, refusal});
        turned_away_ = general_ && requested_ == *general_;
        if (turned_away_)
            return {};
        join_token_.reset();
        // Without a catalog the default id is only a placeholder: `join_when_due` holds the join
        // back until `take_channel_catalog` has put in the real General.
        requested_ = general_.value_or(ConversationKey::Public{default_public_channel});
        return join_when_due();
    }

    CoreResult<> take_join_answer(ChatJoin const& answer, InboundNativeRecord const& inbound)
    {
        trace_join_answer(answer);
        // A token in the answer must match exactly. Only an answer without one is judged by its
        // channel, and without a pending join no answer is ours.
        bool const is_ours =
            join_token_ && (answer.token ? answer.token == join_token_ : could_answer(answer, requested_));
        if (!is_ours) {
            if (session_.party.concerns(answer))
                return dispatch(session_, inbound);
            link_.report(NoChange{route_of(inbound)});
            return {};
        }
        if (!answer.success)
            return fall_back_to_general(answer.reason);

        TRY(check_public_join(requested_, answer));
        auto const seat = TRY(chat_join_outcome(answer));
        session_.channels.enter(requested_, seat, answer.channel_shard_index);
        session_.party.release(seat.channel_index);
        // Set last, because `is_seated` and `is_of_a_party` rely on the channel being entered
        // under this index.
        joined_index_ = seat.channel_index;
        return {};
    }

    /// Applies the changes without events for joins and leaves, because the roster is reported at the end.
    CoreResult<> take_members_quietly(ChatMembership const& membership)
    {
        // The slot comes from the record, not from `joined_index_`, so members of a channel that
        // isn't the joined one are applied too.
        auto const index = membership.channel_index;
        auto& slot = session_.channels.slots()[index];
        apply_membership_changes(slot, membership, index);
        slot.roster_owed = true;
        return {};
    }

    void trace_join_answer(ChatJoin const& answer) const
    {
        chat_trace(fmt::format(
            "join response requested={} success={} type={} returned_name_id={} shard={} channel_index={} token={}",
            debug_fmt(requested_), answer.success, optional_text(answer.channel_type),
            optional_text(answer.channel_name_id), optional_text(answer.channel_shard_index),
            optional_text(answer.channel_index), optional_text(answer.token)));
    }

    SessionState& session_;
    Link& link_;
    ServiceProfile const& profile_;
    // The channel to join next or already asked for. The catalog and a refusal can both replace
    // it.
    ConversationKey requested_;
    Instant deadline_;
    // A list, because `latest_lists_` holds iterators that must survive the erasure of other
    // events.
    std::list<Sc2ChatEvent> kept_;
    std::map<int, std::list<Sc2ChatEvent>::iterator> latest_lists_;

    // This flag and the four below go from false to true and never back.
    bool toon_select_sent_ = false;
    bool toon_selected_ = false;
    bool directory_requested_ = false;
    bool member_counts_complete_ = false;
    bool channel_list_seen_ = false;
    /// Known once the catalog is loaded.
    std::optional<ConversationKey::Public> general_;
    // Ends the sign-in without a channel, because General itself refused.
    bool turned_away_ = false;
    /// The token of the pending join.
    std::optional<std::uint32_t> join_token_;
    std::optional<std::uint8_t> joined_index_;
};

/// A missing table isn't an error, because chat works without portraits.
PortraitTable portrait_table_in(Path const& resources)
{
    auto table = load_portrait_table(resources);
    if (!table)
        chat_trace("could not load the portrait table: " + table.error().text);
    return std::move(table).value_or(PortraitTable{});
}

} // namespace

// Despite the name, `first` may also be a private channel or a club. A party makes the sign-in
// fail.
CoreResult<ChatSignIn> join_public_channel(NativeClient client, ConversationKey first, Surroundings const& surroundings)
{
    // Lives on the heap, so the state stays at one address while `SignIn` refers to it and when
    // ownership passes to the session. If the sign-in fails, it is destroyed together with the
    // client.
    auto state = std::make_unique<SessionState>(
        Link{std::move(client), surroundings.clock, surroundings.random, surroundings.environment},
        portrait_table_in(surroundings.resources));
    auto events = TRY(SignIn(*state, surroundings.profile, std::move(first)).run());
    state->probe.start();
    return ChatSignIn{Sc2ChatSession(std::move(state)), std::move(events)};
}

} // namespace sc2::chat
