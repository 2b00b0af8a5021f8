// Words go where they were meant, in every game, even if nobody looks: no sentence, and no piece of one, reaches
// anybody else, and nearly all arrive.

#include "app/products/sc2/actions/conversations.h"
#include "app/products/scr/scr_ui_state.h"
#include "app/products/wc3/wc3_ui_state.h"
#include "app/testing/evening.h"
#include "realm/sc2/directory.h"
#include "realm/scr/portrayal.h"

#include <fmt/core.h>
#include <gtest/gtest.h>

namespace app {
namespace {

// StarCraft II

struct Sc2Evening : Evening {
    Sc2Evening(std::uint64_t seed, Service service) : Evening(ProductKind::StarCraft2, seed, service)
    {
        auto const held = stage();
        held->listen(ear());
        // Dot enters twice, so a bare name can stand for two people. With both of them in sight,
        // bearers_of("Dot") yields two readers and person_behind() cannot settle on either by name
        // alone.
        for (auto const* const name : {"Juniper", "Tinker", "Dot", "Dot"})
            held->enter(held->add({.name = name}), held->channel(ConversationKey::general()));
    }

    // Callers such as put_the_user_out() already hold the stage when they come here, and this
    // takes it once more, so nested holds must keep working.
    realm::Person& user() { return stage()->named(user_name); }

    // What the window shows

    Reader room_shown() override
    {
        auto const* const tab = sc2_ui().selected_channel();
        return tab ? room_of(*tab) : nullptr;
    }

    // The targets keep the addresses of persons after the hold has ended, and name_of() later
    // compares such addresses, so the people of the stage must not move in memory during an
    // evening. Two people of one name give two targets that differ only in their reader.
    std::vector<Target> people() override
    {
        auto const held = stage();
        std::vector<Target> people;
        for (auto const& person : held->people())
            if (person.name != user_name && is_in_sight(person))
                people.push_back({Kind::Person, &person, person.name});
        return people;
    }

    // Lists the channels whether or not the user is in them; is_there() tells that apart.
    std::vector<Target> channels() override
    {
        std::vector<Target> channels;
        for (auto const& key : {ConversationKey::general(), strategy})
            channels.push_back({Kind::PublicChannel, &stage()->channel(key), sc2_ui().title_of(key)});
        for (auto const* const name : {"Den", "Attic"})
            channels.push_back({Kind::PrivateChannel, &stage()->channel(ConversationKey::Private{name}), name});
        return channels;
    }

    // Yields nothing when there is no party tab, and also while room_of() has not yet recognised a
    // host among the tab's members.
    std::optional<Target> party() override
    {
        auto const* const party = sc2_ui().party();
        auto const* const room = party ? room_of(*party) : nullptr; // Whose it is, its members tell.
        return room ? std::optional(Target{Kind::Party, room, ""}) : std::nullopt;
    }

    // The reader carries no type of its own, so the kind decides what it is cast to. A person is
    // there when online, and a room is there when the user is in it.
    bool is_there(Target const& target) override
    {
        auto const held = stage();
        if (target.kind == Kind::Person)
            return static_cast<realm::Person const*>(target.reader)->is_online();
        return std::ranges::any_of(held->rooms_of(user()), [&](auto const* room) { return room == target.reader; });
    }

    bool is_public(Reader room) override
    {
        auto const held = stage();
        return room == &held->channel(ConversationKey::general()) || room == &held->channel(strategy);
    }

    bool whispers_stay_open() const override { return true; }

    /// A party is known by its host.
    Reader room_of(OpenChannel const& tab)
    {
        // An ordinary tab is found by its key. Its title is written down on the way, because
        // name_of() has no other source for the names of such rooms.
        if (!tab.is_party()) {
            auto const* const room = &stage()->channel(tab.key);
            rooms_[room] = tab.title;
            return room;
        }
        // A new party tab starts with a null reader and gets its room once a member's bare name is
        // a key of parties_. The entry outlasts the host: if tab 7 was matched through Kestrel and
        // Kestrel then leaves, the loop finds no match and the stored room is still returned.
        auto& room = party_tabs_[tab.tab_id];
        for (auto const& member : tab.members)
            if (auto const party = parties_.find(std::string(bare_name(member))); party != parties_.end())
                room = party->second;
        return room;
    }

