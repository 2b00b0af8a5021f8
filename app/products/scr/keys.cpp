/*
 * Handles keys in the Remastered window and sends what the composer holds. A key goes to the
 * channel's lists first and then to the input, where `submit` tries the line as a join, as an
 * unfinished whisper and finally as chat or a command.
 */
#include "app/products/scr/keys.h"

#include "app/chat/composed_line.h"
#include "app/chat/keys.h"
#include "app/chat/typing.h"
#include "app/products/scr/scr_ui_state.h"
#include "system/strings.h"
#include "system/unicode.h"
#include "ui/patterns/list_rows.h"

namespace app {
namespace {

/// The service interprets every slash command except "/join". Chat lines, "/me" included, need a channel.
std::optional<SessionCommand> command_for(std::string_view line, ScrChannel const* channel)
{
    // Past this check `channel` is set for chat, so it can be dereferenced below. Other commands
    // get an empty audience.
    if (is_chat(line) && !channel)
        return std::nullopt;
    auto const audience = is_chat(line) ? channel->audience() : session::Audience{};
    // "/me waves" counts as chat but goes out as a command, with the channel's audience.
    if (line.starts_with('/'))
        return SessionCommand::ScrSetStatus{std::string(line), audience};
    return SessionCommand::SendChat{.text = std::string(line), .audience = audience};
}

bool submit(OmbrivantelView& view)
{
    auto& state = *view.scr_ui;
    auto& session = view.active_session();
    std::string const line(unicode::trim(state.inputs.composer->text()));
    if (line.empty())
        return true;
    if (auto const wanted = channel_to_join(line)) {
        // The audience changes only if the request could be sent.
        bool const asked = send_composed(session, state.inputs, SessionCommand::ScrJoin{std::string(*wanted)});
        if (asked)
            pick_audience(view, {.name = std::string(*wanted)});
        return asked;
    }
    // "/w Ilka" has two words and becomes "/w Ilka " in the composer. "/w Ilka hi" has three and
    // is sent below.
    if (auto const words = unicode::split_white_space(line);
        words.size() == 2 && strings::equal_ignoring_ascii_case(words[0], "/w")) {
        state.inputs.composer->set_text(line + ' '); // The user types the message next.
        session.composer_paused = true;              // Later lines may be for the same person.
        return true;
    }
    // `joined_channel` is null once the user has left, so chat can't go to a channel that is
    // merely still displayed.
    auto command = command_for(line, state.joined_channel());
    if (!command || !send_composed(session, state.inputs, std::move(*command)))
        return false;
    if (state.channel)
        state.channel->transcript.wants_end = true;
    return true;
}

} // namespace

bool handle_scr_key(OmbrivantelView& view, toolkit::Event const& event)
{
    auto& state = *view.scr_ui;
    auto* const channel = state.channel ? &*state.channel : nullptr;
    return handle_channel_key(event, state.inputs, channel, ui::bar_row_height) ||
           handle_input_key(view, event, [&view] { return submit(view); });
}

} // namespace app
