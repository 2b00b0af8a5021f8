/*
 * Turns what visitors do into delayed reactions of residents, and keeps residents busy while
 * somebody watches. The public calls just put closures on the agenda, whose thread runs them later
 * under the world's lock. Who reacts is therefore decided when the closure runs, by the moods and
 * channels of that moment. A separate chain of events reschedules itself for as long as a channel
 * has a visitor. The random choice of a resident goes through one function, which leaves out the
 * blocked ones.
 */
#include "realm/classic/life.h"

#include "realm/small_talk.h"

#include <algorithm>
#include <utility>

namespace realm {
namespace {

constexpr auto typing_time = 1200ms;
constexpr auto reading_time = 2500ms;
constexpr auto event_interval = 5s;
constexpr auto first_whisper_after = 25s;

} // namespace

// The agenda's thread is the last member, so it starts when all others exist and is stopped before
// they are destroyed.
ClassicLife::ClassicLife(ProductKind game, ClassicScene& scene, std::recursive_mutex& world)
    : game_(game), scene_(scene), agenda_thread_(agenda_, world)
{}

void ClassicLife::plan(Duration delay, std::function<void()> action)
{
    // Planning comes before waking, so that the thread finds the new action when it checks whether
    // the earliest time has changed. The agenda has no lock of its own, hence the need for the
    // world's.
    agenda_.plan(delay, std::move(action));
    agenda_thread_.wake();
}

// Reactions to visitors

void ClassicLife::on_arrival(Account const& visitor)
{
    // The visitor is copied, because the closure runs 25 seconds after the caller's reference may
    // have gone.
    plan(first_whisper_after, [this, visitor] {
        auto const* const host = anybody_who([&](Resident const& resident) {
            return resident.relation == Relation::AccountFriend && scene_.mood_of(resident) == Mood::Available;
        });
        if (host)
            scene_.whisper(*host, visitor, "you here too? we need one more for a game");
    });
}

void ClassicLife::on_join(Account const& visitor, std::string channel)
{
    plan(typing_time, [this, visitor, channel] { greet(visitor, channel); });
    // The flag's old value tells whether the chain of events is already running. A second
    // visitor's join finds it true and starts no second chain, which would double the pace.
    if (!std::exchange(is_time_passing_, true))
        plan(event_interval, [this] { pass_time(); });
}

void ClassicLife::on_line(Account const& visitor, std::string channel, std::string text)
{
    plan(typing_time, [this, visitor, channel, text] { answer(visitor, channel, text); });
}

void ClassicLife::on_whisper(Account const& visitor, std::uint64_t to_account_id, std::string text)
{
    plan(typing_time, [this, visitor, to_account_id, text] {
        // At most one resident has this id. If it belongs to another visitor or to a blocked
        // resident, the result is null and nobody answers.
        if (auto const* const to = anybody_who([&](auto& resident) { return resident.account_id() == to_account_id; }))
            scene_.whisper(*to, visitor, reply_to(game_, text, visitor.name, chance_()));
    });
}

/// If no resident in the channel is available, another one joins to greet the visitor.
void ClassicLife::greet(Account const& visitor, std::string const& channel)
{
    auto const* greeter = listener_in(channel);
    if (!greeter)
        greeter = anybody_who([&](auto& resident) { return scene_.mood_of(resident) == Mood::Available; });
    if (!greeter)
        return;
    // A greeter found by `listener_in` is already in the channel, so the scene must accept an
    // `enter` that changes nothing.
    scene_.enter(*greeter, channel);
    scene_.say(*greeter, channel, greeting_for(visitor.name, chance_()));
}

void ClassicLife::answer(Account const& visitor, std::string const& channel, std::string const& text)
{
    // A resident who is named in the text is asked to answer even when not available, for example
    // when away. If several are named, chance picks one.
    auto const* const addressed =
        anybody_who([&](auto& resident) { return scene_.is_in(resident, channel) && mentions(text, resident.name); });
    if (auto const* const speaker = addressed ? addressed : listener_in(channel))
        scene_.say(*speaker, channel, reply_to(game_, text, visitor.name, chance_()));
}

// Activity among residents

/// Simulates one event in a channel with a visitor and schedules the next. Stops when no visitor is left.
void ClassicLife::pass_time()
{
    auto const channels = scene_.watched_channels();
    // Clearing the flag lets the next join start a new chain.
    is_time_passing_ = !channels.empty();
    if (!is_time_passing_)
        return;
    // Planned before the event, because each case below returns.
    plan(event_interval, [this] { pass_time(); });

    auto const& channel = channels[chance_() % channels.size()];
    // About one event in five is a coming or going, one a change of mood and three are
    // conversations.
    switch (chance_() % 5) {
    case 0: return come_or_go(channel);
    case 1: return change_a_mood();
    default: return chat_in(channel);
    }
}

void ClassicLife::chat_in(std::string const& channel)
{
    auto const* const first = listener_in(channel);
    // Without a first listener, nobody is left out, but nobody fits either. Checking `second`
    // therefore covers both.
    auto const* const second = listener_in(channel, first);
    if (!second)
        return come_or_go(channel);
    auto const& exchange = exchange_in(game_, exchanges_held_++);
    scene_.say(*first, channel, std::string(exchange.remark));
    // The closure keeps a pointer and a reference for 2.5 seconds. `second` points into the static
    // cast, and `exchange_in` must likewise return an entry that lasts.
    plan(reading_time,
         [this, second, channel, &exchange] { scene_.say(*second, channel, std::string(exchange.reply)); });
}

/// Only strangers come and go. Friends stay in their channels.
void ClassicLife::come_or_go(std::string const& channel)
{
    // The wanted presence equals `goes`: one who is to leave must be in the channel, and one who
    // is to enter must not be.
    bool const goes = chance_() % 2 == 0;
    auto const* const stranger = anybody_who([&](Resident const& resident) {
        return resident.relation == Relation::Stranger && scene_.is_in(resident, channel) == goes;
    });
    if (stranger && goes)
        scene_.leave(*stranger, channel);
    else if (stranger)
        scene_.enter(*stranger, channel);
}

/// Residents who started offline come online and go offline. The others stay online and change their mood.
void ClassicLife::change_a_mood()
{
    using enum Mood;
    constexpr Mood moods[] = {Available, Available, Available, InGame, Away, Busy};
    bool const among_friends = chance_() % 2 == 0;
    // The result is used without a check for null, so the cast must contain at least one friend.
    auto const* const resident =
        anybody_who([&](auto& one) { return !among_friends || one.relation != Relation::Stranger; });
    // Halcyon, who started offline, gets a mood from the list when picked while offline, and goes
    // offline when picked again. Kestrel, who started available, is not signed off here.
    bool const signs_off = resident->mood == Offline && scene_.mood_of(*resident) != Offline;
    scene_.set_mood(*resident, signs_off ? Offline : moods[chance_() % std::size(moods)]);
}

Resident const* ClassicLife::anybody_who(Fits const& fits)
{
    std::vector<Resident const*> found;
    for (auto const& resident : cast())
        if (resident.relation != Relation::Blocked && fits(resident))
            found.push_back(&resident);
    // `chance_` keeps its default seed, so the same sequence of calls makes the same choices in
    // every run.
    return found.empty() ? nullptr : found[chance_() % found.size()];
}

Resident const* ClassicLife::listener_in(std::string const& channel, Resident const* left_out)
{
    return anybody_who([&](Resident const& resident) {
        return &resident != left_out && scene_.is_in(resident, channel) && scene_.mood_of(resident) == Mood::Available;
    });
}

} // namespace realm
