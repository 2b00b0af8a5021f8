#pragma once

#include "app/products/scr/scr_ui_state.h"
#include "app/testing/scripted_client.h"

namespace app {

/// The client in StarCraft: Remastered, with the test in place of its network thread. "Mira#1234" is signed in and has
/// joined "Lobby", where "Ilka" is.
class ScriptedRemastered : public ScriptedClient {
public:
    static constexpr auto game = ProductKind::Remastered;
    static constexpr std::uint32_t lobby = 7;

    ScriptedRemastered();

    /// A member whose BattleTag is the name with "#1234".
    static scr::ScrMember member(std::string const& name, std::string presence = "", std::string avatar = "");

    /// Reports a complete sign-in, including the first channel.
    void sign_in(std::uint64_t account = account_id);
    /// Sends an event to the client, and waits until all animations have ended.
    void hear(session::ClientEvent);
    void hear_members(std::vector<scr::ScrMember>, std::uint32_t channel_id = lobby, std::string name = "Lobby");
    void hear_line(scr::ScrChatMessage);

    ScrUiState& state() { return *view().scr_ui; }
    std::string const& draft() { return state().inputs.composer->text(); }
    SocialModel& social() { return view().session(game).social; }
    /// The lines of the transcript, as copied to the clipboard.
    std::vector<std::string> lines();
};

} // namespace app
