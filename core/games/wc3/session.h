#pragma once
#include "core/classic/channel.h"
#include "core/games/wc3/auth_session.h"
#include "core/games/wc3/chat_state.h"

#include <utility>

namespace wc3 {

/// One connection to Warcraft III's classic service. Notifications that arrive during a request are applied to the
/// state; malformed ones are traced and skipped.
class Wc3ClassicSession {
public:
    /// Authenticates and requests the list of public channels. The timeout applies to each request, now and later.
    static CoreResult<Wc3ClassicSession> start(classic::ClassicChannel, SessionProof const&, Duration timeout, Random&);

    /// Joins the first public channel that admits the user, and waits for its roster. One timeout covers all of this.
    /// Succeeds if there are no public channels.
    CoreResult<> enter_first_channel();

    std::vector<std::string> public_channel_names() const;
    CoreResult<> join_public_channel_named(std::string_view);
    CoreResult<> leave_channel(std::uint8_t slot);
    CoreResult<> send_chat(std::uint8_t slot, std::string_view text);
    CoreResult<> send_whisper(std::uint64_t account_id, std::string_view text);

    /// Applies pending notifications, or else waits for the next ones. Fails with `is_timeout()` if the deadline passes
    /// or the waker fires first. Any other error ends the connection, but notifications before it are applied.
    CoreResult<> pump(Instant deadline, net::Waker const&);
    void close() { channel_.close(); }

    ChatState const& state() const { return state_; }
    Activities take_pending_events() { return std::exchange(state_.activities, {}); }
    std::optional<SecretBytes> take_pending_cookie() { return std::exchange(state_.pending_cookie, {}); }

private:
    Wc3ClassicSession(classic::ClassicChannel channel, Duration timeout)
        : channel_(std::move(channel)), timeout_(timeout)
    {}

    /// Returns the body of a successful reply. Notifications that arrive meanwhile wait for `dispatch_notifications`.
    /// If no reply comes, they are applied at once, since nothing more may arrive.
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
