/*
 * Builds a populated StarCraft II chat by changing the view directly, without waiting for a worker
 * or a tick. The constructor marks the client as signed in, `join` opens a conversation and fills
 * its roster, and `hear` applies one chat event. Sample people come from `member_at`, which
 * derives a person from a position alone, so screenshots and benchmarks see the same crowd on each
 * run.
 */
#include "app/testing/staged_chat.h"

#include "app/products/sc2/actions/chat_events.h"
#include "app/products/sc2/actions/conversations.h"
#include "app/products/sc2/actions/roster.h"
#include "app/testing/scripted_client.h"
#include "ui/foundation/text_input_actions.h"

namespace app {
namespace {

using namespace sc2::chat;
using enum sc2::PresenceKind;

constexpr std::uint8_t general_slot = 0;
// Ties the `ClubDetails` event to the conversation key in `stage_sample_chat`, so both must use
// this id.
constexpr std::uint32_t crew_id = 77;

/// The first members of every `crowd`, by position.
enum Regular : std::size_t { Marrow, Ilka, Halloway, Sable, Wren, Juno, Pim, Quillfeather, Tobin, Otterby, Korrin };

struct Person {
    char const* name;
    sc2::PresenceKind presence = Available;
    char const* clan = nullptr;
};

// In the order of `Regular`, whose values index this table. A new person needs an entry at the
// same place in both.
constexpr Person regulars[] = {
    {"Marrow", Available, "OWLS"},
    {"Ilka Dun", InGame, "OWLS"},
    {"Halloway", Away, "OWLS"},
    {"Sable"},
    {"Wren", Busy},
    {"Juno Vale"},
    {"Pim", Away},
    {"Quillfeather"},
    {"Tobin", Available, "FERN"},
    {"Otterby", InGame},
    {"Korrin", Away},
};

// Eleven heads and eleven tails give 121 different names, after which `member_at` starts over.
constexpr std::string_view name_heads[] = {"Ash",  "Bram", "Cinder", "Dusk", "Elder", "Fen",
                                           "Gale", "Holt", "Iron",   "Moss", "Rook"};
constexpr std::string_view name_tails[] = {"gate", "wick",  "fall",  "mere",  "thorn", "ling",
                                           "ward", "stone", "brook", "light", "by"};
constexpr sc2::PresenceKind strangers_presences[] = {Available, Available, InGame, Available, Away, Available, Busy};

struct Saying {
    Regular speaker;
    char const* text;
};

// Covers a line long enough to wrap, a web address, and Greek and Cyrillic text.
constexpr Saying first_lines[] = {
    {Sable, "anyone up for a relaxed 3v3? I can host until midnight"},
    {Ilka, "yes! give me five minutes, the kettle is on"},
    {Quillfeather, "evening all. new patch notes are out, they finally fixed the ladder timer"},
    {Tobin, "link? I only see the old ones"},
    {Quillfeather, "https://example.org/notes/58 - the second half is the good part"},
    {Korrin, "καλησπέρα! is there room for one more?"},
    {Sable,
     "always. You take the left lane, I will watch the ramp and whoever loses a base first buys the next round of "
     "tea; those are the rules and they have never once been followed"},
    {Otterby, "Привет! я тоже с вами, если можно"},
};

constexpr Saying last_lines[] = {
    {Ilka, "kettle done, inviting now"},
    {Juno, "good luck! I am casting the cup final at ten, come and watch when you are done"},
    {Tobin, "if we lose"},
    {Juno, "of course. that is what I said"},
    {Sable, "lobby is up: lobbyLink(4821,Relaxed 3v3); password is the usual"},
    {Wren, "on call until half past, keep a seat warm?"},
    {Marrow, "done"},
};

// The head changes with each position and the tail with every eleventh. Position 40 is head 7 and
// tail 3, "Holtmere", with handle 41 and thus presence id 1041. Position 132 gives "Ashwick"
// again, like position 11, but with another handle.
MemberEntry member_at(std::size_t position)
{
    auto const handle = static_cast<std::uint32_t>(position + 1);
    auto member =
        sample_member(handle, std::string(name_heads[position % std::size(name_heads)])
                                  .append(name_tails[position / std::size(name_heads) % std::size(name_tails)]));
    member.presence = strangers_presences[position % std::size(strangers_presences)];
    member.presence_detail =
        PortraitRef{static_cast<std::uint16_t>(position * 5 % 17), static_cast<std::uint16_t>(position * 7 % 36)};
    // A regular replaces the generated name, person and presence, but keeps the handle and
    // portrait of the position. The person must change along with the name, since `sample_member`
    // derived it from the generated one.
    if (position < std::size(regulars)) {
        auto const [name, presence, clan] = regulars[position];
        member.display_name = name;
        member.person = person_called(std::string(name));
        member.presence = presence;
        if (clan)
            member.clan_tag = clan;
    }
    return member;
}

// Takes the friend's target from the same `member_at` as the roster, so that a friend and the
// channel member are one person.
FriendsSnapshot friends_among(std::initializer_list<Regular> people)
{
    FriendsSnapshot list;
    for (auto const position : people) {
        auto const member = member_at(position);
        list.friends.push_back({.name = *member.display_name,
                                .portrait = member.presence_detail,
                                .presence = member.presence,
                                .target = *member.person});
    }
    return list;
}

} // namespace

// `surroundings` runs before `client_` is constructed. It relies on `clock_` and `workers_`, which
// must therefore stay declared ahead of `client_`.
StagedChat::StagedChat(Environment::Variables variables) : client_(surroundings(std::move(variables)))
{
    ui::text_input::default_key_bindings();
    view().account.name = view().sc2_session().account.name = "Marrow#2187";
    view().sc2_session().status = {.stage = ConnectionStage::Done};
    view().games.entered = true;
    view().games.mode = GamesScreenMode::Idle{};
}

void StagedChat::show(ProductKind product)
{
    // Comes first, because `active_session()` below has to mean the new game.
    view().active_product = product;
    view().active_session().account = view().account;
    view().active_session().status = {.stage = ConnectionStage::Done};
}

void StagedChat::join(ConversationKey key, std::uint8_t slot, std::vector<Member> members)
{
    // A party gets no `open_conversation` call; its tab is left to the events below.
    if (!key.is<ConversationKey::Party>())
        open_conversation(view(), key);
    // `at` throws for an empty list, so a conversation needs at least the user. The handle is read
    // before the next line moves the members.
    hear(ChannelJoined{.key = key, .shard = 1, .local_member = members.at(0).member_handle, .channel_slot = slot});
    hear(RosterUpdate{std::move(members), true, slot});
    // A roster is applied when it is due, not with its event. Passing a time one second ahead
    // makes it due now, without moving the clock.
    apply_due_rosters(view(), clock_.now() + 1s);
}

void StagedChat::hear(sc2::Sc2ChatEvent event)
{
    apply_chat_event(view(), std::move(event));
}

// Friends and club details go in before the joins, so they are known when the rosters arrive. Each
// `join` opens its own tab, so General is selected again before the lines are added.
void StagedChat::stage_sample_chat()
{
    auto const say = [this](std::span<Saying const> sayings) {
        for (auto const& [speaker, text] : sayings)
            hear(Message{text, member_at(speaker), general_slot});
    };
    hear(friends_among({Juno, Pim, Sable, Wren}));
    hear(ClubDetails{.club_id = crew_id, .name = "Late Night Crew", .from_membership_list = true});
    join(ConversationKey{}, general_slot, crowd(128));
    join(ConversationKey::Club{crew_id}, 1, crowd(9));
    join(ConversationKey::Private{"Trade & Barter"}, 2, crowd(20));
    join(ConversationKey::Private{"Cup final"}, 3, crowd(14));
    select_tab(view(), 0);

    say(first_lines);
    // The casts give the list a single element type, which an enumerator mixed with plain integers
    // would not have.
    for (std::size_t const position : {std::size_t{Juno}, std::size_t{40}, std::size_t{52}, std::size_t{67}})
        hear(MemberJoined{member_at(position), general_slot});
    hear(MemberLeft{.member = member_at(130), .channel_slot = general_slot});
    say(last_lines);
    // Goes to the crew's tab on slot 1 while General is selected.
    hear(Message{"who has the replay?", member_at(Ilka), 1});
}

// A smaller crowd is the start of a larger one: the 9 people of the crew are also the first 9 in
// General, with the same handles.
std::vector<MemberEntry> StagedChat::crowd(std::size_t count)
{
    std::vector<MemberEntry> members;
    for (std::size_t position = 0; position < count; ++position)
        members.push_back(member_at(position));
    return members;
}

Surroundings StagedChat::surroundings(Environment::Variables variables)
{
    // The callback captures `this`, so a `StagedChat` must stay at its address while the client
    // can start sessions.
    return {.clock = clock_,
            .environment = Environment(std::move(variables)),
            .start_session = [this](ProductKind product, Recorders) { return workers_[index_of(product)].start(); }};
}

} // namespace app
