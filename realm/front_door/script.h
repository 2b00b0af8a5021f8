#pragma once
#include "core/bgs/methods.h"
#include "product/product.h"
#include "system/clock.h"

#include <optional>
#include <string>
#include <vector>

namespace realm {

/// How the messages of one answer are written to the stream.
enum class Framing {
    /// One frame and one write per message.
    Plain,
    /// All frames in one write.
    Joined,
    /// Two fragments per message with a ping between them, written byte by byte.
    Split,
};

/// The front door's reaction to a valid stored credential. After a refusal, no sign-in page follows.
enum class OnCredential { Welcome, RefuseByStatus, RefuseByOutcome };

/// The front door's behaviour. The defaults are those of a correct server; tests change them.
struct FrontDoorScript {
    /// The games that every account owns.
    std::vector<ProductKind> games{all_products.begin(), all_products.end()};
    /// The front door sends an Echo request whenever a client has been silent for this long.
    Duration echo_interval = 15s;

    Framing framing = Framing::Plain;
    bool wrong_accept_key = false;
    /// Sent in the upgrade response in place of the requested sub-protocol.
    std::optional<std::string> other_sub_protocol;
    /// Sends the logon result before the response to the request that caused it.
    bool result_first = false;
    OnCredential on_credential = OnCredential::Welcome;
    /// If not 0, every sign-in fails with this error.
    std::uint32_t logon_error = 0;
    /// Requests for this method get the status "denied".
    std::optional<bgs::Method> denied;
    /// Requests for this method get no response.
    std::optional<bgs::Method> ignored;
};

} // namespace realm
