#include "app/testing/hasty_evening.h"

#include "app/chat/inputs.h"
#include "system/unicode.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

namespace app {
namespace {

constexpr int steps = 400;
constexpr char32_t first_letter = 0x4e00;
constexpr Duration keystroke = 120ms;
/// For whatever slides or fades.
constexpr Duration a_moment = 500ms;

/// Commands and names are in plain letters.
bool is_of_a_sentence(char byte)
{
    return static_cast<unsigned char>(byte) >= 0x80;
}

} // namespace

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
    pass_time(a_moment);
    settle(); // The window lists those who are there.
    begin_sentence();
    for (int step = 0; step < steps && !testing::Test::HasFailure(); ++step)
        take_a_step();
    if (!testing::Test::HasFailure())
        expect_nothing_lost();
    if (testing::Test::HasFailure())
        for (auto const& happening : diary_)
            fmt::print("{}\n", happening);
}

// What the window shows

bool HastyEvening::conversation_shown()
{
    return view().shell_overlay.is_open(ShellOverlay::Social) && social().conversation_open;
}

/// Whoever has written what stands there, or else whoever is named above it.
Reader HastyEvening::peer_shown()
{
    if (!conversation_shown())
        return nullptr;
    auto const& conversation = *social().selected;
    Readers authors;
    for (auto const& line : conversation.thread)
        if (auto const author = authors_.find(line.text); author != authors_.end())
            authors.insert(author->second);
    if (authors.size() > 1)
        ADD_FAILURE() << "one conversation holds the words of " << names_of(authors);
    return authors.empty() ? person_behind(conversation.peer) : *authors.begin();
}

void HastyEvening::read_what_is_told()
{
    if (view().is_covered())
        return;
    for (auto const& text : transcript_texts())
        if (text.find("Not sent") != text.npos && told_.insert(text).second)
            note("    the window says: " + text);
}

// The user

void HastyEvening::take_a_step()
{
    if (random_.below(8) == 0) {
        service_acts();
        settle_thread();
    }
    if (random_.below(10) == 0 || (is_unheard_ && random_.below(3) == 0))
        look_up();
    else if (random_.below(40) == 0)
        write_over_everything();
    else if (!lit().empty() && random_.below(4) == 0)
        move_in_popup();
    else if (!sentence().to_type.empty())
        type_a_letter();
    else
        press_enter();
    pass_time(keystroke);
    read_what_is_told();

    if (busy_steps_ == 0 && random_.below(12) == 0)
        busy_steps_ = 1 + static_cast<int>(random_.below(20));
    if (busy_steps_ > 0 && --busy_steps_ > 0)
        return;
    settle();
    judge();
}

void HastyEvening::begin_sentence()
{
    Sentence next{.letter = unicode::encode(static_cast<char32_t>(first_letter + sentences_.size())),
                  .to_type = conversation_shown() ? "" : command()};
    if (next.to_type.empty() || next.to_type.ends_with(' '))
        for (auto letters = 2 + random_.below(8); letters > 0; --letters)
            next.to_type += next.letter;
    sentences_.push_back(std::move(next));
}

void HastyEvening::type_a_letter()
{
    auto& rest = sentence().to_type;
    std::string const letter(unicode::first_characters(rest, 1));
    rest.erase(0, letter.size());
    put_in(letter, [&] { window().type(letter); });
}

/// By one stroke, after which the words belong to those who were shown before it.
void HastyEvening::put_in(std::string_view text, std::function<void()> const& stroke)
{
    auto& sentence = this->sentence();
    auto const count = [&](auto& input) { return sentence.letters_in(input.text()); };
    auto const in_composer = count(composer()), in_whisper_input = count(whisper_input());
    Shown const shown{in_party_mode() ? party_shown() : room_shown(), party_shown(), peer_shown()};
    if (!std::exchange(sentence.is_under_way, true))
        sentence.room = shown.room;
    stroke();
    choice_ = lit();

    auto const composed = count(composer()) - in_composer, whispered = count(whisper_input()) - in_whisper_input;
    sentence.taken += composed + whispered;
    is_unheard_ = sentence.letters_in(text) > composed + whispered;
    if (sentence.letters_in(text) == 0 || std::exchange(sentence.begun, true))
        return;
    if (composed > 0)
        address(sentence, composer().text(), shown);
    else if (whispered > 0)
        sentence.readers = shown.peer ? Readers{shown.peer} : bearers_of(social().selected->peer.name);
    note(fmt::format("{} begins in \"{}\" and \"{}\", for {}", sentence.letter, composer().text(),
                     whisper_input().text(), names_of(sentence.readers)));
}

