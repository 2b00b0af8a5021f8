#pragma once

#include "core/error.h"
#include "core/games/sc2/conversation_key.h"
#include "core/games/sc2/native/records/chat.h"
#include "system/bytes.h"
#include "system/clock.h"

#include <map>

namespace sc2::chat {

/// The service's numbers for the kinds of conversation.
namespace channel_type {
constexpr std::uint8_t private_channel = 1;
constexpr std::uint8_t party = 3;
constexpr std::uint8_t public_channel = 4;
constexpr std::uint8_t club = 5;
} // namespace channel_type

std::uint8_t channel_type_of(ConversationKey const&);

CoreResult<Bytes> encode_join(ConversationKey const&, std::uint32_t token);

/// Whether an answer without a token could belong to a join of `key`.
bool could_answer(ChatJoin const&, ConversationKey const& key);

/// Fails when the service granted another public channel than the one asked for.
CoreResult<> check_public_join(ConversationKey const& requested, ChatJoin const&);

/// The user's place in a channel after a successful join.
struct Seat {
    std::uint8_t channel_index = 0;
    std::uint32_t member_handle = 0;
};

/// The seat, or the reason why there is none.
CoreResult<Seat> chat_join_outcome(ChatJoin const&);

/// Joins that the service hasn't answered yet, by token. An answer without a token must arrive within 20 s.
class PendingJoins {
public:
    bool holds(std::uint32_t token) const { return pending_.contains(token); }
    void add(std::uint32_t token, ConversationKey, Instant now);

    /// Removes and returns the join to which the answer belongs, if any. Fails if there are several candidates.
    CoreResult<std::optional<ConversationKey>> claim(ChatJoin const&, Instant now);

private:
    struct PendingJoin {
        ConversationKey key;
        Instant requested_at;
    };

    CoreResult<std::optional<std::uint32_t>> guess_token(ChatJoin const&, Instant now) const;

    std::map<std::uint32_t, PendingJoin> pending_;
};

} // namespace sc2::chat
