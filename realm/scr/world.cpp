/*
 * Lets the residents' life act on Remastered's stage through the interface that `ClassicWorld`
 * expects. `Scene` turns a resident into a player by account id and a channel's name into a room,
 * and then calls the stage, which notifies the visitors. Actions that no longer fit the resident's
 * state, such as speaking in a channel it has left, are silently skipped.
 */
#include "realm/scr/world.h"

#include <algorithm>

namespace realm {
namespace {

class Scene final : public ClassicScene {
public:
    explicit Scene(ScrStage& stage) : stage_(stage) {}

    std::vector<std::string> watched_channels() override
    {
        std::vector<std::string> names;
        for (auto const& room : stage_.channels()) {
            // A link marks a connected visitor, so channels with residents alone are left out.
            if (std::ranges::any_of(room.members, [](auto const* member) { return member->link != nullptr; }))
                names.push_back(room.name);
        }
        return names;
    }

    bool is_in(Resident const& who, std::string const& channel) override
    {
        return player(who).room == &stage_.channel(channel);
    }

    Mood mood_of(Resident const& who) override { return player(who).mood; }
    void set_mood(Resident const& who, Mood mood) override { stage_.set_mood(player(who), mood); }

    void enter(Resident const& who, std::string const& channel) override
    {
        // An offline resident stays out. If no channel has the name, a private one is created, and
        // the first to enter it becomes its operator.
        if (mood_of(who) != Mood::Offline)
            stage_.enter(player(who), stage_.channel(channel));
    }

    void leave(Resident const& who, std::string const& channel) override
    {
        if (is_in(who, channel))
            stage_.leave(player(who));
    }

    void say(Resident const& who, std::string const& channel, std::string const& text) override
    {
        if (is_in(who, channel))
            stage_.say(player(who), text);
    }

    void whisper(Resident const& who, Account const& visitor, std::string const& text) override
    {
        auto const& from = player(who);
        if (from.mood == Mood::Offline)
            return;
        // Friends write by account and others by character name. The echo to a resident goes
        // nowhere, since it has no link.
        if (from.is_friend)
            stage_.whisper_by_account(from, stage_.player_of(visitor), text);
        else
            stage_.whisper_by_name(from, stage_.player_of(visitor), text);
    }

private:
    // The resident must already be on the stage, as the result of the search is used unchecked.
    // `bring_in_cast` adds the cast under these ids.
    ScrPlayer& player(Resident const& who) { return *stage_.find(who.account_id()); }

    ScrStage& stage_;
};

} // namespace

ScrWorld::ScrWorld(Residents residents) : ClassicWorld(ProductKind::Remastered, residents, std::in_place_type<Scene>) {}

} // namespace realm
