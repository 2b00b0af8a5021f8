#include "core/games/sc2/native/transport.h"

#include "system/crypto.h"

#include <array>
#include <utility>

namespace sc2 {
namespace {

constexpr std::size_t receive_block_size = 4096;

std::unique_ptr<Rc4State> keyed_cipher(ByteView key_material, ByteView label)
{
    auto key = crypto::hmac_sha256(key_material, {label});
    auto cipher = std::make_unique<Rc4State>(key);
    wipe(key.data(), key.size());
    return cipher;
}

} // namespace

CoreResult<> NativeTransport::send(ByteView bytes, Duration timeout)
{
    Bytes encrypted;
    if (outbound_cipher_) {
        encrypted = to_bytes(bytes);
        outbound_cipher_->apply(encrypted);
        bytes = encrypted;
    }
    TRY(stream_->write(bytes, timeout));
    return {};
}

CoreResult<> NativeTransport::receive(Duration timeout, net::Waker const* waker)
{
    inbound_.erase(inbound_.begin(), inbound_.begin() + std::exchange(consumed_, 0));
    if (inbound_.size() >= buffer_limit)
        return fail(CoreError::Native, "native record is still incomplete after {} bytes", inbound_.size());

    std::array<std::uint8_t, receive_block_size> block;
    auto const count = stream_->read(block, timeout, waker);
    if (!count && net::is_end_of_stream(count.error()))
        return fail(Error::Kind::Closed, "native Battle.net connection closed");
    if (!count)
        return fail(count.error());

    auto const received = std::span(block).first(*count);
    if (inbound_cipher_)
        inbound_cipher_->apply(received);
    append(inbound_, received);
    return {};
}

CoreResult<> NativeTransport::enable_protection(ByteView key_material, ProtectionLabels const& labels)
{
    if (inbound_cipher_)
        return fail(CoreError::Native, "native transport protection is already enabled");
    inbound_cipher_ = keyed_cipher(key_material, labels.inbound);
    outbound_cipher_ = keyed_cipher(key_material, labels.outbound);
    inbound_cipher_->apply(std::span(inbound_).subspan(consumed_));
    return {};
}

} // namespace sc2
