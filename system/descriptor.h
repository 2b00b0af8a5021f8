#pragma once

#include "system/bytes.h"
#include "system/clock.h"
#include "system/result.h"

#include <utility>

/// An open file, socket or pipe, closed when dropped. For `system/` alone: nothing above it sees a descriptor.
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

    /// Takes what a system call returned: a descriptor, or -1 and the error number.
    static Result<Descriptor> adopt(int number);

    /// Readable while its count is not 0.
    static Descriptor event_counter();

    int number() const { return number_; }
    explicit operator bool() const { return number_ >= 0; }

    /// Waits for at least one byte; 0 at the end.
    Result<std::size_t> read(std::span<std::uint8_t>) const;
    Result<> write_all(ByteView) const;

private:
    int number_ = -1;
};

/// The end of a wait in real time.
class Deadline {
public:
    explicit Deadline(Duration timeout);
    Duration remaining() const;

private:
    Instant end_;
};

enum class Readiness { Readable, Writable };

/// Waits until the descriptor is ready or broken. Times out at the deadline, or once `interrupter` is readable.
/// Without one, it is cancelled by the thread's `Interruption`.
Result<> wait_until(Descriptor const&, Readiness, Deadline, Descriptor const* interrupter = nullptr);
