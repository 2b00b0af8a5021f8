#pragma once
#include "core/games/scr/protocol.h"
#include "core/games/scr/records.h"
#include "realm/account.h"
#include "realm/audible.h"
#include "realm/classic/link.h"
#include "realm/scr/people.h"

#include <deque>

namespace realm {

/// The players and channels of Remastered's chat. Each action notifies the visitors whom it concerns. References to
/// players and channels stay valid.
class ScrStage : public Audible {
public:
    static constexpr std::uint32_t public_channel_id = 9;

    ScrStage();

    ScrPlayer& add(ScrPlayer);
    /// Adds the player on the account's first visit.
    ScrPlayer& player_of(Account const&);
    /// Finds a player by name or BattleTag, ignoring case.
    ScrPlayer* find(std::string_view name);
    ScrPlayer* find(std::uint64_t account_id);
    std::deque<ScrPlayer>& players() { return players_; }

    ScrRoom& public_channel() { return rooms_.front(); }
    ScrRoom* channel(std::uint64_t id);
    /// Creates a private channel if none has this name.
    ScrRoom& channel(std::string_view name);
    std::deque<ScrRoom>& channels() { return rooms_; }

    /// Notifies only the other members. The player's own client gets a reply to its join request.
    void enter(ScrPlayer&, ScrRoom&);
    void leave(ScrPlayer&);
    /// Removes the player as a channel operator would, and notifies that player too.
    void throw_out(ScrPlayer&);
    /// A player who goes offline leaves the channel.
    void set_mood(ScrPlayer&, Mood);

    /// Sends a line to the other members of the channel.
    void say(ScrPlayer const&, std::string const& text);
    /// Sends an emote to all members of the channel, including the actor.
    void emote(ScrPlayer const&, std::string const& text);
    void whisper_by_name(ScrPlayer const& from, ScrPlayer const& to, std::string const& text);
    /// Also sends an echo to the author.
    void whisper_by_account(ScrPlayer const& from, ScrPlayer const& to, std::string const& text);
    /// Sends a message from the service itself to one player.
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

/// A chat line in the form that clients receive.
scr::message::MessageReceived line_of(scr::ScrChatKind, ScrPlayer const& other_person, std::string const& text);

/// Adds all residents. Those who are online join the public channel, where Kestrel is the operator.
void bring_in_cast(ScrStage&);

} // namespace realm
