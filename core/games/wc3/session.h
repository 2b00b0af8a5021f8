#pragma once
#include "core/classic/channel.h"
#include "core/games/wc3/auth_session.h"
#include "core/games/wc3/chat_state.h"

#include <utility>

namespace wc3 {

/// One connection to Warcraft III's classic service. Each request is judged by its own reply; what the service tells
/// meanwhile goes into the state, and a notification that makes no sense is traced and skipped.
class Wc3ClassicSession {
public:
    /// Proves the session and learns the public channels. The time-out holds for each request, now and later.
    static CoreResult<Wc3ClassicSession> start(classic::ClassicChannel, SessionProof const&, Duration timeout, Random&);

    /// Joins the first public channel that takes the user in, if there is one, and waits for its roster. One time-out
    /// holds for all of it.
    CoreResult<> enter_first_channel();

    std::vector<std::string> public_channel_names() const;
    CoreResult<> join_public_channel_named(std::string_view);
    CoreResult<> leave_channel(std::uint8_t slot);
    CoreResult<> send_chat(std::uint8_t slot, std::string_view text);
    CoreResult<> send_whisper(std::uint64_t account_id, std::string_view text);

    /// Applies what the service has told during the last request, or else sleeps until it tells something. Reaching the
    /// deadline first, or being woken, is an error that `is_timeout()`. Any other is the end of the connection; what
    /// came before it is in the state.
    CoreResult<> pump(Instant deadline, net::Waker const&);
    void close() { channel_.close(); }

    ChatState const& state() const { return state_; }
    Activities take_pending_events() { return std::exchange(state_.activities, {}); }
    std::optional<SecretBytes> take_pending_cookie() { return std::exchange(state_.pending_cookie, {}); }

private:
    Wc3ClassicSession(classic::ClassicChannel channel, Duration timeout)
        : channel_(std::move(channel)), timeout_(timeout)
    {}

    /// The body of a reply that is no refusal. What the service tells meanwhile waits for `dispatch_notifications`,
    /// unless no reply comes: then it may be the last that is heard.
    CoreResult<SecretBuffer> call(classic::NamedMethod const&, ByteView body, Duration timeout);
    CoreResult<SecretBuffer> call(classic::NamedMethod const& called, ByteView body)
    {
        return call(called, body, timeout_);
    }
    CoreResult<> join_public_channel(ByteView identifier, Duration timeout);
    CoreResult<> take_in_burst(Instant deadline, net::Waker const&);
    void dispatch_notifications();
    void load_clan();
    Instant now() const { return channel_.stream().clock().now(); }

    classic::ClassicChannel channel_;
    Duration timeout_;
    std::vector<SecretBuffer> public_channels_;
    ChatState state_;
};

} // namespace wc3
