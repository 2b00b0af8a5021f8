/*
 * Plays a user who chats at random without checking the window, and judges who got to read what. A
 * sentence is one character of its own, repeated, so its pieces can be recognised wherever they
 * turn up. The user's half records in each sentence who may read it, while elapse() passes the
 * time between keystrokes and calls exchange(), where judge() compares what was heard with those
 * readers. What is heard waits under heard_mutex_ until then. At the end, expect_nothing_lost()
 * looks for the letters that an input has taken.
 */
#include "app/testing/hasty_evening.h"

#include "app/chat/inputs.h"
#include "app/sessions/notices.h"
#include "app/state/overlays.h"
#include "system/unicode.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

namespace app {
namespace {

using toolkit::Point;

constexpr int sentences_an_evening = 60;
// The sentence at index 5 is made of 0x4e05. Such characters never occur in an ASCII command like
// "/join ", so typing one adds nothing to a sentence's count.
constexpr char32_t first_letter = 0x4e00;
/// Whoever is moved by the service takes so long to see it.
constexpr Duration glance = 1s;
// The longest step that elapse() takes at once, and so the precision with which a change of room
// is noticed.
constexpr Duration tick = 200ms;

constexpr PerProduct<std::string_view> friends_buttons{"friends", "scr-social-toggle", "wc3-social-toggle"};
constexpr PerProduct<std::string_view> composers{"composer", "scr-composer", "wc3-composer"};
constexpr PerProduct<std::string_view> rosters{"roster-users", "scr-roster-list", "wc3-roster-list"};

} // namespace

// Moves on by the whole encoded letter after each find, so three in a row count as 3. The letter
// must not be empty, or the search would stay where it is.
std::ptrdiff_t HastyEvening::Sentence::letters_in(std::string_view text) const
{
    std::ptrdiff_t count = 0;
    for (auto at = text.find(letter); at != text.npos; at = text.find(letter, at + letter.size()))
        ++count;
    return count;
}

void HastyEvening::pass()
{
    enter(product_);
    window().key("enter");
    // Until a channel matches the room on show, the user has no room and nobody addressed, and has
    // to address somebody first.
    for (auto const& channel : channels())
        if (channel.reader == room_shown())
            room_ = addressed_ = channel;
    elapse(1s);
    exchange(); // The window lists those who are there.
    // Stops after the sentence that brought a failure, so that the diary ends close to its cause.
    for (int sentence = 0; sentence < sentences_an_evening && !testing::Test::HasFailure(); ++sentence)
        tell_somebody();
    // The final count makes sense only for an evening that ran to its end, so an earlier failure
    // skips it.
    if (!testing::Test::HasFailure())
        expect_nothing_lost();
    if (testing::Test::HasFailure() || std::getenv("DIARY"))
        for (auto const& happening : diary_)
            fmt::print("{}\n", happening);
    for (auto const& sentence : sentences_) {
        if (std::getenv("DIARY") && sentence.could_be_sent && sentence.arrived < sentence.typed)
            fmt::print("LATE {}\n", sentence.letter);
        score_.sendable += sentence.could_be_sent;
        // At least, not exactly: letters are counted once for each reader who hears them. Five
        // typed letters heard by two readers make 10 arrived.
        score_.arrived += sentence.could_be_sent && sentence.arrived >= sentence.typed;
    }
}

// The user

void HastyEvening::tell_somebody()
{
    // A user who is out of the game or whose view is covered looks up more readily, since little
    // else gets through until then.
    if (one_in(has_left_game_ || view().is_covered() ? 3 : 12))
        look_up();
    if (one_in(6))
        do_something_else();
    auto const target = somebody();
    if (!target)
        return;
    // Between 20 and 249 ms, drawn once, so the whole sentence is typed at one speed.
    keystroke_ = std::chrono::milliseconds(20 + random_.below(230));
    // Even towards the same reader the user may address them again. When going on, the sentence is
    // begun with addressed_, which can hold namesakes that a "/w" command brought in.
    bool const goes_on = addressed_ && addressed_->reader == target->reader && one_in(2);
    begin_sentence(goes_on ? *addressed_ : *target);
    // True means that the words went out on the command's own line. Going on from here would say
    // them twice.
    if (!goes_on && address(*target))
        return;
    say_words();
    press_enter();
}

// Prefers whoever is addressed already, otherwise draws from people or channels, with the party at
// times taking the place of that whole list. Empty lists give nothing, and tell_somebody() then
// lets the turn pass.
std::optional<HastyEvening::Target> HastyEvening::somebody()
{
    if (addressed_ && one_in(3))
        return addressed_;
    auto targets = one_in(2) ? people() : channels();
    if (auto const in_party = party(); in_party && one_in(4))
        targets = {*in_party};
    return targets.empty() ? std::nullopt : std::optional(targets[random_.below(targets.size())]);
}

// Has to come before any typing, because type() and press_enter() work on the last sentence. Its
// letter follows from the number of sentences so far, and its readers start as the target with all
// its namesakes.
void HastyEvening::begin_sentence(Target const& target)
{
    sentences_.push_back({.letter = unicode::encode(static_cast<char32_t>(first_letter + sentences_.size())),
                          .target = target,
                          .readers = target.namesakes});
    sentences_.back().readers.insert(target.reader);
    note(fmt::format("{} is for {}", sentences_.back().letter, name_of(target.reader)));
}

// Turns the window towards the target. Answers true if the words have been said on the way, false
// if they are still to come.
bool HastyEvening::address(Target const& target)
{
    if (one_in(8) && window().is_in_sight(rosters[index_of(product_)]))
        window().hover(rosters[index_of(product_)]);
    take_a_moment();
    if (target.kind == Kind::Party) {
        bool const at_once = one_in(2);
        type(at_once ? "/p " : "/p");
        if (at_once)
            say_words();
        press_enter();
        // With words behind it, "/p" serves for one line, so nobody stays addressed and the room
        // remains what it was. Alone, it makes the party both the room and the addressee.
        addressed_ = at_once ? std::nullopt : std::optional(target);
        if (!at_once)
            room_ = target;
        return at_once;
    }
    return target.kind == Kind::Person ? address_person(target) : address_channel(target);
}

bool HastyEvening::address_person(Target const& person)
{
    auto& sentence = sentences_.back();
    if (one_in(2)) {
        // This may replace the last sentence, so the reference above must not be used afterwards.
        click_on_person(person);
        return false;
    }
    type("/w " + person.name);
    // Of several whom the window shows, the user means one. Otherwise it is whoever is called so.
    auto const known = people();
    auto const namesakes = std::ranges::count(known, person.name, &Target::name);
    // Two people of that name on show leave it open whom the command reaches, so the sentence
    // isn't expected to arrive, though it may still be heard by its readers only.
    sentence.is_clear = namesakes < 2 && whispers_by_command();
    auto target = person;
    if (namesakes < 2)
        target.namesakes = bearers_of(person.name);
    // The readers must be complete before Enter, since judge() may run while time passes and would
    // report a namesake who is not among them.
    sentence.readers.insert(target.namesakes.begin(), target.namesakes.end());
    bool const at_once = one_in(2);
    if (at_once) {
        type(" ");
        say_words();
    }
    press_enter();
    // Where whispers don't stay open, the next sentence has to address somebody anew.
    addressed_ = whispers_stay_open() ? std::optional(target) : std::nullopt;
    panel_open_ |= whispers_stay_open();
    return at_once;
}

void HastyEvening::click_on_person(Target const& person)
{
    // From an open panel the way leads back to its list first. If that button is missing, or the
    // panel is closed, the friends button is used instead.
    if (!panel_open_ || !aim_at("conversation-back"))
        aim_at(friends_buttons[index_of(product_)]);
    panel_open_ = true;
    take_a_moment();
    if (auto const row = row_of(person.reader)) {
        note("clicks on " + window().read(*row));
        aim_at(*row);
        addressed_ = person;
        return;
    }
    // Nobody aims at what isn't there.
    note("doesn't find " + person.name);
    // No letter of this sentence has been typed, so it can go. The one begun for the channel gets
    // the same letter, as the number of sentences is what it was.
    sentences_.pop_back();
    // Without a room there must be at least one channel to fall back on.
    auto const channel = room_ ? *room_ : channels().front();
    begin_sentence(channel);
    address_channel(channel);
}

// Finds the person by the name in the row, since rows carry no address. All names under which the
// panel may list them are gathered first, then the whisper rows are searched before the friend
// rows.
std::optional<toolkit::Id> HastyEvening::row_of(Reader person)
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
                // A row reading "Ann | away" is compared as "Ann". Without a separator the whole
                // row is the name.
                if (names.contains(row.substr(0, row.find(" |"))))
                    return id;
            }
    return std::nullopt;
}

