#include "core/games/sc2/chat/session.h"

#include "core/games/sc2/chat/inbound.h"
#include "core/games/sc2/native/requests.h"

namespace sc2::chat {

Sc2ChatSession::Sc2ChatSession(std::unique_ptr<SessionState> state) : state_(std::move(state)) {}
Sc2ChatSession::Sc2ChatSession(Sc2ChatSession&&) noexcept = default;
Sc2ChatSession::~Sc2ChatSession() = default;

CoreResult<Sc2ChatEvent> Sc2ChatSession::pump_inbound()
{
    auto& link = state_->link;
    state_->whispers.report_due();
    if (link.events.empty()) {
        if (!link.client.has_buffered_bytes())
            TRY(state_->clubs.request_own_clubs_if_due());
        TRY(state_->probe.send_if_due());
        TRY(take_in_next_record(*state_));
    }
    auto event = std::move(link.events.front());
    link.events.pop_front();
    return event;
}

Instant Sc2ChatSession::next_due() const
{
    return state_->whispers.next_due();
}

CoreResult<> Sc2ChatSession::join(ConversationKey key)
{
    return state_->channels.join(std::move(key));
}

CoreResult<> Sc2ChatSession::send_chat(std::uint8_t channel_slot, std::string_view text, session::Audience audience)
{
    return state_->lines.send(channel_slot, text, std::move(audience));
}

CoreResult<> Sc2ChatSession::leave(std::uint8_t channel_slot)
{
    if (channel_slot == party_slot)
        return state_->party.leave();
    return state_->channels.leave(channel_slot);
}

CoreResult<> Sc2ChatSession::whisper(Undelivered::Whisper whisper)
{
    return state_->whispers.whisper(std::move(whisper));
}

CoreResult<> Sc2ChatSession::answer_invitation(std::uint8_t channel_index, std::uint64_t party, bool accept)
{
    return state_->party.answer_invitation(channel_index, party, accept);
}

CoreResult<> Sc2ChatSession::answer_club_invitation(std::uint32_t club_id, bool accept)
{
    return state_->clubs.answer_invitation(club_id, accept);
}

CoreResult<> Sc2ChatSession::search_clubs(std::string_view name)
{
    return state_->clubs.search(name);
}

CoreResult<> Sc2ChatSession::send_time_data()
{
    auto& link = state_->link;
    auto const since_epoch = std::chrono::floor<std::chrono::microseconds>(link.clock.wall().time_since_epoch());
    if (since_epoch < 0us)
        return fail(CoreError::Native, "system clock is before the Unix epoch");
    return link.send(native::encode_ping(link.protocol(), since_epoch.count()));
}

CoreResult<> Sc2ChatSession::send_lobby_probe()
{
    auto& link = state_->link;
    auto const frames = TRY(native::encode_lobby_frames(link.protocol(), state_->lobby_sequence));
    state_->lobby_sequence -= frames.size();
    for (auto const& frame : frames)
        TRY(link.send(frame));
    return {};
}

std::string Sc2ChatSession::audience_key(std::uint8_t channel_slot) const
{
    auto const* const slot = state_->lines.find(channel_slot);
    return slot && slot->key ? slot->key->identity() : "";
}

std::vector<ChannelRoster> Sc2ChatSession::member_snapshot() const
{
    std::vector<ChannelRoster> rosters;
    for (auto const& [index, slot] : state_->channels.slots())
        rosters.push_back(channel_roster(slot, index));
    if (auto const* party = state_->party.channel())
        rosters.push_back(channel_roster(*party, party_slot));
    return rosters;
}

NativeClient& Sc2ChatSession::connection()
{
    return state_->link.client;
}

std::vector<Undelivered::Line> Sc2ChatSession::take_refused_lines()
{
    return state_->link.events.empty() ? state_->lines.take_refused() : std::vector<Undelivered::Line>();
}

std::deque<Sc2ChatEvent> Sc2ChatSession::take_events()
{
    state_->whispers.report_all_heard();
    return std::exchange(state_->link.events, {});
}

Undelivered Sc2ChatSession::undelivered() const
{
    auto const last_record = state_->last_record_at;
    return {state_->lines.undelivered(last_record), state_->whispers.undelivered(last_record)};
}

void Sc2ChatSession::shutdown() &&
{
    connection().shutdown_handle().shutdown();
    state_.reset();
}

} // namespace sc2::chat
