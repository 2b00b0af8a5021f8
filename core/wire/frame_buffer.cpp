#include "core/wire/frame_buffer.h"

#include <cstring>

namespace wire {
namespace {

constexpr std::size_t read_block_size = 65'536;

} // namespace

FrameBuffer::FrameBuffer(ByteView early) : bytes_(secret_copy(early)), end_(early.size()) {}

CoreResult<std::optional<frames::DecodedFrame>> FrameBuffer::take_frame()
{
    auto const frame = TRY(frames::decode_frame(std::span(bytes_).first(end_).subspan(begin_)));
    if (frame)
        begin_ += frame->size;
    return frame;
}

Result<> FrameBuffer::fill_from(net::Stream& stream, Duration timeout, net::Waker const* waker)
{
    if (begin_ > 0) {
        std::memmove(bytes_.data(), bytes_.data() + begin_, end_ - begin_);
        end_ -= std::exchange(begin_, 0);
    }
    if (bytes_.size() < end_ + read_block_size)
        bytes_.resize(end_ + read_block_size);
    end_ += TRY(stream.read(std::span(bytes_).subspan(end_), timeout, waker));
    return {};
}

} // namespace wire