void HastyEvening::address(Sentence& sentence, std::string_view line, Shown const& shown)
{
    auto const before = line.substr(0, std::ranges::find_if(line, is_of_a_sentence) - line.begin());
    auto const words = unicode::split_white_space(before);
    sentence.is_a_name =
        before.starts_with("/join ") || (before.starts_with("/w ") && words.size() + before.ends_with(' ') < 3);
    if (!before.starts_with("/w ")) {
        sentence.readers = {before.starts_with("/p ") ? shown.party : sentence.room};
        return;
    }
    auto const bearers = words.size() > 1 ? bearers_of(words[1]) : Readers();
    bool const is_clear = bearers.size() < 2 || !is_in_sight(*bearers.begin());
    (is_clear ? sentence.readers : sentence.in_doubt) = bearers;
}

void HastyEvening::move_in_popup()
{
    window().key(one_of({"up", "down"}));
    choice_ = lit();
    note("lights " + choice_);
}

/// What happens while the next words are on their way.
void HastyEvening::bother_the_service()
{
    auto const drop_the_line = [this] {
        note("the line drops");
        realm->cut_connections();
    };
    auto const chance = random_.below(24);
    if (chance < 6)
        upon_next_words([this] { surprise_user(); });
    else if (chance == 6)
        upon_next_words(drop_the_line);
    if (random_.below(16) == 0)
        refuse_next_words();
}

void HastyEvening::press_enter()
{
    bother_the_service();
    if (random_.below(4) == 0) {
        service_acts();
        settle_thread();
        if (random_.below(2) == 0)
            pass_events();
        else
            note("(the window has yet to hear of it)");
    }

    // Whoever sees in whose conversation the words have come to stand, and presses Enter, has picked that person.
    if (auto const peer = peer_shown())
        for (auto& sentence : sentences_)
            if (sentence.in_doubt.contains(peer) && sentence.letters_in(whisper_input().text()) > 0)
                sentence.readers.insert(peer);

    note(fmt::format("Enter, with \"{}\" and \"{}\"", composer().text(), whisper_input().text()));
    auto const choice = std::exchange(choice_, {});
    auto const before = picked();
    window().key("enter");
    if (auto const now = picked(); !choice.empty() && now != before && now != choice && now != name_of(nullptr))
        ADD_FAILURE() << "Enter picked " << now << " while " << choice << " was lit";
    begin_sentence();
}

/// Whoever does anything but type has seen what is there, and begins anew. For whom, is clear at once only to those who
/// have picked somebody.
void HastyEvening::look_up()
{
    constexpr void (HastyEvening::*acts[])() = {&HastyEvening::pick_a_tab,    &HastyEvening::pick_a_tab,
                                                &HastyEvening::close_a_tab,   &HastyEvening::pick_a_person,
                                                &HastyEvening::pick_a_person, &HastyEvening::answer_cards,
                                                &HastyEvening::answer_cards,  &HastyEvening::come_back};
    (this->*(is_unheard_ ? &HastyEvening::come_back : acts[random_.below(std::size(acts))]))();
    pass_time(std::exchange(has_picked_, false) ? one_of<Duration>({0ms, keystroke, 1s}) : 1s);
    is_unheard_ = false;
    begin_sentence();
}

void HastyEvening::pick_a_tab()
{
    auto const open = tabs();
    if (open.empty())
        return;
    toolkit::Id const tab{"channel-tab", open[random_.below(open.size())].id};
    if (!window().is_in_sight(tab))
        return;
    note("picks the tab " + window().read(tab));
    auto const before = room_shown();
    window().click(tab);
    has_picked_ = room_shown() != before;
    if (tabs_share_their_draft())
        for (auto& sentence : sentences_)
            if (sentence.letters_in(composer().text()) > 0)
                sentence.readers.insert(room_shown());
}

