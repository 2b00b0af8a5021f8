#include "app/products/scr/keys.h"

#include "app/chat/keys.h"
#include "app/products/scr/scr_ui_state.h"
#include "system/unicode.h"
#include "ui/patterns/list_rows.h"

namespace app {
namespace {

/// Every slash command but "/join" is the service's to understand. Plain words need a channel.
std::optional<SessionCommand> command_for(std::string_view line, bool in_a_channel)
{
    if (auto const channel = channel_to_join(line))
        return SessionCommand::ScrJoin{std::string(*channel)};
    if (line.starts_with('/'))
        return SessionCommand::ScrSetStatus{std::string(line)};
    if (!line.empty() && in_a_channel)
        return SessionCommand::SendChat{std::string(line)};
    return std::nullopt;
}

void submit_composer(OmbrivantelView& view, toolkit::Window&)
{
    auto& state = *view.scr_ui;
    auto command = command_for(unicode::trim(state.inputs.composer->text()), state.channel.has_value());
    if (command && send_composed(view.active_session(), state.inputs, std::move(*command)) && state.channel)
        state.channel->transcript.scroll->to_end();
}

bool in_composer(OmbrivantelView const& view)
{
    return view.scr_ui->inputs.role == InputRole::Composer;
}

constexpr Binding bindings[] = {
    {in_composer, "enter", submit_composer},
};

bool handle_channel_key(ScrChannel& channel, ChatInputs const& inputs, toolkit::Event const& event)
{
    auto const rows = [&] {
        return channel.transcript.row_texts([&](auto const& entry) { return channel.text_of(entry); });
    };
    return handle_copy_key(event, inputs, *channel.transcript.selection, rows) ||
           handle_roster_key(event, inputs, channel.roster, ui::bar_row_height);
}

} // namespace

bool handle_scr_key(OmbrivantelView& view, toolkit::Event const& event)
{
    auto& state = *view.scr_ui;
    return (state.channel && handle_channel_key(*state.channel, state.inputs, event)) ||
           run_bindings(bindings, view, event) || handle_input_key(event, state.inputs);
}

} // namespace app
