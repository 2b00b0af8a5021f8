#pragma once

#include "system/bytes.h"
#include "system/path.h"
#include "system/result.h"

#include <functional>
#include <memory>
#include <thread>

class Descriptor;

/// A named place at which the user's other processes can leave short messages for this one.
class Mailbox {
public:
    using Receive = std::function<void(ByteView)>;

    /// Fails when a running process holds the place; one left by a dead process is taken over.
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
