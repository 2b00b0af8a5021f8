#include "app/chat/typing.h"

#include "app/chat/composed_line.h"
#include "app/sessions/notices.h"
#include "app/state/overlays.h"
#include "system/unicode.h"

namespace app {
namespace {

using toolkit::Event;
using toolkit::Window;

/// Whoever has been moved by the service has seen it by then.
constexpr Duration glance = 1s;

ChatInputs& inputs_of(OmbrivantelView& view)
{
    return view.active_surface().inputs(view);
}

bool conversation_shown(OmbrivantelView const& view)
{
    return view.shell_overlay.is_open(ShellOverlay::Social) && view.active_session().social.conversation_open;
}

/// The first channel, the one that was asked for, and another one open to all: words for everybody go along.
void follow_service(OmbrivantelView& view)
{
    auto& inputs = inputs_of(view);
    auto const shown = view.active_surface().audience(view);
    if (std::exchange(inputs.shown, shown) != shown)
        inputs.shown_since = view.now();
    auto const& audience = inputs.composer.audience();
    if (shown.key.empty() || audience == shown)
        return;
    bool const goes_along = audience.is_public && shown.is_public && inputs.composer.empty();
    if (audience.key.empty() || audience == channel_called(shown.name) ||
        (goes_along && view.now() - inputs.shown_since > glance))
        inputs.composer.address(shown);
}

/// In the transcript that is shown, or else in the composer.
bool tell_unsent(OmbrivantelView& view, UnsentLine const& line)
{
    if (view.active_surface().status_line(view, text_of_unsent(line)))
        return true;
    auto& composer = inputs_of(view).composer;
    if (!composer.empty())
        return false;
    composer->reset(line.text);
    composer.mark_entered();
    return composer.stray = true;
}

void bring_back_unsent(OmbrivantelView& view)
{
    std::erase_if(view.active_session().unsent, [&](UnsentLine const& line) {
        return (line.comes_back && inputs_of(view).composer.take_back(line.text, line.audience)) ||
               tell_unsent(view, line);
    });
}

void refuse_line(OmbrivantelView& view, TypedLine& line)
{
    view.active_session().keep_unsent(line.give_up());
    view.talks_to = TalksTo::Nobody;
}

/// Enter, with a line that would not reach those whom the user has named.
bool withhold_line(OmbrivantelView& view)
{
    auto& composer = inputs_of(view).composer;
    auto const line = unicode::trim(composer->text());
    if (line.empty() || names_its_audience(line))
        return false;
    auto const shown = view.active_surface().audience(view);
    if (!is_said(line) || (composer.audience() == shown && !shown.key.empty()))
        return false;
    // Those who are on their way are waited for.
    if (!view.active_session().status.connected() || is_asked_for(composer.audience()))
        return view.switches.live_mode;
    if (shown.key.empty())
        show_status_line(view, view.active_product, "Nobody would read this. Join a channel first.");
    else
        view.active_session().keep_unsent(composer.give_up());
    return true;
}

/// Whoever comes back to the composer doesn't know what they have left there for nobody.
void resume(OmbrivantelView& view)
{
    auto& composer = inputs_of(view).composer;
    if (composer.stray || (composer.entered() && names_its_audience(composer->text())))
        view.active_session().keep_unsent(composer.give_up());
    view.talks_to = TalksTo::Channel;
}

/// Whether an input would do something with it.
bool is_for_an_input(Event const& key)
{
    constexpr std::string_view edits[] = {"backspace", "delete", "left", "right", "home", "end", "a", "v", "x", "z"};
    return (!key.typed.empty() && !key.ctrl) ||
           (std::ranges::count(edits, key.key) > 0 && key.ctrl == (key.key.size() == 1));
}

/// The key goes to whichever input has the keys, or else to the one where the user is talking.
void hear(OmbrivantelView& view, Event const& key)
{
    bool const whispers = conversation_shown(view);
    auto& inputs = inputs_of(view);
    auto& line = whispers ? view.active_session().social.whisper_input : inputs.composer;
    bool const is_elsewhere = inputs.role() == InputRole::Roster && key.typed != "/";
    if (!line->focused() && !is_elsewhere)
        line->focus(*key.window);
    if (!line->focused())
        return;
    // Only a command that lacks something waits for more.
    if (line.is_as_entered() && line->text().starts_with('/') && !lacks_its_message(line->text()) && !key.typed.empty())
        refuse_line(view, line);
    view.active_session().keep_unsent(line.hear(key, view.talks_to == (whispers ? TalksTo::Person : TalksTo::Channel)));
}

} // namespace

void follow_typing(OmbrivantelView& view, Window& window)
{
    view.active_surface().follow_inputs(view, window);
    follow_service(view);
    bring_back_unsent(view);
}

void follow_key(OmbrivantelView& view, Event const& event, bool (*route)(OmbrivantelView&, Event const&))
{
    if (route(view, event))
        event.stop();
    else if (view.shell_shown() && is_for_an_input(event))
        hear(view, event);
}

bool handle_game_key(OmbrivantelView& view, Event const& event)
{
    auto const& surface = view.active_surface();
    auto& composer = inputs_of(view).composer;
    bool const submits = event.key == "enter" && composer->focused();
    if (submits && refuse_stray_words(view, composer))
        return true;
    surface.follow_inputs(view, *event.window);
    follow_service(view);
    auto const before = composer->text();
    bool const taken = (submits && withhold_line(view)) || surface.key(view, event);
    if (before.empty() || !submits) {
        if (event.key == "enter" || event.key == "escape")
            resume(view);
    } else if (composer->text() == before) {
        // A command gets a second chance, with what has been typed behind it.
        composer.entered() && before.starts_with('/') ? refuse_line(view, composer) : composer.mark_entered();
    }
    // What the user's own key has changed needs no frame to be known.
    if (taken)
        surface.follow_inputs(view, *event.window);
    return taken;
}

bool refuse_stray_words(OmbrivantelView& view, TypedLine& line)
{
    auto const text = line->text();
    if (auto const command = command_behind(text); command != text.npos) {
        view.active_session().keep_unsent({text.substr(0, command), line.audience()});
        line->set_text(text.substr(command));
        return false;
    }
    bool const is_refused = !names_its_audience(text) && (line.stray || has_command_within(text));
    if (is_refused)
        refuse_line(view, line);
    return is_refused;
}

void follow_click(OmbrivantelView& view, Window& window)
{
    if (std::exchange(inputs_of(view).composer_pressed, false) && view.talks_to != TalksTo::Channel)
        back_to_channel(view, window);
}

void talk_to(OmbrivantelView& view, Audience const& audience)
{
    overlays::close_overlay(view);
    auto& composer = inputs_of(view).composer;
    if (composer.stray || composer.audience() != audience || names_its_audience(composer->text()))
        view.active_session().keep_unsent(composer.give_up());
    composer.address(audience);
    view.talks_to = TalksTo::Channel;
}

void back_to_channel(OmbrivantelView& view, Window& window)
{
    overlays::close_overlay(view);
    resume(view);
    if (view.shell_shown())
        inputs_of(view).composer->focus(window);
}

void talk_to_nobody(OmbrivantelView& view, Window& window)
{
    view.talks_to = TalksTo::Nobody;
    window.focus({});
}

void ask_for_channel(OmbrivantelView& view, std::string_view name, session::SessionCommand join)
{
    auto& inputs = inputs_of(view);
    auto const audience = channel_called(name);
    if (!send_composed(view.active_session(), inputs, std::move(join)))
        view.active_session().keep_unsent(inputs.composer.give_up());
    talk_to(view, audience);
}

void begin_command(OmbrivantelView& view, Window& window, std::string_view command)
{
    auto& composer = inputs_of(view).composer;
    view.active_session().keep_unsent(composer.give_up());
    composer->set_text(command);
    back_to_channel(view, window);
}

} // namespace app
