/*
 * Routes what is typed in an open conversation. Enter trims the text and then either hands a
 * command to the composer or sends the line as a whisper. The input is cleared once the text has
 * been handed over or sent; otherwise it stays for another attempt.
 */
#include "app/social/whispers.h"

#include "app/chat/composed_line.h"
#include "app/chat/typing.h"
#include "app/sessions/notices.h"
#include "system/unicode.h"

namespace app {

void talk_to_person(OmbrivantelView& view, toolkit::Window& window, Addressee const& person,
                    ConversationId conversation)
{
    pause_composer(view);
    view.active_session().social.open_conversation(person, window, view.now(), conversation);
}

bool whisper_to_open_conversation(OmbrivantelView& view, std::string_view message)
{
    if (auto complaint = view.active_surface().complaint_about_length(message)) {
        show_plain_notice(view, "WHISPER", std::move(*complaint));
        return false;
    }
    return view.active_session().send_whisper(message);
}

void report_unsent_whisper(OmbrivantelView& view)
{
    auto& social = view.active_session().social;
    auto& input = *social.whisper_input;
    // A false result from `whisper_to_open_conversation` doesn't tell why, so the length is
    // checked again here. A text that is too long already has its notice.
    if (view.active_surface().complaint_about_length(input.text()))
        return; // The user can shorten the text.
    social.record_whisper(social.selected->peer, "Not sent: " + input.text(), true, view.timestamp());
    input.state.select(0, input.text().size());
}

void submit_whisper(OmbrivantelView& view, toolkit::Event const& enter)
{
    auto& input = *view.active_session().social.whisper_input;
    // The line is a copy because `begin_command` still needs it after the input has been cleared.
    auto const line = std::string(unicode::trim(input.text()));
    if (!is_chat(line)) {
        input.clear();
        begin_command(view, *enter.window, line);
        view.active_surface().follow_inputs(view, *enter.window);
        // The same Enter is passed on last, when the composer already holds the command.
        view.active_surface().key(view, enter);
    } else if (whisper_to_open_conversation(view, line)) {
        input.clear();
    } else if (!line.empty()) {
        report_unsent_whisper(view);
    }
}

} // namespace app
