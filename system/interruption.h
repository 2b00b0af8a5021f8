#pragma once

#include <memory>

class Descriptor;

/// Lets one thread break off whatever another does on the network, however deep in a protocol that is: while it is
/// raised, each wait of the covered thread for a socket or pipe fails as `Cancelled`. A wait that can be woken is
/// spared: nothing is under way in it, and its owner has a gentler way to end it. Copies are the same one.
class Interruption {
public:
    Interruption();

    /// Any thread may call these.
    void raise() const;
    void lower() const;

    /// From now until the thread ends.
    void cover_this_thread() const;

    /// What the calling thread has to watch while it waits, if it is covered.
    static Descriptor const* of_this_thread();

private:
    std::shared_ptr<Descriptor> event_;
};
