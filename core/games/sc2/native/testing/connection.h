#pragma once
#include "system/net/tcp.h"

#include <memory>

namespace sc2::testing {

/// A timeout that is long enough even on a busy machine.
constexpr Duration patience = 60s;

/// The two ends of a TCP connection on this machine.
struct Connection {
    std::unique_ptr<net::Stream> client;
    std::unique_ptr<net::Stream> server;
};

Connection connect_ends();

/// Wraps a stream so that each read returns a single byte, which splits records at every position.
std::unique_ptr<net::Stream> byte_by_byte(std::unique_ptr<net::Stream>);

Bytes read_exactly(net::Stream&, std::size_t count);

} // namespace sc2::testing
