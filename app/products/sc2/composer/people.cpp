/*
 * Finds the people whom a whisper or mention can mean and turns them into popup entries or an
 * addressee. The public functions collect light Person records that point into the UI and social
 * state, then either rank them with rank_people or let split decide how much of the argument is a
 * name. Name comparison rests on match_at, which ignores case and reports where the match ends.
 * Only the finished PersonCompletion and AddressedMessage values leave this code, so the records
 * live no longer than one call.
 */
#include "app/products/sc2/composer/people.h"

#include "core/battle_tag.h"
#include "system/strings.h"
#include "system/unicode.h"

#include <algorithm>
#include <ranges>
#include <set>

namespace app::composer {
namespace {

/// The kinds of people, in the order in which the popup lists them.
enum class PersonKind { Friend, Member, RecentWhisper };

/// A person whom the popup may list. There may be thousands, so `Person` only refers to existing data.
struct Person {
    // Also a sort key in rank_people, so the order of the enumerators decides the order of the
    // list.
    PersonKind kind;
    std::string_view name;
    // Computed once per person for sorting and counting namesakes. It has to stay below `name`,
    // because members are initialised in the order of declaration.
    std::string lower_name = unicode::to_lower(name);
    // One of `entry`, `member` and `conversation` is set, according to `kind`; `channel` is set
    // together with `member`. The member functions and addressee_of dereference the remaining
    // pointer without a check.
    SocialEntry const* entry = nullptr;
    ChannelMember const* member = nullptr;
    OpenChannel const* channel = nullptr;
    Conversation const* conversation = nullptr;

