#include "app/social/whispers.h"

#include "app/chat/composed_line.h"
#include "app/chat/typing.h"
#include "app/sessions/notices.h"
#include "system/unicode.h"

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

void submit_whisper(OmbrivantelView& view, toolkit::Event const& enter)
{
    auto& session = view.active_session();
    auto& input = session.social.whisper_input;
    if (auto const command = command_behind(input->text()); command != std::string::npos) {
        session.keep_unsent({input->text().substr(0, command), input.audience()});
        input->set_text(input->text().substr(command));
    }
    auto const message = unicode::trim(input->text());
    if (names_its_audience(message)) {
        auto const command = input.give_up().text;
        back_to_channel(view, *enter.window);
        auto& composer = view.active_surface().inputs(view).composer;
        session.keep_unsent(composer.give_up());
        composer->set_text(command);
        view.talks_to = TalksTo::Nobody; // Unless the command names somebody.
        handle_game_key(view, enter);
    } else if (input.stray || has_command_within(message)) {
        session.keep_unsent(input.give_up());
        talk_to_nobody(view, *enter.window);
    } else if (whisper_to_open_conversation(view, message)) {
        input->clear();
    } else {
        input.mark_entered();
    }
}

void talk_to_person(OmbrivantelView& view, toolkit::Window& window, Addressee const& person,
                    ConversationId conversation)
{
    view.active_session().social.open_conversation(person, window, view.now(), conversation);
    view.talks_to = TalksTo::Person;
}

} // namespace app
