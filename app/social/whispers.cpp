#include "app/social/whispers.h"

#include "app/chat/composed_line.h"
#include "app/chat/typing.h"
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
    auto complaint = view.active_surface().complaint_about_length(message);
    if (names_its_audience(message))
        complaint = fmt::format("What you type here goes to {} alone. Use commands in the channel's input.",
                                peer_key(session.social.selected->peer.name));
    if (complaint) {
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
    if (input.lacks_letters)
        set_aside(session, input);
    else if (whisper_to_open_conversation(view, unicode::trim(input.text())))
        input.clear();
}

} // namespace app
