#include "app/social/whispers.h"

#include "app/chat/composed_line.h"
#include "app/chat/typing.h"
#include "app/sessions/notices.h"
#include "system/unicode.h"

namespace app {

bool whisper_to_open_conversation(OmbrivantelView& view, std::string_view message)
{
    if (auto complaint = view.active_surface().complaint_about_length(message)) {
        show_plain_notice(view, "WHISPER", std::move(*complaint));
        return false;
    }
    return view.active_session().send_whisper(message);
}

void submit_whisper(OmbrivantelView& view, toolkit::Event const& enter)
{
    auto& input = view.active_session().social.whisper_input;
    if (!input.empty() && !input.stray)
        view.talks_to() = TalksTo::Person;
    if (refuse_stray_words(view, input))
        return;
    if (input->text().starts_with('/') && !names_its_audience(input->text())) {
        view.active_session().keep_unsent(input.give_up());
    } else if (names_its_audience(input->text())) {
        begin_command(view, *enter.window, input.give_up().text);
        view.talks_to() = TalksTo::Nobody; // Unless the command names somebody.
        handle_game_key(view, enter);
    } else if (whisper_to_open_conversation(view, unicode::trim(input->text()))) {
        input->clear();
    } else {
        input.mark_entered();
    }
}

void talk_to_person(OmbrivantelView& view, toolkit::Window& window, Addressee const& person,
                    ConversationId conversation)
{
    auto& session = view.active_session();
    auto const before = std::exchange(view.talks_to(), TalksTo::Person);
    session.social.interrupted = before == TalksTo::Nobody || (before == TalksTo::Person && session.social.interrupted);
    session.social.open_conversation(person, window, view.now(), conversation);
    if (auto& input = session.social.whisper_input; input.stray || names_its_audience(input->text()))
        session.keep_unsent(input.give_up());
}

} // namespace app
