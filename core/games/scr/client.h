#pragma once
#include "core/classic/channel.h"
#include "core/games/scr/session.h"

namespace scr {

/// Whom the service takes the user for.
struct ScrAccount {
    std::uint64_t id = 0;
    std::optional<std::string> battle_tag = {};
    std::optional<std::uint32_t> region = {};
};

/// The connection to Remastered's chat. Each request waits for its reply, and a refusal is a `Server` error. Whatever
/// the service has told meanwhile is in `session` afterwards, also after a failure.
class ScrClient {
public:
    ScrClient(classic::ClassicChannel channel, ScrAccount account)
        : account(std::move(account)), channel_(std::move(channel))
    {}

    /// Shows the ticket and enters the chat service, which may correct `account`.
    CoreResult<> start(SecretBytes const& ticket);
    CoreResult<> ping();
    /// Takes leave, waiting only briefly. Nothing works afterwards.
    void disconnect_chat();

    /// Applies the next thing that the service tells. The deadline or a wake ends it with an error that `is_timeout()`.
    CoreResult<> pump(Instant deadline, net::Waker const&);

    CoreResult<> join_channel_by_id(std::uint32_t);
    CoreResult<> join_channel_by_name(std::string const&);
    /// The line joins the session's messages, unless the service will send it back.
    CoreResult<> send_chat(std::string const& text);
    /// Has the service carry out a whole slash line, such as "/away".
    CoreResult<> set_status(std::string const& line);
    /// The service echoes the line.
    CoreResult<> whisper_by_account(std::uint32_t account_id, std::string const& text);
    /// The service does not echo the line.
    CoreResult<> whisper_by_name(std::string const& name, std::string const& text);

    /// Never waits: takes in the answer to the last lookup if it has come, and sends the next one if it is due.
    CoreResult<> fetch_profile_avatar();
    /// When that has to be called again even if nothing arrives.
    std::optional<Instant> next_avatar_turn() const;

    ScrAccount account;
    ScrSession session;

private:
    struct AvatarLookup {
        std::string name;
        std::uint32_t token;
    };

    CoreResult<SecretBuffer> call(classic::Method, ByteView body = {}, Duration timeout = 30s);
    /// For a request whose reply says no more than "done".
    CoreResult<> request(classic::Method, proto::Message auto const&);
    CoreResult<> join(message::JoinChannelRequest const&);
    void apply_pending_requests();
    CoreResult<> collect_avatar();
    std::string own_name() const;
    Instant now() const { return channel_.stream().clock().now(); }

    classic::ClassicChannel channel_;
    std::optional<AvatarLookup> avatar_lookup_;
    /// When the lookup under way has failed, or else when the next may be sent.
    Instant avatar_due_ = now();
};

} // namespace scr
