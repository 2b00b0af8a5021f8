#pragma once
#include <compare>
#include <concepts>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <variant>

namespace sc2 {

/// "General", the public channel in which everyone starts.
constexpr std::uint16_t default_public_channel = 1028;

/// Identifies a conversation across sessions, whatever its slot in each session. Private names compare byte for byte.
struct ConversationKey {
    struct Public {
        std::uint16_t id = default_public_channel;
        auto operator<=>(Public const&) const = default;
    };
    struct Private {
        std::string name;
        auto operator<=>(Private const&) const = default;
    };
    struct Club {
        std::uint32_t id = 0;
        auto operator<=>(Club const&) const = default;
    };
    struct Party {
        std::uint64_t number = 0; ///< A random number for each party. Zero means none.
        auto operator<=>(Party const&) const = default;
    };
    using Value = std::variant<Public, Private, Club, Party>;

    Value value;

    /// The default public channel.
    ConversationKey() : value(Public{default_public_channel}) {}

    template <std::convertible_to<Value> Kind>
    ConversationKey(Kind kind) : value(std::move(kind))
    {}

    static ConversationKey general() { return Public{default_public_channel}; }

    /// The reverse of `text`. Empty if the text identifies no conversation.
    static std::optional<ConversationKey> parse(std::string_view);

    /// "public:1028", "private:name", "club:77" or "party".
    std::string text() const;

    /// Like `text`, but with the party's number, which distinguishes one party from another.
    std::string identity() const;

    /// The title to show until the service has sent a better one.
    std::string fallback_title() const;

    template <typename Kind>
    bool is() const
    {
        return std::holds_alternative<Kind>(value);
    }

    template <typename Kind>
    Kind const* get_if() const
    {
        return std::get_if<Kind>(&value);
    }

    auto operator<=>(ConversationKey const&) const = default;
};

/// Public(1028), Private("name"), Club(77) or Party.
std::string debug_fmt(ConversationKey const&);

} // namespace sc2
