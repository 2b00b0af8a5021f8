#include "system/net/stream.h"

#include "system/descriptor.h"

#include <sys/eventfd.h>
#include <sys/socket.h>

namespace net {

Error end_of_stream()
{
    return {Error::Kind::Closed, "the connection was closed"};
}

bool is_end_of_stream(Error const& error)
{
    return error.is_closed() && error.code == 0;
}

Error connection_error(int code)
{
    // When a socket call itself reports a timeout, the connection is dead, so the read must not be repeated.
    auto error = os_error(code);
    if (error.is_timeout())
        error.kind = Error::Kind::Closed;
    return error;
}

Waker::Waker() : event_(std::make_shared<Descriptor>(Descriptor::event_counter())) {}

void Waker::wake() const
{
    eventfd_write(event_->number(), 1);
}

void Waker::reset() const
{
    eventfd_t count = 0;
    eventfd_read(event_->number(), &count);
}

void ShutdownHandle::shutdown() const
{
    // This `shared_ptr` keeps the descriptor open, so that its number can't be reused for another file meanwhile.
    if (auto const socket = socket_.lock())
        ::shutdown(socket->number(), SHUT_RDWR);
}

} // namespace net
