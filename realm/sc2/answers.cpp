/*
 * Turns each client request into records told to the visitor and into changes on the stage.
 * `answer` builds an `Answers` object for one request and lets `std::visit` choose the overload
 * for its type. The object holds only references, so whatever must last between requests lives in
 * the visitor, its person, the stage or the depot. Channel and party requests name a room by the
 * visitor's own channel index, which has to be resolved before the stage is touched. The checks
 * for joining sit in `refusal_of`, and the stage seats a visitor only after they pass.
 */
#include "realm/sc2/answers.h"

#include "core/games/sc2/chat/joins.h"
#include "realm/sc2/directory.h"
#include "realm/sc2/portrayal.h"
#include "system/unicode.h"

#include <algorithm>

namespace realm {
namespace {

using namespace sc2;

// Sent as the size limit of every channel, and also as the member count of a channel that is
// marked full.
constexpr std::uint16_t shard_capacity = 200;
constexpr std::size_t most_friends_in_a_page = 64;

/// Answers each type of request with an overload of its own.
class Answers {
public:
    Answers(Visitor& visitor, Stage& stage, Depot const& depot)
        : visitor_(visitor), user_(visitor.person()), stage_(stage), depot_(depot)
    {}

    // Signing in

    void operator()(request::Catalog const& catalog)
    {
        auto items = depot_.announce(catalog.item);
        // Counted before the move below, which would leave `items` empty and the total at 0. An
        // unknown catalog still gets an answer, with no items and the request's token.
        auto const count = static_cast<std::uint16_t>(items.size());
        visitor_.tell(CacheStreamItems{.items = std::move(items), .total_items = count, .token = catalog.token});
    }

    void operator()(request::SelectToon const& selection)
    {
        auto const own = user_.toon_name();
        // The selected name must be the one that `offer_character` sent. On a mismatch the client
        // gets only the error, and none of the records that complete the sign-in.
        if (selection.name != own.name)
            return acknowledge(request_route::toon_select, error_code::not_exists);
        visitor_.tell(ToonSelected{own.name, own.realm, user_.toon()});
        visitor_.tell(StartupSummary{StartupSummary::toon_welcome});
        visitor_.tell(presence_fields());
        list_friends();
        list_blocked_accounts();
    }

    void operator()(request::Directory)
    {
        ConferenceDescriptions page{.is_last = true};
        // `sort_order` is read before the entry is added, so the first channel gets 0 and the
        // order is that of the table. `channel_name_id` repeats the channel's id because the
        // depot's channel catalog lists the names under those ids.
        for (auto const& channel : public_channels())
            page.entries.push_back({.conference_id = channel.id,
                                    .locale = bsn::fourcc("enUS"),
                                    .channel_name_id = channel.id,
                                    .shard = only_shard,
                                    .sort_order = static_cast<std::uint16_t>(page.entries.size()),
                                    .max_members = shard_capacity});
        visitor_.tell(page);
    }

    void operator()(request::MemberCounts)
    {
        ConferenceMemberCounts page{.is_last = true};
        for (auto const& channel : public_channels()) {
            // A full channel reports 200 members regardless of who is in its room, so that the
            // count agrees with the flag. Other channels report the people actually present.
            auto const members = channel.is_full ? shard_capacity : head_count(ConversationKey::Public{channel.id});
            page.entries.push_back({channel.id, members, channel.is_full});
        }
        visitor_.tell(page);
    }

    void operator()(request::ChannelList) { visitor_.tell(ChannelList{}); }

    // Channels and the party

    void operator()(request::Join const& join)
    {
        // Both outcomes carry the request's token: a refusal sends it back in the `ChatJoin`, and
        // a permitted join hands it to `seat`.
        if (auto const reason = refusal_of(join.key))
            visitor_.tell(
                ChatJoin{.channel_type = chat::channel_type_of(join.key), .reason = reason, .token = join.token});
        else
            stage_.seat(visitor_, stage_.channel(join.key), join.token);
    }

    void operator()(request::Leave const& leave)
    {
        // An index without a room is ignored here, whereas `Say` answers it with an error.
        if (auto* room = visitor_.room_at(leave.channel_index))
            stage_.leave(user_, *room);
    }

    void operator()(request::Say const& line)
    {
        if (auto const* room = visitor_.room_at(line.channel_index))
            stage_.say(user_, *room, line.body);
        else
            acknowledge(request_route::chat_message, error_code::not_exists);
    }

