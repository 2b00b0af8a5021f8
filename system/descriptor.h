#pragma once

#include "system/bytes.h"
#include "system/clock.h"
#include "system/result.h"

#include <utility>

/// An open file, socket or pipe, closed by the destructor.
class Descriptor {
public:
    Descriptor() = default;
    explicit Descriptor(int number) : number_(number) {}
    Descriptor(Descriptor&& other) noexcept : number_(std::exchange(other.number_, -1)) {}
    Descriptor& operator=(Descriptor other) noexcept
    {
        std::swap(number_, other.number_);
        return *this;
    }
    ~Descriptor();

    /// Wraps the result of a system call: a descriptor, or -1 with the reason in `errno`.
    static Result<Descriptor> adopt(int number);

    /// An eventfd: readable while its counter isn't 0.
    static Descriptor event_counter();

    int number() const { return number_; }
    explicit operator bool() const { return number_ >= 0; }

    /// Blocks until at least one byte is available. Returns 0 at the end of the file.
    Result<std::size_t> read(std::span<std::uint8_t>) const;
    Result<> write_all(ByteView) const;

private:
    int number_ = -1;
};

/// The point in real time at which a wait times out.
class Deadline {
public:
    explicit Deadline(Duration timeout);
    Duration remaining() const;

private:
    Instant end_;
};

enum class Readiness { Readable, Writable };

/// Waits until the descriptor is ready or has failed. Times out at the deadline, or once `interrupter` is readable.
/// Without an interrupter, the thread's `Interruption` cancels the wait.
Result<> wait_until(Descriptor const&, Readiness, Deadline, Descriptor const* interrupter = nullptr);