    // An identity in the target decides first. The name counts only when exactly one person bears
    // it; with none or several the answer is null, not a guess.
    Reader person_behind(Addressee const& peer) override
    {
        auto const held = stage();
        for (auto const& person : held->people())
            if (is(person, peer.target))
                return &person;
        auto const bearers = bearers_of(peer.name);
        return bearers.size() == 1 ? *bearers.begin() : nullptr;
    }

    // A target is held against the one kind of identity it carries: account, toon handle or toon
    // name. A target with none of the three matches nobody, which sends person_behind() on to the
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
        auto const held = stage();
        // Being in sight outranks bearing the name. If one Dot is a friend and the other is in no
        // tab and has not whispered, only the friend is returned; if neither is in sight, both
        // are.
        Readers seen, unseen;
        for (auto const& person : held->people())
            if (person.name == name || person.toon_name().name == name)
                (is_in_sight(person) ? seen : unseen).insert(&person);
        return seen.empty() ? unseen : seen;
    }

    /// Friends, those whom a tab lists, and those who have whispered.
    bool is_in_sight(realm::Person const& person)
    {
        // A member without a person attached cannot be identified and is passed over, even if the
        // name would fit.
        auto const lists_them = [&](OpenChannel const& tab) {
            return std::ranges::any_of(tab.members,
                                       [&](auto const& member) { return member.person && is(person, *member.person); });
        };
        return person.is_friend() || has_whispered(&person) || std::ranges::any_of(sc2_ui().tabs.open, lists_them);
    }

    // Asking for the tabs also teaches: room_of() fills rooms_ and party_tabs_ for each open tab,
    // and name_of() draws on rooms_.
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
        for (auto const& tab : sc2_ui().tabs.open)
            std::ranges::move(transcript_lines(tab), std::back_inserter(texts));
        return texts;
    }

    // Walks the open tabs in the same order as tabs(), so equal positions in the two lists belong
    // to the same tab.
    Texts tab_drafts() override
    {
        Texts drafts;
        for (auto const& tab : sc2_ui().tabs.open)
            drafts.push_back(tab.draft);
        return drafts;
    }

