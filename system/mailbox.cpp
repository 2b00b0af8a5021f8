/*
 * Carries each message over its own connection to a Unix socket that keeps packets whole.
 * `deliver` connects, sends one packet and hangs up. The thread started by `open` accepts one
 * caller after another and passes each packet to `receive`, until the destructor shuts the
 * listening socket down.
 */
#include "system/mailbox.h"

#include "system/descriptor.h"
#include "system/thread.h"

#include <array>
#include <cerrno>
#include <sys/socket.h>
#include <sys/stat.h>
#include <sys/un.h>
#include <unistd.h>

namespace {

constexpr std::size_t longest_message = 256;
/// Messages are read one after another, so a silent sender must not block the others for long.
constexpr auto message_timeout = 1s;

using Attach = int(int, sockaddr const*, socklen_t);

/// Returns a socket that `attach` has bound or connected to `place`.
Result<Descriptor> socket_at(Path const& place, Attach* attach, int flags = 0)
{
    sockaddr_un address{.sun_family = AF_UNIX};
    // The path must leave room for the terminating zero, which the initialization of `address`
    // provides.
    if (place.native().size() >= sizeof address.sun_path)
        return fail(os_error(ENAMETOOLONG));
    place.native().copy(address.sun_path, sizeof address.sun_path);

    auto socket = TRY(Descriptor::adopt(::socket(AF_UNIX, SOCK_SEQPACKET | SOCK_CLOEXEC | flags, 0)));
    fchmod(socket.number(), 0600); // Before `bind` creates the socket's file, so that other users can never connect.
    if (attach(socket.number(), reinterpret_cast<sockaddr const*>(&address), sizeof address) != 0)
        return fail(os_error(errno));
    return socket;
}

Result<Descriptor> call(Path const& place)
{
    // Without blocking, so a full queue of callers is an error at once instead of a wait.
    return socket_at(place, connect, SOCK_NONBLOCK);
}

Result<> take_message(Descriptor const& caller, Mailbox::Receive const& receive)
{
    TRY(wait_until(caller, Readiness::Readable, Deadline(message_timeout)));
    std::array<std::uint8_t, longest_message> message;
    // The size is 0 if the caller hung up without a message, as the probe in `Mailbox::open` does.
    if (auto const size = TRY(caller.read(message)))
        receive(std::span(message).first(size));
    return {};
}

} // namespace

Result<std::unique_ptr<Mailbox>> Mailbox::open(Path const& place, char const* thread_name, Receive receive)
{
    std::error_code ignored;
    std::filesystem::create_directories(place.parent_path(), ignored);
    // A refused connection means that the file exists but nobody listens, and the leftover file
    // would make `bind` fail. If a mailbox does answer, its file stays, and `bind` reports that
    // the address is in use.
    if (auto const holder = call(place); !holder && holder.error().code == ECONNREFUSED)
        unlink(place.c_str());

    auto socket = std::make_shared<Descriptor>(TRY(socket_at(place, bind)));
    if (listen(socket->number(), SOMAXCONN) != 0)
        return fail(os_error(errno));

    std::unique_ptr<Mailbox> mailbox(new Mailbox);
    mailbox->place_ = place;
    mailbox->socket_ = socket;
    // The thread shares the socket and doesn't use the `Mailbox` itself. `thread_name` is captured
    // as a pointer, so the text must live until the thread has read it.
    mailbox->thread_ = std::thread([socket, thread_name, receive = std::move(receive)] {
        name_this_thread(thread_name);
        while (
            Descriptor const caller{int(TEMP_FAILURE_RETRY(accept4(socket->number(), nullptr, nullptr, SOCK_CLOEXEC)))})
            take_message(caller, receive);
    });
    return mailbox;
}

Result<> Mailbox::deliver(Path const& place, ByteView message)
{
    auto const socket = TRY(call(place));
    // MSG_NOSIGNAL turns a vanished receiver into an error; otherwise SIGPIPE could end the
    // process.
    if (send(socket.number(), message.data(), message.size(), MSG_NOSIGNAL) < 0)
        return fail(os_error(errno));
    return {};
}

Mailbox::~Mailbox()
{
    // Removes the name first, so that no new caller finds the socket. The shutdown then wakes the
    // blocked `accept4`, without which `join` would wait forever. A message in progress is
    // finished first, so `receive` must not destroy its own mailbox.
    unlink(place_.c_str());
    shutdown(socket_->number(), SHUT_RDWR);
    thread_.join();
}