// Picks the channel's tab, goes back to it if the user is there already, or joins it by name.
// Answers false on every path, because the words always follow on a line of their own.
bool HastyEvening::address_channel(Target const& channel)
{
    auto const open = tabs();
    auto const tab = std::ranges::find(open, channel.reader, &Tab::room);
    bool const is_here = room_ && room_->reader == channel.reader;
    if (toolkit::Id const id{"channel-tab", tab != open.end() ? tab->id : 0};
        tab != open.end() && one_in(2) && window().is_in_sight(id)) {
        note("picks the tab of " + channel.name);
        // From here on the user has chosen the room. Rooms that they were moved to before no
        // longer count as readers of what they say next.
        moved_at_.clear();
        // The game takes along what the user hasn't sent yet.
        if (tabs_share_their_draft())
            for (auto& sentence : sentences_)
                if (!sentence.entered && sentence.letters_in(composer().text()) > 0)
                    sentence.readers.insert(channel.reader);
        aim_at(id);
        panel_open_ = false;
    } else if (is_here) {
        go_back_to_channel();
        return false;
    } else {
        moved_at_.clear();
        // The button is tried only now and then, and the command is typed whenever it isn't tried
        // or isn't in sight.
        if (!one_in(3) || !aim_at("add-channel"))
            type("/join ");
        type(channel.name);
        press_enter();
        panel_open_ = false;
    }
    room_ = addressed_ = channel;
    return false;
}

