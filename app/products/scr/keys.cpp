#include "app/products/scr/keys.h"

#include "app/chat/composed_line.h"
#include "app/chat/keys.h"
#include "app/chat/typing.h"
#include "app/products/scr/scr_ui_state.h"
#include "app/sessions/notices.h"
#include "system/unicode.h"
#include "ui/patterns/list_rows.h"

namespace app {
namespace {

/// Every slash command but "/join" is the service's to understand. Plain words need a channel.
std::optional<SessionCommand> command_for(std::string_view line, ScrChannel const* channel)
{
    auto const audience = channel ? channel->audience() : session::Audience{};
    if (line.starts_with('/'))
        return SessionCommand::ScrSetStatus{std::string(line),
                                            names_its_audience(line) ? session::Audience{} : audience};
    if (!line.empty() && channel)
        return SessionCommand::SendChat{.text = std::string(line), .audience = audience};
    return std::nullopt;
}

void submit_composer(OmbrivantelView& view)
{
    auto& state = *view.scr_ui;
    std::string const line(unicode::trim(state.inputs.composer->text()));
    if (lacks_its_message(line))
        return show_status_line(view, view.active_product, "Type the message behind the name: /w name message");
    if (auto const wanted = channel_to_join(line)) {
        send_composed(view.active_session(), state.inputs, SessionCommand::ScrJoin{std::string(*wanted)});
        return talk_to(view, channel_called(*wanted));
    }
    auto command = command_for(line, state.joined_channel());
    bool const has_named_first = state.inputs.composer.entered() && names_its_audience(line);
    if (!command || !send_composed(view.active_session(), state.inputs, std::move(*command)))
        return;
    if (has_named_first) // More may follow for them.
        view.talks_to() = TalksTo::Nobody;
    if (state.channel)
        state.channel->transcript.scroll->to_end();
}

} // namespace

bool handle_scr_key(OmbrivantelView& view, toolkit::Event const& event)
{
    auto& state = *view.scr_ui;
    auto* const channel = state.channel ? &*state.channel : nullptr;
    return handle_channel_key(event, state.inputs, channel, ui::bar_row_height) ||
           handle_input_key(event, state.inputs, [&view] { submit_composer(view); });
}

} // namespace app
