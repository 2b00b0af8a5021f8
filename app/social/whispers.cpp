#include "app/social/whispers.h"

#include "app/chat/composed_line.h"
#include "app/sessions/notices.h"
#include "system/unicode.h"

#include <fmt/core.h>

namespace app {

namespace {

/// Who has left and come back since the conversation began may have another id by now.
void look_up_peer(OmbrivantelView const& view, SocialModel& social)
{
    if (!social.selected || social.friend_of(social.selected->peer))
        return;
    auto& peer = social.selected->peer;
    if (auto const present = view.active_surface().find_peer(view, peer.name))
        peer.target = present;
}

} // namespace

bool whisper_to_open_conversation(OmbrivantelView& view, std::string_view message)
{
    auto& session = view.active_session();
    if (auto complaint = view.active_surface().complaint_about_length(message)) {
        show_plain_notice(view, "WHISPER", std::move(*complaint));
        return false;
    }
    look_up_peer(view, session.social);
    return session.send_whisper(message);
}

void submit_whisper(OmbrivantelView& view)
{
    auto& session = view.active_session();
    auto& input = *session.social.whisper_input;
    auto const message = unicode::trim(input.text());
    if (std::exchange(input.lacks_letters, false))
        show_plain_notice(view, "WHISPER", "Not all that you typed is there. Press Enter again to send it as it is.");
    else if (names_its_audience(message))
        show_plain_notice(view, "WHISPER",
                          fmt::format("What you type here goes to {} alone. Use commands in the channel's input.",
                                      peer_key(session.social.selected->peer.name)));
    else if (whisper_to_open_conversation(view, message))
        input.clear();
}

} // namespace app
