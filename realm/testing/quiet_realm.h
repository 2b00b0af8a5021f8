#pragma once

#include "realm/realm.h"
#include "system/testing/temporary_folder.h"

#include <mutex>

namespace realm {

/// A realm in the test's process. Its residents act only when the test tells them to.
struct QuietRealm {
    /// The games that every account owns.
    using Games = std::vector<ProductKind>;

    explicit QuietRealm(Games games = {ProductKind::StarCraft2}) : games_(std::move(games)) { start_realm(); }
    ~QuietRealm() { realm.reset(); }

    /// Also restarts the realm after `realm.reset()`, on the same addresses.
    void start_realm();
    /// Locks the StarCraft II world for the lifetime of the result.
    ChatWorld::HeldStage stage() { return realm->world().stage(); }
    void resident_says(std::string_view name, std::string const& text,
                       sc2::ConversationKey const& where = sc2::ConversationKey::general());
    bool is_in(std::string_view name, sc2::ConversationKey const&);
    /// Whether this text was said or whispered in any of the games.
    bool has_heard(std::string_view text);
    /// The whispers that visitors to StarCraft II have sent so far, each as "Addressee: text".
    std::vector<std::string> whispers();

    TemporaryFolder realm_folder;
    std::unique_ptr<Realm> realm;

private:
    Games games_;
    std::vector<std::string> whispers_; ///< Guarded by the world's lock.
    std::mutex mutex_;
    std::string heard_;
};

} // namespace realm
