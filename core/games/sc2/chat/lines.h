#pragma once

#include "core/games/sc2/chat/channels.h"
#include "core/games/sc2/chat/echoes.h"
#include "core/games/sc2/chat/party.h"
#include "core/games/sc2/chat/undelivered.h"

namespace sc2::chat {

/// Sends and receives chat lines in the channels and the party.
class Lines {
public:
    Lines(Link& link, Channels const& channels, Party const& party) : link_(link), channels_(channels), party_(party) {}

    CoreResult<> send(std::uint8_t channel_slot, std::string_view text, session::Audience);
    void on_message(ChatMessage const&);

    /// The user was removed from the channel on this index. Lines whose copy hasn't arrived yet count as refused.
    void on_user_removed(std::uint8_t channel_index);
    /// The service answers in order, so a refusal means the oldest unanswered line.
    void on_refusal();

    /// Lines that are known to have reached nobody.
    std::vector<Undelivered::Line> take_refused() { return std::exchange(refused_, {}); }

    /// Null if the user isn't in this channel.
    ChannelSlot const* find(std::uint8_t channel_slot) const;

    std::vector<Undelivered::Line> undelivered(Instant last_record) const;

private:
    struct SentLine {
        ChatMessage copy; ///< The line as the service will send it back.
        session::Audience audience;
        /// Where the line was sent. A later conversation with the same index sends no copy of it.
        std::optional<ConversationKey> conversation;
    };

    Link& link_;
    Channels const& channels_;
    Party const& party_;
    Echoes<SentLine> sent_lines_;
    /// Lines in `refused_` because of the user's removal. The service may still refuse them.
    Echoes<Undelivered::Line> given_back_;
    std::vector<Undelivered::Line> refused_;
};

} // namespace sc2::chat
