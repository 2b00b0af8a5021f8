/*
 * Turns a session header and its events into one JSON text, appended piece by piece to a single
 * string. `batch` opens the outer object, `field` writes a key and passes the content to the
 * `value` overload for its type, and these call `field` again for nested objects. Commas come from
 * `separate`, which looks at the last character written, so the writer keeps no state besides the
 * text.
 */
#include "app/uplink/batch_json.h"

#include "system/strict_json.h"
#include "system/unicode.h"

namespace app {
namespace {

constexpr std::uint32_t format_version = 1;

/// In the order of `LiveFeedEvent`.
constexpr std::string_view kind_texts[] = {
    "session_started", "sync_started", "session_synced", "joined", "left",    "roster",    "member_joined",
    "member_left",     "roster_delta", "message",        "notice", "dropped", "heartbeat", "session_ended",
};
// Catches a missing or surplus text, but not two texts in the wrong order.
static_assert(std::size(kind_texts) == std::variant_size_v<LiveFeedEvent>);

class Writer {
public:
    // The text is moved out at the end, so a writer serves for one batch.
    std::string batch(SessionHeader const& session, std::span<StampedLiveFeedEvent const> events) &&
    {
        object([&] {
            field("v", format_version);
            field("session", session);
            field("events", events);
        });
        return std::move(json_);
    }

private:
    void separate()
    {
        // A bracket at the end means that the container was just opened and needs no comma. Text
        // content cannot mislead this check: a body of "a[" ends in its closing quote. The string
        // must not be empty here, so the outer `object` comes first.
        if (json_.back() != '{' && json_.back() != '[')
            json_ += ',';
    }

    void object(auto write_fields)
    {
        json_ += '{';
        write_fields();
        json_ += '}';
    }

    template <class T>
    void field(std::string_view key, T const& content)
    {
        // The key is not escaped, so it has to be plain text.
        separate();
        json_.append("\"").append(key).append("\":");
        value(content);
    }

    template <class T>
    void field(std::string_view key, std::optional<T> const& content)
    {
        if (content)
            field(key, *content);
    }

    /// Replaces invalid UTF-8, since one such name would make the service refuse the whole batch.
    void value(std::string_view text) { strict_json::append_text(json_, unicode::repaired(text)); }
    // Chosen for `bool` before the template below, which accepts it too and would write 1. A
    // string literal or a signed number would also convert to `bool` and end up here, so pass a
    // `std::string_view` or an unsigned type.
    void value(bool truth) { json_ += truth ? "true" : "false"; }
    void value(std::unsigned_integral auto number) { json_ += std::to_string(number); }

    template <class T>
    void value(std::span<T const> items)
    {
        json_ += '[';
        for (auto const& item : items) {
            separate();
            value(item);
        }
        json_ += ']';
    }

    void value(SessionHeader const& session)
    {
        object([&] {
            field("id", session.id);
            field("product", session.product);
            field("client_version", session.client_version);
            field("started_at", session.started_at);
        });
    }

    void value(LiveFeedChannel const& channel)
    {
        object([&] {
            field("key", channel.key);
            field("name", channel.name);
        });
    }

    void value(sc2::chat::PortraitRef portrait)
    {
        object([&] {
            field("t", portrait.atlas);
            field("o", portrait.cell);
        });
    }

    void value(LiveFeedMember const& member)
    {
        object([&] {
            field("handle", member.handle);
            field("name", member.name);
            field("clan_tag", member.clan_tag);
            field("presence", member.presence);
            field("portrait", member.portrait);
            field("is_local", member.is_local);
            field("joined_order", member.joined_order);
            field("avatar", member.avatar);
            field("is_operator", member.is_operator);
        });
    }

    void value(StampedLiveFeedEvent const& stamped)
    {
        object([&] {
            field("seq", stamped.seq);
            field("ts", stamped.ts);
            field("kind", kind_texts[stamped.event.index()]);
            std::visit([this](auto const& event) { payload(event); }, stamped.event);
        });
    }

    /// Writes a key for each member that the event has, in an order common to all kinds.
    void payload(auto const& event)
    {
        // These checks run at compile time: a kind without the member skips the key, and so would
        // a renamed member, without an error.
        if constexpr (requires { event.channel; })
            field("channel", event.channel);
        if constexpr (requires { event.complete; })
            field("complete", event.complete);
        if constexpr (requires { event.count; })
            field("count", event.count);
        // The template for spans does not deduce from another container, hence the explicit
        // `std::span`. An empty list is written as [].
        if constexpr (requires { event.users; })
            field("users", std::span(event.users));
        if constexpr (requires { event.user; })
            field("user", event.user);
        if constexpr (requires { event.subkind; })
            field("subkind", event.subkind);
        if constexpr (requires { event.sender; })
            field("sender", event.sender);
        if constexpr (requires { event.body; })
            field("body", event.body);
    }

    std::string json_;
};

} // namespace

std::string batch_json(SessionHeader const& session, std::span<StampedLiveFeedEvent const> events)
{
    return Writer().batch(session, events);
}

} // namespace app