    void operator()(request::AnswerPartyInvitation const& answer)
    {
        auto* party = party_at(answer.channel_index);
        if (!party)
            return;
        // An invited user already holds a place in the party's room, so declining means leaving
        // it.
        if (!answer.accept)
            return stage_.leave(user_, *party);

        // Accepting a second party ends membership of the first, which keeps the user in one
        // joined party at a time. The accepted party is passed along so that it is spared.
        leave_joined_parties_but(*party);
        stage_.confirm_seat(visitor_, *party, std::nullopt);
    }

    void operator()(request::PublishPartyStatus const& status)
    {
        auto* party = party_at(status.channel_index);
        // The handle must be the user's own in this party, so a client can't change another
        // member's status. `at` relies on the user being a member of any room found through the
        // visitor's index.
        if (party && party->members.at(user_.id).handle == status.member_handle)
            stage_.set_party_status(user_, *party, PartyMemberStatus::Online);
    }

    // People

    void operator()(request::Whisper const& whisper)
    {
        auto const* addressee = stage_.find(whisper.presence_id);
        // An unknown id and a whisper that the stage couldn't deliver get the same answer, so the
        // client can't tell them apart.
        if (!addressee || !stage_.whisper(user_, *addressee, whisper.body))
            acknowledge(request_route::chat_whisper, error_code::target_offline);
    }

    void operator()(request::ToonsOfFriend const& asked)
    {
        // An account that isn't an account friend produces an empty page, still marked complete,
        // and no error.
        FriendToonPage page{.complete = true};
        for (auto const& person : stage_.people()) {
            if (person.account_id == asked.account_id && person.relation == Relation::AccountFriend)
                page.entries.push_back(
                    {person.account_id, person.toon().program_id, person.profile(), person.toon_name()});
        }
        visitor_.tell(page);
    }

    void operator()(request::ResolveName const& asked)
    {
        // The whole toon name is compared, through the projection. Either way the reply repeats
        // the asked name, with a handle or with an error.
        auto const found = std::ranges::find(stage_.people(), asked.name, &Person::toon_name);
        if (found == stage_.people().end())
            visitor_.tell(ToonNameResolved{asked.name, error_code::not_exists});
        else
            visitor_.tell(ToonNameResolved{.name = asked.name, .handle = found->toon()});
    }

    void operator()(request::WatchPresence const& asked)
    {
        for (auto const& toon : asked.toons) {
            // The lookup uses only the low 32 bits of the id, so the full handle is compared
            // afterwards. This rejects handles that merely share those bits. Handles that match
            // nobody are skipped without an answer.
            if (auto const* person = stage_.find(static_cast<std::uint32_t>(toon.id)); person && person->toon() == toon)
                visitor_.watch(*person);
        }
    }

    void operator()(request::ReadProfile const& read)
    {
        // Each step goes out as a response of its own under the same request id, by which the
        // client can tie them together.
        auto const tell = [&](auto step) { visitor_.tell(ProfileReadResponse{read.request_id, {std::move(step)}}); };
        auto const* person = stage_.find(static_cast<std::uint32_t>(read.address.id));
        if (!person || person->profile() != read.address)
            return tell(ProfileReadResult::Failure{error_code::not_exists});
        // The packet count announces the single block that follows. If it grows, as many blocks
        // must be sent.
        tell(ProfileReadResult::Start{.packet_count = 1});
        tell(ProfileReadResult::Block{profile_block_of(*person)});
    }

    // Clubs

    void operator()(request::OwnClubs) { visitor_.tell(ClubSummaries{summaries_of(user_.clubs)}); }
    void operator()(request::ClubInfo const& asked) { visitor_.tell(ClubInfo{summaries_of(asked.club_ids)}); }

    void operator()(request::SearchClubs const& search)
    {
        // Both sides are lowered, so " CLUB " finds "Macro Club" but not "Night Shift". A blank
        // search becomes an empty string, which is found in every name and returns all clubs.
        // Private clubs are listed too.
        auto const wanted = unicode::to_lower(unicode::trim(search.name));
        ClubSearch found;
        for (auto const& club : clubs()) {
            if (unicode::to_lower(club.name).find(wanted) != std::string::npos)
                found.club_ids.push_back(club.id);
        }
        visitor_.tell(found);
    }

    void operator()(request::AnswerClubInvitation const& answer)
    {
        // Erasing comes first, so either answer uses up the invitation, and a club without a
        // pending invitation can't be joined this way. A repeated answer has no effect.
        if (user_.club_invitations.erase(answer.club_id) > 0 && answer.accept)
            user_.clubs.insert(answer.club_id);
    }

    void operator()(request::Routine const& routine) { acknowledge(routine.route); }

private:
    // The default result of 0 is for requests that need no more than a confirmation; the other
    // callers pass an `error_code`.
    void acknowledge(Route route, std::uint16_t result = 0) { visitor_.tell(CommandResponse{route.command, result}); }

