#include "app/products/wc3/keys.h"

#include "app/chat/composed_line.h"
#include "app/chat/keys.h"
#include "app/chat/typing.h"
#include "app/products/wc3/wc3_ui_state.h"
#include "app/sessions/notices.h"
#include "system/unicode.h"

namespace app {
namespace {

constexpr auto game = ProductKind::Warcraft3;

void join(OmbrivantelView& view, std::string name)
{
    auto& state = *view.wc3_ui;
    if (auto const* const open = state.tab_named(name); open && open->slot) {
        state.inputs.composer->clear();
        pick_tab(view, state.tabs.position_of(*open));
    } else {
        send_composed(view.active_session(), state.inputs, SessionCommand::Wc3Join{name});
        talk_to(view, channel_called(name));
    }
}

void speak(OmbrivantelView& view, std::string line)
{
    auto& state = *view.wc3_ui;
    auto* const tab = state.tabs.shown();
    if (tab && tab->slot &&
        send_composed(view.session(game), state.inputs,
                      SessionCommand::SendChat{std::move(line), *tab->slot, tab->audience()}))
        tab->transcript.scroll->to_end();
}

void submit_composer(OmbrivantelView& view)
{
    auto const line = unicode::trim(view.wc3_ui->inputs.composer->text());
    if (auto const channel = channel_to_join(line))
        join(view, std::string(*channel));
    else if (line.starts_with('/'))
        show_status_line(view, game, "Reforged supports /join <realm> in this client. Whisper from the friends panel.");
    else if (!line.empty())
        speak(view, std::string(line));
}

} // namespace

void pick_tab(OmbrivantelView& view, std::size_t position, bool with_draft)
{
    auto& state = *view.wc3_ui;
    state.select_tab(position, view.now());
    auto const& tab = *state.tabs.shown();
    auto const audience = tab.slot ? tab.audience() : channel_called(tab.name);
    if (with_draft && is_draft(state.inputs.composer))
        state.inputs.composer.address(audience);
    talk_to(view, audience);
}

void fall_back_to_hall(OmbrivantelView& view, std::size_t position)
{
    auto& state = *view.wc3_ui;
    if (state.tabs.shown()->audience() == state.inputs.composer.audience())
        pick_tab(view, position, false);
    else
        state.select_tab(position, view.now());
    view.talks_to() = TalksTo::Nobody;
}

bool handle_wc3_key(OmbrivantelView& view, toolkit::Event const& event)
{
    auto& state = *view.wc3_ui;
    return handle_channel_key(event, state.inputs, state.tabs.shown(), ui::wc3::roster_row_height) ||
           handle_input_key(event, state.inputs, [&view] { submit_composer(view); });
}

} // namespace app
