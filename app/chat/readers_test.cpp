// Whoever is shown is whoever reads it, in every game: no line, and no piece of one, reaches anybody else.

#include "app/products/sc2/actions/conversations.h"
#include "app/products/scr/scr_ui_state.h"
#include "app/products/wc3/wc3_ui_state.h"
#include "app/testing/hasty_evening.h"
#include "realm/scr/portrayal.h"

#include <fmt/core.h>
#include <gtest/gtest.h>

namespace app {
namespace {

// StarCraft II

struct Sc2Evening : HastyEvening {
    // Dot is added twice on purpose: a name with two bearers lets bearers_of() return more than
    // one reader, and person_behind() must then not pick one by name.
    explicit Sc2Evening(std::uint64_t seed) : HastyEvening(ProductKind::StarCraft2, seed)
    {
        auto const held = stage();
        held->listen(ear());
        for (auto const* const name : {"Juniper", "Tinker", "Dot", "Dot"})
            held->enter(held->add({.name = name}), held->channel(ConversationKey::general()));
    }

    // The temporary hold on the stage ends when this returns. The deeds below therefore keep a
    // hold of their own for as long as they use the reference.
    realm::Person& user() { return stage()->named(user_name); }

    // What the window shows

    Reader room_shown() override
    {
        auto const* const tab = sc2_ui().selected_channel();
        return tab ? room_of(*tab) : nullptr;
    }

    Reader party_shown() override
    {
        auto const* const party = sc2_ui().party();
        return party ? room_of(*party) : nullptr;
    }

    bool in_party_mode() override { return sc2_ui().party_mode; }

    /// A party is known by its host.
    Reader room_of(OpenChannel const& tab)
    {
        // An ordinary channel is identified by the address of the stage's channel for its key. Its
        // title is noted on the way, because name_of() has no other source for the names of these
        // rooms.
        if (!tab.is_party()) {
            auto const* const room = &stage()->channel(tab.key);
            rooms_[room] = tab.title;
            return room;
        }
        // The reference creates a null entry for a new tab and is overwritten when a listed member
        // is a known host. Once the host has left, no member matches and the party found earlier
        // is still returned. Until a host has been seen, the result is null.
        auto& room = party_tabs_[tab.tab_id];
        for (auto const& member : tab.members)
            if (auto const party = parties_.find(std::string(bare_name(member))); party != parties_.end())
                room = party->second;
        return room;
    }

    // The target decides if it fits somebody on the stage. Otherwise the name decides, but only if
    // it has exactly one bearer: with two Dots in sight and no matching target, the result is null
    // instead of a guess.
    Reader person_behind(Addressee const& peer) override
    {
        auto const held = stage();
        for (auto const& person : held->people())
            if (is(person, peer.target))
                return &person;
        auto const bearers = bearers_of(peer.name);
        return bearers.size() == 1 ? *bearers.begin() : nullptr;
    }

    // Compares by the one kind of identity that the target holds: account, then toon handle, then
    // toon name. A target of another kind matches nobody, which sends person_behind() on to the
    // name.
    static bool is(realm::Person const& person, WhisperTarget const& target)
    {
        if (auto const* const account = target.get_if<WhisperTarget::AccountId>())
            return person.account_id == account->id;
        if (auto const* const toon = target.get_if<WhisperTarget::Toon>())
            return person.toon() == toon->handle;
        auto const* const toon_name = target.get_if<WhisperTarget::ToonName>();
        return toon_name && person.toon_name() == toon_name->name;
    }

    /// Those whom the window shows, or else anybody.
    Readers bearers_of(std::string_view name) override
    {
        // If one Dot is a friend and the other is out of sight, only the friend is returned. If
        // neither is in sight, both are. person_behind() calls this while it holds the stage, so
        // stage() has to allow nested holds.
        auto const held = stage();
        Readers seen, unseen;
        for (auto const& person : held->people())
            if (person.name == name || person.toon_name().name == name)
                (is_in_sight(&person) ? seen : unseen).insert(&person);
        return seen.empty() ? unseen : seen;
    }

