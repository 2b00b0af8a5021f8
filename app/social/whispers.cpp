#include "app/social/whispers.h"

#include "app/sessions/notices.h"

namespace app {

void submit_whisper(OmbrivantelView& view)
{
    auto& session = view.active_session();
    if (auto complaint = view.active_surface().complaint_about_length(session.social.whisper_input->text()))
        return show_plain_notice(view, "WHISPER", std::move(*complaint));
    session.send_whisper();
}

} // namespace app
