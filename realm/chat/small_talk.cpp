/*
 * Picks what residents say from fixed tables. The choice depends on the arguments alone, so the
 * same text, visitor and turn give the same sentence. A reply is first sought by keyword, and if
 * no keyword occurs, it comes from one of two general lists, depending on whether the text ends
 * like a question. Greetings and replies share one helper that chooses by turn and fills in the
 * visitor's name, while the exchanges between residents are handed out as they stand.
 */
#include "realm/chat/small_talk.h"

#include "system/strings.h"
#include "system/unicode.h"

#include <algorithm>

namespace realm {
namespace {

// These lines don't pass through `pick`, so a "{}" in them would not be replaced.
constexpr Exchange exchange_table[] = {
    {"anyone up for 2v2? we need one more", "give me five minutes, finishing a replay"},
    {"how do you hold a proxy barracks without pulling every worker",
     "scout at 17 supply and don't panic. mostly don't panic"},
    {"just hit diamond for the first time!!", "congrats! now the real suffering begins"},
    {"this map pool has far too much air space behind the main", "says the person who never builds a turret"},
    {"is the weekly mutation doable on brutal?", "yes, but bring detection and a lot of patience"},
    {"lost to cannons again. third time today", "a pylon in your natural is never a gift"},
    {"who is casting the finals tonight?", "no idea, but that channel has been full for an hour"},
    {"I floated 3000 minerals and still won", "that's not a win, that's a savings plan"},
    {"what's a good opener for somebody who just came back?",
     "anything that expands early. learn one build and play it fifty times"},
    {"brb, the cat is on the keyboard", "probably has better APM than you"},
    {"forty minutes, base trade, one building left each. I need to lie down", "please tell me you kept the replay"},
    {"hot take: the best unit in the game is the worker", "hard to argue, they win me most of my games"},
    {"does anybody still play the tower defence maps?", "every evening, come over to Arcade"},
    {"supply blocked at 46. again.", "it's a tradition by now"},
    {"looking for a practice partner, any race, around platinum", "whisper me, I need to work on my early game"},
    {"gg to whoever I just played, that drop was beautiful", "thanks! I had forgotten about it myself"},
};

/// "{}" stands for the visitor's name.
constexpr std::string_view greetings[] = {"hey {}", "welcome, {}!", "o/ {}", "evening, {}"};

// Here the first string is the keyword and the second the answer. The first row that matches wins:
// "thanks, bye" gets "any time". A keyword must be a single word, because `mentions` compares it
// with one word of the text at a time.
constexpr Exchange answers_by_word[] = {
    {"hi", "hi {}!"},
    {"hello", "hello {}, how is the ladder treating you?"},
    {"hey", "hey {} o/"},
    {"gg", "gg wp"},
    {"thanks", "any time"},
    {"bye", "see you, {}"},
    {"help", "whisper me \"party\" or \"group\" and I'll send you an invitation"},
    {"zerg", "more drones. the answer is always more drones"},
    {"terran", "build depots before you need them and you're halfway there"},
    {"protoss", "probes and pylons, {}. probes and pylons"},
};

constexpr std::string_view answers_to_questions[] = {"good question, I'd try the Strategy channel",
                                                     "depends on the map, honestly", "I think so, but don't quote me"};

constexpr std::string_view answers_to_anything[] = {"ha, fair enough", "same here", "you might be on to something, {}",
                                                    "that's what I keep saying", "noted :)"};

std::string pick(std::span<std::string_view const> choices, std::string_view visitor, std::size_t turn)
{
    // The remainder makes every turn valid as long as the list isn't empty. With the four
    // greetings, turn 6 gives index 2, so a visitor called Rook reads "o/ Rook".
    return strings::replace_all(choices[turn % choices.size()], "{}", visitor);
}

} // namespace

std::span<Exchange const> exchanges()
{
    return exchange_table;
}

std::string greeting_for(std::string_view visitor, std::size_t turn)
{
    return pick(greetings, visitor, turn);
}

std::string reply_to(std::string_view text, std::string_view visitor, std::size_t turn)
{
    for (auto const& [word, reply] : answers_by_word) {
        // A list of one makes the turn irrelevant, since any number modulo 1 is 0, but the name is
        // still filled in.
        if (mentions(text, word))
            return pick({&reply, 1}, visitor, turn);
    }
    // Looks at the last character alone, so "why? " with a space at the end counts as a statement.
    return text.ends_with('?') ? pick(answers_to_questions, visitor, turn) : pick(answers_to_anything, visitor, turn);
}

bool mentions(std::string_view text, std::string_view word)
{
    auto const wanted = unicode::to_lower(word);
    // Whole words are compared, so "this" doesn't mention "hi". The segments' bounds are offsets
    // into `text`, which is why each word is cut out before its case is changed.
    return std::ranges::any_of(unicode::word_segments(text), [&](unicode::Segment const& segment) {
        return unicode::to_lower(text.substr(segment.begin, segment.end - segment.begin)) == wanted;
    });
}

} // namespace realm
