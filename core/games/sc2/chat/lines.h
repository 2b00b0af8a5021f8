#pragma once

#include "core/games/sc2/chat/channels.h"
#include "core/games/sc2/chat/echoes.h"
#include "core/games/sc2/chat/party.h"

namespace sc2::chat {

/// What is said in the channels and in the party, by the user and by others.
class Lines {
public:
    Lines(Link& link, Channels const& channels, Party const& party) : link_(link), channels_(channels), party_(party) {}

    CoreResult<> send(std::uint8_t channel_slot, std::string_view text);
    void on_message(ChatMessage const&);

    /// The next conversation on this index owes us no echoes.
    void on_channel_left(std::uint8_t channel_index);

private:
    ChannelSlot const* find(std::uint8_t channel_slot) const;

    Link& link_;
    Channels const& channels_;
    Party const& party_;
    Echoes<ChatMessage> sent_lines_;
};

} // namespace sc2::chat
