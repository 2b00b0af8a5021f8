#pragma once
#include "core/games/sc2/native/routing.h"
#include "core/games/sc2/native/transport.h"

#include <memory>
#include <mutex>
#include <type_traits>

namespace realm {

/// The server's end of a native connection. One thread reads; any thread may send or cut.
class NativeLink {
public:
    explicit NativeLink(std::unique_ptr<net::Stream>);

    /// Sends whole records. Fails if the client doesn't read them in time.
    CoreResult<> send(ByteView records);

    /// Waits for the next request. `decode(route, reader)` reads its body and returns a `CoreResult`. If that is
    /// `IncompleteFrame`, `decode` is called again once more bytes have arrived.
    template <typename Decode>
    std::invoke_result_t<Decode&, sc2::Route, sc2::bsn::BitReader&> read(Decode decode, Duration timeout = net::forever)
    {
        for (;;) {
            if (transport_.buffered().size() >= sc2::RoutingHeader::byte_length) {
                sc2::bsn::BitReader reader(transport_.buffered());
                auto const route = TRY(read_route(reader));
                auto request = decode(route, reader);
                if (request)
                    transport_.consume(sc2::bsn::bytes_for_bits(reader.position()));
                if (request || !request.error().is(CoreError::IncompleteFrame))
                    return request;
            }
            TRY(transport_.receive(timeout));
        }
    }

    /// Only for the reading thread.
    CoreResult<> enable_protection(ByteView key_material, sc2::ProtectionLabels const&);

    /// Ends the connection and a blocked `read`.
    void cut() const { shutdown_.shutdown(); }

private:
    static CoreResult<sc2::Route> read_route(sc2::bsn::BitReader&);

    net::ShutdownHandle shutdown_;
    std::mutex sending_;
    sc2::NativeTransport transport_;
};

} // namespace realm
