/*
 * Sends chat lines and shows them at once, then waits for the service to send back a copy or a
 * refusal. A sent line stays in `sent_lines_` until its copy claims it; a refusal or the user's
 * removal moves it to `refused_`. Callers address the party by `party_slot`, while the service
 * uses the party's channel index, so both directions translate between the two.
 */
#include "core/games/sc2/chat/lines.h"

#include "core/games/sc2/chat/link.h"
#include "core/games/sc2/native/requests.h"
#include "core/safe_text.h"

#include <algorithm>

namespace sc2::chat {

CoreResult<> Lines::send(std::uint8_t channel_slot, std::string_view text, session::Audience audience)
{
    bool const to_party = channel_slot == party_slot;
    auto const* slot = find(channel_slot);
    if (!slot)
        return fail(CoreError::Native, to_party ? "party channel is not joined" : "chat channel is not joined");
    if (!slot->roster_complete)
        return fail(CoreError::Native, "chat is not ready to send messages");
    if (!slot->local_member)
        return fail(CoreError::Native, "chat channel omitted the local member");

    auto const index = to_party ? party_.channel()->index : channel_slot;
    auto request = TRY(native::encode_chat_message(index, text));
    // The line is registered before it is sent, so it is already on record if sending fails. It is
    // shown only after sending succeeds.
    sent_lines_.expect({{index, *slot->local_member, std::string(text)}, std::move(audience), slot->key},
                       link_.clock.now());
    TRY(link_.send(std::move(request)));
    link_.report(Message{std::string(text), slot->entry_of(*slot->local_member), channel_slot});
    return {};
}

void Lines::on_message(ChatMessage const& message)
{
    auto const channel_slot = party_.is_on(message.channel_index) ? party_slot : message.channel_index;
    auto const* slot = find(channel_slot);
    // The user may have left the channel after sending the line, and another conversation may have this slot.
    auto const is_copied = [&](SentLine const& line) {
        // Without a slot or a key there is no conversation to compare, so the copy alone decides.
        return line.copy == message && (!slot || !slot->key || slot->key == line.conversation);
    };
    // `send` has already reported this line, so reporting its copy would show it twice.
    if (sent_lines_.claim(is_copied, link_.clock.now()))
        return;
    auto sender = slot ? slot->entry_of(message.member_handle) : MemberEntry{.member_handle = message.member_handle};
    link_.report(Message{safe_text(message.body), std::move(sender), channel_slot});
}

void Lines::on_user_removed(std::uint8_t channel_index)
{
    auto const now = link_.clock.now();
    auto const was_said_there = [channel_index](SentLine const& line) {
        return line.copy.channel_index == channel_index;
    };
    while (auto line = sent_lines_.claim(was_said_there, now)) {
        refused_.push_back({std::move(line->copy.body), std::move(line->audience)});
        // A later refusal of this line then finds it here. `refused_.back()` is used because the
        // body has been moved out of `line`.
        given_back_.expect(refused_.back(), now);
    }
}

void Lines::on_refusal()
{
    auto const now = link_.clock.now();
    // This comes first, so that a refusal of a line already given back doesn't use up another line
    // that is still waiting.
    if (given_back_.claim_refused(now))
        return;
    if (auto line = sent_lines_.claim_refused(now))
        refused_.push_back({std::move(line->copy.body), std::move(line->audience)});
}

std::vector<Undelivered::Line> Lines::undelivered(Instant last_record) const
{
    std::vector<Undelivered::Line> lines;
    for (auto& sent : sent_lines_.outstanding(last_record))
        lines.push_back({std::move(sent.copy.body), std::move(sent.audience)});
    return lines;
}

ChannelSlot const* Lines::find(std::uint8_t channel_slot) const
{
    return channel_slot == party_slot ? party_.channel() : channels_.find(channel_slot);
}

} // namespace sc2::chat
