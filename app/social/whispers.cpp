#include "app/social/whispers.h"

#include "app/sessions/notices.h"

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

void submit_whisper(OmbrivantelView& view)
{
    auto& session = view.active_session();
    if (auto complaint = view.active_surface().complaint_about_length(session.social.whisper_input->text()))
        return show_plain_notice(view, "WHISPER", std::move(*complaint));
    look_up_peer(view, session.social);
    session.send_whisper();
}

} // namespace app
