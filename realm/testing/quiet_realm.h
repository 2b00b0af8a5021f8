#pragma once

#include "realm/realm.h"
#include "system/testing/temporary_folder.h"

#include <mutex>

namespace realm {

/// A realm in this process whose residents do only what the test tells them.
struct QuietRealm {
    /// What its accounts own.
    using Games = std::vector<ProductKind>;

    explicit QuietRealm(Games games = {ProductKind::StarCraft2}) : games_(std::move(games)) { start_realm(); }
    ~QuietRealm() { realm.reset(); }

    /// Also after `realm.reset()`, on the same addresses.
    void start_realm();
    /// Keeps the world still for as long as it is held.
    ChatWorld::HeldStage stage() { return realm->world().stage(); }
    void resident_says(std::string_view name, std::string const& text,
                       sc2::ConversationKey const& where = sc2::ConversationKey::general());
    bool is_in(std::string_view name, sc2::ConversationKey const&);
    /// Whether anybody in any of the games has said or whispered this.
    bool has_heard(std::string_view text);
    /// The whispers that visitors to StarCraft II have sent so far, each as "Addressee: text".
    std::vector<std::string> whispers();

    TemporaryFolder realm_folder;
    std::unique_ptr<Realm> realm;

private:
    Games games_;
    std::vector<std::string> whispers_; ///< Touched only while the world stands still.
    std::mutex mutex_;
    std::string heard_;
};

} // namespace realm
