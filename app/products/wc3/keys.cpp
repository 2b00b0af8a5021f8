#include "app/products/wc3/keys.h"

#include "app/chat/composed_line.h"
#include "app/chat/keys.h"
#include "app/chat/typing.h"
#include "app/products/wc3/wc3_ui_state.h"
#include "system/unicode.h"

namespace app {
namespace {

constexpr auto game = ProductKind::Warcraft3;

bool join(OmbrivantelView& view, std::string name)
{
    auto& state = *view.wc3_ui;
    if (auto const* const open = state.tab_named(name); open && open->slot) {
        state.inputs.composer->clear();
        pick_tab(view, state.tabs.position_of(*open));
        return true;
    }
    bool const asked = send_composed(view.active_session(), state.inputs, SessionCommand::Wc3Join{name});
    if (asked)
        pick_audience(view, {.name = std::move(name)});
    return asked;
}

bool speak(OmbrivantelView& view, std::string line)
{
    auto& state = *view.wc3_ui;
    auto* const tab = state.tabs.shown();
    if (!tab || !tab->slot ||
        !send_composed(view.session(game), state.inputs,
                       SessionCommand::SendChat{std::move(line), *tab->slot, tab->audience()}))
        return false;
    tab->transcript.wants_end = true;
    return true;
}

bool submit(OmbrivantelView& view)
{
    auto const line = unicode::trim(view.wc3_ui->inputs.composer->text());
    if (line.empty())
        return true;
    if (auto const channel = channel_to_join(line))
        return join(view, std::string(*channel));
    if (!line.starts_with('/'))
        return speak(view, std::string(line));
    return refuse_command(view, "Reforged supports /join <realm> in this client. Whisper from the friends panel.");
}

} // namespace

void pick_tab(OmbrivantelView& view, std::size_t position)
{
    view.wc3_ui->select_tab(position, view.now());
    pick_audience(view, view.wc3_ui->tabs.shown()->audience());
}

bool handle_wc3_key(OmbrivantelView& view, toolkit::Event const& event)
{
    auto& state = *view.wc3_ui;
    return handle_channel_key(event, state.inputs, state.tabs.shown(), ui::wc3::roster_row_height) ||
           handle_input_key(view, event, [&view] { return submit(view); });
}

} // namespace app
