#pragma once

#include "app/products/sc2/model/sc2_ui_state.h"
#include "app/root/client.h"
#include "app/testing/desktop_clock.h"
#include "app/testing/scripted_worker.h"

namespace app {

/// The client in StarCraft II, signed in as "Marrow", for screenshots and benchmarks. Also works in a real window,
/// since it has no simulated desktop of its own. Events take effect at once.
class StagedChat {
public:
    using Member = sc2::chat::MemberEntry;

    explicit StagedChat(Environment::Variables = {});

    OmbrivantelView& view() { return client_.view(); }
    toolkit::Element render(toolkit::Window& window) { return client_.render(window); }

    /// Shows another game, signed in with the same account.
    void show(ProductKind);

    /// Opens and selects a conversation. The first member is the user.
    void join(ConversationKey, std::uint8_t slot, std::vector<Member>);
    void hear(sc2::Sc2ChatEvent);

    /// Fills General with sample lines and members, including clanmates and friends, and opens three more tabs.
    void stage_sample_chat();

    /// Returns this many sample members. The first is the user.
    static std::vector<Member> crowd(std::size_t count);

private:
    Surroundings surroundings(Environment::Variables);

    DesktopClock clock_;
    PerProduct<ScriptedWorker> workers_;
    Client client_;
};

} // namespace app
