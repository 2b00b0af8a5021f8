/*
 * Plays a user who goes by what the window shows: looks around, does a few random deeds, clears
 * what stands in the way of typing, and then writes to a room or a person. Each deed is drawn from
 * random_, and look() lets its effects arrive before anything is judged. Text left in the composer
 * carries over from one deed to the next, so the sentences' records are corrected whenever such
 * text is deleted or sent elsewhere. Surprises are reported as test failures, and the evening goes
 * on.
 */
#include "app/chat/inputs.h"
#include "app/testing/evening.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <algorithm>

namespace app {

void Evening::talk_to_those_shown()
{
    // Glances must leave the composer ready for typing. That can be checked only if nothing was
    // pending beforehand, so an unsent sentence or leftover text rules the check out from the
    // start, and one ordinary deed among the glances does so later.
    bool only_glances = !sentences_.empty() && sentences_.back().has_arrived() && composer().text().empty();
    for (auto deeds = random_.below(3); deeds > 0; --deeds) {
        look();
        bool const is_glance = one_in(3);
        is_glance ? glance_at_a_panel() : do_something_ordinary();
        only_glances &= is_glance;
    }
    // Called outside the condition, since the step has to be taken whether or not it is judged.
    bool const took_a_step = take_first_step();
    if (took_a_step && only_glances)
        ADD_FAILURE() << "a glance costs a step";

    // The last entry also tells below that the composer speaks to the party, by its index 2, so
    // the order matters.
    constexpr std::string_view usual[] = {"Press Enter to chat", "Speak to the realm…", "Message your party"};
    auto const said = composer().text().empty() ? composer().placeholder : "";
    if (!room_shown())
        return join_something();
    if (Target const room{Kind::PrivateChannel, room_shown(), ""}; !is_there(room)) // Joining may take a while.
        return;
    if (!said.empty() && std::ranges::count(usual, said) == 0)
        ADD_FAILURE() << "the composer still says: " << said;
    if (one_in(3))
        window().key("enter");
    auto const in_party = said == usual[2] ? party() : std::nullopt;
    say_to(in_party.value_or(Target{Kind::PrivateChannel, room_shown(), ""}));
}

/// And let everything come to rest.
void Evening::look()
{
    elapse(1200ms);
    settle();
    judge();
}

// Answers whether the user had to deal with leftover words or with a composer that asks for a key
// first. Closing a channel error doesn't count.
bool Evening::take_first_step()
{
    look();
    if (aim_at("channel-error-close"))
        look();
    bool const has_words = !composer().text().empty();
    if (has_words) {
        note(fmt::format("reads \"{}\"", composer().text()));
        window().click(elements().composer);
        if (composer().text().find('/') != std::string::npos || one_in(2)) {
            // This has to come before the keys: once the text is deleted, nothing tells any more
            // which sentences had letters in it.
            for (auto& sentence : sentences_)
                if (sentence.letters_in(composer().text()) > 0)
                    sentence.taken = 0;
            window().key("ctrl-a");
            window().key("backspace");
        }
        look();
    }
    auto const said = composer().placeholder;
    if (!composer().text().empty() || !said.ends_with(" to chat here"))
        return has_words;
    note("the composer says: " + said);
    // A text like "Press Escape twice to chat here" gets two Escapes, one that names Enter gets
    // Enter.
    window().key(said.find("Enter") != said.npos ? "enter" : "escape");
    if (said.find("twice") != said.npos)
        window().key("escape");
    look();
    return true;
}

void Evening::say_to(Target const& target)
{
    begin_sentence(target);
    composes_ = one_in(2);
    // Leftover words go out together with the new ones, so this reader may rightly see them too.
    // The new sentence isn't typed yet.
    for (auto& sentence : sentences_) // What the user has read and left there.
        if (sentence.letters_in(composer().text()) > 0)
            sentence.readers.insert(target.reader);
    type(sentences_.back().letter + sentences_.back().letter);
    window().key("enter");
    look();
    auto& sentence = sentences_.back();
    // Letters still in the whisper input mean that the line couldn't go out, which is no failure.
    // If they are gone from there, the sentence must have arrived.
    sentence.could_be_sent = sentence.letters_in(whisper_input().text()) == 0; // They may have gone.
    if (sentence.could_be_sent && !sentence.has_arrived())
        ADD_FAILURE() << sentence.letter << " for " << name_of(target.reader) << " was refused";
}

void Evening::glance_at_a_panel()
{
    struct Panel {
        toolkit::Id button, cross;
    };
    Panel const panels[] = {{elements().friends, "friends-close"},
                            {elements().account, ""},
                            {elements().account, "settings-close"},
                            {"wc3-clan-toggle", "wc3-clan-close"}};
    // The clan panel is drawn for Warcraft III alone, so its row must stay the last: the other
    // games draw from the first three.
    auto const& [button, cross] = panels[random_.below(product_ == ProductKind::Warcraft3 ? 4 : 3)];
    aim_at(button);
    elapse(500ms);
    if (cross == toolkit::Id("settings-close"))
        aim_at(elements().settings);
    elapse(800ms);
    auto const way = random_.below(4);
    constexpr char const* ways[] = {"Escape", "a click beside it", "its ×", "its button"};
    note(fmt::format("glances at {}, and closes it by {}", button.name, ways[way]));
    if (way == 1 && one_in(2) && aim_at(elements().composer))
        addressed_ = room_;
    else if (way == 1)
        window().click(beside_panels);
    else if (way == 0 || !aim_at(way == 2 || cross == toolkit::Id("settings-close") ? cross : button))
        window().key("escape");
}

void Evening::do_something_ordinary()
{
    // Members are listed twice and so come up in two of eight draws. Cards that wait for an answer
    // go first and use up the deed.
    constexpr void (Evening::*deeds[])() = {
        &Evening::look_at_members, &Evening::look_at_members,     &Evening::visit_a_tab,
        &Evening::join_something,  &Evening::whisper_to_somebody, &Evening::call_off_a_command,
        &Evening::call_off_a_line, &Evening::visit_games_list,
    };
    if (!answer_cards())
        (this->*deeds[random_.below(std::size(deeds))])();
}

void Evening::look_at_members()
{
    if (one_in(3)) {
        note("filters the members");
        window().hover(elements().roster);
        window().type("il");
        window().key(one_in(2) ? "escape" : "enter");
    } else if (auto const member = member_called("")) {
        pick(*member);
    }
    if (one_in(2))
        window().click(beside_panels);
}

void Evening::visit_a_tab()
{
    auto const open = tabs();
    if (open.empty())
        return;
    auto const& tab = open[random_.below(open.size())];
    // The last tab is never closed, so the user keeps a room.
    bool const closes = open.size() > 1 && one_in(2);
    note((closes ? "closes the tab of " : "picks the tab of ") + name_of(tab.room));
    if (closes)
        decide(Decision::Leave, tab.room);
    aim_at({closes ? "close-channel-tab" : "channel-tab", tab.id});
}

void Evening::join_something()
{
    take_first_step();
    auto const all = channels();
    auto const& channel = all[random_.below(all.size())];
    note("joins " + channel.name);
    // Without the button, or if it can't be hit, the same name goes out as a command: "/join " and
    // then the channel.
    if (!one_in(2) || !aim_at("add-channel"))
        window().type("/join ");
    window().type(channel.name);
    window().key("enter");
}

/// And closes the panel, by whatever way.
void Evening::whisper_to_somebody()
{
    auto const all = people();
    if (all.empty() || !aim_at(elements().friends))
        return;
    elapse(800ms);
    auto const& person = all[random_.below(all.size())];
    if (auto const row = row_of(person.reader)) {
        note("clicks on " + window().read(*row));
        aim_at(*row);
        elapse(500ms);
        if (social().conversation_open) // The row may have slipped away.
            say_to(person);
    }
    toolkit::Id const ways_to_close[] = {"friends-close", elements().friends, elements().composer};
    // Five ways: 0 to 2 aim at the entries above, 3 clicks beside the panel, 4 presses Escape.
    auto const way = random_.below(5);
    if (way < std::size(ways_to_close))
        aim_at(ways_to_close[way]);
    else if (way == 3)
        window().click(beside_panels);
    else
        window().key("escape");
}

void Evening::call_off_a_command()
{
    take_first_step();
    note("calls a command off");
    if (!one_in(2) || !aim_at("add-channel"))
        window().type("/w Kes");
    if (one_in(2))
        return window().click(beside_completions);
    window().key("escape");
    window().key("escape");
}

void Evening::call_off_a_line()
{
    take_first_step();
    note("types something, and deletes it");
    window().type("abc");
    // As many backspaces as letters typed, so that words which stood there before remain.
    for (int letter = 0; letter < 3; ++letter)
        window().key("backspace");
}

void Evening::visit_games_list()
{
    note("visits the games list");
    aim_at(elements().account);
    elapse(500ms);
    aim_at(elements().games_list);
    elapse(3s);
    // The games are picked by number keys that count from 1: index 0 is key "1".
    window().key(std::to_string(1 + index_of(product_)));
    elapse(3s);
}

} // namespace app