void HastyEvening::go_back_to_channel()
{
    bool const by_keyboard = one_in(2);
    note(by_keyboard ? "goes back to the channel by a key" : "goes back to the channel by a click");
    // Escape leaves a panel or the party, while from the channel itself Enter is the key to use.
    if (by_keyboard)
        window().key(panel_open_ || (addressed_ && addressed_->kind == Kind::Party) ? "escape" : "enter");
    else if (!panel_open_ || one_in(2) || !aim_at("friends-close"))
        aim_at(composers[index_of(product_)]);
    panel_open_ = false;
    addressed_ = room_;
    take_a_moment();
}

/// Things that people do between two sentences.
void HastyEvening::do_something_else()
{
    auto const choice = random_.below(5);
    if (choice == 0 && addressed_) {
        begin_sentence(*addressed_);
        note("and stays half a line");
        // Two letters without Enter remain in the input. They count as taken, so they must turn up
        // somewhere at the end, perhaps in a draft.
        type(sentences_.back().letter + sentences_.back().letter);
    } else if (choice == 1) {
        window().move({static_cast<float>(random_.below(1180)), static_cast<float>(300 + random_.below(480))});
    } else if (choice == 2) {
        auto const open = tabs();
        auto const closed =
            open.empty() ? open.end() : open.begin() + static_cast<std::ptrdiff_t>(random_.below(open.size()));
        // The size is checked first, so an empty list's end is never looked into. The user's own
        // room is left alone.
        bool const is_another = open.size() > 1 && (!room_ || closed->room != room_->reader);
        if (toolkit::Id const cross{"close-channel-tab", is_another ? closed->id : 0};
            is_another && window().is_in_sight(cross)) {
            // The wish must be on record before the click, as time passes within aim_at() and
            // judge() would report a leave that nobody asked for.
            decide(Decision::Leave, closed->room);
            note("closes the tab of " + name_of(closed->room));
            // Taken before the tab goes, because the next click is to land on the very same spot.
            auto const place = window().middle_of(cross);
            if (aim_at(cross) && one_in(3))
                close_what_follows(place);
            panel_open_ = false;
            addressed_.reset();
        }
    } else if (choice == 3 && answer_cards()) {
        panel_open_ = false;
        addressed_.reset();
        if (room_ && room_->kind == Kind::Party) // It may be another one now.
            room_.reset();
    } else if (one_in(4)) {
        note("a notice comes up");
        show_plain_notice(view(), "STATUS", "Something happened.");
    }
    take_a_moment();
}

