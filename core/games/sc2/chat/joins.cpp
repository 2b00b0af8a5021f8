/*
 * Encodes requests to join a conversation and assigns the service's answers to them. A join waits
 * in the pending map under its token, and an answer claims it by that token or, without one, by
 * being its only plausible match. Separate checks then turn the answer into a seat or an error and
 * compare the granted public channel with the requested one.
 */
#include "core/games/sc2/chat/joins.h"

#include "core/games/sc2/chat/link.h"
#include "core/games/sc2/native/records/error_codes.h"
#include "core/games/sc2/native/requests.h"
#include "system/overloaded.h"

namespace sc2::chat {
namespace {

constexpr auto longest_wait_for_answer = 20s;

bool grants_other_public_channel(ChatJoin const& answer, ConversationKey const& key)
{
    auto const* wanted = key.get_if<ConversationKey::Public>();
    // A rejected answer or one without an id never counts as a conflict, so it can still match a
    // public join. With 1028 requested, a successful answer naming 1030 gives true.
    return wanted && answer.success && answer.channel_name_id && answer.channel_name_id != wanted->id;
}

} // namespace

std::uint8_t channel_type_of(ConversationKey const& key)
{
    return std::visit(Overloaded{
                          [](ConversationKey::Public const&) { return channel_type::public_channel; },
                          [](ConversationKey::Private const&) { return channel_type::private_channel; },
                          [](ConversationKey::Club const&) { return channel_type::club; },
                          [](ConversationKey::Party const&) { return channel_type::party; },
                      },
                      key.value);
}

CoreResult<Bytes> encode_join(ConversationKey const& key, std::uint32_t token)
{
    if (auto const* channel = key.get_if<ConversationKey::Public>())
        return native::encode_chat_join_localized(channel->id, token, locale);
    if (auto const* channel = key.get_if<ConversationKey::Private>())
        return native::encode_chat_join_private(channel->name, token);
    if (auto const* club = key.get_if<ConversationKey::Club>())
        return native::encode_chat_join_club(club->id, token);
    return fail(CoreError::Native, "party channels are joined by invitation");
}

bool could_answer(ChatJoin const& answer, ConversationKey const& key)
{
    return answer.channel_type == channel_type_of(key) && !grants_other_public_channel(answer, key);
}

CoreResult<> check_public_join(ConversationKey const& requested, ChatJoin const& answer)
{
    if (grants_other_public_channel(answer, requested))
        return fail(CoreError::Native, "Battle.net joined public channel {} after {} was requested",
                    *answer.channel_name_id, requested.get_if<ConversationKey::Public>()->id);
    return {};
}

CoreResult<Seat> chat_join_outcome(ChatJoin const& answer)
{
    if (!answer.success)
        return fail(CoreError::Server, "Battle.net rejected the chat join: {}",
                    answer.reason ? battlenet_error_text(*answer.reason) : "without an error code");
    if (!answer.channel_index)
        return fail(CoreError::Native, "chat join omitted its channel index");
    if (!answer.member_handle)
        return fail(CoreError::Native, "chat join omitted the local member");
    return Seat{*answer.channel_index, *answer.member_handle};
}

void PendingJoins::add(std::uint32_t token, ConversationKey key, Instant now)
{
    // `emplace` keeps an existing entry, so a token must not be reused while its join is waiting.
    pending_.emplace(token, PendingJoin{std::move(key), now});
}

CoreResult<std::optional<ConversationKey>> PendingJoins::claim(ChatJoin const& answer, Instant now)
{
    auto token = answer.token;
    // An answer that has a token is matched by it alone, whatever its channel type or the age of
    // the join.
    if (!token)
        token = TRY(guess_token(answer, now));
    if (!token || !holds(*token))
        return std::nullopt;
    return std::move(pending_.extract(*token).mapped().key);
}

CoreResult<std::optional<std::uint32_t>> PendingJoins::guess_token(ChatJoin const& answer, Instant now) const
{
    std::optional<std::uint32_t> match;
    for (auto const& [token, join] : pending_) {
        // The limit is exclusive: a join requested exactly 20 s ago is no longer a candidate. It
        // stays in the map, though, and a token can still claim it.
        if (now - join.requested_at >= longest_wait_for_answer || !could_answer(answer, join.key))
            continue;
        // Two candidates can't be told apart. Nothing has been removed at this point, so both
        // joins keep waiting.
        if (match)
            return fail(CoreError::Native, "Battle.net omitted the join token for multiple matching requests");
        match = token;
    }
    return match;
}

} // namespace sc2::chat
