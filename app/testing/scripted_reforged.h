#pragma once

#include "app/products/wc3/wc3_ui_state.h"
#include "app/testing/scripted_client.h"

namespace app {

/// The client in Warcraft III, with the test in place of its network thread. "Mira#1234" is signed in and has joined
/// "Square" on slot 0, where "Ilka#77" is.
class ScriptedReforged : public ScriptedClient {
public:
    using Activity = wc3::Wc3Activity;
    using Members = std::vector<wc3::Wc3ChannelMember>;

    static constexpr auto game = ProductKind::Warcraft3;
    static constexpr std::uint64_t ilka = 2;

    ScriptedReforged();

    static wc3::Wc3ChannelMember member(std::string name, std::uint64_t account,
                                        wc3::Wc3Status = wc3::Wc3Status::Online, std::string avatar_id = "");

    /// Reports a complete sign-in, including the first channel.
    void sign_in(std::uint64_t account = account_id);
    /// Sends an event to the client, and waits until all animations have ended.
    void hear(session::ClientEvent);
    void hear_of(decltype(Activity::what));
    void hear_members(Members, std::uint8_t slot = 0);
    /// Reports that the user has joined a channel that they asked for.
    void enter_channel(std::string name, std::uint8_t slot, Members = {});

    Wc3UiState& state() { return *view().wc3_ui; }
    std::string const& draft() { return state().inputs.composer->text(); }
    toolkit::Id tab(std::uint8_t slot) { return {"channel-tab", state().tab_in_slot(slot)->tab_id}; }
    /// The tabs' names, with the selected one in brackets and a star after an unread one.
    std::string tabs();
    /// The lines of a transcript, as copied to the clipboard.
    std::vector<std::string> lines(std::uint8_t slot = 0);
};

} // namespace app
