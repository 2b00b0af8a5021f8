#include "core/games/wc3/whispers.h"

#include "core/games/wc3/fields.h"

namespace wc3 {

CoreResult<Wc3Activity::Whisper> WhisperPeers::read_whisper(ByteView body, WhisperKind kind)
{
    auto const account_id = proto::find_varint_field(body, 1).value_or(0);
    if (account_id == 0)
        return wire_fault("whisper callback has no account id");
    auto const message = TRY(need_bytes(body, 2, "whisper callback has no message"));

    std::string battle_tag;
    if (auto const field = proto::find_bytes_field(body, 3))
        battle_tag = TRY(read_classic_text(*field, "whisper peer"));
    else if (kind == WhisperKind::Received)
        return wire_fault("received whisper has no sender BattleTag");
    auto text = TRY(read_classic_text(message, "whisper message"));

    auto& peer = names_[account_id];
    if (!battle_tag.empty())
        peer = std::move(battle_tag);
    else if (peer.empty())
        peer = fmt::format("Battle.net account {}", account_id);
    return Wc3Activity::Whisper{peer, std::move(text), account_id, kind == WhisperKind::Echo};
}

} // namespace wc3
