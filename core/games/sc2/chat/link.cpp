/*
 * Sends encoded requests and draws random 32-bit words for the parts of a chat session.
 */
#include "core/games/sc2/chat/link.h"

#include "system/random.h"

namespace sc2::chat {

CoreResult<> Link::send(CoreResult<Bytes> request)
{
    return client.send_bytes(TRY(std::move(request)));
}

std::uint32_t Link::random_word()
{
    return read_big_endian<std::uint32_t>(random.bytes<4>());
}

} // namespace sc2::chat