    /// Friends, those whom a tab lists, and those who have whispered.
    bool is_in_sight(Reader reader) override
    {
        // A Reader can also point to a room, and nothing here checks which it is. The cast is
        // valid only if the caller passes a person.
        auto const& person = *static_cast<realm::Person const*>(reader);
        auto const lists_them = [&](OpenChannel const& tab) {
            // A listed member may have no known identity. Such an entry brings nobody into sight,
            // even if its name would fit.
            return std::ranges::any_of(tab.members,
                                       [&](auto const& member) { return member.person && is(person, *member.person); });
        };
        return person.is_friend() || has_whispered(reader) || std::ranges::any_of(sc2_ui().tabs.open, lists_them);
    }

    std::vector<Tab> tabs() override
    {
        std::vector<Tab> tabs;
        for (auto const& tab : sc2_ui().tabs.open)
            tabs.push_back({tab.tab_id, room_of(tab)});
        return tabs;
    }

    Texts transcript_texts() override
    {
        Texts texts;
        // Goes through the open tabs, not just the selected one, so that a line which landed in a
        // hidden tab is found too.
        for (auto const& tab : sc2_ui().tabs.open)
            std::ranges::move(transcript_lines(tab), std::back_inserter(texts));
        return texts;
    }

    Texts tab_drafts() override
    {
        Texts drafts;
        for (auto const& tab : sc2_ui().tabs.open)
            drafts.push_back(tab.draft);
        return drafts;
    }

    std::string lit() override
    {
        // The lit entry can outlast its row, for example when the popup's rows have changed. It
        // counts only while a popup is showing and still has a row for it; otherwise the result is
        // empty.
        auto const& completion = sc2_ui().completion;
        auto const* const popup = completion.showing();
        if (!popup || !popup->row_of(completion.lit))
            return {};
        if (auto const* const channel = std::get_if<ConversationKey>(&completion.lit))
            return channel->text();
        return name_of(person_behind(std::get<Addressee>(completion.lit)));
    }

    std::string picked() override
    {
        // An open conversation in the social overlay takes precedence over the channel tab behind
        // it. The selection is dereferenced unchecked, so conversation_open must imply that
        // somebody is selected.
        auto const& social = view().sc2_session().social;
        if (view().shell_overlay.is_open(ShellOverlay::Social) && social.conversation_open)
            return name_of(person_behind(social.selected->peer));
        auto const* const tab = sc2_ui().selected_channel();
        return tab ? tab->key.text() : "";
    }

    std::string name_of(Reader reader) override
    {
        // The reader is compared by address and not dereferenced, so any pointer may be passed,
        // null included. Parties are searched before rooms_, since room_of() notes titles only for
        // ordinary channels.
        auto const held = stage();
        for (auto const& person : held->people())
            if (reader == &person)
                return person.toon_name().name;
        for (auto const& [host, party] : parties_)
            if (reader == party)
                return host + "'s party";
        auto const room = rooms_.find(reader);
        return room != rooms_.end() ? room->second : reader ? "a room that was never shown" : "nobody";
    }

    // What happens

    std::string command() override
    {
        // Draws 4 to 9 give no command, and neither does 3 without a party, so plain lines are the
        // usual case. Case 0 picks a hall from A to F. Case 1 stops in the middle of a name,
        // whereas case 2 has a full name and the space after it.
        switch (random_.below(10)) {
        case 0: return fmt::format("/join {}-hall", static_cast<char>('A' + random_.below(6)));
        case 1: return one_of({"/w Jun", "/w Tin", "/w Do", "/w un", "/join Cl", "/join Str"});
        case 2: return fmt::format("/w {} ", one_of({"Kestrel", "Juniper", "Dot", "Tinker", "Brick"}));
        case 3: return party_shown() ? "/p " : "";
        default: return "";
        }
    }

    void service_acts() override
    {
        // A repeated entry is a weight. Of eight equal draws, whispers, presence changes and
        // invitations get two each, and being put out and the end of a party get one each.
        constexpr void (Sc2Evening::*deeds[])() = {
            &Sc2Evening::put_the_user_out, &Sc2Evening::whisper, &Sc2Evening::whisper, &Sc2Evening::come_or_go,
            &Sc2Evening::come_or_go,       &Sc2Evening::invite,  &Sc2Evening::invite,  &Sc2Evening::end_a_party};
        (this->*deeds[random_.below(std::size(deeds))])();
    }

