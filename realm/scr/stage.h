#pragma once
#include "core/games/scr/protocol.h"
#include "core/games/scr/records.h"
#include "realm/account.h"
#include "realm/audible.h"
#include "realm/classic/link.h"
#include "realm/scr/people.h"

#include <deque>

namespace realm {

/// Who is where in Remastered's chat. Each deed is told to the visitors who would notice it. People and channels
/// stay at their addresses for good.
class ScrStage : public Audible {
public:
    static constexpr std::uint32_t public_channel_id = 9;

    ScrStage();

    ScrPlayer& add(ScrPlayer);
    /// Adds the player on the account's first visit.
    ScrPlayer& player_of(Account const&);
    /// By name or BattleTag, whatever the capitals.
    ScrPlayer* find(std::string_view name);
    ScrPlayer* find(std::uint64_t account_id);
    std::deque<ScrPlayer>& players() { return players_; }

    ScrRoom& public_channel() { return rooms_.front(); }
    ScrRoom* channel(std::uint64_t id);
    /// A new name opens a private channel.
    ScrRoom& channel(std::string_view name);
    std::deque<ScrRoom>& channels() { return rooms_; }

    /// The others are told. The player learns it from the reply to the join.
    void enter(ScrPlayer&, ScrRoom&);
    void leave(ScrPlayer&);
    /// As an operator would: the player is told too.
    void throw_out(ScrPlayer&);
    /// Whoever goes offline leaves the channel.
    void set_mood(ScrPlayer&, Mood);

    /// To the others in the channel.
    void say(ScrPlayer const&, std::string const& text);
    /// To all in the channel.
    void emote(ScrPlayer const&, std::string const& text);
    void whisper_by_name(ScrPlayer const& from, ScrPlayer const& to, std::string const& text);
    /// With an echo for its author.
    void whisper_by_account(ScrPlayer const& from, ScrPlayer const& to, std::string const& text);
    /// The service's own word to one player.
    void announce(ScrPlayer const& to, scr::ScrChatKind, std::string const& text);

    static void tell(ScrPlayer const& to, classic::Method method, proto::Message auto const& message)
    {
        if (to.link)
            to.link->notify(method, proto::encode(message));
    }

private:
    void tell_others(ScrPlayer const& actor, classic::Method, ByteView body);

    std::deque<ScrPlayer> players_;
    std::deque<ScrRoom> rooms_;
};

/// A line as the service relays it.
scr::message::MessageReceived line_of(scr::ScrChatKind, ScrPlayer const& other_person, std::string const& text);

/// Adds the realm's residents. Those who are online sit in the public channel, whose operator Kestrel is.
void bring_in_cast(ScrStage&);

} // namespace realm
