#include "realm/wc3/world.h"

#include "realm/wc3/visit.h"

namespace realm {
namespace {

class Scene final : public ClassicScene {
public:
    explicit Scene(Wc3Stage& stage) : stage_(stage) {}

    std::vector<std::string> watched_channels() override
    {
        std::vector<std::string> names;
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

    void come(Resident const& who, std::string const& name) override
    {
        stage_.enter(stage_.player(who), channel(name));
    }
    void go(Resident const& who, std::string const& name) override { stage_.leave(stage_.player(who), channel(name)); }
    void feel(Resident const& who, Mood mood) override { stage_.set_mood(stage_.player(who), mood); }

    void speak(Resident const& who, std::string const& name, std::string const& text) override
    {
        stage_.say(stage_.player(who), channel(name), text);
    }

    void confide(Resident const& who, Account const& visitor, std::string const& text) override
    {
        stage_.whisper(stage_.player(who), stage_.player(visitor), text);
    }

private:
    Wc3Channel& channel(std::string const& name) { return *stage_.channel_named(name); }

    Wc3Stage& stage_;
};

} // namespace

Wc3World::Wc3World(Residents residents)
{
    if (residents != Residents::None)
        bring_in_cast(stage_);
    if (residents == Residents::Lively) {
        scene_ = std::make_unique<Scene>(stage_);
        life_ = std::make_unique<ClassicLife>(ProductKind::Warcraft3, *scene_, mutex_);
    }
}

void Wc3World::serve(ClassicLink& link, Admissions& admissions)
{
    Wc3Visit visit(link, admissions, stage_, life_.get());
    while (auto const request = link.next_request()) {
        std::scoped_lock const lock(mutex_);
        if (!interceptor_ || !interceptor_(link, *request))
            visit.answer(*request);
    }
    std::scoped_lock const lock(mutex_);
    visit.end();
}

void Wc3World::intercept(Interceptor interceptor)
{
    std::scoped_lock const lock(mutex_);
    interceptor_ = std::move(interceptor);
}

} // namespace realm