    /// Invitations may have taken all places.
    void give_the_user_a_room() override
    {
        {
            // The block ends this hold before settle() runs, so the stage is not kept from others
            // meanwhile. The user leaves his rooms first, which frees the places that the general
            // channel needs.
            auto const held = stage();
            for (auto* const room : held->rooms_of(user()))
                held->put_out(user(), *room, 1);
        }
        settle();
        open_conversation(view(), ConversationKey::general());
    }

    void surprise_user() override { put_the_user_out(); }

    void put_the_user_out()
    {
        auto const held = stage();
        // Without a room there is nothing to draw from, and below(0) would have no valid index to
        // give, so the deed is skipped. The hold spans both the choice and the removal, so the
        // chosen room cannot change in between.
        auto const rooms = held->rooms_of(user());
        if (rooms.empty())
            return;
        auto& room = *rooms[random_.below(rooms.size())];
        note("the user is put out of " + name_of(&room));
        held->put_out(user(), room, 1);
    }

    void whisper()
    {
        auto const held = stage();
        auto const& person = any_named(one_of({"Kestrel", "Juniper", "Dot", "Tinker", "Marrow", "Brick"}));
        // Somebody offline can't whisper, so this turn passes without an event or a note.
        if (!person.is_online())
            return;
        auto const text = greeting_from(&person);
        note(fmt::format("{} whispers: {}", name_of(&person), text));
        held->whisper(person, user(), text);
    }

    void come_or_go()
    {
        auto const held = stage();
        auto& person = any_named(one_of({"Juniper", "Dot", "Tinker", "Sundial"}));
        // The note has to come before the change, because its wording depends on the old presence.
        note(name_of(&person) + (person.is_online() ? " goes" : " comes"));
        held->set_presence(person, person.is_online() ? sc2::PresenceKind::Offline : sc2::PresenceKind::Available);
        // This reads the presence after the flip: online now means that the person has just come,
        // and so enters the general channel. Somebody who goes is not put out of any room here.
        if (person.is_online())
            held->enter(person, held->channel(ConversationKey::general()));
    }

    void invite()
    {
        auto const held = stage();
        auto const hosts = realm::cast();
        auto& host = held->named(hosts[random_.below(hosts.size())].name);
        // No entry is erased from parties_ when a party ends, so a host invites at most once in an
        // evening. This keeps the host's name a unique key.
        if (!host.is_online() || parties_.contains(host.name))
            return;
        note(host.name + " invites the user");
        // The address of the new party is what room_of() later returns as the reader and what
        // name_of() looks up, so it is stored as soon as the party exists.
        parties_[host.name] = &held->invite_to_party(host, user());
    }

    void end_a_party()
    {
        auto const held = stage();
        for (auto* const room : held->rooms_of(user())) {
            if (!room->is_party())
                continue;
            note(name_of(room) + " ends");
            // Iterates over a copy, since put_out() takes members out of the room's own map. The
            // user is among them.
            for (auto const& [id, member] : std::map(room->members))
                held->put_out(*member.person, *room, 1);
            // One deed ends one party. Without a party among the user's rooms, nothing happens and
            // nothing is noted.
            return;
        }
    }

    // The name must have at least one bearer on the stage, or the draw would index an empty list.
    // For "Dot", chance decides between the namesakes.
    realm::Person& any_named(std::string_view name)
    {
        auto const held = stage();
        std::vector<realm::Person*> bearers;
        for (auto& person : held->people())
            if (person.name == name)
                bearers.push_back(&person);
        return *bearers[random_.below(bearers.size())];
    }

    void answer_cards() override
    {
        // One draw sets the answer for the whole call: 0 declines and 1 accepts. It is also part
        // of the button's id, so invitation 7 has the buttons 14 (decline) and 15 (accept).
        auto const accept = random_.below(2);
        for (auto const& invitation : sc2_ui().pending_invitations) {
            toolkit::Id const button{"party-invitation-answer", invitation.invitation_id * 2 + accept};
            // The coin is tossed last, so it is spent only on cards that could be clicked. About
            // half of those are left for a later call.
            if (invitation.answered() || !window().is_in_sight(button) || random_.below(2) == 0)
                continue;
            // An invitation without an inviter's name is compared as an empty string. That ends
            // with no host's name, so the card is skipped.
            auto const party = std::ranges::find_if(parties_, [&](auto const& one) {
                return invitation.inviter_name.value_or("").ends_with(one.first); // A clan tag may stand before it.
            });
            if (party == parties_.end())
                continue;
            note((accept ? "accepts the invitation of " : "declines the invitation of ") + party->first);
            decide(accept ? Decision::Accept : Decision::Decline, party->second);
            // Returning here limits a call to one click, and the loop doesn't go on over a list
            // that the answer may change.
            return window().click(button);
        }
    }