    // The reader is compared by address and not followed, so a person, a party or a channel can be
    // passed alike. Parties are named by their host, and a channel by the title that room_of()
    // recorded; a channel that no tab has shown yet gets the fallback text.
    std::string name_of(Reader reader) override
    {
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

    void life_goes_on() override
    {
        // An entry that stands twice is twice as likely: whispers and comings or goings take two
        // draws in five each, an invitation one in five.
        constexpr void (Sc2Evening::*deeds[])() = {&Sc2Evening::whisper, &Sc2Evening::whisper, &Sc2Evening::come_or_go,
                                                   &Sc2Evening::come_or_go, &Sc2Evening::invite};
        (this->*deeds[random_.below(std::size(deeds))])();
    }

    /// Invitations may have taken all places.
    void give_the_user_a_room() override
    {
        {
            // The hold ends with this block, before settle() and the opening of the general
            // channel. The loop alters the very membership that rooms_of() reports, so it relies
            // on that list being separate from it.
            auto const held = stage();
            for (auto* const room : held->rooms_of(user()))
                held->put_out(user(), *room, 1);
        }
        settle();
        open_conversation(view(), ConversationKey::general());
    }

    // Ending a party does nothing when the user is in none, so such an evening may pass this
    // moment without a surprise.
    void surprise_user() override { one_in(3) ? end_a_party() : put_the_user_out(); }

    void put_the_user_out()
    {
        auto const held = stage();
        auto const rooms = held->rooms_of(user());
        // Without a room there is nothing to draw from, and the index below needs at least one
        // element.
        if (rooms.empty())
            return;
        auto& room = *rooms[random_.below(rooms.size())];
        note("the user is put out of " + name_of(&room));
        held->put_out(user(), room, 1);
    }

    void whisper()
    {
        auto const held = stage();
        // When the name is Dot, any_named() draws between the two bearers, so either of them may
        // be the one who whispers. Someone offline stays silent.
        auto const& person = any_named(one_of({"Kestrel", "Juniper", "Dot", "Tinker", "Marrow", "Brick"}));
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
        note(name_of(&person) + (person.is_online() ? " goes" : " comes"));
        held->set_presence(person, person.is_online() ? sc2::PresenceKind::Offline : sc2::PresenceKind::Available);
        // The presence is read again after the change, so this holds only for someone who has just
        // come; whoever goes enters nothing.
        if (person.is_online())
            held->enter(person, held->channel(ConversationKey::general()));
    }

    // A host who is offline or already a key of parties_ is passed over. Entries are not removed
    // when a party ends, so a host invites at most once in an evening, and the name keeps meaning
    // one party.
    void invite()
    {
        auto const held = stage();
        auto const hosts = realm::cast();
        auto& host = held->named(hosts[random_.below(hosts.size())].name);
        if (!host.is_online() || parties_.contains(host.name))
            return;
        note(host.name + " invites the user");
        parties_[host.name] = &held->invite_to_party(host, user());
    }

    void end_a_party()
    {
        auto const held = stage();
        for (auto* const room : held->rooms_of(user())) {
            if (!room->is_party())
                continue;
            note(name_of(room) + " ends");
            // Putting someone out changes the room's members, so the loop runs over a copy of the
            // map. Only the first party found is ended.
            for (auto const& [id, member] : std::map(room->members))
                held->put_out(*member.person, *room, 1);
            return;
        }
    }

    // The name must belong to somebody on the stage, since the draw and the index both need a
    // bearer. Among several bearers each call draws anew.
    realm::Person& any_named(std::string_view name)
    {
        auto const held = stage();
        std::vector<realm::Person*> bearers;
        for (auto& person : held->people())
            if (person.name == name)
                bearers.push_back(&person);
        return *bearers[random_.below(bearers.size())];
    }

    // Judged by the button's middle alone, so a button whose edge is covered still counts as free.
    // With the panel out of sight nothing is beneath it.
    bool is_beneath_panel(toolkit::Id id)
    {
        constexpr char const* panel = "friends-modal";
        return window().is_in_sight(panel) && window().bounds(panel).contains(window().middle_of(id));
    }

    // Answers one card at most and tells whether it aimed at a button. The choice between
    // accepting and declining is drawn once, before the loop, and holds for whichever card is
    // taken.
    bool answer_cards() override
    {
        auto const accept = random_.below(2);
        for (auto const& invitation : sc2_ui().pending_invitations) {
            // Each invitation has two button ids, the even one to decline and the odd one to
            // accept: invitation 7 has 14 and 15.
            toolkit::Id const button{"party-invitation-answer", invitation.invitation_id * 2 + accept};
            // The draw stands last, so only a card that could really be pressed uses up a random
            // number. Moving it would change what a given seed plays.
            if (invitation.answered() || !window().is_in_sight(button) || is_beneath_panel(button) || one_in(2))
                continue;
            auto const party = std::ranges::find_if(parties_, [&](auto const& one) {
                return invitation.inviter_name.value_or("").ends_with(one.first); // A clan tag may stand before it.
            });
            if (party == parties_.end())
                continue;
            note((accept ? "accepts the invitation of " : "declines the invitation of ") + party->first);
            // The decision is recorded with the party's room before the pointer sets out for the
            // button.
            decide(accept ? Decision::Accept : Decision::Decline, party->second);
            return aim_at(button);
        }
        return false;
    }

    ConversationKey const strategy = ConversationKey::Public{realm::channel_id::strategy};
    std::map<std::string, Reader> parties_; ///< By their host. Nobody hosts two.
    std::map<TabId, Reader> party_tabs_;    ///< The host may be the first to leave.
    std::map<Reader, std::string> rooms_;   ///< Those that the window has shown, and how it calls them.
};

// Remastered

struct ScrEvening : Evening {
    ScrEvening(std::uint64_t seed, Service service) : Evening(ProductKind::Remastered, seed, service)
    {
        auto const held = stage();
        held->listen(ear());
        // A friend's BattleTag without its number, and a friend's name for somebody else's character.
        held->enter(held->add({.name = "Junebug", .account_id = 501, .battle_tag = "Juniper#1111"}),
                    held->public_channel());
        held->enter(held->add({.name = "Marlin", .account_id = 502, .battle_tag = "Dot#2222", .is_friend = true}),
                    held->public_channel());
        // The character Dot belongs to Heron#3333, while the friend Marlin has the BattleTag
        // Dot#2222. The word "Dot" thus fits two players, and bearers_of() accepts only the one
        // whom find() returns.
        held->enter(held->add({.name = "Dot", .account_id = 503, .battle_tag = "Heron#3333"}), held->public_channel());
    }

