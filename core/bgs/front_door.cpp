#include "core/bgs/front_door.h"

#include "core/wire/connect.h"

namespace bgs {

CoreResult<BgsClient> open_front_door(ServiceProfile const& profile, ProductKind product, Duration timeout,
                                      Clock const& clock, Random& random)
{
    auto const host = TRY(profile.text(service_field::front_door_host));
    auto const port = TRY(profile.port(service_field::front_door_port));
    wire::ConnectOptions options{.clock = clock, .random = random};
    options.sub_protocol = TRY(profile.text(service_field::rpc_sub_protocol));
    options.trust_roots = TRY(profile.trust_roots());

    BgsClient client(TRY(wire::connect_websocket(host, port, timeout, options)), product);
    TRY(client.connect_and_bind());
    return client;
}

} // namespace bgs
