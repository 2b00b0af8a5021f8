#pragma once
#include "core/classic/channel.h"
#include "core/games/scr/session.h"

namespace scr {

/// The user's account according to the service.
struct ScrAccount {
    std::uint64_t id = 0;
    std::optional<std::string> battle_tag = {};
    std::optional<std::uint32_t> region = {};
};

/// The connection to Remastered's chat. Each request waits for its reply, and a refusal is a `Server` error.
/// Notifications that arrive meanwhile are applied to `session`, even if the request fails.
class ScrClient {
public:
    ScrClient(classic::ClassicChannel channel, ScrAccount account)
        : account(std::move(account)), channel_(std::move(channel))
    {}

    /// Authenticates with the ticket and connects to the chat service, which may correct `account`.
    CoreResult<> start(SecretBytes const& ticket);
    CoreResult<> ping();
    /// Disconnects, waiting only briefly. The client can't be used afterwards.
    void disconnect_chat();

    /// Applies the next notification. Fails with `is_timeout()` if the deadline passes or the waker fires first.
    CoreResult<> pump(Instant deadline, net::Waker const&);

    CoreResult<> join_channel_by_id(std::uint32_t);
    CoreResult<> join_channel_by_name(std::string const&);
    /// Adds the line to the session's messages, unless the service echoes it.
    CoreResult<> send_chat(std::string const& text);
    /// Has the service execute a slash command, such as "/away".
    CoreResult<> set_status(std::string const& line);
    /// The service echoes the line.
    CoreResult<> whisper_by_account(std::uint32_t account_id, std::string const& text);
    /// The service does not echo the line.
    CoreResult<> whisper_by_name(std::string const& name, std::string const& text);

    /// Never blocks: reads the response to the last lookup if it has arrived, and sends the next lookup if it is due.
    CoreResult<> fetch_profile_avatar();
    /// When to call `fetch_profile_avatar` again even if nothing arrives.
    std::optional<Instant> next_avatar_turn() const;

    ScrAccount account;
    ScrSession session;

private:
    struct AvatarLookup {
        std::string name;
        std::uint32_t token;
    };

    CoreResult<SecretBuffer> call(classic::Method, ByteView body = {}, Duration timeout = 30s);
    /// For requests whose reply has no content.
    CoreResult<> request(classic::Method, proto::Message auto const&);
    CoreResult<> join(message::JoinChannelRequest const&);
    void apply_pending_requests();
    CoreResult<> collect_avatar();
    std::string own_name() const;
    Instant now() const { return channel_.stream().clock().now(); }

    classic::ClassicChannel channel_;
    std::optional<AvatarLookup> avatar_lookup_;
    /// The deadline of the lookup in progress, or else the earliest time for the next one.
    Instant avatar_due_ = now();
};

} // namespace scr
