/*
 * Signals through an eventfd, which waiting threads can poll along with their sockets. It stays
 * readable after `raise` until `lower` reads it.
 */
#include "system/interruption.h"

#include "system/descriptor.h"

#include <sys/eventfd.h>

namespace {

// Shares ownership, so the descriptor outlives the `Interruption` if necessary.
thread_local std::shared_ptr<Descriptor> covering;

} // namespace

Interruption::Interruption() : event_(std::make_shared<Descriptor>(Descriptor::event_counter())) {}

void Interruption::raise() const
{
    eventfd_write(event_->number(), 1);
}

void Interruption::lower() const
{
    eventfd_t count = 0;
    eventfd_read(event_->number(), &count);
}

void Interruption::cover_this_thread() const
{
    covering = event_;
}

Descriptor const* Interruption::of_this_thread()
{
    return covering.get();
}
