#pragma once

#include "app/products/scr/scr_ui_state.h"
#include "app/testing/scripted_client.h"

namespace app {

/// The client inside StarCraft: Remastered as "Mira#1234", in "Lobby" with "Ilka", and with the test as its worker.
class ScriptedRemastered : public ScriptedClient {
public:
    static constexpr auto game = ProductKind::Remastered;
    static constexpr std::uint32_t lobby = 7;

    ScriptedRemastered();

    /// Whose BattleTag is the name with "#1234".
    static scr::ScrMember member(std::string const& name, std::string presence = "", std::string avatar = "");

    /// Reports a sign-in up to its first channel.
    void sign_in(std::uint64_t account = account_id);
    /// Sends the event and lets all motions end.
    void hear(session::ClientEvent);
    void hear_members(std::vector<scr::ScrMember>, std::uint32_t channel_id = lobby, std::string name = "Lobby");
    void hear_line(scr::ScrChatMessage);

    ScrUiState& state() { return *view().scr_ui; }
    std::string const& draft() { return state().inputs.composer->text(); }
    SocialModel& social() { return view().session(game).social; }
    /// The transcript as it would be copied.
    std::vector<std::string> lines();
};

} // namespace app
