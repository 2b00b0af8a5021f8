#pragma once

#include "app/products/wc3/wc3_ui_state.h"
#include "app/testing/scripted_client.h"

namespace app {

/// The client inside Warcraft III as "Mira#1234", in "Square" on slot 0 with "Ilka#77", and with the test as its
/// worker.
class ScriptedReforged : public ScriptedClient {
public:
    using Activity = wc3::Wc3Activity;
    using Members = std::vector<wc3::Wc3ChannelMember>;

    static constexpr auto game = ProductKind::Warcraft3;
    static constexpr std::uint64_t ilka = 2;

    ScriptedReforged();

    static wc3::Wc3ChannelMember member(std::string name, std::uint64_t account,
                                        wc3::Wc3Status = wc3::Wc3Status::Online, std::string avatar_id = "");

    /// Reports a sign-in up to its first channel.
    void sign_in(std::uint64_t account = account_id);
    /// Sends the event and lets all motions end.
    void hear(session::ClientEvent);
    void hear_of(decltype(Activity::what));
    void hear_members(Members, std::uint8_t slot = 0);
    /// As the user has asked.
    void enter_channel(std::string name, std::uint8_t slot, Members = {});

    Wc3UiState& state() { return *view().wc3_ui; }
    std::string const& draft() { return state().inputs.composer->text(); }
    toolkit::Id tab(std::uint8_t slot) { return {"channel-tab", state().tab_in_slot(slot)->tab_id}; }
    /// The tabs' names, with the selected one in brackets and a star after an unread one.
    std::string tabs();
    /// A transcript as it would be copied.
    std::vector<std::string> lines(std::uint8_t slot = 0);
};

} // namespace app