    realm::Held<realm::ScrStage> stage() { return realm->scr_world().stage(); }
    // The result of find() is followed unchecked, so the user must be on the stage for the whole
    // evening.
    realm::ScrPlayer& user() { return *stage()->find(std::string_view(user_name)); }

    // What the window shows

    Reader room_shown() override
    {
        auto const* const channel = view().scr_ui->joined_channel();
        return channel ? stage()->channel(std::uint64_t{channel->id}) : nullptr;
    }

    std::vector<Target> people() override
    {
        auto const held = stage();
        std::vector<Target> people;
        // Friends count wherever they are, strangers only while they share the user's room.
        for (auto const& player : held->players())
            if (player.name != user_name && (player.is_friend || player.room == user().room))
                people.push_back({Kind::Person, &player, player.name});
        return people;
    }

    std::vector<Target> channels() override
    {
        auto const held = stage();
        std::vector<Target> channels{{Kind::PublicChannel, &held->public_channel(), held->public_channel().name}};
        for (auto const* const name : {"Den", "Attic"})
            channels.push_back({Kind::PrivateChannel, &held->channel(std::string_view(name)), name});
        return channels;
    }

    bool is_there(Target const& target) override
    {
        // A player has a single room here, so one comparison suffices where StarCraft II searches
        // a list.
        if (target.kind != Kind::Person)
            return user().room == target.reader;
        return static_cast<realm::ScrPlayer const*>(target.reader)->mood != realm::Mood::Offline;
    }

    bool is_public(Reader room) override { return room == &stage()->public_channel(); }

    // An account in the target is final, even if it is not found; the name is asked only when the
    // target carries no account.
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
        // At most one reader comes back, and an unknown name gives an empty set, not a set that
        // holds null.
        auto const* const player = stage()->find(name);
        return player ? Readers{player} : Readers{};
    }

    Texts transcript_texts() override
    {
        Texts texts;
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
        for (auto const& room : held->channels())
            if (reader == &room)
                return room.name;
        return "nobody";
    }

    // What happens

    void life_goes_on() override { one_in(2) ? whisper() : come_or_go(); }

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
        // A-hall is not among channels(), so the user can land in a room that is no target for
        // words. The draw may also give the room the user is already in.
        auto& room = held->channel(one_of({"Den", "Attic", "A-hall"}));
        note("the user is moved to " + room.name);
        held->enter(user(), room);
        // The stage moves the user first, and only then is the client told, with an entrance made
        // from the room as it is after the move.
        held->tell(user(), scr::method::channel_entered, entrance_to(room));
    }

    void whisper()
    {
        auto const held = stage();
        auto const& person = *held->find(std::string_view(one_of({"Kestrel", "Juniper", "Junebug", "Marlin", "Dot"})));
        auto const text = greeting_from(&person);
        note(fmt::format("{} whispers: {}", name_of(&person), text));
        // Whispers come in both forms, by name and by account, because person_behind() has a
        // separate path for each.
        if (random_.below(2) == 0)
            held->whisper_by_name(person, user(), text);
        else
            held->whisper_by_account(person, user(), text);
    }

    void come_or_go()
    {
        auto const held = stage();
        auto& person = *held->find(std::string_view(one_of({"Juniper", "Junebug", "Marlin", "Dot"})));
        // Read before set_mood() overwrites it, since both the mood to set and the entry into the
        // public channel depend on what it was.
        bool const goes = person.mood != realm::Mood::Offline;
        note(name_of(&person) + (goes ? " goes" : " comes"));
        held->set_mood(person, goes ? realm::Mood::Offline : realm::Mood::Available);
        if (!goes)
            held->enter(person, held->public_channel());
    }
};

