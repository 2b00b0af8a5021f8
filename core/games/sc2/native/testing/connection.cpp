#include "core/games/sc2/native/testing/connection.h"

#include "system/testing/results.h"

namespace sc2::testing {
namespace {

class ByteByByte final : public net::Stream {
public:
    explicit ByteByByte(std::unique_ptr<net::Stream> stream) : stream_(std::move(stream)) {}

    Result<std::size_t> read(std::span<std::uint8_t> buffer, Duration timeout, net::Waker const* waker) override
    {
        return stream_->read(buffer.first(1), timeout, waker);
    }

    Result<> write(ByteView bytes, Duration timeout) override { return stream_->write(bytes, timeout); }
    net::ShutdownHandle shutdown_handle() const override { return stream_->shutdown_handle(); }
    net::Address peer() const override { return stream_->peer(); }

private:
    std::unique_ptr<net::Stream> stream_;
};

} // namespace

Connection connect_ends()
{
    auto listener = must(net::Listener::open());
    auto client = must(net::TcpStream::connect(net::Address::loopback(listener.port()), patience));
    auto server = must(listener.accept(patience));
    return {std::make_unique<net::TcpStream>(std::move(client)), std::make_unique<net::TcpStream>(std::move(server))};
}

std::unique_ptr<net::Stream> byte_by_byte(std::unique_ptr<net::Stream> stream)
{
    return std::make_unique<ByteByByte>(std::move(stream));
}

Bytes read_exactly(net::Stream& stream, std::size_t count)
{
    Bytes bytes(count);
    for (std::size_t filled = 0; filled < count;)
        filled += must(stream.read(std::span(bytes).subspan(filled), patience));
    return bytes;
}

} // namespace sc2::testing
