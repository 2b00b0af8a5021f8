/*
 * Lets residents act on the Warcraft III stage. Calls turn a resident and a channel name into the
 * stage's own player and channel and pass the action on, so the adapter keeps nothing but a
 * reference to the stage. The world gives its base class only the adapter's type, which lets the
 * adapter stay local here.
 */
#include "realm/wc3/world.h"

namespace realm {
namespace {

class Scene final : public ClassicScene {
public:
    explicit Scene(Wc3Stage& stage) : stage_(stage) {}

    std::vector<std::string> watched_channels() override
    {
        std::vector<std::string> names;
        // Members with a null link do not count, so a channel that holds only such members is left
        // out.
        for (auto const& channel : stage_.channels())
            if (std::ranges::any_of(channel.members, [](auto* member) { return member->link != nullptr; }))
                names.push_back(channel.name);
        return names;
    }

    bool is_in(Resident const& who, std::string const& name) override
    {
        return channel(name).holds(stage_.player(who));
    }
    Mood mood_of(Resident const& who) override { return stage_.player(who).mood; }

    void enter(Resident const& who, std::string const& name) override
    {
        stage_.enter(stage_.player(who), channel(name));
    }
    void leave(Resident const& who, std::string const& name) override
    {
        stage_.leave(stage_.player(who), channel(name));
    }
    void set_mood(Resident const& who, Mood mood) override { stage_.set_mood(stage_.player(who), mood); }

    void say(Resident const& who, std::string const& name, std::string const& text) override
    {
        stage_.say(stage_.player(who), channel(name), text);
    }

    void whisper(Resident const& who, Account const& visitor, std::string const& text) override
    {
        stage_.whisper(stage_.player(who), stage_.player(visitor), text);
    }

private:
    // The result is dereferenced at once, so callers must pass a name that the stage can resolve.
    Wc3Channel& channel(std::string const& name) { return *stage_.channel_named(name); }

    Wc3Stage& stage_;
};

} // namespace

Wc3World::Wc3World(Residents residents) : ClassicWorld(ProductKind::Warcraft3, residents, std::in_place_type<Scene>) {}

} // namespace realm
