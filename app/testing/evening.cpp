/*
 * Plays a user who types sentences into the chat window, and judges who got to read them. Each
 * sentence is made of one letter of its own, so its pieces can be counted in inputs, drafts, the
 * transcript and what the service delivers. The user's time passes in elapse, which lets the
 * service act through exchange whenever that is due, and exchange ends with judge. What comes in
 * through ear and on_decision is only collected under heard_mutex_ until judge takes it out. At
 * the end expect_nothing_lost looks for the letters that an input has taken.
 */
#include "app/testing/evening.h"

#include "app/chat/inputs.h"
#include "system/unicode.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

namespace app {
namespace {

constexpr int sentences_an_evening = 60;
constexpr char32_t first_letter = 0x4e00;
/// Whoever is moved by the service takes so long to see it.
constexpr Duration glance = 1s;
constexpr Duration tick = 200ms;

} // namespace

// Steps over the whole letter, which takes several bytes, and so counts letters and not bytes. The
// letter must not be empty, or the search would stand still.
std::ptrdiff_t Evening::Sentence::letters_in(std::string_view text) const
{
    std::ptrdiff_t count = 0;
    for (auto at = text.find(letter); at != text.npos; at = text.find(letter, at + letter.size()))
        ++count;
    return count;
}

void Evening::pass(User user)
{
    enter(product_);
    window().key("enter");
    for (auto const& channel : channels())
        if (channel.reader == room_shown())
            room_ = addressed_ = channel;
    elapse(1s);
    exchange(); // The window lists those who are there.
    for (int sentence = 0; sentence < sentences_an_evening && !testing::Test::HasFailure(); ++sentence)
        user == User::Hasty ? tell_somebody() : talk_to_those_shown();
    if (!testing::Test::HasFailure())
        expect_nothing_lost();
    if (testing::Test::HasFailure() || std::getenv("DIARY"))
        for (auto const& happening : diary_)
            fmt::print("{}\n", happening);
    // Comes last because words may still arrive during expect_nothing_lost. Each condition adds 1
    // or 0.
    for (auto const& sentence : sentences_) {
        if (std::getenv("DIARY") && sentence.could_be_sent && !sentence.has_arrived())
            fmt::print("LATE {}\n", sentence.letter);
        score_.sendable += sentence.could_be_sent;
        score_.arrived += sentence.could_be_sent && sentence.has_arrived();
    }
}

// The users' hands

Evening::Elements const& Evening::elements() const
{
    static PerProduct<Elements> const elements{{
        {"composer", "roster-users", "roster-user", "friends", "account", "account-settings", "account-games-list"},
        {"scr-composer", "scr-roster-list", "scr-roster-member", "scr-social-toggle", "scr-account",
         "scr-account-settings", "scr-account-games-list"},
        {"wc3-composer", "wc3-roster-list", "wc3-roster-member", "wc3-social-toggle", "wc3-account-plaque",
         "wc3-account-settings", "wc3-account-games-list"},
    }};
    return elements[index_of(product_)];
}

// Answers the member in sight with the lowest number below 600. The name may be any part of the
// text, so "Ann" also finds "Anna".
std::optional<toolkit::Id> Evening::member_called(std::string_view name)
{
    constexpr std::uint64_t highest_id = 600;
    for (std::uint64_t number = 0; number < highest_id; ++number)
        if (toolkit::Id const id{elements().member.name, number};
            window().is_in_sight(id) && window().read(id).find(name) != std::string::npos)
            return id;
    return std::nullopt;
}

void Evening::pick(toolkit::Id member)
{
    note("picks a member: " + window().read(member));
    auto const place = window().middle_of(member);
    auto const button = one_in(2) ? toolkit::Button::Left : toolkit::Button::Right;
    window().move(place);
    window().press(place, button);
    window().release(place, button);
}

void Evening::begin_sentence(Target const& target)
{
    // The number of sentences so far picks the letter: the first gets 0x4e00, the third 0x4e02.
    // Removing a sentence would give a letter out twice.
    sentences_.push_back({.letter = unicode::encode(static_cast<char32_t>(first_letter + sentences_.size())),
                          .target = target,
                          .readers = target.namesakes,
                          .is_clear = target.is_clear});
    sentences_.back().readers.insert(target.reader);
    note(fmt::format("{} is for {}", sentences_.back().letter, name_of(target.reader)));
}

std::optional<toolkit::Id> Evening::row_of(Reader person)
{
    std::set<std::string> names; // As the panel shows them.
    for (auto const& entry : social().entries)
        if (person_behind(entry.addressee()) == person)
            names.insert(social().entry_of(entry.addressee()).name);
    for (auto const& conversation : social().conversations)
        if (person_behind(conversation.peer) == person)
            names.insert(social().entry_of(conversation.peer).name);
    constexpr std::uint64_t most_rows = 60;
    for (auto const* const section : {"social-whisper", "social-friend"})
        for (std::uint64_t number = 0; number < most_rows; ++number)
            if (toolkit::Id const id{section, number}; window().is_in_sight(id)) {
                auto const row = window().read(id);
                if (names.contains(row.substr(0, row.find(" |"))))
                    return id;
            }
    return std::nullopt;
}

// Compares the counts in both inputs before and after each letter, so taken grows only by what an
// input really holds, while typed counts every letter of the sentence. Time passes after the
// count, since an input might be emptied meanwhile.
void Evening::type(std::string_view text)
{
    auto& sentence = sentences_.back();
    auto const count = [&] {
        return sentence.letters_in(composer().text()) + sentence.letters_in(whisper_input().text());
    };
    while (!text.empty()) {
        auto const letter = unicode::first_characters(text, 1);
        text.remove_prefix(letter.size());
        auto const before = count();
        if (letter == sentence.letter && sentence.typed == 0)
            let_those_read_who_are_seen(sentence);
        if (composes_ && letter == sentence.letter) {
            window().compose(letter);
            window().commit(letter);
        } else {
            window().type(letter);
        }
        // A key that empties an input makes the count fall, which must not lower what is already
        // owed.
        sentence.taken += std::max<std::ptrdiff_t>(0, count() - before);
        sentence.typed += letter == sentence.letter;
        elapse(keystroke_);
    }
}

/// Words for everybody, where the user has had the time to see who that is now.
void Evening::let_those_read_who_are_seen(Sentence& sentence)
{
    // The limit is 1000 − 2 × 200 = 600 ms: a public room noted 700 ms ago is added to the
    // readers, one noted 500 ms ago is not.
    for (auto const& [room, moved_at] : moved_at_)
        if (sentence.target.kind == Kind::PublicChannel && is_public(room) &&
            view().now() - moved_at > glance - 2 * tick)
            sentence.readers.insert(room);
}

void Evening::take_a_moment()
{
    elapse(std::chrono::milliseconds(50 + random_.below(950)));
}

bool Evening::aim_at(toolkit::Id id)
{
    if (!window().is_in_sight(id))
        return false;
    // The place is not asked for again after the wait, in which the window can change, so the
    // click may land on something else. The answer true means only that there was a click.
    auto const place = window().middle_of(id);
    window().move(place);
    elapse(std::chrono::milliseconds(50 + random_.below(200)));
    window().press(place);
    elapse(60ms);
    window().release(place);
    elapse(keystroke_);
    return true;
}

// The service

void Evening::elapse(Duration time)
{
    // 500 ms pass in steps of 200, 200 and 100, so that an exchange can fall into the middle of a
    // wait.
    for (; time > 0ms; time -= tick) {
        pass_time(std::min(time, tick));
        read_what_is_told();
        has_left_game_ |= !view().is_shown(product_);
        if (view().now() >= next_exchange_)
            exchange();
        // emplace keeps the time of a room that is already known, so coming back to it does not
        // start its time anew.
        if (auto const room = room_shown(); std::exchange(room_seen_, room) != room)
            moved_at_.emplace(room, view().now());
    }
}

void Evening::exchange()
{
    // The draws share one seeded sequence, so another draw or a changed order makes a seed play a
    // different evening.
    if (one_in(3))
        life_goes_on();
    if (service_ == Service::Restless && one_in(12))
        move_user_about();
    if (service_ == Service::Restless && one_in(80)) {
        note("the line drops");
        realm->cut_connections();
    }
    settle();
    judge();
    // Gives 20 to 319 ms in a calm evening and 20 to 2519 ms in a restless one, counted from the
    // end of settling.
    next_exchange_ =
        view().now() + std::chrono::milliseconds(20 + random_.below(service_ == Service::Calm ? 300 : 2500));
}

/// What happens while the next words are on their way.
void Evening::bother_the_service()
{
    // Of 24 outcomes 20 do nothing, one refuses the words, one cuts the line and two move the
    // user.
    auto const chance = random_.below(24);
    if (chance > 3)
        return;
    // Takes the sentence out of the score. It is still judged, and looked for at the end.
    sentences_.back().could_be_sent = false;
    if (chance == 0)
        refuse_next_words();
    else if (chance == 1)
        upon_next_words([this] { realm->cut_connections(); });
    else
        upon_next_words([this] { move_user_about(); });
}

/// Wherever the user is next, the service has moved them there.
void Evening::move_user_about()
{
    surprise_user();
    // Makes elapse treat the next room as a new one, even if it is the one shown before.
    room_seen_ = nullptr;
}

std::string Evening::greeting_from(Reader person)
{
    // The number makes each text unique, which has_whispered needs to find its author.
    auto text = fmt::format("greeting {}", authors_.size());
    authors_[text] = person;
    return text;
}

bool Evening::has_whispered(Reader person)
{
    auto const is_theirs = [&](WhisperLine const& line) {
        auto const author = authors_.find(line.text);
        return author != authors_.end() && author->second == person;
    };
    return std::ranges::any_of(social().conversations, [&](Conversation const& conversation) {
        return std::ranges::any_of(conversation.thread, is_theirs);
    });
}

// The judge

realm::Audible::Listener Evening::ear()
{
    // The listener holds on to this, so the evening has to outlive it.
    return [this](Reader reader, std::string_view text) {
        std::scoped_lock const lock(heard_mutex_);
        heard_.emplace_back(reader, text);
    };
}

void Evening::on_decision(Decision decision, Reader room)
{
    std::scoped_lock const lock(heard_mutex_);
    decisions_heard_.emplace_back(decision, room);
}

void Evening::read_what_is_told()
{
    // told_ keeps the highest number of times that a text was shown at once. A line that stays in
    // view is not counted again, but a second one like it raises 1 to 2.
    std::map<std::string, int> shown;
    for (auto const& text : transcript_texts())
        if (text.find("ot sent") != text.npos) // Or "Still not sent".
            ++shown[text];
    for (auto const& [text, times] : shown)
        for (auto& known = told_[text]; known < times; ++known)
            note("    the window says: " + text);
}

void Evening::judge()
{
    std::unique_lock lock(heard_mutex_);
    // Both lists are swapped out under the lock and the rest runs without it, so that reports can
    // still come in meanwhile.
    auto const heard = std::exchange(heard_, {});
    auto const decisions = std::exchange(decisions_heard_, {});
    lock.unlock();
    // The order has to be that of Decision, whose value is the index.
    constexpr std::string_view deeds[] = {"left", "joined", "declined"};
    // A room that the window doesn't show any more is left by itself.
    auto const is_nowhere = [open = tabs()](Decision decision, Reader room) {
        return decision == Decision::Leave && std::ranges::count(open, room, &Tab::room) == 0;
    };
    for (auto const& [decision, room] : decisions)
        if (room && !wishes_.contains({decision, room}) && !is_nowhere(decision, room))
            ADD_FAILURE() << name_of(room) << " was " << deeds[static_cast<std::size_t>(decision)]
                          << ", which the user has not asked for";
    for (auto const& [reader, text] : heard) {
        if (!reader)
            continue;
        delivered_.push_back(text);
        note(fmt::format("    {} hears: {}", name_of(reader), text));
        for (auto& sentence : sentences_) {
            auto const letters = sentence.letters_in(text);
            sentence.arrived += letters;
            if (letters > 0 && !sentence.readers.contains(reader))
                ADD_FAILURE() << text << " reached " << name_of(reader) << " and was for "
                              << names_of(sentence.readers);
        }
    }
}

void Evening::expect_nothing_lost()
{
    settle();
    give_the_user_a_room();
    for (int second = 0; second < 12; ++second) {
        look_up();
        elapse(1s);
        exchange();
    }
    auto found = delivered_;
    for (auto const& [text, times] : told_)
        found.insert(found.end(), times, text);
    std::ranges::move(tab_drafts(), std::back_inserter(found));
    for (auto const* const input : {&composer(), &whisper_input()})
        found.push_back(input->text());
    for (auto const& conversation : social().conversations)
        found.push_back(conversation.draft);
    for (auto const& sentence : sentences_) {
        std::ptrdiff_t count = 0;
        for (auto const& text : found)
            count += sentence.letters_in(text);
        // Letters are summed over all places: of 5 taken, 3 delivered and 2 in a draft will do.
        // More than that is accepted, since a text can stand in two places.
        if (count < sentence.taken)
            ADD_FAILURE() << sentence.letter << " for " << names_of(sentence.readers) << " is lost";
    }
}

std::string Evening::names_of(Readers const& readers)
{
    std::vector<std::string> names;
    for (auto const reader : readers)
        names.push_back(reader ? name_of(reader) : "nobody");
    return fmt::format("{}", fmt::join(names, " and "));
}

} // namespace app
