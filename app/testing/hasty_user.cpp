/*
 * Plays the user's half of an evening: picks somebody, turns the window to them by command, click,
 * tab or key, types the sentence and presses Enter. In between, the user leaves lines unfinished,
 * closes tabs or wanders off. The methods share the user's own idea of the window, kept in
 * addressed_, room_ and panel_open_, which must change along with each action. Where the outcome
 * is open, is_clear is taken from the sentence and often from the addressee too, so press_enter()
 * doesn't count those words as sendable.
 */
#include "app/sessions/notices.h"
#include "app/state/overlays.h"
#include "app/testing/evening.h"

#include <fmt/format.h>

namespace app {

using toolkit::Point;

void Evening::tell_somebody()
{
    if (one_in(has_left_game_ || view().is_covered() ? 3 : 12))
        look_up();
    if (one_in(6))
        do_something_else();
    auto target = somebody();
    if (!target)
        return;
    keystroke_ = std::chrono::milliseconds(20 + random_.below(230));
    composes_ = one_in(2);
    bool const goes_on = addressed_ && addressed_->reader == target->reader && one_in(2);
    // somebody() may hand out a copy of addressed_ with an old doubt on it. Addressing anew starts
    // without that doubt, while going on takes addressed_ itself and keeps it.
    target->is_clear = true;
    begin_sentence(goes_on ? *addressed_ : *target);
    // Once the words have gone out with the command, there is nothing left to type.
    if (!goes_on && address(*target))
        return;
    say_words();
    press_enter();
}

std::optional<Evening::Target> Evening::somebody()
{
    if (addressed_ && one_in(3))
        return addressed_;
    auto targets = one_in(2) ? people() : channels();
    if (auto const in_party = party(); in_party && one_in(4))
        targets = {*in_party};
    return targets.empty() ? std::nullopt : std::optional(targets[random_.below(targets.size())]);
}

bool Evening::address(Target const& target)
{
    if (one_in(8) && window().is_in_sight(elements().roster))
        window().hover(elements().roster);
    take_a_moment();
    if (target.kind == Kind::Party) {
        bool const at_once = one_in(2);
        type(at_once ? "/p " : "/p");
        if (at_once)
            say_words();
        press_enter();
        // A line of "/p " with words leaves nobody addressed, while "/p" alone makes the party the
        // place for what follows.
        addressed_ = at_once ? std::nullopt : std::optional(target);
        if (!at_once)
            room_ = target;
        return at_once;
    }
    return target.kind == Kind::Person ? address_person(target) : address_channel(target);
}

// Goes by an unusual way, by a click or by "/w". Answers whether the words have been said, as
// address() does.
bool Evening::address_person(Target const& person)
{
    auto& sentence = sentences_.back();
    bool const whispers = panel_open_ && addressed_ && addressed_->reader == person.reader;
    // The unusual ways need either this very conversation open or a window that nothing covers.
    if (one_in(8) && (whispers || !view().is_covered()))
        return address_in_passing(person);
    if (one_in(2)) {
        click_on_person(person);
        return false;
    }
    auto target = type_name(person);
    bool const at_once = one_in(2);
    if (at_once) {
        type(" ");
        say_words();
    }
    // Read after the words, because interrupt() may have put the sentence in doubt while they were
    // typed. The doubt then passes to the addressee as well.
    target.is_clear = whispers_stay_open() && sentence.is_clear;
    // The person stays addressed if whispers stay open, or if the words are still to come on the
    // next line.
    addressed_ = whispers_stay_open() || !at_once ? std::optional(target) : std::nullopt;
    panel_open_ |= whispers_stay_open();
    // Comes after the fields are set, since press_enter() may clear addressed_ again when the line
    // has turned out to be a "/join".
    press_enter();
    return at_once;
}

/// In a command. Answers whom the user may have got with that.
Evening::Target Evening::type_name(Target target)
{
    auto& sentence = sentences_.back();
    type("/w " + target.name);
    // Of several whom the window shows, the user means one. Otherwise it is whoever is called so.
    auto const known = people();
    auto const namesakes = std::ranges::count(known, target.name, &Target::name);
    // With two of that name on show it is open whom the command reaches. With one or none,
    // everybody who bears the name joins the readers instead.
    sentence.is_clear = namesakes < 2 && whispers_by_command();
    if (namesakes < 2)
        target.namesakes = bearers_of(target.name);
    sentence.readers.insert(target.namesakes.begin(), target.namesakes.end());
    return target;
}

/// In a way that other programs would understand, or that is broken off. Answers whether the words are said.
bool Evening::address_in_passing(Target const& person)
{
    auto target = person;
    // None of these ways is sure to reach the person, so neither this sentence nor a later one
    // that goes on from it is expected to arrive.
    target.is_clear = sentences_.back().is_clear = false;
    addressed_ = target;
    if (panel_open_) {
        // Command and words share a line, hence the answer true.
        type(one_in(2) ? "/me " : "/msg " + person.name + " ");
        say_words();
        press_enter();
        return true;
    }
    // A way that isn't possible falls through: 0 without such a member, or 1 without a member list
    // in sight, ends in the command that is broken off below.
    auto const way = random_.below(3);
    if (auto const member = member_called(person.name); member && way == 0) {
        pick(*member);
        return false;
    }
    if (way == 1 && window().is_in_sight(elements().roster)) {
        note("looks for them in the member list");
        auto const place = window().middle_of(elements().roster);
        window().move({place.x, place.y - 30});
        // Merely pointing at the list is tried only with an empty composer. With text in it the
        // user always clicks before typing the name.
        composer().text().empty() && one_in(2) ? window().move(place) : window().click(place);
        type(person.name);
        window().key("enter");
        return false;
    }
    addressed_ = type_name(person);
    // type_name() has just judged the sentence anew and may have called it clear, so the doubt has
    // to be put back.
    addressed_->is_clear = sentences_.back().is_clear = false;
    if (one_in(2) && !whispers_stay_open())
        press_enter();
    note("clicks elsewhere, and presses Enter");
    panel_open_ |= whispers_stay_open();
    window().click(beside_completions);
    window().key("enter");
    return false;
}

void Evening::click_on_person(Target const& person)
{
    // Remembers how the panel was, since a search that finds nobody should lead back there.
    bool const was_open = std::exchange(panel_open_, true);
    if (!was_open || !aim_at("conversation-back"))
        aim_at(elements().friends);
    take_a_moment();
    if (auto const row = row_of(person.reader)) {
        note("clicks on " + window().read(*row));
        aim_at(*row);
        addressed_ = person;
        return;
    }
    // Nobody aims at what isn't there.
    note("doesn't find " + person.name);
    // Nothing has been typed for this sentence yet, so it can be dropped and one for the channel
    // begun in its place.
    sentences_.pop_back();
    if (!was_open && aim_at("friends-close")) // That leads back to those before.
        panel_open_ = false;
    // Needs at least one channel if the user has no room.
    auto const channel = room_ ? *room_ : channels().front();
    begin_sentence(channel);
    address_channel(channel);
}

// Answers false whichever way it goes, by tab, back to the room or by joining, as the words come
// on a line of their own.
bool Evening::address_channel(Target const& channel)
{
    auto const open = tabs();
    auto const tab = std::ranges::find(open, channel.reader, &Tab::room);
    bool const is_here = room_ && room_->reader == channel.reader;
    if (toolkit::Id const id{"channel-tab", tab != open.end() ? tab->id : 0};
        tab != open.end() && one_in(2) && window().is_in_sight(id)) {
        note("picks the tab of " + channel.name);
        // The user now chooses the room, so earlier moves by the service no longer explain who
        // reads along.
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
        if (!one_in(3) || !aim_at("add-channel"))
            type("/join ");
        type(channel.name);
        press_enter();
        panel_open_ = false;
    }
    // Set after press_enter(), which clears both if letters of a sentence got into the channel's
    // name.
    room_ = addressed_ = channel;
    return false;
}

void Evening::go_back_to_channel()
{
    bool const by_keyboard = one_in(2);
    note(by_keyboard ? "goes back to the channel by a key" : "goes back to the channel by a click");
    bool whispers = false;
    if (by_keyboard && (panel_open_ || (addressed_ && addressed_->kind == Kind::Party))) {
        // Both an open panel and the party are left by Escape.
        window().key("escape");
    } else if (by_keyboard || !panel_open_ || one_in(2) || !aim_at("friends-close")) {
        // Reached by Enter, or by a click on the composer when the panel isn't closed by its own
        // button. A command left standing there makes the next words part of that whisper. The
        // match is by prefix, so "/w Annabel" adds the readers for "Ann" as well as for "Annabel".
        for (auto const& begun : sentences_) // Whoever turns to a whisper that stands there goes on with it.
            if (composer().text().starts_with("/w " + begun.target.name)) {
                sentences_.back().readers.insert(begun.target.reader);
                whispers = true;
            }
        by_keyboard ? window().key("enter") : void(aim_at(elements().composer));
    }
    panel_open_ = whispers && whispers_stay_open();
    // After such a whisper the user can't tell who is addressed, so the next sentence has to
    // address somebody.
    addressed_ = whispers ? std::nullopt : room_;
    take_a_moment();
}

/// Things that people do between two sentences.
void Evening::do_something_else()
{
    auto const choice = random_.below(6);
    if (choice == 5) {
        if (one_in(3))
            leave_in_mid_command();
    } else if (choice == 0 && addressed_) {
        begin_sentence(*addressed_);
        note("and stays half a line");
        // The half line stays in the input without Enter, and whatever is typed next joins it.
        type(sentences_.back().letter + sentences_.back().letter);
    } else if (choice == 1) {
        window().move({static_cast<float>(random_.below(1180)), static_cast<float>(300 + random_.below(480))});
    } else if (choice == 2) {
        auto const open = tabs();
        auto const closed =
            open.empty() ? open.end() : open.begin() + static_cast<std::ptrdiff_t>(random_.below(open.size()));
        // An empty list is ruled out by its size before the tab is looked at, and the user's own
        // room is spared.
        bool const is_another = open.size() > 1 && (!room_ || closed->room != room_->reader);
        if (toolkit::Id const cross{"close-channel-tab", is_another ? closed->id : 0};
            is_another && window().is_in_sight(cross)) {
            // Recorded ahead of the click, so that the leave counts as asked for by the time it is
            // heard of.
            decide(Decision::Leave, closed->room);
            note("closes the tab of " + name_of(closed->room));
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
    } else if (choice == 4 && !panel_open_ && view().is_shown(product_)) {
        // Only with the panel closed and the game on show, as it starts from the plain window.
        glance_at_a_panel();
    } else if (one_in(4)) {
        note("a notice comes up");
        show_plain_notice(view(), "STATUS", "Something happened.");
    }
    take_a_moment();
}

/// For the games list or, from a conversation, for the channel. What comes next is for those before.
void Evening::leave_in_mid_command()
{
    auto const all = people();
    if (all.empty() || !view().is_shown(product_))
        return;
    auto const& person = all[random_.below(all.size())];
    // Kept because the sentence after the return is for whoever was addressed before, not for the
    // person in the broken command.
    auto const before = addressed_;
    begin_sentence(person);
    note("and leaves in the middle of it");
    type("/w " + person.name + " ");
    if (one_in(2))
        type(sentences_.back().letter + sentences_.back().letter);
    if (panel_open_ && one_in(2) && aim_at("friends-close")) {
        panel_open_ = false;
        addressed_.reset();
        return;
    }
    bool const opens_menu = aim_at(elements().account);
    elapse(300ms);
    // Without the menu or its entry the user never left, so the command is finished with words and
    // Enter. Parts of it may have gone astray meanwhile, hence no clear outcome.
    if (!opens_menu || !aim_at(elements().games_list)) { // So they stay, and go on with it.
        sentences_.back().is_clear = false;
        say_words();
        press_enter();
        addressed_.reset();
        return;
    }
    elapse(2s);
    window().key(std::to_string(1 + index_of(product_)));
    panel_open_ = false;
    if (before) {
        // Typed right after the key for the game, perhaps before the window takes input again, so
        // it isn't expected to arrive.
        begin_sentence(*before);
        sentences_.back().is_clear = false;
        say_words();
    }
    elapse(3s);
    // Assigned outright, so a game that is back on show clears the flag and look_up() needn't
    // fetch it again.
    has_left_game_ = !view().is_shown(product_);
    press_enter();
    addressed_.reset();
}

/// Something that gets in the way of a sentence, which goes on as if nothing had been.
void Evening::interrupt()
{
    // Both are marked, because the next sentence may simply go on with the same addressee, whose
    // whereabouts are just as open.
    sentences_.back().is_clear = false;
    if (addressed_)
        addressed_->is_clear = false;
    // Way 1 closes the panel and ends there. If there is none to close, it ends in Escape like way
    // 0, and way 2 opens the channel entry first.
    auto const way = random_.below(3);
    if (way == 1 && aim_at("friends-close"))
        return note("closes the panel in the middle of it");
    if (way == 2 && aim_at("add-channel"))
        elapse(500ms);
    note("presses Escape in the middle of it");
    window().key("escape");
    if (room_ && room_->kind == Kind::Party) // Which that leads out of.
        room_.reset();
}

/// Another click, without moving the pointer.
void Evening::close_what_follows(Point place)
{
    take_a_moment();
    for (auto const& tab : tabs())
        if (toolkit::Id const cross{"close-channel-tab", tab.id};
            window().is_in_sight(cross) && window().bounds(cross).contains(place)) {
            // The tab that moved under the pointer is about to be closed by the click below, so
            // its leaving is recorded first.
            decide(Decision::Leave, tab.room);
            note("and that of " + name_of(tab.room));
            if (room_ && room_->reader == tab.room)
                room_.reset();
        }
    window().click(place);
}

void Evening::say_words()
{
    for (auto letters = 2 + random_.below(8); letters > 0; --letters) {
        if (one_in(30))
            window().move({static_cast<float>(random_.below(1180)), static_cast<float>(300 + random_.below(480))});
        type(sentences_.back().letter);
        // Never after the last letter, so at least one more is typed into whatever the
        // interruption left behind.
        if (letters > 1 && sentences_.back().target.kind == Kind::Person && one_in(80))
            interrupt();
    }
}

void Evening::press_enter()
{
    auto& sentence = sentences_.back();
    // Decided before Enter, while the connection and the target are as the words will meet them. A
    // line without letters of the sentence changes nothing.
    if (sentence.typed > 0)
        sentence.could_be_sent = sentence.is_clear && view().session(product_).status.connected() &&
                                 is_there(sentence.target) && !lies_in_wait();
    sentence.entered |= sentence.typed > 0;
    // With 5 letters taken, they are now part of a channel's name: nobody is owed them, and where
    // the user ends up is unknown. A plain name has 0 taken and keeps the room.
    if (composer().text().starts_with("/join ") && std::exchange(sentence.taken, 0) > 0) {
        room_.reset(); // The words have become a name.
        addressed_.reset();
    }
    if (service_ == Service::Restless)
        bother_the_service();
    // Noted before the key, which may empty the inputs.
    note(fmt::format("Enter, with \"{}\" and \"{}\"", composer().text(), whisper_input().text()));
    window().key("enter");
    elapse(keystroke_);
}

/// Now and then the user deals with what has come up, and goes on as before.
void Evening::look_up()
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
    // Index 0 is the key "1", and at most five presses are made, 3 s apart.
    for (int tries = 0; tries < 5 && !view().is_shown(product_); ++tries) {
        window().key(std::to_string(1 + index_of(product_)));
        elapse(3s);
    }
    has_left_game_ = false;
    panel_open_ = false;
    // The user may come back to another place than they left, so nothing that was believed before
    // is kept.
    addressed_.reset();
    room_.reset();
}

} // namespace app
