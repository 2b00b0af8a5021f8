#pragma once
#include "system/net/tcp.h"

#include <memory>

namespace sc2::testing {

/// Long enough for anything that does happen, on a busy machine.
constexpr Duration patience = 60s;

/// The two ends of a TCP connection on this machine.
struct Connection {
    std::unique_ptr<net::Stream> client;
    std::unique_ptr<net::Stream> server;
};

Connection connect_ends();

/// The same stream, but each read gives one byte: whoever reads it meets every record cut at every place.
std::unique_ptr<net::Stream> byte_by_byte(std::unique_ptr<net::Stream>);

Bytes read_exactly(net::Stream&, std::size_t count);

} // namespace sc2::testing
