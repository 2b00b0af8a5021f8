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

namespace {

bool has_number(std::string_view name)
{
    return strip_discriminator(name) != name;
}

bool has_only_a_name(Addressee const& peer)
{
    return !peer.target || peer.target->get_if<WhisperTarget::Name>();
}

/// How sure we are that two descriptions are of one person.
enum class Likeness { None, ShortName, Name, Identity };

struct Description {
    Description(Addressee const& peer) : name(peer.name), target(peer.target ? &*peer.target : nullptr) {}
    Description(SocialEntry const& entry) : name(entry.full_name), target(&entry.target) {}

    bool has_account() const
    {
        return target && (target->get_if<WhisperTarget::AccountId>() || target->get_if<WhisperTarget::Wc3Account>());
    }

    std::string_view name;
    WhisperTarget const* target;
};

Likeness likeness(Description const& one, Description const& other)
{
    // A presence id may have been another's before.
    if (one.target && other.target && *one.target == *other.target && !one.target->get_if<WhisperTarget::MemberId>())
        return Likeness::Identity;
    if (one.has_account() && other.has_account())
        return Likeness::None;
    if (one.name == other.name)
        return Likeness::Name;

    // Two different numbers are two different people. Where one side has none, the short name has to do, unless we know
    // better who both are.
    bool const may_be_one = !(has_number(one.name) && has_number(other.name)) && !(one.target && other.target);
    bool const share_a_name = strip_discriminator(one.name) == strip_discriminator(other.name);
    return may_be_one && share_a_name ? Likeness::ShortName : Likeness::None;
}

/// Nobody, if all are different people.
template <class People, class Comparison>
auto* most_alike(People& people, Comparison const& likeness_of)
{
    decltype(&people.front()) found = nullptr;
    auto most = Likeness::None;
    for (auto& person : people) {
        if (auto const alike = likeness_of(person); alike > most) {
            most = alike;
            found = &person;
        }
    }
    return found;
}

/// What we know of a person only grows.
void learn(Addressee& peer, Addressee const& news)
{
    if (has_number(news.name))
        peer.name = news.name;
    if (!peer.target || !has_only_a_name(news))
        peer.target = news.target;
}

} // namespace

SocialEntry SocialEntry::placeholder(std::string_view full_name)
{
    return {.name = peer_key(full_name),
            .full_name = std::string(full_name),
            .target = {WhisperTarget::Name{std::string(full_name)}}};
}

SocialEntry const* SocialModel::friend_of(Addressee const& peer) const
{
    return most_alike(entries, [&peer](SocialEntry const& entry) { return likeness(peer, entry); });
}

SocialEntry SocialModel::entry_of(Addressee const& peer) const
{
    auto const* const known_friend = friend_of(peer);
    return known_friend ? *known_friend : SocialEntry::placeholder(peer.name);
}

WhisperTarget SocialModel::target_of(Addressee const& peer) const
{
    auto const* const known_friend = friend_of(peer);
    // The friends list is the first to know where a friend is, but a name without a number may be another's too.
    if (known_friend && (has_number(peer.name) || has_only_a_name(peer)))
        return known_friend->target;
    return peer.target.value_or(WhisperTarget{WhisperTarget::Name{peer.name}});
}

Conversation& SocialModel::conversation_with(Addressee const& peer)
{
    auto const* const known_friend = friend_of(peer);
    auto* const found = most_alike(conversations, [&](Conversation const& conversation) {
        if (friend_of(conversation.peer) != known_friend)
            return Likeness::None;
        return std::max(likeness(peer, conversation.peer), known_friend ? Likeness::ShortName : Likeness::None);
    });
    return found ? *found : conversations.emplace_back(Conversation{peer});
}

std::vector<Conversation const*> SocialModel::listed_conversations() const
{
    std::vector<Conversation const*> listed;
    for (auto const& conversation : conversations)
        if (!conversation.thread.empty())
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
    std::set<SocialEntry const*> with_thread;
    for (auto const* conversation : listed_conversations())
        with_thread.insert(friend_of(conversation->peer));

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
    for (auto const& conversation : conversations)
        total += conversation.unread;
    return total;
}

void SocialModel::record_whisper(Addressee const& peer, std::string text, bool outgoing, std::string time_text)
{
    auto& conversation = conversation_with(peer);
    bool const is_selected = selected == &conversation;
    // What has been begun for somebody goes there, even if another of that name turns up.
    bool const is_begun = is_selected && !whisper_input->text().empty();
    if (!is_begun || likeness(peer, conversation.peer) > Likeness::ShortName)
        learn(conversation.peer, peer);

    auto& thread = conversation.thread;
    thread.push_back({std::move(time_text), std::move(text), outgoing, thread.empty() ? 0 : thread.back().number + 1});
    if (thread.size() > max_thread_lines)
        thread.pop_front();

    if (is_selected)
        conversation_scroll->to_end();
    else if (!outgoing)
        ++conversation.unread;
}

bool SocialModel::give_back(Addressee const& peer, std::string const& text)
{
    auto& conversation = conversation_with(peer);
    bool const has_input = selected == &conversation;
    if (!(has_input ? whisper_input->text() : conversation.draft).empty())
        return false;
    if (has_input) {
        whisper_input->set_text(text);
        whisper_input->left_over = true;
    } else {
        conversation.draft = text;
    }
    return true;
}

void SocialModel::open_conversation(Addressee const& peer, toolkit::Window& window, Instant now)
{
    auto& conversation = conversation_with(peer);
    if (selected != &conversation) {
        reset_conversation();
        whisper_input->reset(std::exchange(conversation.draft, {}));
    }
    learn(conversation.peer, peer);
    conversation.unread = 0;

    selected = &conversation;
    conversation_open = input_active = true;
    transition_started = now;
    conversation_scroll->to_end();
    whisper_input->set_placeholder("Whisper " + conversation.peer.name);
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
    if (auto* const left = std::exchange(selected, nullptr))
        left->draft = whisper_input->text();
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
    if (!sliding && !conversation_open && selected)
        reset_conversation();
    return sliding;
}

void SocialModel::forget_friends()
{
    for (auto& conversation : conversations) {
        auto& peer = conversation.peer;
        if (auto const* const known_friend = friend_of(peer))
            peer = {known_friend->full_name, known_friend->target};
        // A presence id means nothing to the next session, but the name keeps its bearer apart from a friend's.
        if (peer.target && peer.target->get_if<WhisperTarget::MemberId>())
            peer.target = {WhisperTarget::Name{peer.name}};
    }
    entries.clear();
    collapsed = {};
    reset_conversation();
}

bool SocialModel::adopt_account(std::uint64_t account_id)
{
    if (std::exchange(conversations_account_id, account_id).value_or(account_id) == account_id)
        return false;
    reset_conversation();
    conversations.clear();
    return true;
}

void SocialModel::clear()
{
    *this = {};
}

} // namespace app