/// Another click, without moving the pointer.
void HastyEvening::close_what_follows(Point place)
{
    take_a_moment();
    for (auto const& tab : tabs())
        if (toolkit::Id const cross{"close-channel-tab", tab.id};
            window().is_in_sight(cross) && window().bounds(cross).contains(place)) {
            // Whichever tab has slid under the pointer is the one that goes next, so its leaving
            // becomes a wish too, even if it is the user's room.
            decide(Decision::Leave, tab.room);
            note("and that of " + name_of(tab.room));
            if (room_ && room_->reader == tab.room)
                room_.reset();
        }
    window().click(place);
}

void HastyEvening::say_words()
{
    // Two to nine letters, each through type(), so that time passes between them.
    for (auto letters = 2 + random_.below(8); letters > 0; --letters) {
        if (one_in(30))
            window().move({static_cast<float>(random_.below(1180)), static_cast<float>(300 + random_.below(480))});
        type(sentences_.back().letter);
    }
}

// Types one character at a time and keeps two counts. A keystroke of the sentence's letter raises
// typed, and only what the inputs really gained raises taken.
void HastyEvening::type(std::string_view text)
{
    auto& sentence = sentences_.back();
    auto const count = [&] {
        // Both inputs are counted, because the user doesn't know which of them has the focus.
        return sentence.letters_in(composer().text()) + sentence.letters_in(whisper_input().text());
    };
    while (!text.empty()) {
        auto const letter = unicode::first_characters(text, 1);
        text.remove_prefix(letter.size());
        auto const before = count();
        if (letter == sentence.letter && sentence.typed == 0)
            let_those_read_who_are_seen(sentence);
        window().type(letter);
        // From 3 to 4 letters adds 1, and a letter that no input accepts adds 0. If the input was
        // emptied meanwhile, the difference is negative and must not lessen what is owed.
        sentence.taken += std::max<std::ptrdiff_t>(0, count() - before);
        sentence.typed += letter == sentence.letter;
        elapse(keystroke_);
    }
}

/// Words for everybody, where the user has had the time to see who that is now.
void HastyEvening::let_those_read_who_are_seen(Sentence& sentence)
{
    // A second less two ticks is 600 ms: a room noted at 1000 ms may read a sentence begun after
    // 1600 ms. This goes for public rooms and for sentences meant for a public channel, so a
    // whisper gains no readers here.
    for (auto const& [room, moved_at] : moved_at_)
        if (sentence.target.kind == Kind::PublicChannel && is_public(room) &&
            view().now() - moved_at > glance - 2 * tick)
            sentence.readers.insert(room);
}

void HastyEvening::press_enter()
{
    auto& sentence = sentences_.back();
    // Judged before the key is pressed, by the state in which the words leave. A bare command has
    // no letters typed and leaves the verdict as it was.
    if (sentence.typed > 0)
        sentence.could_be_sent =
            sentence.is_clear && view().session(product_).status.connected() && is_there(sentence.target);
    sentence.entered |= sentence.typed > 0;
    if (composer().text().starts_with("/join ")) // The words have become a name.
        sentence.taken = 0;
    // Must follow the verdict above, which it may take back, and precede the key, so that the
    // trouble is ready when the words come.
    if (service_ == Service::Restless)
        bother_the_service();
    note(fmt::format("Enter, with \"{}\" and \"{}\"", composer().text(), whisper_input().text()));
    window().key("enter");
    elapse(keystroke_);
}