    std::map<std::string, Reader> parties_; ///< By their host. Nobody hosts two.
    std::map<TabId, Reader> party_tabs_;    ///< The host may be the first to leave.
    std::map<Reader, std::string> rooms_;   ///< Those that the window has shown, and how it calls them.
};

// Remastered

struct ScrEvening : HastyEvening {
    explicit ScrEvening(std::uint64_t seed) : HastyEvening(ProductKind::Remastered, seed)
    {
        auto const held = stage();
        held->listen(ear());
        // A friend's BattleTag without its number, and a friend's name for somebody else's character.
        held->enter(held->add({.name = "Junebug", .account_id = 501, .battle_tag = "Juniper#1111"}),
                    held->public_channel());
        held->enter(held->add({.name = "Marlin", .account_id = 502, .battle_tag = "Dot#2222", .is_friend = true}),
                    held->public_channel());
        held->enter(held->add({.name = "Dot", .account_id = 503, .battle_tag = "Heron#3333"}), held->public_channel());
    }

    realm::Held<realm::ScrStage> stage() { return realm->scr_world().stage(); }
    // The explicit string_view selects the find() that takes a name; person_behind() uses the one
    // that takes an account id.
    realm::ScrPlayer& user() { return *stage()->find(std::string_view(user_name)); }

    // What the window shows

    Reader room_shown() override
    {
        auto const* const channel = view().scr_ui->joined_channel();
        return channel ? stage()->channel(std::uint64_t{channel->id}) : nullptr;
    }

    // An account id is exact and is tried first. By name, find() yields one player or null, so no
    // check for several bearers is needed, unlike in the other two games.
    Reader person_behind(Addressee const& peer) override
    {
        auto const held = stage();
        if (auto const* const account = peer.target.get_if<WhisperTarget::AccountId>())
            return held->find(std::uint64_t{account->id});
        return held->find(peer.name);
    }

    /// The service takes "/w", and knows characters first.
    Readers bearers_of(std::string_view name) override
    {
        auto const* const player = stage()->find(name);
        return player ? Readers{player} : Readers{};
    }

    Texts transcript_texts() override
    {
        Texts texts;
        // There is at most one channel here, so its transcript is the only one. Without a channel
        // the list is empty.
        if (auto const& channel = view().scr_ui->channel)
            for (auto const& entry : channel->transcript.entries)
                texts.push_back(channel->text_of(entry));
        return texts;
    }

    std::string name_of(Reader reader) override
    {
        auto const held = stage();
        for (auto const& player : held->players())
            if (reader == &player)
                return fmt::format("{} ({})", player.name, player.battle_tag);
        // Players are given with both name and BattleTag above because the two overlap: "Marlin
        // (Dot#2222)" and "Dot (Heron#3333)" are different people. Rooms need just their name.
        for (auto const& room : held->channels())
            if (reader == &room)
                return room.name;
        return "nobody";
    }

    // What happens

    std::string command() override
    {
        // Draws 3 to 7 give no command, so five lines in eight are plain.
        switch (random_.below(8)) {
        case 0: return fmt::format("/join {}-hall", static_cast<char>('A' + random_.below(6)));
        case 1: return fmt::format("/w {} ", one_of({"Kestrel", "Juniper", "Dot", "Marlin", "Brick"}));
        case 2: return "/me ";
        default: return "";
        }
    }

    void service_acts() override
    {
        // Whispers are listed twice and so make up two draws in five; the other deeds have one
        // each.
        constexpr void (ScrEvening::*deeds[])() = {&ScrEvening::throw_the_user_out, &ScrEvening::move_the_user,
                                                   &ScrEvening::whisper, &ScrEvening::whisper, &ScrEvening::come_or_go};
        (this->*deeds[random_.below(std::size(deeds))])();
    }

    void give_the_user_a_room() override { move_the_user(); }
    void surprise_user() override { random_.below(2) == 0 ? throw_the_user_out() : move_the_user(); }

    void throw_the_user_out()
    {
        note("the user is thrown out");
        auto const held = stage();
        held->throw_out(user());
    }