    void list_friends()
    {
        FriendsPage page{.complete = false};
        for (auto const& person : stage_.people()) {
            // A full page is sent when the next person is looked at, even if that person is no
            // friend. With 130 friends the pages hold 64, 64 and 2. If exactly 64 friends are
            // followed by a stranger, the last page is empty, but it still carries the `complete`
            // flag that ends the list.
            if (page.updates.size() == most_friends_in_a_page)
                visitor_.tell(std::exchange(page, {.complete = false}));
            if (person.is_friend())
                page.updates.push_back({FriendUpdateOperation::Add, friend_entry_of(person)});
        }
        page.complete = true;
        visitor_.tell(page);

        // Runs after the last page, so every friend has been listed before the first watch begins.
        // Friends who are offline aren't watched here.
        for (auto const& person : stage_.people()) {
            if (person.is_friend() && person.is_online())
                visitor_.watch(person);
        }
    }

    void list_blocked_accounts()
    {
        // Unlike friends, all blocked accounts go into a single page, which is sent even when it
        // is empty.
        AccountBlockPage page{.complete = true};
        for (auto const& person : stage_.people()) {
            if (person.relation == Relation::Blocked)
                page.entries.push_back({.account_id = person.account_id, .nickname = person.name});
        }
        visitor_.tell(page);
    }

    // Returns nothing if the join may go ahead. For example, channel 1033 gives `channel_full`, an
    // id missing from the table gives `no_channel`, and club 7002 gives `not_club_member` until
    // the user belongs to it.
    std::optional<std::uint16_t> refusal_of(ConversationKey const& key)
    {
        if (auto const* wanted = key.get_if<ConversationKey::Public>()) {
            auto const* channel = find_public_channel(wanted->id);
            if (!channel || channel->is_full)
                return channel ? error_code::channel_full : error_code::no_channel;
        }
        if (auto const* wanted = key.get_if<ConversationKey::Club>()) {
            auto const* club = find_club(wanted->id);
            if (!club || (club->is_private && !user_.clubs.contains(club->id)))
                return club ? error_code::not_club_member : error_code::no_club;
        }
        // Reached only once a public channel or club is known to exist, so unknown ids of these
        // kinds don't get to `stage_.channel`. It precedes the check for a free index, so a member
        // who has none left hears `already_member`.
        if (stage_.channel(key).holds(user_))
            return error_code::already_member;
        if (!visitor_.has_free_index())
            return error_code::too_many_channels;
        return std::nullopt;
    }

    // Null covers both an unused index and a room that isn't a party, so callers need one check.
    Room* party_at(std::uint8_t channel_index) const
    {
        auto* room = visitor_.room_at(channel_index);
        return room && room->is_party() ? room : nullptr;
    }

    /// Also keeps the parties to which the user is only invited.
    void leave_joined_parties_but(Room const& kept)
    {
        for (auto* room : stage_.rooms_of(user_)) {
            if (room != &kept && room->members.at(user_.id).party_status == PartyMemberStatus::Online)
                stage_.leave(user_, *room);
        }
    }

    std::uint16_t head_count(ConversationKey const& key)
    {
        return static_cast<std::uint16_t>(stage_.channel(key).members.size());
    }

    // Accepts both the user's own clubs and the ids in a request, and drops ids that aren't in the
    // table. `member_count` is the table's fixed figure, while `online` counts the people now in
    // the club's channel.
    std::vector<ClubSummary> summaries_of(auto const& club_ids)
    {
        std::vector<ClubSummary> summaries;
        for (auto const id : club_ids) {
            if (auto const* club = find_club(id))
                summaries.push_back({.club_id = id,
                                     .name = std::string(club->name),
                                     .kind = static_cast<std::uint8_t>(club->kind),
                                     .category = static_cast<std::uint8_t>(club->category),
                                     .is_private = club->is_private,
                                     .member_count = club->member_count,
                                     .online = head_count(ConversationKey::Club{id})});
        }
        return summaries;
    }

    Visitor& visitor_;
    Person& user_;
    Stage& stage_;
    Depot const& depot_;
};

} // namespace

void offer_character(Visitor& visitor)
{
    auto const toon = visitor.person().toon_name();
    visitor.tell(sc2::ToonList{{{toon.name, toon.realm}}});
}

// The object lives just for this call. Each type in `ChatRequest` needs an overload in `Answers`,
// or this doesn't compile.
void answer(ChatRequest const& request, Visitor& visitor, Stage& stage, Depot const& depot)
{
    std::visit(Answers(visitor, stage, depot), request);
}

} // namespace realm
