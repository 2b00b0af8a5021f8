#pragma once
#include "core/bgs/methods.h"
#include "product/product.h"
#include "system/clock.h"

#include <optional>
#include <string>
#include <vector>

namespace realm {

/// How the messages of one answer are put on the line.
enum class Framing {
    /// A frame and a write for each.
    Plain,
    /// All frames in one write.
    Joined,
    /// Each message in two fragments with a ping between them, and each byte in a write of its own.
    Split,
};

/// What becomes of a good stored credential. The refusals come without a web page.
enum class OnCredential { Welcome, RefuseByStatus, RefuseByOutcome };

/// How the front door behaves. Left as it is, well.
struct FrontDoorScript {
    /// What every account owns.
    std::vector<ProductKind> games{all_products.begin(), all_products.end()};
    /// After this much quiet it sends an Echo request, again and again.
    Duration echo_interval = 15s;

    Framing framing = Framing::Plain;
    bool wrong_accept_key = false;
    /// Answered in the place of the one asked for.
    std::optional<std::string> other_sub_protocol;
    /// Tells how the sign-in ended before it answers the request that ended it.
    bool result_first = false;
    OnCredential on_credential = OnCredential::Welcome;
    /// Other than 0, every sign-in ends with it.
    std::uint32_t logon_error = 0;
    /// Answered with "denied".
    std::optional<bgs::Method> denied;
    /// Never answered.
    std::optional<bgs::Method> ignored;
};

} // namespace realm
