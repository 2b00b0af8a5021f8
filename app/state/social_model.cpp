#include "app/state/social_model.h"

#include "app/state/timing.h"
#include "core/battle_tag.h"
#include "system/strings.h"
#include "ui/foundation/easing.h"

#include <algorithm>
#include <set>

namespace app {

std::string peer_key(std::string_view name)
{
    return std::string(strip_discriminator(name));
}

SocialEntry SocialEntry::placeholder(std::string_view full_name)
{
    return {.name = peer_key(full_name),
            .full_name = std::string(full_name),
            .target = {WhisperTarget::Name{std::string(full_name)}}};
}

std::string SocialModel::addressee_of(std::string const& key) const
{
    auto const found = addressees.find(key);
    return found != addressees.end() ? found->second : key;
}

std::string SocialModel::key_of(std::string const& name) const
{
    for (auto const& [key, addressee] : addressees)
        if (addressee == name)
            return key;

    auto const key = peer_key(name);
    auto const names_one_person = [&](std::string const& some_name) {
        return some_name != key || targets.contains(key) ||
               std::ranges::count(entries, key, &SocialEntry::full_name) > 0;
    };
    bool const in_use = addressees.contains(key) && (threads.contains(key) || selected_peer == key);
    if (!in_use || !names_one_person(name))
        return key;
    auto const* const known_friend = friend_of(key);
    bool const is_anothers = known_friend ? known_friend->full_name != name : names_one_person(addressee_of(key));
    // No name has a line break in it.
    return is_anothers ? key + '\n' + name : key;
}

SocialEntry const* SocialModel::friend_of(std::string const& key) const
{
    auto const name = addressee_of(key);
    auto found = std::ranges::find(entries, name, &SocialEntry::full_name);
    // Two different numbers are two different people. Where one side has none, the short name has to do, unless we know
    // better who it is.
    if (auto const short_name = peer_key(name); found == entries.end() && !targets.contains(name))
        found =
            std::ranges::find(entries, short_name, name == short_name ? &SocialEntry::name : &SocialEntry::full_name);
    return found != entries.end() ? &*found : nullptr;
}

SocialEntry SocialModel::entry_of(std::string const& key) const
{
    auto const* const known_friend = friend_of(key);
    return known_friend ? *known_friend : SocialEntry::placeholder(addressee_of(key));
}

WhisperTarget SocialModel::target_of(std::string const& key) const
{
    auto const name = addressee_of(key);
    auto const* const known_friend = friend_of(key);
    bool const named_by_number = known_friend && name != known_friend->name && name == known_friend->full_name;
    if (auto const learned = targets.find(name); learned != targets.end() && !named_by_number)
        return learned->second;
    return entry_of(key).target;
}

std::size_t SocialModel::online_friends() const
{
    return static_cast<std::size_t>(std::ranges::count_if(entries, &SocialEntry::online));
}

std::vector<SocialEntry const*> SocialModel::friends_without_thread() const
{
    std::set<SocialEntry const*> with_thread;
    for (auto const& [key, thread] : threads)
        with_thread.insert(friend_of(key));

    std::vector<SocialEntry const*> friends;
    for (auto const& entry : entries)
        if (!with_thread.contains(&entry))
            friends.push_back(&entry);
    std::ranges::stable_sort(friends, {}, [](SocialEntry const* entry) {
        return std::pair(!entry->online(), strings::ascii_lower(entry->name));
    });
    return friends;
}

std::uint64_t SocialModel::unread_total() const
{
    std::uint64_t total = 0;
    for (auto const& [key, count] : unread)
        total += count;
    return total;
}

WhisperThread const* SocialModel::open_thread() const
{
    auto const found = selected_peer ? threads.find(*selected_peer) : threads.end();
    return found != threads.end() ? &found->second : nullptr;
}

void SocialModel::record_whisper(std::string_view peer, std::string text, bool outgoing, std::string time_text,
                                 std::optional<WhisperTarget> way_back)
{
    std::string const name(peer);
    if (way_back)
        targets[name] = *way_back;
    auto const key = key_of(name);
    if (way_back)
        addressees[key] = name;

    auto& thread = threads[key];
    thread.push_back({std::move(time_text), std::move(text), outgoing, thread.empty() ? 0 : thread.back().number + 1});
    if (thread.size() > max_thread_lines)
        thread.pop_front();

    if (selected_peer == key)
        conversation_scroll->to_end();
    else if (!outgoing)
        ++unread[key];
}

void SocialModel::give_back(std::string const& peer, std::string text)
{
    auto const key = key_of(peer);
    if (!conversation_open || selected_peer != key)
        unsent.try_emplace(peer, std::move(text));
    else if (whisper_input->text().empty())
        whisper_input->set_text(text);
}

void SocialModel::open_conversation(std::string const& name, toolkit::Window& window, Instant now)
{
    auto const key = key_of(name);
    if (selected_peer != key || addressee_of(key) != name)
        whisper_input->reset();
    if (auto const returned = unsent.extract(name); returned && whisper_input->text().empty())
        whisper_input->set_text(returned.mapped());
    addressees[key] = name;
    unread.erase(key);

    selected_peer = key;
    conversation_open = input_active = true;
    transition_started = now;
    conversation_scroll->to_end();
    whisper_input->set_placeholder("Whisper " + name);
    whisper_input->focus(window);
}

void SocialModel::back_to_lists(Instant now)
{
    if (!conversation_open)
        return;
    conversation_open = input_active = false;
    transition_started = now;
}

void SocialModel::reset_conversation()
{
    conversation_open = input_active = false;
    transition_started.reset();
    selected_peer.reset();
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
    if (!sliding && !conversation_open && selected_peer)
        reset_conversation();
    return sliding;
}

void SocialModel::forget_friends()
{
    entries.clear();
    // A presence id means nothing to the next session, but the name keeps its bearer apart from a friend's.
    for (auto& [name, target] : targets)
        if (target.get_if<WhisperTarget::MemberId>())
            target = {WhisperTarget::Name{name}};
    collapsed = {};
    reset_conversation();
}

void SocialModel::adopt_account(std::uint64_t account_id)
{
    if (std::exchange(threads_account_id, account_id).value_or(account_id) == account_id)
        return;
    threads.clear();
    unread.clear();
    addressees.clear();
    targets.clear();
    unsent.clear();
}

void SocialModel::clear()
{
    *this = {};
}

} // namespace app
