#pragma once

#include "core/games/sc2/chat/channels.h"
#include "core/games/sc2/chat/echoes.h"
#include "core/games/sc2/chat/party.h"
#include "core/games/sc2/chat/undelivered.h"

namespace sc2::chat {

/// What is said in the channels and in the party, by the user and by others.
class Lines {
public:
    Lines(Link& link, Channels const& channels, Party const& party) : link_(link), channels_(channels), party_(party) {}

    CoreResult<> send(std::uint8_t channel_slot, std::string_view text, session::Audience);
    void on_message(ChatMessage const&);

    /// What was said on this index and hasn't come back never will.
    void on_put_out(std::uint8_t channel_index);
    /// The service answers in order, so it means the oldest line that is still unanswered.
    void on_refusal();

    /// Lines that are known to have reached nobody.
    std::vector<Undelivered::Line> take_refused() { return std::exchange(refused_, {}); }

    /// Null if the user isn't there.
    ChannelSlot const* find(std::uint8_t channel_slot) const;

    std::vector<Undelivered::Line> undelivered(Instant last_record) const;

private:
    struct SentLine {
        ChatMessage copy; ///< As the service will send it back.
        session::Audience audience;
        /// The next one on its index owes us no echoes.
        std::optional<ConversationKey> conversation;
    };

    Link& link_;
    Channels const& channels_;
    Party const& party_;
    Echoes<SentLine> sent_lines_;
    /// Said where the user no longer was. The service may refuse them too.
    Echoes<Undelivered::Line> given_back_;
    std::vector<Undelivered::Line> refused_;
};

} // namespace sc2::chat
