/*
 * Converts conversation keys to and from their text form and derives titles and debug text from
 * them. `text`, `fallback_title` and `debug_fmt` visit the variant with one handler for each
 * alternative, so a new alternative doesn't compile until they handle it, whereas `parse` must be
 * extended by hand. A party's number is not part of `text`, so a party that passes through `text`
 * and `parse` comes back with number 0.
 */
#include "core/games/sc2/conversation_key.h"

#include "system/decimal.h"
#include "system/overloaded.h"
#include "system/strings.h"

#include <fmt/core.h>

namespace sc2 {
namespace {

using Public = ConversationKey::Public;
using Private = ConversationKey::Private;
using Club = ConversationKey::Club;
using Party = ConversationKey::Party;

template <typename Kind>
std::optional<ConversationKey> parse_numbered(std::string_view id)
{
    // The number type is that of the kind's `id`, so the limits differ: 70000 is too large for a
    // public channel's 16 bits but is a valid club.
    auto const number = strings::parse_decimal<decltype(Kind::id)>(id);
    return number ? std::optional<ConversationKey>(Kind{*number}) : std::nullopt;
}

} // namespace

std::optional<ConversationKey> ConversationKey::parse(std::string_view text)
{
    // If the prefix is missing, zero characters are removed, so the next prefix is tried on the
    // same text.
    auto const consume = [&](std::string_view prefix) {
        auto const found = text.starts_with(prefix);
        text.remove_prefix(found ? prefix.size() : 0);
        return found;
    };
    if (text == "party")
        return Party{};
    if (consume("public:"))
        return parse_numbered<Public>(text);
    if (consume("club:"))
        return parse_numbered<Club>(text);
    // The name is all that follows the first prefix, colons included: "private:club:7" has the
    // name "club:7".
    if (consume("private:") && !text.empty())
        return Private{std::string(text)};
    return std::nullopt;
}

std::string ConversationKey::text() const
{
    return std::visit(Overloaded{
                          [](Public channel) { return "public:" + std::to_string(channel.id); },
                          [](Private const& channel) { return "private:" + channel.name; },
                          [](Club club) { return "club:" + std::to_string(club.id); },
                          [](Party) { return std::string("party"); },
                      },
                      value);
}

std::string ConversationKey::identity() const
{
    // A party with number 5 gives "party:5", which `parse` doesn't accept.
    auto const* const party = get_if<Party>();
    return party ? fmt::format("party:{}", party->number) : text();
}

std::string ConversationKey::fallback_title() const
{
    return std::visit(Overloaded{
                          [](Public channel) {
                              return channel.id == default_public_channel ? "General"
                                                                          : "Public " + std::to_string(channel.id);
                          },
                          [](Private const& channel) { return channel.name; },
                          [](Club club) { return "Group " + std::to_string(club.id); },
                          [](Party) { return std::string("Party"); },
                      },
                      value);
}

std::string debug_fmt(ConversationKey const& key)
{
    return std::visit(Overloaded{
                          [](Public channel) { return "Public(" + std::to_string(channel.id) + ")"; },
                          [](Private const& channel) { return "Private(" + strings::quoted(channel.name) + ")"; },
                          [](Club club) { return "Club(" + std::to_string(club.id) + ")"; },
                          [](Party) { return std::string("Party"); },
                      },
                      key.value);
}

} // namespace sc2
