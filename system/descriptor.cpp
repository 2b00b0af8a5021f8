/*
 * Owns file descriptors and waits on them with a time limit. Reads and writes restart when a
 * signal breaks them off, and wait_until does the same without extending its deadline. It watches
 * the descriptor together with something that can end the wait early: the given interrupter, whose
 * readiness alone counts as a timeout, or else the thread's Interruption, which counts as
 * cancellation.
 */
#include "system/descriptor.h"

#include "system/interruption.h"

#include <algorithm>
#include <array>
#include <cerrno>
#include <poll.h>
#include <sys/eventfd.h>
#include <unistd.h>

namespace {

/// Longer than any process runs, but short enough that adding it to an `Instant` can't overflow.
constexpr Duration longest_wait = 24h * 365 * 100;

timespec to_timespec(Duration duration)
{
    return {.tv_sec = duration / 1s, .tv_nsec = duration % 1s / 1ns};
}

} // namespace

Descriptor::~Descriptor()
{
    if (number_ >= 0)
        ::close(number_);
}

Result<Descriptor> Descriptor::adopt(int number)
{
    // errno must still be the one the system call set, so nothing may run in between that could
    // change it.
    if (number < 0)
        return fail(os_error(errno));
    return Descriptor(number);
}

Descriptor Descriptor::event_counter()
{
    Descriptor counter(eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK));
    if (!counter)
        panic("the system must be able to make an event counter");
    return counter;
}

Result<std::size_t> Descriptor::read(std::span<std::uint8_t> buffer) const
{
    auto const count = TEMP_FAILURE_RETRY(::read(number_, buffer.data(), buffer.size()));
    if (count < 0)
        return fail(os_error(errno));
    return static_cast<std::size_t>(count);
}

Result<> Descriptor::write_all(ByteView bytes) const
{
    while (!bytes.empty()) {
        auto const count = TEMP_FAILURE_RETRY(::write(number_, bytes.data(), bytes.size()));
        if (count < 0)
            return fail(os_error(errno));
        // A write may take only part: if 4 of 10 bytes go out, the loop goes on with the last 6.
        bytes = bytes.subspan(count);
    }
    return {};
}

Deadline::Deadline(Duration timeout) : end_(real_clock().now() + std::min(timeout, longest_wait)) {}

Duration Deadline::remaining() const
{
    // ppoll refuses a negative timeout, so a deadline that has passed gives zero.
    return std::max(end_ - real_clock().now(), Duration::zero());
}

Result<> wait_until(Descriptor const& descriptor, Readiness readiness, Deadline deadline, Descriptor const* interrupter)
{
    short const events = readiness == Readiness::Readable ? POLLIN : POLLOUT;
    // ppoll ignores entries with a negative number and leaves their revents 0, so an absent
    // interrupter needs no special case.
    auto const readable = [](Descriptor const* other) { return pollfd{other ? other->number() : -1, POLLIN}; };
    std::array watched{pollfd{descriptor.number(), events}, readable(interrupter),
                       readable(interrupter ? nullptr : Interruption::of_this_thread())};
    for (;;) {
        auto const timeout = to_timespec(deadline.remaining());
        if (ppoll(watched.data(), watched.size(), &timeout, nullptr) >= 0)
            break;
        if (errno != EINTR)
            return fail(os_error(errno));
    }
    // Checked first, so cancellation wins even if the descriptor is ready too.
    if (watched[2].revents != 0)
        return fail(Error::Kind::Cancelled, "the wait was interrupted");
    if (watched[0].revents == 0)
        return fail(os_error(ETIMEDOUT));
    return {};
}
