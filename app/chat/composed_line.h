#pragma once

#include "app/chat/inputs.h"
#include "app/state/product_session.h"

// What the composers of the two classic games have in common.

namespace app {

/// The name in "/join name" or "/j name", whatever the capitals. The line has been trimmed.
std::optional<std::string_view> channel_to_join(std::string_view line);

/// Empties the composer only if a running session has taken the command. Answers whether one has.
bool send_composed(ProductSession const&, ChatInputs&, SessionCommand);

/// What was typed outlasts a lost connection, but is not handed on to another account.
class DraftOwner {
public:
    /// For a game's `follow_inputs`.
    void follow(ProductSession const&, ChatInputs&);

private:
    std::optional<std::uint64_t> account_id_;
};

} // namespace app
