#include "app/social/whispers.h"

#include "app/chat/composed_line.h"
#include "app/sessions/notices.h"
#include "core/battle_tag.h"
#include "system/unicode.h"

#include <fmt/core.h>

namespace app {

bool whisper_to_open_conversation(OmbrivantelView& view, std::string_view message)
{
    auto& session = view.active_session();
    if (auto complaint = view.active_surface().complaint_about_length(message)) {
        show_plain_notice(view, "WHISPER", std::move(*complaint));
        return false;
    }
    return session.send_whisper(message);
}

void submit_whisper(OmbrivantelView& view)
{
    auto& session = view.active_session();
    auto& input = session.social.whisper_input;
    auto const message = unicode::trim(input->text());
    if (std::exchange(input.lacks_letters, false))
        show_plain_notice(view, "WHISPER", "Not all that you typed is there. Press Enter again to send it as it is.");
    else if (names_its_audience(message))
        show_plain_notice(view, "WHISPER",
                          fmt::format("What you type here goes to {} alone. Use commands in the channel's input.",
                                      strip_discriminator(session.social.selected->peer.name)));
    else if (whisper_to_open_conversation(view, message))
        input->clear();
}

} // namespace app