void HastyEvening::take_a_moment()
{
    elapse(std::chrono::milliseconds(50 + random_.below(950)));
}

// Answers false, and leaves the pointer alone, if there is nothing to aim at. The spot is fixed
// before the pointer moves, so whatever has shifted there in the meantime gets the click.
bool HastyEvening::aim_at(toolkit::Id id)
{
    if (!window().is_in_sight(id))
        return false;
    auto const place = window().middle_of(id);
    window().move(place);
    elapse(std::chrono::milliseconds(50 + random_.below(200)));
    window().press(place);
    elapse(60ms);
    window().release(place);
    elapse(keystroke_);
    return true;
}

/// Now and then the user deals with what has come up, and goes on as before.
void HastyEvening::look_up()
{
    if (aim_at("channel-error-close"))
        note("closes a notice");
    elapse(500ms);
    if (aim_at("disconnect-reconnect"))
        note("reconnects");
    if (!has_left_game_)
        return;
    note("comes back into the game");
    if (view().shell_shown()) // It is another game's.
        overlays::show_games_list(view());
    // The game at index 0 has the key "1". Five tries with 3 s each are the limit.
    for (int tries = 0; tries < 5 && !view().is_shown(product_); ++tries) {
        window().key(std::to_string(1 + index_of(product_)));
        elapse(3s);
    }
    // Cleared even if the tries ran out, since the next step of elapse() sets it again while the
    // game isn't shown.
    has_left_game_ = false;
    panel_open_ = false;
    addressed_.reset();
    room_.reset();
}

// The service

void HastyEvening::elapse(Duration time)
{
    // 500 ms pass as 200, 200 and 100, and after each step the window is read and an exchange may
    // fall due. A user thrown out of the game for just one step is still noted as gone.
    for (; time > 0ms; time -= tick) {
        pass_time(std::min(time, tick));
        read_what_is_told();
        has_left_game_ |= !view().is_shown(product_);
        if (view().now() >= next_exchange_)
            exchange();
        // Any change of room is noted with its time. Those that the user makes are dropped by the
        // next clear() when they choose a room.
        if (auto const room = room_shown(); std::exchange(room_seen_, room) != room)
            moved_at_.emplace(room, view().now());
    }
}

void HastyEvening::exchange()
{
    if (one_in(3))
        life_goes_on();
    if (service_ == Service::Restless && one_in(12))
        move_user_about();
    if (service_ == Service::Restless && one_in(80)) {
        note("the line drops");
        realm->cut_connections();
    }
    // The service has to finish what it began before anyone is judged by it.
    settle();
    judge();
    // The next exchange is due in 20 to 319 ms when the service is calm, and in up to 2519 ms
    // otherwise, so several keystrokes may fall between two of them.
    next_exchange_ =
        view().now() + std::chrono::milliseconds(20 + random_.below(service_ == Service::Calm ? 300 : 2500));
}

/// What happens while the next words are on their way.
void HastyEvening::bother_the_service()
{
    // Four of 24 draws bring trouble: 0 refuses the words, 1 cuts the line, 2 and 3 move the user.
    auto const chance = random_.below(24);
    if (chance > 3)
        return;
    // Whatever happens now, the words can't be counted on to arrive, which keeps them out of the
    // score.
    sentences_.back().could_be_sent = false;
    if (chance == 0)
        refuse_next_words();
    else if (chance == 1)
        upon_next_words([this] { realm->cut_connections(); });
    else
        upon_next_words([this] { move_user_about(); });
}

/// Wherever the user is next, the service has moved them there.
void HastyEvening::move_user_about()
{
    surprise_user();
    // Forgetting the room makes elapse() note the one on show as new, even if the user ends up
    // where they were.
    room_seen_ = nullptr;
}

std::string HastyEvening::greeting_from(Reader person)
{
    auto text = fmt::format("greeting {}", authors_.size());
    // The number grows with the map, so "greeting 0" is followed by "greeting 1" and each text
    // names one author.
    authors_[text] = person;
    return text;
}