// Warcraft III

struct Wc3Evening : Evening {
    Wc3Evening(std::uint64_t seed, Service service) : Evening(ProductKind::Warcraft3, seed, service)
    {
        auto const held = stage();
        held->listen(ear());
        // Account 501 is the handle by which any_person() finds this player again; the others
        // there are looked up as residents.
        auto& namesake = held->player(501, "Juniper#1111");
        held->set_mood(namesake, realm::Mood::Available);
        held->enter(namesake, held->channels().front());
    }

    realm::Held<realm::Wc3Stage> stage() { return realm->wc3_world().stage(); }
    realm::Wc3Player& user() { return stage()->player(realm::account_named(user_name)); }

    // What the window shows

    Reader room_shown() override
    {
        // A tab knows its channel by name only, so the reader is looked up anew on each call; no
        // tab shown gives null.
        auto const* const tab = view().wc3_ui->tabs.shown();
        return tab ? stage()->channel_named(tab->name) : nullptr;
    }

    std::vector<Target> people() override
    {
        std::vector<Target> people;
        for (auto const* const player : stage()->players_who([](auto& player) { return player.is_friend; }))
            people.push_back({Kind::Person, player, player->battle_tag});
        return people;
    }

    std::vector<Target> channels() override
    {
        std::vector<Target> channels;
        // Every channel of this game is offered as public, in step with is_public(), which answers
        // true whatever it is asked.
        for (auto const& channel : stage()->channels())
            channels.push_back({Kind::PublicChannel, &channel, channel.name});
        return channels;
    }

    bool is_there(Target const& target) override
    {
        if (target.kind == Kind::Person)
            return static_cast<realm::Wc3Player const*>(target.reader)->is_online();
        return static_cast<realm::Wc3Channel const*>(target.reader)->holds(user());
    }

    bool is_public(Reader) override { return true; }

    // The account decides if the target has one. Otherwise the BattleTag must fit exactly one
    // player, or the answer is null.
    Reader person_behind(Addressee const& peer) override
    {
        if (auto const* const account = peer.target.get_if<WhisperTarget::Wc3Account>())
            return stage()->find(account->id);
        auto const bearers = bearers_of(peer.name);
        return bearers.size() == 1 ? *bearers.begin() : nullptr;
    }

    Readers bearers_of(std::string_view name) override
    {
        Readers bearers;
        // The whole BattleTag must match, number included: "Juniper" does not find "Juniper#1111".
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

    bool whispers_by_command() const override { return false; }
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
        // The predicate lets everybody through, so players who are not friends get a name as well,
        // unlike in people().
        for (auto const* const player : held->players_who([](auto&) { return true; }))
            if (reader == player)
                return player->battle_tag;
        for (auto const& channel : held->channels())
            if (reader == &channel)
                return channel.name;
        return "nobody";
    }

    // What happens

    void life_goes_on() override { one_in(2) ? whisper() : come_or_go(); }

    void give_the_user_a_room() override { let_the_user_in(); }

    /// Into another channel, which gets the slot of the first.
    void surprise_user() override
    {
        // Leaving must come first, or the slot would still be taken when the new channel arrives.
        // The two channels are drawn independently, so the user may return to the one just left; a
        // user in no channel is simply let into one.
        put_the_user_out();
        let_the_user_in();
    }

    // The reference is used after this hold has ended; let_the_user_in() therefore takes a hold of
    // its own before it calls.
    realm::Wc3Channel& any_channel()
    {
        auto const held = stage();
        return held->channels()[random_.below(held->channels().size())];
    }

    void put_the_user_out()
    {
        auto const held = stage();
        std::vector<realm::Wc3Channel*> rooms;
        for (auto& channel : held->channels())
            if (channel.holds(user()))
                rooms.push_back(&channel);
        // The user may be in no channel, and then there is nothing to draw from.
        if (rooms.empty())
            return;
        auto& room = *rooms[random_.below(rooms.size())];
        note("the user is put out of " + room.name);
        held->put_out(user(), room);
    }

