#pragma once
#include "core/classic/methods.h"
#include "realm/account.h"
#include "realm/audible.h"
#include "realm/wc3/people.h"
#include "system/bytes.h"

#include <deque>
#include <functional>
#include <map>

namespace realm {

/// The players, channels and clan of Warcraft III's chat, and every action that residents and visitors can take there.
/// An action notifies the visitors whom it concerns; one that isn't possible does nothing. References stay valid.
class Wc3Stage : public Audible {
public:
    Wc3Stage();

    // People

    /// Returns the player with this account id. A new player is offline and gets a portrait.
    Wc3Player& player(std::uint64_t account_id, std::string battle_tag);
    Wc3Player& player(Resident const& resident) { return player(resident.account_id(), resident.battle_tag()); }
    Wc3Player& player(Account const& account) { return player(account.id, account.battle_tag); }
    Wc3Player* find(std::uint64_t account_id);
    std::vector<Wc3Player*> players_who(std::function<bool(Wc3Player const&)> const&);

    /// A player who goes offline leaves every channel.
    void set_mood(Wc3Player&, Mood);
    void set_friend(Wc3Player&, bool is_friend);

    // Channels. All are public, and clients join the first one automatically.

    std::deque<Wc3Channel>& channels() { return channels_; }
    Wc3Channel* channel_named(std::string_view);
    Wc3Channel* channel_with_id(std::string_view);

    void enter(Wc3Player&, Wc3Channel&);
    /// Creates that many strangers, who enter the channel.
    std::vector<Wc3Player*> populate(Wc3Channel&, std::size_t count);
    void leave(Wc3Player&, Wc3Channel&);
    /// Also notifies the removed visitor, unlike `leave`.
    void put_out(Wc3Player&, Wc3Channel&);

    void say(Wc3Player const&, Wc3Channel const&, std::string_view text);
    /// The author gets an echo only if the whisper is delivered.
    void whisper(Wc3Player const& from, Wc3Player const& to, std::string_view text);

    // The clan

    Wc3Clan const& clan() const { return clan_; }
    std::vector<Wc3Player*> clan_members();
    void set_clan_tag(Wc3Player&, std::string tag);
    void set_message_of_the_day(std::string);

    // Visitors

    /// Sends the visitor's friends and clan. Cuts an earlier connection of the same account.
    Wc3Player& arrive(Account const&, ClassicLink&);
    void depart(Wc3Player&);

private:
    void tell_presence(Wc3Player&);
    void tell_clan(classic::Method, ByteView body);
    void tell_friend(Wc3Player&);

    std::map<std::uint64_t, Wc3Player> players_;
    std::vector<Wc3Player*> visitors_;
    std::deque<Wc3Channel> channels_;
    Wc3Clan clan_;
};

/// Adds all residents to their channels.
void bring_in_cast(Wc3Stage&);

} // namespace realm
