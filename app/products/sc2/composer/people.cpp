#include "app/products/sc2/composer/people.h"

#include "core/battle_tag.h"
#include "system/find.h"
#include "system/strings.h"
#include "system/unicode.h"

#include <algorithm>
#include <ranges>
#include <set>
#include <unordered_set>

namespace app::composer {
namespace {

/// In the order in which they are offered.
enum class PersonKind { Friend, Member, RecentWhisper };

/// Someone who could be offered. There may be thousands, so it only points at what is known of them.
struct Person {
    PersonKind kind;
    std::string_view name;
    std::string lower_name = unicode::to_lower(name);
    SocialEntry const* entry = nullptr;
    ChannelMember const* member = nullptr;
    OpenChannel const* channel = nullptr;
    Conversation const* conversation = nullptr;

    /// Friends whose presence is unknown count as offline, members don't.
    bool offline() const { return entry ? !entry->online() : member && member->presence == PresenceStatus::Offline; }
};

char32_t folded(char32_t character)
{
    if (character < 0x80)
        return static_cast<char32_t>(strings::ascii_lower(static_cast<char>(character)));
    auto const lower = unicode::characters(unicode::to_lower(unicode::encode(character)));
    return lower.size() == 1 ? lower.front() : character;
}

/// Where the match ends, if the needle stands at `start`.
std::optional<std::size_t> match_at(std::string_view haystack, std::size_t start, std::string_view needle)
{
    for (std::size_t offset = 0; offset < needle.size();)
        if (start == haystack.size() ||
            folded(unicode::next_character(haystack, start)) != folded(unicode::next_character(needle, offset)))
            return std::nullopt;
    return start;
}

bool matches(std::string_view name, std::string_view query)
{
    return query.empty() || find_ignoring_case(name, query);
}

void add_members(std::vector<Person>& people, OpenChannel const& channel, std::string_view query)
{
    for (auto const& member : channel.members)
        if (matches(member.name, query))
            people.push_back(
                {.kind = PersonKind::Member, .name = bare_name(member), .member = &member, .channel = &channel});
}

/// Each name once, from the first source that has it.
std::vector<Person> reachable_people(Sc2UiState const& ui, SocialModel const& social, std::string_view query)
{
    std::vector<Person> people;
    for (auto const& entry : social.entries)
        if (matches(entry.name, query))
            people.push_back({.kind = PersonKind::Friend, .name = entry.name, .entry = &entry});
    for (auto const& channel : ui.tabs.open)
        add_members(people, channel, query);
    for (auto const* conversation : social.listed_conversations())
        if (auto const name = strip_discriminator(conversation->peer.name); matches(name, query))
            people.push_back({.kind = PersonKind::RecentWhisper, .name = name, .conversation = conversation});

    std::unordered_set<std::string> seen;
    std::erase_if(people, [&seen](Person const& person) { return !seen.insert(person.lower_name).second; });
    return people;
}

Addressee addressee_of(Person const& person)
{
    if (person.entry)
        return {person.entry->full_name};
    if (person.conversation)
        return person.conversation->peer;
    auto const& member = *person.member;
    Addressee addressee{member.full_name.empty() ? std::string(person.name) : member.full_name};
    if (member.presence_id)
        addressee.target = {WhisperTarget::MemberId{*member.presence_id}};
    return addressee;
}

std::string place_name(Sc2UiState const& ui, OpenChannel const& channel)
{
    return &channel == ui.selected_channel() ? "this channel" : channel.title;
}

std::string friend_subtitle(Sc2UiState const& ui, SocialEntry const& entry)
{
    if (!entry.online())
        return "Friend · Offline — will deliver";
    auto const lists_them = [&entry](OpenChannel const& channel) {
        return std::ranges::count(channel.members, entry.name, bare_name) > 0;
    };
    if (auto const* selected = ui.selected_channel(); selected && lists_them(*selected))
        return "Friend · " + place_name(ui, *selected);
    auto const other = std::ranges::find_if(ui.tabs.open, lists_them);
    return other != ui.tabs.open.end() ? "Friend · " + place_name(ui, *other) : "Friend";
}

PersonCompletion completion_of(Sc2UiState const& ui, Person const& person)
{
    PersonCompletion completion{.name = std::string(person.name),
                                .subtitle = "Recent whisper",
                                .offline = person.offline(),
                                .addressee = addressee_of(person)};
    if (person.entry) {
        completion.portrait = person.entry->portrait;
        completion.presence = person.entry->presence;
        completion.subtitle = friend_subtitle(ui, *person.entry);
    } else if (person.member) {
        completion.clan_tag = person.member->clan_tag;
        completion.portrait = person.member->portrait;
        completion.presence = person.member->presence;
        completion.subtitle = place_name(ui, *person.channel);
    }
    return completion;
}

ComposerPopupModel rank_people(Sc2UiState const& ui, std::vector<Person> people, ComposerToken const& token)
{
    std::ranges::stable_sort(people, {}, [](Person const& person) {
        return std::tuple(person.kind, person.offline(), std::string_view(person.lower_name));
    });
    ComposerPopupModel model{token};
    for (auto const& person : people | std::views::take(ComposerPopupModel::max_entries))
        model.entries.emplace_back(completion_of(ui, person));
    return model;
}

Person const* named_exactly(std::span<Person const> people, std::string_view name)
{
    return first_with(people, unicode::to_lower(name), &Person::lower_name);
}

Person const* only_one_containing(std::span<Person const> people, std::string_view part)
{
    auto const contains = [part](Person const& person) { return matches(person.name, part); };
    return std::ranges::count_if(people, contains) == 1 ? &*std::ranges::find_if(people, contains) : nullptr;
}

/// Among the friends and those with whom there are whispers.
bool has_a_namesake(SocialModel const& social, Person const& person, Addressee const& addressee)
{
    auto const is_another = [&](SocialEntry const& entry) {
        return unicode::to_lower(entry.name) == person.lower_name && entry.full_name != addressee.name;
    };
    return std::ranges::any_of(social.entries, is_another) ||
           std::ranges::any_of(social.listed_conversations(), [&](auto const* conversation) {
               return is_another(social.entry_of(conversation->peer));
           });
}

} // namespace

std::optional<ByteRange> find_ignoring_case(std::string_view haystack, std::string_view needle)
{
    needle = unicode::trim(needle);
    for (std::size_t start = 0; !needle.empty() && start < haystack.size(); unicode::next_character(haystack, start))
        if (auto const end = match_at(haystack, start, needle))
            return ByteRange{start, *end};
    return std::nullopt;
}

ComposerPopupModel whisper_completions(Sc2UiState const& ui, SocialModel const& social, ComposerToken const& token)
{
    return rank_people(ui, reachable_people(ui, social, token.argument), token);
}

ComposerPopupModel mention_completions(Sc2UiState const& ui, ComposerToken const& token)
{
    std::vector<Person> people;
    if (auto const* channel = ui.selected_channel())
        add_members(people, *channel, token.argument);
    return rank_people(ui, std::move(people), token);
}

AddressedMessage split_whisper(Sc2UiState const& ui, SocialModel const& social, std::string_view argument)
{
    auto const people = reachable_people(ui, social, {});
    auto const words = word_ranges(argument);
    auto const rest_after = [argument](ByteRange word) {
        return std::string(unicode::trim_start(argument.substr(word.end)));
    };

    for (auto const pick : {named_exactly, only_one_containing}) {
        for (auto const word : words | std::views::reverse) {
            auto const typed = argument.substr(0, word.end);
            if (auto const* person = pick(people, typed)) {
                auto addressee = addressee_of(*person);
                bool const begins_so = person->lower_name.starts_with(unicode::to_lower(typed));
                bool const in_doubt = !begins_so || has_a_namesake(social, *person, addressee);
                return {std::move(addressee), rest_after(word), in_doubt};
            }
        }
    }
    return {{std::string(words.front().of(argument))}, rest_after(words.front())};
}

std::optional<WhisperTarget> find_member(Sc2UiState const& ui, std::string const& full_name)
{
    std::set<std::uint32_t> bearers;
    for (auto const& channel : ui.tabs.open)
        for (auto const& member : channel.members)
            if (channel.joined() && member.presence_id && member.full_name == full_name)
                bearers.insert(*member.presence_id);
    if (bearers.size() != 1)
        return std::nullopt;
    return WhisperTarget{WhisperTarget::MemberId{*bearers.begin()}};
}

} // namespace app::composer
