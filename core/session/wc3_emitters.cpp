#include "core/session/wc3_emitters.h"

#include "core/trace.h"

#include <utility>

namespace session {

void Wc3Emitters::emit_wc3_chat_activity(wc3::Activities activities)
{
    for (auto& activity : activities) {
        // The recorder drops a channel's lines until it has the roster, so the roster must not wait.
        if (std::holds_alternative<wc3::Wc3Activity::ChannelEntered>(activity.what))
            roster_pause.end();
        recorder_.on_wc3_activity(activity);
        client_.report(ClientEvent::Wc3Chat{std::move(activity)});
    }
}

void Wc3Emitters::emit_wc3_channel_members(wc3::JoinedChannels const& channels, Instant now)
{
    if (roster_pause.due(channels.roster_revision()) > now)
        return;
    auto const sent = roster_pause.begin(channels.roster_revision(), now);
    for (auto const& channel : channels.list()) {
        if (channel.revision > sent) {
            recorder_.on_wc3_channel_members(channel.roster);
            client_.report(ClientEvent::Wc3ChannelMembers{channel.roster});
        }
    }
}

void Wc3Emitters::emit_wc3_friends_snapshot(wc3::Friends const& friends)
{
    if (std::exchange(friends_sent_, friends.revision()) == friends.revision())
        return;
    auto list = friends.list();
    trace::line_fmt("[W3] friends snapshot={}", list.size());
    client_.report(ClientEvent::Wc3Friends{std::move(list)});
}

void Wc3Emitters::emit_wc3_clan_snapshot(wc3::Clan const& clan)
{
    if (std::exchange(clan_sent_, clan.revision()) == clan.revision())
        return;
    trace::line_fmt("[W3] clan snapshot={}", wc3::debug_text(clan.snapshot().state));
    client_.report(ClientEvent::Wc3Clan{clan.snapshot()});
}

} // namespace session
