#pragma once

#include "app/products/sc2/model/sc2_ui_state.h"
#include "app/root/client.h"
#include "app/testing/desktop_clock.h"
#include "app/testing/scripted_worker.h"

namespace app {

/// The client inside StarCraft II, signed in as "Marrow", for pictures and measurements. It brings no desktop of its
/// own, so it runs in a real window too; what it is told takes effect at once.
class StagedChat {
public:
    using Member = sc2::chat::MemberEntry;

    explicit StagedChat(Environment::Variables = {});

    OmbrivantelView& view() { return client_.view(); }
    toolkit::Element render(toolkit::Window& window) { return client_.render(window); }

    /// Shows another game, signed in with the same account.
    void show(ProductKind);

    /// Opens and selects a conversation. The first of the members is the user.
    void join(ConversationKey, std::uint8_t slot, std::vector<Member>);
    void hear(sc2::Sc2ChatEvent);

    /// An evening in General, among clanmates, friends and strangers, with three more tabs behind it.
    void stage_evening();

    /// The user and as many invented others as make up the number.
    static std::vector<Member> crowd(std::size_t count);

private:
    Surroundings surroundings(Environment::Variables);

    DesktopClock clock_;
    PerProduct<ScriptedWorker> workers_;
    Client client_;
};

} // namespace app
