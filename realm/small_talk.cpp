/*
 * Supplies the residents' chat lines: remarks with replies, greetings, and answers to what a
 * visitor writes. The caller passes a turn number, and its remainder by the number of candidates
 * selects the line, so equal arguments give equal words and nothing is remembered between calls.
 * Exchanges and keyword answers may be tied to one game; those without a game fit all of them.
 * Greetings and answers pass through one helper that inserts the visitor's name, while exchanges
 * are handed out as they stand.
 */
#include "realm/small_talk.h"

#include "system/strings.h"
#include "system/unicode.h"

#include <algorithm>
#include <span>
#include <vector>

namespace realm {
namespace {

using enum ProductKind;

// Some entries must stay without a game: they guarantee that `exchange_in` finds at least one line
// for whichever game it is given. "{}" isn't replaced in these texts.
constexpr Exchange exchange_table[] = {
    {"anyone up for 2v2? we need one more", "give me five minutes, finishing a replay"},
    {"how do you hold a proxy barracks without pulling every worker",
     "scout at 17 supply and don't panic. mostly don't panic", StarCraft2},
    {"just hit diamond for the first time!!", "congrats! now the real suffering begins", StarCraft2},
    {"this map pool has far too much air space behind the main", "says the person who never builds a turret",
     StarCraft2},
    {"is the weekly mutation doable on brutal?", "yes, but bring detection and a lot of patience", StarCraft2},
    {"lost to cannons again. third time today", "a pylon in your natural is never a gift", StarCraft2},
    {"who is casting the finals tonight?", "no idea, but that channel has been full for an hour"},
    {"I floated 3000 minerals and still won", "that's not a win, that's a savings plan", StarCraft2},
    {"what's a good opener for somebody who just came back?",
     "anything that expands early. learn one build and play it fifty times"},
    {"brb, the cat is on the keyboard", "probably has better APM than you"},
    {"forty minutes, base trade, one building left each. I need to lie down", "please tell me you kept the replay"},
    {"hot take: the best unit in the game is the worker", "hard to argue, they win me most of my games"},
    {"does anybody still play the tower defence maps?", "every evening, come over to Arcade", StarCraft2},
    {"supply blocked at 46. again.", "it's a tradition by now"},
    {"looking for a practice partner, any race, around platinum", "whisper me, I need to work on my early game",
     StarCraft2},
    {"gg to whoever I just played, that drop was beautiful", "thanks! I had forgotten about it myself"},
    {"my dragoons took twenty seconds to find the ramp", "that's fast, for dragoons", Remastered},
    {"3v3 hunters, no rush, who's in?", "you said no rush last time too", Remastered},
    {"twenty years and I still can't stack mutas", "put an overlord in the group, thank me later", Remastered},
    {"that scarab had one job", "they only hit when it's the other player's reaver", Remastered},
    {"creep-jacked at the red camp, again", "buy the boots, keep the portal scroll", Warcraft3},
    {"which hero first against undead?", "whichever one you won't lose to a coil", Warcraft3},
    {"I sat in high upkeep for ten minutes", "the gold mine thanks you for your donation", Warcraft3},
    {"footman wars lobby is up, two slots left", "save me one, feeding the cat", Warcraft3},
};

/// "{}" stands for the visitor's name.
constexpr std::string_view greetings[] = {"hey {}", "welcome, {}!", "o/ {}", "evening, {}"};

// Here `remark` holds a keyword in lower or upper case alike. The first fitting entry wins, so the
// order is a priority: "hi, any tips for zerg?" gets the greeting, not the advice about drones.
constexpr Exchange answers_by_word[] = {
    {"hi", "hi {}!"},
    {"hello", "hello {}, how is the ladder treating you?"},
    {"hey", "hey {} o/"},
    {"gg", "gg wp"},
    {"thanks", "any time"},
    {"bye", "see you, {}"},
    {"help", "whisper me \"party\" or \"group\" and I'll send you an invitation", StarCraft2},
    {"zerg", "more drones. the answer is always more drones", StarCraft2},
    {"terran", "build depots before you need them and you're halfway there", StarCraft2},
    {"protoss", "probes and pylons, {}. probes and pylons", StarCraft2},
};

constexpr std::string_view answers_to_questions[] = {"good question, I'd watch a few replays",
                                                     "depends on the map, honestly", "I think so, but don't quote me"};

constexpr std::string_view answers_to_anything[] = {"ha, fair enough", "same here", "you might be on to something, {}",
                                                    "that's what I keep saying", "noted :)"};

// `choices` must not be empty, because the turn is divided by its size. With the four greetings,
// turn 5 selects index 1, "welcome, {}!".
std::string pick(std::span<std::string_view const> choices, std::string_view visitor, std::size_t turn)
{
    return strings::replace_all(choices[turn % choices.size()], "{}", visitor);
}

} // namespace

Exchange const& exchange_in(ProductKind game, std::size_t turn)
{
    std::vector<Exchange const*> fitting;
    for (auto const& exchange : exchange_table) {
        // An entry without a game takes on the requested one and so fits. Warcraft III gets 8
        // general entries and 4 of its own, so turn 12 starts again at the first.
        if (exchange.game.value_or(game) == game)
            fitting.push_back(&exchange);
    }
    // The reference points into the constant table, not into the local vector, so it stays valid
    // after the return.
    return *fitting[turn % fitting.size()];
}

std::string greeting_for(std::string_view visitor, std::size_t turn)
{
    return pick(greetings, visitor, turn);
}

std::string reply_to(ProductKind game, std::string_view text, std::string_view visitor, std::size_t turn)
{
    // Keywords come before the question check, so "thanks?" gets "any time". The span passed to
    // `pick` has one element, which makes the turn irrelevant here.
    for (auto const& [word, reply, only_in] : answers_by_word) {
        if (only_in.value_or(game) == game && mentions(text, word))
            return pick({&reply, 1}, visitor, turn);
    }
    // The question mark must be the very last character; a trailing space makes the text an
    // ordinary remark.
    return text.ends_with('?') ? pick(answers_to_questions, visitor, turn) : pick(answers_to_anything, visitor, turn);
}

bool mentions(std::string_view text, std::string_view word)
{
    // Both sides are lowered before they are compared, and only whole segments count: "Hi there"
    // mentions "hi", but "this" doesn't.
    auto const wanted = unicode::to_lower(word);
    return std::ranges::any_of(unicode::word_segments(text), [&](unicode::Segment const& segment) {
        return unicode::to_lower(text.substr(segment.begin, segment.end - segment.begin)) == wanted;
    });
}

} // namespace realm