    void move_the_user()
    {
        auto const held = stage();
        // "A-hall" is also a room that command() can ask for, so the service may move the user to
        // a room that he has joined by himself.
        auto& room = held->channel(one_of({"Den", "Attic", "A-hall"}));
        note("the user is moved to " + room.name);
        // The user enters first, so entrance_to() describes a room that he is already in. The
        // notice then tells his client about the move.
        held->enter(user(), room);
        held->tell(user(), scr::method::channel_entered, entrance_to(room));
    }

    void whisper()
    {
        auto const held = stage();
        // The result of find() is dereferenced unchecked, so each name in this list must exist on
        // the stage. The constructor adds Junebug, Marlin and Dot.
        auto const& person = *held->find(std::string_view(one_of({"Kestrel", "Juniper", "Junebug", "Marlin", "Dot"})));
        auto const text = greeting_from(&person);
        note(fmt::format("{} whispers: {}", name_of(&person), text));
        // Half of the whispers arrive under a name and half under an account, which exercises both
        // branches of person_behind().
        if (random_.below(2) == 0)
            held->whisper_by_name(person, user(), text);
        else
            held->whisper_by_account(person, user(), text);
    }

    void come_or_go()
    {
        auto const held = stage();
        auto& person = *held->find(std::string_view(one_of({"Juniper", "Junebug", "Marlin", "Dot"})));
        // Kept in a variable because set_mood() changes what it is computed from, and the last
        // step still needs the old answer. Any mood but Offline counts as present.
        bool const goes = person.mood != realm::Mood::Offline;
        note(name_of(&person) + (goes ? " goes" : " comes"));
        held->set_mood(person, goes ? realm::Mood::Offline : realm::Mood::Available);
        if (!goes)
            held->enter(person, held->public_channel());
    }
};

// Warcraft III

struct Wc3Evening : HastyEvening {
    explicit Wc3Evening(std::uint64_t seed) : HastyEvening(ProductKind::Warcraft3, seed)
    {
        auto const held = stage();
        held->listen(ear());
        // any_person() later finds this player by the id 501, so the two numbers must stay the
        // same.
        auto& namesake = held->player(501, "Juniper#1111");
        held->set_mood(namesake, realm::Mood::Available);
        held->enter(namesake, held->channels().front());
    }

    realm::Held<realm::Wc3Stage> stage() { return realm->wc3_world().stage(); }
    realm::Wc3Player& user() { return stage()->player(realm::account_named(user_name)); }

    // What the window shows

    Reader room_shown() override
    {
        // A tab is matched to its channel by name, here and in tabs().
        auto const* const tab = view().wc3_ui->tabs.shown();
        return tab ? stage()->channel_named(tab->name) : nullptr;
    }

    Reader person_behind(Addressee const& peer) override
    {
        // The account decides if the target has one. Otherwise the full BattleTag must have
        // exactly one bearer, or the result is null.
        if (auto const* const account = peer.target.get_if<WhisperTarget::Wc3Account>())
            return stage()->find(account->id);
        auto const bearers = bearers_of(peer.name);
        return bearers.size() == 1 ? *bearers.begin() : nullptr;
    }

    Readers bearers_of(std::string_view name) override
    {
        Readers bearers;
        for (auto const* const player :
             stage()->players_who([name](realm::Wc3Player const& player) { return player.battle_tag == name; }))
            bearers.insert(player);
        return bearers;
    }

    std::vector<Tab> tabs() override
    {
        std::vector<Tab> tabs;
        for (auto const& tab : view().wc3_ui->tabs.open)
            tabs.push_back({tab.tab_id, stage()->channel_named(tab.name)});
        return tabs;
    }

    // Tells the base that a draft isn't tied to a tab. Accordingly, tab_drafts() is not overridden
    // here as it is in Sc2Evening.
    bool tabs_share_their_draft() const override { return true; }

    Texts transcript_texts() override
    {
        Texts texts;
        for (auto const& tab : view().wc3_ui->tabs.open)
            std::ranges::transform(tab.transcript.entries, std::back_inserter(texts), Wc3ChannelTab::text_of);
        return texts;
    }

    std::string name_of(Reader reader) override
    {
        auto const held = stage();
        for (auto const* const player : held->players_who([](auto&) { return true; }))
            if (reader == player)
                return player->battle_tag;
        for (auto const& channel : held->channels())
            if (reader == &channel)
                return channel.name;
        return "nobody";
    }