    /// The name with its number.
    std::string_view full_name() const
    {
        return entry ? entry->full_name : member ? member->full_name : conversation->peer.name;
    }
    /// Friends whose presence is unknown count as offline, members don't.
    bool offline() const { return entry ? !entry->online() : member && member->presence == PresenceStatus::Offline; }
};

char32_t folded(char32_t character)
{
    if (character < 0x80)
        return static_cast<char32_t>(strings::ascii_lower(static_cast<char>(character)));
    // A character whose lower case consists of several characters stays as it is, so that the
    // comparison in match_at can go character by character.
    auto const lower = unicode::characters(unicode::to_lower(unicode::encode(character)));
    return lower.size() == 1 ? lower.front() : character;
}

/// Returns the end of the match if the needle stands at `start`.
std::optional<std::size_t> match_at(std::string_view haystack, std::size_t start, std::string_view needle)
{
    // next_character moves the offsets forward itself, hence the loop without an increment. The
    // end of the haystack is checked before each read, so a needle longer than the rest of the
    // haystack is no match.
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

Addressee addressee_of(Person const& person)
{
    if (person.entry)
        return person.entry->addressee();
    if (person.conversation)
        return person.conversation->peer;
    // Only members get here, since entry and conversation are handled above. The full name is
    // preferred because the short one may be shared by several people.
    Addressee addressee{person.member->full_name.empty() ? std::string(person.name) : person.member->full_name};
    if (person.member->person)
        addressee.target = *person.member->person;
    return addressee;
}

void add_members(std::vector<Person>& people, OpenChannel const& channel, std::string_view query)
{
    // A person who is in several channels is added once for each of them; reachable_people removes
    // the repeats, and a single channel needs no such step.
    for (auto const& member : channel.members)
        if (matches(member.name, query) || matches(member.full_name, query))
            people.push_back(
                {.kind = PersonKind::Member, .name = bare_name(member), .member = &member, .channel = &channel});
}

/// Returns everybody who matches the query, each only once. Friends take precedence over channel members, and both over
/// people from whisper conversations.
std::vector<Person> reachable_people(Sc2UiState const& ui, SocialModel const& social, std::string_view query)
{
    // The order of the three loops is the precedence: the removal of repeats below keeps the first
    // record of each target.
    std::vector<Person> people;
    for (auto const& entry : social.entries)
        if (matches(entry.full_name, query))
            people.push_back(
                {.kind = PersonKind::Friend, .name = strip_discriminator(entry.full_name), .entry = &entry});
    for (auto const& channel : ui.tabs.open)
        add_members(people, channel, query);
    for (auto const* conversation : social.listed_conversations())
        if (matches(conversation->peer.name, query))
            people.push_back({.kind = PersonKind::RecentWhisper,
                              .name = strip_discriminator(conversation->peer.name),
                              .conversation = conversation});

    std::set<WhisperTarget> seen;
    std::erase_if(people, [&seen](Person const& person) {
        // A friend can also turn up as a channel member under the character being played.
        // Recording that character along with the friend's own target makes the later member
        // record a repeat.
        if (person.entry && person.entry->character)
            seen.insert(*person.entry->character);
        return !seen.insert(addressee_of(person).target).second;
    });
    // A whisper conversation known only by name is left out if another person in the list has that name.
    std::erase_if(people, [&people](Person const& person) {
        return person.conversation && person.conversation->peer.target.get_if<WhisperTarget::Name>() &&
               std::ranges::count(people, person.lower_name, &Person::lower_name) > 1;
    });
    return people;
}

std::string place_name(Sc2UiState const& ui, OpenChannel const& channel)
{
    // Compares addresses, so the channel must be the object held by the UI state and not a copy.
    return &channel == ui.selected_channel() ? "this channel" : channel.title;
}

std::string friend_subtitle(Sc2UiState const& ui, SocialEntry const& entry)
{
    if (!entry.online())
        return "Friend · Offline — will deliver";
    // Members without a known person can't be compared with the friend and are passed over.
    auto const lists_them = [&entry](OpenChannel const& channel) {
        return std::ranges::any_of(channel.members,
                                   [&](auto const& member) { return member.person && entry.is(*member.person); });
    };
    // The selected channel is tried first, so a friend who is in several channels is shown as
    // being in "this channel".
    if (auto const* selected = ui.selected_channel(); selected && lists_them(*selected))
        return "Friend · " + place_name(ui, *selected);
    auto const other = std::ranges::find_if(ui.tabs.open, lists_them);
    return other != ui.tabs.open.end() ? "Friend · " + place_name(ui, *other) : "Friend";
}

PersonCompletion completion_of(Sc2UiState const& ui, Person const& person)
{
    // Copies the name, because the completion outlives the Person. People from whisper
    // conversations keep the default portrait, presence and clan tag.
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

/// Whether the user has typed the whole name, with its number or without.
bool is_called(Person const& person, std::string_view typed)
{
    // The match must end exactly at the end of the name: for "Ana", typing "ana" ends at 3 of 3
    // and counts, while "an" ends at 2 and doesn't.
    auto const is_all_of = [typed](std::string_view name) { return match_at(name, 0, typed) == name.size(); };
    return !typed.empty() && (is_all_of(person.name) || is_all_of(person.full_name()));
}

ComposerPopupModel rank_people(Sc2UiState const& ui, std::vector<Person> people, ComposerToken const& token)
{
    // False sorts before true, so whole-name matches come first and people who are online precede
    // those offline within a kind. With "ana" typed, a channel member "Ana" is listed above a
    // friend "Anabel". Remaining ties keep the order of collection.
    std::ranges::stable_sort(people, {}, [&token](Person const& person) {
        return std::tuple(!is_called(person, token.argument), person.kind, person.offline(),
                          std::string_view(person.lower_name));
    });
    ComposerPopupModel model{token};
    for (auto const& person : people | std::views::take(ComposerPopupModel::max_entries))
        model.entries.emplace_back(completion_of(ui, person));
    return model;
}

struct Split {
    std::vector<Person> meant;
    std::size_t name_end;
    bool by_whole_name;
};

/// Finds the people whose name the argument begins with. Prefers the longest whole name; without one, the longest part
/// of a name.
std::optional<Split> split(std::vector<Person> const& people, std::string_view argument)
{
    // Limits the attempts, since each one scans all people and the argument may hold a long
    // message.
    constexpr std::size_t most_words_of_a_name = 4;
    auto words = word_ranges(argument);
    words.resize(std::min(words.size(), most_words_of_a_name));
    for (bool const by_whole_name : {true, false}) {
        // Goes from the most words to the fewest. For "Ana Lee hi", the tries are "Ana Lee hi",
        // "Ana Lee" and "Ana", so a person called "Ana Lee" wins over one called "Ana".
        for (auto const word : words | std::views::reverse) {
            auto const typed = argument.substr(0, word.end);
            std::vector<Person> meant;
            // In the second pass the typed text may stand anywhere in the name, not just at its
            // start.
            std::ranges::copy_if(people, std::back_inserter(meant), [=](Person const& person) {
                return by_whole_name ? is_called(person, typed) : matches(person.name, typed);
            });
            if (!meant.empty())
                return Split{std::move(meant), word.end, by_whole_name};
        }
    }
    return std::nullopt;
}

} // namespace

std::optional<ByteRange> find_ignoring_case(std::string_view haystack, std::string_view needle)
{
    // Trimming keeps a space typed after a name from spoiling the match. The returned range refers
    // to bytes of the haystack.
    needle = unicode::trim(needle);
    for (std::size_t start = 0; !needle.empty() && start < haystack.size(); unicode::next_character(haystack, start))
        if (auto const end = match_at(haystack, start, needle))
            return ByteRange{start, *end};
    return std::nullopt;
}

ComposerPopupModel whisper_completions(Sc2UiState const& ui, SocialModel const& social, ComposerToken const& token)
{
    // While only a name is being typed, the whole argument serves as the query.
    auto people = reachable_people(ui, social, token.argument);
    std::string_view message;
    if (people.empty() && !token.argument.empty())
        // The argument already contains a message. The popup is needed only if the name before the message is
        // ambiguous.
        if (auto found = split(reachable_people(ui, social, {}), token.argument); found && found->meant.size() > 1) {
            people = std::move(found->meant);
            message = unicode::trim_start(std::string_view(token.argument).substr(found->name_end));
        }

    auto const exact_matches = std::ranges::count_if(people, [&](auto& one) { return is_called(one, token.argument); });
    // Passes a copy, because the namesakes are counted in `people` afterwards.
    auto model = rank_people(ui, people, token);
    model.is_ambiguous = exact_matches > 1 || !message.empty();
    model.message = message;
    for (auto& entry : model.entries) {
        auto& person = std::get<PersonCompletion>(entry);
        // Counts among all the people found, not just the entries shown, so a namesake cut off by
        // the entry limit still makes the name longer. Two people called "Ana" are both shown by
        // friend name or by the name of their addressee.
        if (std::ranges::count(people, unicode::to_lower(person.name), &Person::lower_name) == 1)
            continue;
        auto const* const known_friend = social.friend_of(person.addressee.target);
        person.name = known_friend ? known_friend->name : person.addressee.name;
    }
    return model;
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
    // The empty query returns everybody; split does the matching, because the argument may include
    // the message.
    auto const found = split(reachable_people(ui, social, {}), argument);
    auto const name_end = found ? found->name_end : word_ranges(argument).front().end;
    AddressedMessage whisper{.name = std::string(argument.substr(0, name_end)),
                             .message = std::string(unicode::trim_start(argument.substr(name_end))),
                             .matches_start = !found || found->by_whole_name};
    // If several people are meant, the addressee stays unset.
    if (!found)
        whisper.addressee = Addressee{whisper.name};
    else if (found->meant.size() == 1) {
        whisper.addressee = addressee_of(found->meant[0]);
        // For a person called "Roland", "ro hi" sets this because "ro" begins the name, while "lan
        // hi" leaves it false: "lan" matches only inside the name.
        whisper.matches_start |= match_at(found->meant[0].name, 0, whisper.name).has_value();
    }
    return whisper;
}

} // namespace app::composer