bool HastyEvening::has_whispered(Reader person)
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

realm::Audible::Listener HastyEvening::ear()
{
    // Only stores a copy of the text, and leaves diary and failures to judge(). The listener holds
    // this object and must not be called once it is gone.
    return [this](Reader reader, std::string_view text) {
        std::scoped_lock const lock(heard_mutex_);
        heard_.emplace_back(reader, text);
    };
}

void HastyEvening::on_decision(Decision decision, Reader room)
{
    std::scoped_lock const lock(heard_mutex_);
    decisions_heard_.emplace_back(decision, room);
}

void HastyEvening::read_what_is_told()
{
    // A line is noted the first time only. Its letters count as found at the end, because the user
    // has been told about them.
    for (auto const& text : transcript_texts())
        if (text.find("ot sent") != text.npos && told_.insert(text).second) // Or "Still not sent".
            note("    the window says: " + text);
}

void HastyEvening::judge()
{
    std::unique_lock lock(heard_mutex_);
    // Both lists are swapped out under one lock, which is then released, so listeners needn't wait
    // while failures are written.
    auto const heard = std::exchange(heard_, {});
    auto const decisions = std::exchange(decisions_heard_, {});
    lock.unlock();
    // Indexed by the value of Decision, so the order here has to match that of the enumeration.
    constexpr std::string_view deeds[] = {"left", "joined", "declined"};
    // A room that the window doesn't show any more is left by itself.
    auto const is_nowhere = [open = tabs()](Decision decision, Reader room) {
        return decision == Decision::Leave && std::ranges::count(open, room, &Tab::room) == 0;
    };
    // Wishes are not used up: once the user has asked to leave a room, a later leave of it passes
    // too.
    for (auto const& [decision, room] : decisions)
        if (room && !wishes_.contains({decision, room}) && !is_nowhere(decision, room))
            ADD_FAILURE() << name_of(room) << " was " << deeds[static_cast<std::size_t>(decision)]
                          << ", which the user has not asked for";
    for (auto const& [reader, text] : heard) {
        if (!reader)
            continue;
        delivered_.push_back(text);
        note(fmt::format("    {} hears: {}", name_of(reader), text));
        // One line may hold letters of several sentences, for example a half line left standing,
        // so each text is held against all of them.
        for (auto& sentence : sentences_) {
            auto const letters = sentence.letters_in(text);
            sentence.arrived += letters;
            if (letters > 0 && !sentence.readers.contains(reader))
                ADD_FAILURE() << text << " reached " << name_of(reader) << " and was for "
                              << names_of(sentence.readers);
        }
    }
}

void HastyEvening::expect_nothing_lost()
{
    settle();
    give_the_user_a_room();
    // Twelve rounds of at least a second and a half give lines that are still waiting the time to
    // go out or to be shown as not sent.
    for (int second = 0; second < 12; ++second) {
        look_up();
        elapse(1s);
        exchange();
    }
    auto found = delivered_;
    std::ranges::copy(told_, std::back_inserter(found));
    std::ranges::move(tab_drafts(), std::back_inserter(found));
    for (auto const* const input : {&composer(), &whisper_input()})
        found.push_back(input->text());
    for (auto const& conversation : social().conversations)
        found.push_back(conversation.draft);
    // With 6 letters taken, 4 heard and 2 left in a draft are enough, but 5 in all are a loss.
    // Letters that no input took are not asked for.
    for (auto const& sentence : sentences_) {
        std::ptrdiff_t count = 0;
        for (auto const& text : found)
            count += sentence.letters_in(text);
        if (count < sentence.taken)
            ADD_FAILURE() << sentence.letter << " for " << names_of(sentence.readers) << " is lost";
    }
}

std::string HastyEvening::names_of(Readers const& readers)
{
    std::vector<std::string> names;
    for (auto const reader : readers)
        names.push_back(reader ? name_of(reader) : "nobody");
    return fmt::format("{}", fmt::join(names, " and "));
}

} // namespace app
