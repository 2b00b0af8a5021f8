/*
 * Passes frames between a classic service and its client. Senders on any thread add messages to a
 * locked queue. The connection's thread takes them out, scrambles and writes them between its
 * reads, and drains the queue at the end.
 */
#include "realm/classic/link.h"

namespace realm {
namespace {

/// A client with more unsent bytes than this is cut off.
constexpr std::size_t most_waiting_bytes = 64 << 20;

/// After this many writes, the link reads the client's acknowledgements. The client stops reading if they pile up.
constexpr std::size_t messages_between_reads = 256;

} // namespace

ClassicLink::ClassicLink(ServerSocket socket, classic::Scrambler scrambler, net::ShutdownHandle shutdown)
    : socket_(std::move(socket)), scrambler_(std::move(scrambler)), shutdown_(std::move(shutdown))
{}

CoreResult<classic::ClassicFrame> ClassicLink::next_request(Duration timeout)
{
    auto const start = real_clock().now();
    while (true) {
        bool const more_to_write = TRY(write_some());
        auto const time_left = timeout - (real_clock().now() - start);
        // With messages left to write, the read merely polls. Otherwise it waits for the time
        // left, and the waker can interrupt it when a message is queued.
        auto message = socket_.read(more_to_write ? 0s : std::max<Duration>(time_left, 0s), &waker_);
        for (; message; message = socket_.read(0s)) {
            auto frame = TRY(classic::ClassicFrame::decode(scrambler_.decode(*message)));
            if (!frame.header.answers_a_request())
                return frame;
        }
        // `time_left` dates from before the read, so a timeout normally goes round once more,
        // which also writes newly queued messages.
        if (!message.error().is_timeout() || time_left <= 0s)
            return fail(message.error());
    }
}

CoreResult<> ClassicLink::finish()
{
    while (TRY(write_some())) {
    }
    return {};
}

void ClassicLink::reply(classic::ClassicHeader const& request, ByteView body, std::uint64_t status)
{
    auto header = request.reply();
    header.status = status;
    send_frame(header, body);
}

void ClassicLink::notify(classic::Method method, ByteView body)
{
    send_frame(classic::ClassicHeader::request(method, next_token_++), body);
}

void ClassicLink::send_frame(classic::ClassicHeader const& header, ByteView body)
{
    if (auto const frame = classic::ClassicFrame::encode(header, body))
        send(*frame);
    else
        cut();
}

void ClassicLink::send(ByteView message)
{
    std::scoped_lock const lock(mutex_);
    // Checked before adding, so the queue can exceed the limit by one message.
    if (outbox_bytes_ > most_waiting_bytes)
        return cut();
    outbox_.push_back(to_bytes(message));
    outbox_bytes_ += message.size();
    // If the queue wasn't empty, the thread has already been woken or is still writing.
    if (outbox_.size() == 1)
        waker_.wake();
}

CoreResult<bool> ClassicLink::write_some()
{
    std::unique_lock lock(mutex_);
    // 600 messages take three calls: 256, 256 and 88.
    for (std::size_t count = 0; count < messages_between_reads && !outbox_.empty(); ++count) {
        TRY(socket_.queue(scrambler_.encode(outbox_.front())));
        outbox_bytes_ -= outbox_.front().size();
        outbox_.pop_front();
    }
    bool const more = !outbox_.empty();
    lock.unlock();
    // Flushing can wait for a slow client, which must not hold up senders at the lock.
    TRY(socket_.flush());
    return more;
}

} // namespace realm