    void let_the_user_in()
    {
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
        note(name_of(&person) + (person.is_online() ? " goes" : " comes"));
        held->set_mood(person, person.is_online() ? realm::Mood::Offline : realm::Mood::Available);
        held->enter(person, held->channels().front());
    }

    realm::Wc3Player& any_person()
    {
        auto const name = one_of({"Kestrel", "Juniper", "Brick", "Marrow", "the namesake"});
        // "the namesake" is no resident's name but a mark for account 501, which the constructor
        // has put on the stage. Comparing through string_view compares the text and not two
        // pointers.
        return name == std::string_view("the namesake") ? *stage()->find(501)
                                                        : stage()->player(realm::resident_named(name));
    }
};

/// Both numbers of "SEEDS=1000-2000" are played.
std::pair<std::uint64_t, std::uint64_t> seeds()
{
    // Without SEEDS the seeds 1 and 2 are played. A single seed is written as a range of one, such
    // as "7-7".
    unsigned long first = 1, last = 2;
    if (auto const* const wanted = std::getenv("SEEDS"))
        std::sscanf(wanted, "%lu-%lu", &first, &last);
    return {first, last};
}

// One row of the table below, and the parameter of each test: how the user behaves, how the
// service behaves, and how much must arrive under the two together.
struct Habits {
    char const* name;
    User user;
    Service service;
    int goal; ///< Of the sentences that could be sent, so many per cent arrive.
};

// Each row differs from the first in its user or its service, never in both, so a failure in one
// row alone points at what was changed. A goal of 100 leaves no room for a single lost sentence.
constexpr Habits habits[] = {{"Calm", User::Hasty, Service::Calm, 95},
                             {"Restless", User::Hasty, Service::Restless, 75},
                             {"Looking", User::Looking, Service::Calm, 100}};

class Intentions : public testing::TestWithParam<Habits> {
protected:
    // The type must be constructible from a seed and a service; everything else is asked through
    // pass() and score().
    template <class GameEvening>
    void expect_words_to_go_where_they_were_meant()
    {
        // The goal is held against the sum of all evenings, so one poor evening can be made up for
        // by the others.
        Evening::Score all;
        // The last seed is included. The loop stops at the first evening with a failure, so the
        // output is about that seed and not buried under later ones.
        for (auto [seed, last] = seeds(); seed <= last && !HasFailure(); ++seed) {
            // Printed in the form that seeds() reads: a failure under "SEEDS=1207-1207" is played
            // again alone by setting just that.
            SCOPED_TRACE(fmt::format("SEEDS={0}-{0}", seed));
            GameEvening evening(seed, GetParam().service);
            evening.pass(GetParam().user);
            all.sendable += evening.score().sendable;
            all.arrived += evening.score().arrived;
        }
        // Multiplied out so that no division rounds the share: with a goal of 95, 19 of 20 gives
        // 1900 against 1900 and passes, while 18 of 20 gives 1800 and fails.
        EXPECT_GE(100 * all.arrived, GetParam().goal * all.sendable);
        fmt::print("{} of {} arrived\n", all.arrived, all.sendable);
    }
};

TEST_P(Intentions, StarCraft2)
{
    expect_words_to_go_where_they_were_meant<Sc2Evening>();
}

TEST_P(Intentions, Remastered)
{
    expect_words_to_go_where_they_were_meant<ScrEvening>();
}

TEST_P(Intentions, Warcraft3)
{
    expect_words_to_go_where_they_were_meant<Wc3Evening>();
}

// Each of the three tests runs once per row, nine in all, under names such as
// With/Intentions.Remastered/Restless. GoogleTest wants these suffixes unique and made of letters,
// digits or underscores, which binds the names in the table.
INSTANTIATE_TEST_SUITE_P(With, Intentions, testing::ValuesIn(habits), [](auto const& info) { return info.param.name; });

} // namespace
} // namespace app
