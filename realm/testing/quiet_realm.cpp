/*
 * Runs a realm for tests and records what is said in it. An interceptor on the StarCraft II world
 * collects visitors' whispers, and one listener on all three stages collects spoken text. The two
 * records have different locks: the world's own lock for whispers, a separate mutex for the text
 * heard.
 */
#include "realm/testing/quiet_realm.h"

#include "system/testing/results.h"

#include <algorithm>

namespace realm {

void QuietRealm::start_realm()
{
    realm = must(Realm::start(realm_folder.path(), Residents::Quiet));
    realm->front_door().follow({.games = games_});
    auto& world = realm->world();
    // Runs before the usual handling and only takes a note, so the whisper is still processed.
    // Whispers to an unknown presence id aren't recorded.
    world.intercept([this, &world](Visitor&, ChatRequest const& request) {
        if (auto const* whisper = std::get_if<request::Whisper>(&request))
            if (auto const* addressee = world.stage()->find(whisper->presence_id))
                whispers_.push_back(addressee->name + ": " + whisper->body);
        return ChatWorld::Handling::AsUsual;
    });
    // The three worlds share this text, so no single world's lock could protect it.
    auto const hear = [this](void const*, std::string_view words) {
        std::scoped_lock const lock(mutex_);
        heard_ += words;
    };
    world.stage()->listen(hear);
    realm->scr_world().stage()->listen(hear);
    realm->wc3_world().stage()->listen(hear);
}

bool QuietRealm::has_heard(std::string_view text)
{
    std::scoped_lock const lock(mutex_);
    return heard_.find(text) != heard_.npos;
}

void QuietRealm::resident_says(std::string_view name, std::string const& text, sc2::ConversationKey const& where)
{
    auto const held = stage();
    held->say(held->named(name), held->channel(where), text);
}

bool QuietRealm::is_in(std::string_view name, sc2::ConversationKey const& key)
{
    auto const held = stage();
    // `Stage::named` isn't used, because it panics for users who haven't signed in since the realm started.
    return std::ranges::any_of(held->channel(key).members,
                               [&](auto const& entry) { return entry.second.person->name == name; });
}

std::vector<std::string> QuietRealm::whispers()
{
    // Holding the stage keeps the interceptor out until the result has been copied.
    auto const held = stage();
    return whispers_;
}

} // namespace realm
