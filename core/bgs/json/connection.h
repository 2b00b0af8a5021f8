#pragma once
#include "core/bgs/json/methods.h"
#include "core/bgs/json/writer.h"
#include "core/classic/game.h"
#include "core/wire/websocket.h"

#include <functional>

namespace bgs::json {

struct Envelope;

/// One JSON-RPC connection to the front door. It belongs to one thread and reads only while that thread waits in it.
class JsonRpcConnection {
public:
    /// Writes the members of a request's body.
    using Body = std::function<void(Writer&)>;

    /// Opens the game's front door; `connect` comes next. Game, clock and random source must outlive the connection.
    static CoreResult<JsonRpcConnection> open(classic::ClassicGame const&, ServiceProfile const&, Duration timeout,
                                              Clock const&, Random&);
    JsonRpcConnection(wire::WebSocketStream stream, classic::ClassicGame const& game)
        : stream_(std::move(stream)), game_(&game)
    {}

    /// Comes before every other call, and learns `ciid` and `connected_region`.
    CoreResult<> connect();
    /// Mints the credential for the game's next sign-in.
    CoreResult<SecretBytes> generate_auth_token();
    /// Says goodbye, if the peer is still there to hear it.
    void close() { (void)stream_.send_close(); }

    /// Sends a request and waits for its successful response, dropping all else.
    CoreResult<Envelope> call(Procedure const&, Body const&);
    /// Sends a request and returns its token.
    CoreResult<std::uint64_t> send_request(Method, Body const&);
    /// One time-out, for as many envelopes as are read with it.
    wire::Wait begin_wait() const;
    CoreResult<Envelope> read_envelope(wire::Wait&);

    classic::ClassicGame const& game() const { return *game_; }
    wire::WebSocketStream const& stream() const { return stream_; }

    std::optional<SecretBytes> ciid;
    std::optional<std::uint32_t> connected_region;
    bool logged_on = false;
    std::uint64_t next_token = 1;

private:
    wire::WebSocketStream stream_;
    classic::ClassicGame const* game_;
};

CoreError failed_status_error(Procedure const&, std::string_view status);

} // namespace bgs::json
