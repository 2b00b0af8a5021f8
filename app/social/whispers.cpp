#include "app/social/whispers.h"

#include "app/sessions/notices.h"

namespace app {

namespace {

/// Who has left and come back since the conversation began may have another id by now.
void look_up_peer(OmbrivantelView const& view, SocialModel& social)
{
    if (!social.selected_peer || social.friend_of(*social.selected_peer))
        return;
    auto const name = social.addressee_of(*social.selected_peer);
    if (auto const present = view.active_surface().find_peer(view, name))
        social.targets[name] = *present;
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
