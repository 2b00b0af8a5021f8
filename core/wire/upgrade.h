#pragma once
#include "core/wire/websocket.h"
#include "system/http/message.h"

#include <optional>
#include <string>

/// The HTTP exchange that turns a connection into a WebSocket.
namespace wire {

struct UpgradeRequest {
    /// "host:port"
    std::string authority;
    std::string path;
    std::optional<std::string> sub_protocol;
    std::string key;

    std::string uri() const { return "wss://" + authority + path; }
    /// For the protocol viewer: without the values of the query, which may hold a ticket.
    std::string shown_uri() const;
    /// In the order in which the classic edge expects them.
    http::Headers headers() const;
};

/// The Sec-WebSocket-Accept that answers a Sec-WebSocket-Key.
std::string accept_value_for(std::string_view key);

/// Both functions send the request, then read and check the response. The check is less strict for the classic edge.
CoreResult<WebSocketStream::Upgraded> front_door_upgrade(std::unique_ptr<net::Stream>, UpgradeRequest const&,
                                                         Duration timeout);
CoreResult<WebSocketStream::Upgraded> classic_edge_upgrade(std::unique_ptr<net::Stream>, UpgradeRequest const&,
                                                           Duration timeout);

/// The error for any failure at the front door up to the end of the upgrade.
CoreError handshake_error(std::string_view cause);

} // namespace wire
