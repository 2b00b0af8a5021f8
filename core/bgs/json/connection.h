#pragma once
#include "core/bgs/json/methods.h"
#include "core/bgs/json/writer.h"
#include "core/classic/game.h"
#include "core/wire/websocket.h"

#include <functional>

namespace bgs::json {

struct Envelope;

/// One JSON-RPC connection to the front door. It belongs to one thread, and reads only while a call waits.
class JsonRpcConnection {
public:
    /// Writes the members of a request's body.
    using Body = std::function<void(Writer&)>;

    /// Connects to the game's front door; call `connect` next. The game, the clock and the random source must outlive
    /// the connection.
    static CoreResult<JsonRpcConnection> open(classic::ClassicGame const&, ServiceProfile const&, Duration timeout,
                                              Clock const&, Random&);
    JsonRpcConnection(wire::WebSocketStream stream, classic::ClassicGame const& game)
        : stream_(std::move(stream)), game_(&game)
    {}

    /// Must succeed before any other call. Sets `ciid` and `connected_region`.
    CoreResult<> connect();
    /// Requests the credential for the game's next sign-in.
    CoreResult<SecretBytes> generate_auth_token();
    /// Sends a close frame, whether the peer is still there or not.
    void close() { (void)stream_.send_close(); }

    /// Sends a request and waits for its successful response. Discards all other messages meanwhile.
    CoreResult<Envelope> call(Procedure const&, Body const&);
    /// Sends a request and returns its token.
    CoreResult<std::uint64_t> send_request(Method, Body const&);
    /// Starts a timeout. It covers all envelopes that are read with the returned `Wait`.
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
