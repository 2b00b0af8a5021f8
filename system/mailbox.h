#pragma once

#include "system/bytes.h"
#include "system/path.h"
#include "system/result.h"

#include <functional>
#include <memory>
#include <thread>

class Descriptor;

/// Receives short messages from the user's other processes, through a Unix socket.
class Mailbox {
public:
    using Receive = std::function<void(ByteView)>;

    /// Fails if a running process already listens at `place`; the socket file of a dead process is replaced.
    /// `receive` runs on a thread with the given name, for each message that isn't empty.
    static Result<std::unique_ptr<Mailbox>> open(Path const& place, char const* thread_name, Receive);

    static Result<> deliver(Path const& place, ByteView message);

    ~Mailbox();

private:
    Mailbox() = default;

    Path place_;
    std::shared_ptr<Descriptor> socket_;
    std::thread thread_;
};
