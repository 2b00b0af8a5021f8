/*
 * Keeps one game's friends and whispers, and moves the whisper panel between the lists and a
 * conversation. A whisper finds its conversation by id first and then by the person's target,
 * which the friends list may translate from a character to the friend's own target. A new friends
 * list can thus reveal that two conversations belong to one person, and they are then merged.
 * `selected` points into the list of conversations, which share one input, so unsent text must
 * move to the old conversation's draft before another one is shown.
 */
#include "app/state/social_model.h"

#include "app/state/timing.h"
#include "core/battle_tag.h"
#include "system/find.h"
#include "system/strings.h"
#include "ui/foundation/easing.h"

#include <algorithm>
#include <map>
#include <set>

namespace app {

SocialEntry SocialEntry::of(Addressee const& peer)
{
    return {.name = std::string(strip_discriminator(peer.name)), .full_name = peer.name, .target = peer.target};
}

void Conversation::keep_draft(std::string const& text)
{
    // Joins with a space, so "half a thought" and "and another" become "half a thought and
    // another".
    if (!text.empty())
        draft += draft.empty() ? text : ' ' + text;
}

void SocialModel::set_friends(std::vector<SocialEntry> friends)
{
    // All names are counted before any is changed. Of two friends called "Kit", a single pass
    // would leave the first one without its number.
    std::map<std::string, int> bearers;
    for (auto const& entry : friends)
        ++bearers[entry.name];
    for (auto& entry : friends)
        if (bearers[entry.name] > 1)
            entry.name = entry.full_name;
    entries = std::move(friends);
    // Two conversations can get the same target here. The merge then erases the other one, which
    // `std::list` allows without invalidating this loop's iterator.
    for (auto& conversation : conversations) {
        conversation.peer = known_as(conversation.peer);
        merge_duplicate(conversation);
    }
}

SocialEntry const* SocialModel::friend_of(WhisperTarget const& person) const
{
    return first_where(entries, [&](SocialEntry const& entry) { return entry.is(person); });
}

Addressee SocialModel::known_as(Addressee const& peer) const
{
    auto const* const known_friend = friend_of(peer.target);
    return known_friend ? known_friend->addressee() : peer;
}

SocialEntry SocialModel::entry_of(Addressee const& peer) const
{
    if (auto const* const known_friend = friend_of(peer.target))
        return entry_of(*known_friend);
    auto entry = SocialEntry::of(peer);
    auto const is_namesake = [&](std::string const& name, WhisperTarget const& target) {
        return strip_discriminator(name) == entry.name && target != entry.target;
    };
    if (std::ranges::any_of(entries, [&](auto const& one) { return is_namesake(one.full_name, one.target); }) ||
        std::ranges::any_of(conversations,
                            [&](auto const& one) { return is_namesake(one.peer.name, one.peer.target); }))
        entry.name = entry.full_name;
    return entry;
}

SocialEntry SocialModel::entry_of(SocialEntry known_friend) const
{
    // Compares with the name as shown, number or not. A friend shown as "Bo" stays "Bo" beside
    // "Bo#4", but gets the number beside a conversation with a typed "Bo".
    auto const has_no_other = [&](Addressee const& peer) {
        return peer.name == known_friend.name && peer.target != known_friend.target;
    };
    if (std::ranges::any_of(conversations, has_no_other, &Conversation::peer))
        known_friend.name = known_friend.full_name;
    return known_friend;
}

Conversation& SocialModel::conversation_with(Addressee const& peer, ConversationId id)
{
    // Ids start at 1, so the default 0 matches nothing and the search goes on by person. A merged
    // id leads to the surviving conversation, whatever name the caller passes.
    auto const is_meant = [id](Conversation const& one) { return one.id == id || one.merged_ids.contains(id); };
    if (auto* const known = first_where(conversations, is_meant))
        return *known;
    auto const person = known_as(peer);
    auto const is_theirs = [&](Conversation const& one) { return one.peer.target == person.target; };
    auto* const found = first_where(conversations, is_theirs);
    return found ? *found : conversations.emplace_back(Conversation{++last_id, person});
}

std::vector<Conversation const*> SocialModel::listed_conversations() const
{
    std::vector<Conversation const*> listed;
    for (auto const& conversation : conversations)
        if (conversation.is_listed())
            listed.push_back(&conversation);
    std::ranges::stable_sort(listed, {}, [](auto const* one) { return strip_discriminator(one->peer.name); });
    return listed;
}

std::size_t SocialModel::online_friends() const
{
    return static_cast<std::size_t>(std::ranges::count_if(entries, &SocialEntry::online));
}

std::vector<SocialEntry const*> SocialModel::friends_without_thread() const
{
    std::set<WhisperTarget> with_thread;
    for (auto const* conversation : listed_conversations())
        with_thread.insert(conversation->peer.target);

    std::vector<SocialEntry const*> friends;
    for (auto const& entry : entries)
        if (!with_thread.contains(entry.target))
            friends.push_back(&entry);
    // False sorts before true, so online friends come first: (false, "bo") precedes (true, "abe").
    std::ranges::stable_sort(friends, {}, [](SocialEntry const* entry) {
        return std::pair(!entry->online(), strings::ascii_lower(entry->name));
    });
    return friends;
}

std::uint64_t SocialModel::unread_total() const
{
    std::uint64_t total = 0;
    for (auto const& conversation : conversations)
        total += conversation.unread;
    return total;
}

void SocialModel::record_whisper(Addressee const& peer, std::string text, bool outgoing, std::string time_text,
                                 ConversationId id)
{
    auto& conversation = conversation_with(peer, id);
    auto const person = known_as(peer);
    auto& known = conversation.peer;
    if (strip_discriminator(person.name) != person.name)
        known.name = person.name;
    // A typed name gives way to the target that the session reports. If that person already has a
    // conversation, it is merged into this one, so the reference `conversation` stays valid.
    if (known.target.get_if<WhisperTarget::Name>() && !person.target.get_if<WhisperTarget::Name>()) {
        known.target = person.target;
        merge_duplicate(conversation);
    }

    if (outgoing)
        conversation.unlisted.extract(text);
    auto& thread = conversation.thread;
    thread.push_back({std::move(time_text), std::move(text), outgoing, next_line++});
    // Merging two full threads leaves 1000 lines, so a single new line may have to push out 501.
    while (thread.size() > max_thread_lines)
        thread.pop_front();

    if (selected == &conversation)
        conversation_scroll->to_end();
    else if (!outgoing)
        ++conversation.unread;
}

void SocialModel::merge_duplicate(Conversation& conversation)
{
    auto const other = std::ranges::find_if(conversations, [&](Conversation const& one) {
        return &one != &conversation && one.peer.target == conversation.peer.target;
    });
    if (other == conversations.end())
        return;
    auto& thread = conversation.thread;
    thread.insert(thread.end(), other->thread.begin(), other->thread.end());
    // Line numbers run across all conversations, so sorting by them restores the order in which
    // the lines were recorded.
    std::ranges::sort(thread, {}, &WhisperLine::number);
    conversation.unread += other->unread;
    conversation.keep_draft(other->draft);
    conversation.unlisted.merge(other->unlisted);
    conversation.merged_ids.merge(other->merged_ids);
    conversation.merged_ids.insert(other->id);
    // `selected` must move before the erase below, or it would dangle.
    if (selected == &*other)
        selected = &conversation;
    if (selected == &conversation) {
        conversation.unread = 0;
        conversation_scroll->to_end();
    }
    conversations.erase(other);
}

void SocialModel::report_undelivered(ConversationId id, Addressee const& peer, std::string const& text,
                                     std::string time_text)
{
    auto& conversation = conversation_with(peer, id);
    auto& thread = conversation.thread;
    auto const said = std::find_if(thread.rbegin(), thread.rend(),
                                   [&](WhisperLine const& line) { return line.outgoing && line.text == text; });
    // A copy in `unlisted` means that the refused whisper has no line yet, so an equal line
    // belongs to an earlier whisper and stays. Otherwise the newest equal line is removed. The
    // `base()` of a reverse iterator is one element further on, hence the `std::next`.
    if (conversation.unlisted.extract(text).empty() && said != thread.rend())
        thread.erase(std::next(said).base());
    record_whisper(peer, "Not sent: " + text, true, std::move(time_text), id);
}

void SocialModel::show_conversation(ConversationId id)
{
    auto* const conversation = first_with(conversations, id, &Conversation::id);
    if (!conversation)
        return;
    // The old conversation must take its draft from the input before the new draft replaces the
    // text. A conversation that is still sliding out is already selected, so its input stays
    // untouched.
    if (selected != conversation) {
        reset_conversation();
        whisper_input->reset(std::exchange(conversation->draft, {}));
    }
    conversation->unread = 0;

    selected = conversation;
    conversation_open = true;
    conversation_scroll->to_end();
}

void SocialModel::open_conversation(Addressee const& peer, toolkit::Window& window, Instant now, ConversationId id)
{
    show_conversation(conversation_with(peer, id).id);
    // Set after `show_conversation`, which clears it when it changes the selection.
    transition_started = now;
    whisper_input->focus(window);
}

void SocialModel::back_to_lists(Instant now)
{
    if (!conversation_open)
        return;
    conversation_open = false;
    transition_started = now;
}

void SocialModel::reset_conversation()
{
    conversation_open = false;
    transition_started.reset();
    // A text that was reported as not sent is no draft. It stays selected, and the thread shows it.
    if (auto* const left = std::exchange(selected, nullptr))
        if (!whisper_input->state.all_selected() ||
            !first_with(left->thread, "Not sent: " + whisper_input->text(), &WhisperLine::text))
            left->keep_draft(whisper_input->text());
    whisper_input->reset();
}

float SocialModel::slide_progress(Instant now) const
{
    float const way = transition_started ? ui::eased_progress(*transition_started, now, slide_time) : 1;
    return conversation_open ? way : 1 - way;
}

bool SocialModel::settle(Instant now)
{
    bool const sliding = runs_on(transition_started, slide_time, now);
    // `back_to_lists` leaves `selected` in place for the slide. Once the slide has ended, it is
    // released here and the typed text becomes its draft.
    if (!sliding && !conversation_open && selected)
        reset_conversation();
    return sliding;
}

void SocialModel::forget_friends()
{
    entries.clear();
    collapsed = {};
}

bool SocialModel::adopt_account(std::uint64_t account_id)
{
    // The first account counts as unchanged: empty, then 7 compares 7 with 7 and keeps the
    // whispers. A later 8 is compared with 7 and deletes them.
    if (std::exchange(conversations_account_id, account_id).value_or(account_id) == account_id)
        return false;
    // Must run before the conversations are destroyed, since it writes a draft into the selected
    // one and clears the pointer to it.
    reset_conversation();
    conversations.clear();
    return true;
}

// `last_id` survives, so a late reply that carries an old id can't match a new conversation.
void SocialModel::clear()
{
    *this = {.last_id = last_id};
}

} // namespace app