void HastyEvening::close_a_tab()
{
    auto const open = tabs();
    if (open.size() < 2)
        return;
    auto const [id, room] = open[random_.below(open.size())];
    if (!window().is_in_sight({"close-channel-tab", id}))
        return;
    decide(Decision::Leave, room);
    note("closes the tab " + window().read({"channel-tab", id}));
    window().click({"close-channel-tab", id});
}

void HastyEvening::pick_a_person()
{
    constexpr PerProduct<std::string_view> buttons{"friends", "scr-social-toggle", "wc3-social-toggle"};
    close_what_covers();
    toolkit::Id const button(buttons[index_of(product_)]);
    if (!window().is_in_sight(button))
        return;
    window().click(button);
    pass_time(a_moment);
    toolkit::Id const row{one_of({"social-friend", "social-whisper"}), random_.below(4)};
    if (!window().is_in_sight(row))
        return;
    note("picks the row " + window().read(row));
    window().click(row);
    has_picked_ = true;
}

/// What is written over is gone by the user's will.
void HastyEvening::write_over_everything()
{
    if (!window().input())
        return;
    auto const in_inputs = [this](Sentence const& one) {
        return one.letters_in(composer().text()) + one.letters_in(whisper_input().text());
    };
    begin_sentence();
    note("everything is selected");
    window().key("ctrl-a");
    std::vector<std::ptrdiff_t> before;
    std::ranges::transform(sentences_, std::back_inserter(before), in_inputs);
    if (random_.below(2) == 0) {
        desktop().clipboard = std::exchange(sentence().to_type, {});
        put_in(desktop().clipboard, [this] { window().key("ctrl-v"); });
    } else {
        type_a_letter();
    }
    for (std::size_t index = 0; index + 1 < sentences_.size(); ++index)
        sentences_[index].taken -= before[index] - in_inputs(sentences_[index]);
}

void HastyEvening::close_what_covers()
{
    if (view().is_covered() && view().cover() != Cover::Disconnected)
        window().key("escape");
    pass_time(a_moment);
    read_what_is_told();
}

void HastyEvening::come_back()
{
    close_what_covers();
    if (window().has("disconnect-reconnect")) {
        note("reconnects");
        window().click("disconnect-reconnect");
    }
    pass_time(a_moment);
    constexpr PerProduct<std::string_view> composers{"composer", "scr-composer", "wc3-composer"};
    if (toolkit::Id const composer(composers[index_of(product_)]); window().is_in_sight(composer))
        window().click(composer);
}

// The judge

std::string HastyEvening::greeting_from(Reader person)
{
    auto text = fmt::format("greeting {}", authors_.size());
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

realm::Audible::Listener HastyEvening::ear()
{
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

void HastyEvening::judge()
{
    std::unique_lock lock(heard_mutex_);
    auto const heard = std::exchange(heard_, {});
    auto const decisions = std::exchange(decisions_heard_, {});
    lock.unlock();
    constexpr std::string_view deeds[] = {"left", "joined", "declined"};
    // A room that the window doesn't show any more is left by itself.
    auto const is_nowhere = [this, open = tabs()](Decision decision, Reader room) {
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
        for (auto const& sentence : sentences_)
            if (sentence.letters_in(text) > 0 && !sentence.readers.contains(reader))
                ADD_FAILURE() << text << " reached " << name_of(reader) << " and was for "
                              << names_of(sentence.readers);
    }
}

void HastyEvening::expect_nothing_lost()
{
    busy_steps_ = 0;
    settle();
    give_the_user_a_room();
    for (int second = 0; second < 12; ++second) {
        come_back();
        pass_time(1s);
        settle();
        judge();
        read_what_is_told();
    }
    auto found = delivered_;
    std::ranges::copy(told_, std::back_inserter(found));
    std::ranges::move(tab_drafts(), std::back_inserter(found));
    found.push_back(composer().text());
    found.push_back(whisper_input().text());
    for (auto const& conversation : social().conversations)
        found.push_back(conversation.draft);
    for (auto const& sentence : sentences_) {
        if (sentence.is_a_name)
            continue;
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