    // What happens

    std::string command() override { return random_.below(8) == 0 ? "/join " + any_channel().name : ""; }

    void service_acts() override
    {
        // Six equal draws: two let the user in, two whisper, one puts him out and one changes
        // somebody's presence.
        constexpr void (Wc3Evening::*deeds[])() = {&Wc3Evening::put_the_user_out, &Wc3Evening::let_the_user_in,
                                                   &Wc3Evening::let_the_user_in,  &Wc3Evening::whisper,
                                                   &Wc3Evening::whisper,          &Wc3Evening::come_or_go};
        (this->*deeds[random_.below(std::size(deeds))])();
    }

    void give_the_user_a_room() override { let_the_user_in(); }

    /// Into another channel, which gets the slot of the first.
    void surprise_user() override
    {
        // If the user is in no channel, the first call does nothing and the second still lets him
        // in.
        put_the_user_out();
        let_the_user_in();
    }

    realm::Wc3Channel& any_channel()
    {
        auto const held = stage();
        return held->channels()[random_.below(held->channels().size())];
    }

    void put_the_user_out()
    {
        auto const held = stage();
        std::vector<realm::Wc3Channel*> rooms;
        // Collects the channels that hold the user, then draws one. An empty list ends the deed
        // before the draw, as there would be nothing to index.
        for (auto& channel : held->channels())
            if (channel.holds(user()))
                rooms.push_back(&channel);
        if (rooms.empty())
            return;
        auto& room = *rooms[random_.below(rooms.size())];
        note("the user is put out of " + room.name);
        held->put_out(user(), room);
    }

    void let_the_user_in()
    {
        // Taken before any_channel(), whose own hold ends on return, so that the channel is still
        // held while the user enters it.
        auto const held = stage();
        auto& channel = any_channel();
        note("the user is let into " + channel.name);
        held->enter(user(), channel);
    }

    void whisper()
    {
        auto const held = stage();
        auto const& person = any_person();
        auto const text = greeting_from(&person);
        note(fmt::format("{} whispers: {}", name_of(&person), text));
        held->whisper(person, user(), text);
    }

    void come_or_go()
    {
        auto const held = stage();
        auto& person = any_person();
        // The note precedes set_mood(), since it is worded by the old mood.
        note(name_of(&person) + (person.is_online() ? " goes" : " comes"));
        held->set_mood(person, person.is_online() ? realm::Mood::Offline : realm::Mood::Available);
        held->enter(person, held->channels().front());
    }

    realm::Wc3Player& any_person()
    {
        auto const name = one_of({"Kestrel", "Juniper", "Brick", "Marrow", "the namesake"});
        // "the namesake" is a marker, not a name on the stage: it stands for account 501 from the
        // constructor. Comparing with a string_view compares the characters, not the addresses of
        // two literals.
        return name == std::string_view("the namesake") ? *stage()->find(501)
                                                        : stage()->player(realm::resident_named(name));
    }
};

/// Both numbers of "SEEDS=1000-2000" are played.
std::pair<std::uint64_t, std::uint64_t> seeds()
{
    // Seeds 1 to 4 are played by default. sscanf() leaves a number that it can't read unchanged,
    // so "SEEDS=3" plays 3 and 4, and a single seed such as 37 needs "SEEDS=37-37".
    unsigned long first = 1, last = 4;
    if (auto const* const wanted = std::getenv("SEEDS"))
        std::sscanf(wanted, "%lu-%lu", &first, &last);
    return {first, last};
}

struct ReadersTest : testing::TestWithParam<std::uint64_t> {};

TEST_P(ReadersTest, StarCraft2)
{
    Sc2Evening(GetParam()).pass();
}

TEST_P(ReadersTest, Remastered)
{
    ScrEvening(GetParam()).pass();
}

TEST_P(ReadersTest, Warcraft3)
{
    Wc3Evening(GetParam()).pass();
}

// testing::Range excludes its end, hence the 1 added: the default becomes Range(1, 5). With three
// games, these four seeds make twelve tests.
INSTANTIATE_TEST_SUITE_P(Seeds, ReadersTest, testing::Range(seeds().first, seeds().second + 1));

} // namespace
} // namespace app
