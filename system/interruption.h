#pragma once

#include <memory>

class Descriptor;

/// Lets one thread abort the network calls of another: while the interruption is raised, each wait of the covered
/// thread for a socket or pipe fails as `Cancelled`. Reads with a `Waker` are exempt: no request is in progress then,
/// and the waker can end them. Copies share one state.
class Interruption {
public:
    Interruption();

    /// Both functions are thread-safe.
    void raise() const;
    void lower() const;

    /// Covers the calling thread until that thread ends.
    void cover_this_thread() const;

    /// The event that the calling thread must poll while waiting; null if no interruption covers the thread.
    static Descriptor const* of_this_thread();

private:
    std::shared_ptr<Descriptor> event_;
};
