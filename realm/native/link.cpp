/*
 * Guards the transport's sending side with one mutex, so that records from several threads don't
 * mix and the switch to encryption can't fall into the middle of a send.
 */
#include "realm/native/link.h"

namespace realm {
namespace {

constexpr Duration send_timeout = 30s;

} // namespace

// The shutdown handle must be taken before the stream moves into the transport, so shutdown_ has
// to stay declared before transport_.
NativeLink::NativeLink(std::unique_ptr<net::Stream> stream)
    : shutdown_(stream->shutdown_handle()), transport_(std::move(stream))
{}

CoreResult<> NativeLink::send(ByteView records)
{
    std::scoped_lock const lock(sending_);
    return transport_.send(records, send_timeout);
}

CoreResult<> NativeLink::enable_protection(ByteView key_material, sc2::ProtectionLabels const& labels)
{
    std::scoped_lock const lock(sending_);
    return transport_.enable_protection(key_material, labels);
}

CoreResult<sc2::Route> NativeLink::read_route(sc2::bsn::BitReader& reader)
{
    if (auto const route = TRY(sc2::native::read_routing_header(reader)).route())
        return *route;
    return fail(CoreError::Native, "native client record has no service slot");
}

} // namespace realm
