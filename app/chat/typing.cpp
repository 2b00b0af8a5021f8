#include "app/chat/typing.h"

#include "app/chat/composed_line.h"
#include "app/sessions/notices.h"
#include "app/state/overlays.h"
#include "system/unicode.h"

#include <fmt/core.h>

namespace app {
namespace {

using namespace toolkit;

ChatInputs& inputs_of(OmbrivantelView& view)
{
    return view.active_surface().inputs(view);
}

/// The first channel, the one that was asked for, and another one open to all: words for everybody go along.
void follow_service(OmbrivantelView& view, Window& window)
{
    view.active_surface().follow_inputs(view, window);
    auto& inputs = inputs_of(view);
    auto const shown = view.active_surface().audience(view);
    if (std::exchange(inputs.shown, shown) != shown)
        inputs.shown_since = view.now();
    auto const& audience = inputs.composer.audience();
    if (shown.key.empty() || audience == shown)
        return;
    bool const is_seen = view.now() - inputs.shown_since > 1s;
    bool const goes_along = audience.is_public && shown.is_public && inputs.composer.empty() && is_seen;
    if (!goes_along && !audience.key.empty() && audience != channel_called(shown.name))
        return;
    inputs.composer.address(shown);
    inputs.named = !goes_along;
}

std::string text_of_unsent(UnsentLine const& line)
{
    if (line.text.starts_with(not_sent)) // It was told before. Once more is enough.
        return "Still n" + line.text.substr(1);
    auto const to = line.audience.name.empty() ? "" : " to " + line.audience.name;
    auto const why = command_within(line.text).empty() ? "" : ", for the command within";
    return fmt::format("{}{}{}: {}", not_sent, to, why, line.text);
}

/// Into the transcript that is shown, or else into the composer, unless a letter is on its way there.
void bring_back_unsent(OmbrivantelView& view)
{
    std::erase_if(view.active_session().unsent, [&](UnsentLine const& line) {
        auto& composer = inputs_of(view).composer;
        bool const comes_back = line.comes_back && !line.audience.key.empty() && line.audience == composer.audience();
        return (comes_back && composer.take_back(line.text)) ||
               view.active_surface().status_line(view, text_of_unsent(line)) ||
               (!composer.stray && composer.take_back(line.text) && (composer.stray = true));
    });
}

/// A word that is no command has named nobody.
void refuse_line(OmbrivantelView& view, TypedLine& line)
{
    auto const& text = line->text();
    if (!text.starts_with('/') || text.find(' ') != text.npos || names_its_audience(text))
        view.talks_to() = TalksTo::Nobody;
    view.active_session().keep_unsent(line.give_up());
}

/// Enter, with a line that would not reach those whom the user has named.
bool withhold_line(OmbrivantelView& view)
{
    auto& composer = inputs_of(view).composer;
    auto const& audience = composer.audience();
    auto const shown = view.active_surface().audience(view);
    auto const line = unicode::to_lower(unicode::trim(composer->text()));
    bool const needs_nobody = line.starts_with('/') && !line.starts_with("/me ");
    if (needs_nobody || (audience == shown && !shown.key.empty()))
        return false;
    if (!view.active_session().status.connected())
        return view.switches.live_mode;
    // A "/join" may be answered until the user presses Enter again.
    bool const is_awaited = !audience.name.empty() && audience == channel_called(audience.name) && !composer.entered();
    if (shown.key.empty())
        show_status_line(view, view.active_product, "Nobody would read this. Join a channel first.");
    else if (!is_awaited)
        view.active_session().keep_unsent(composer.give_up());
    return true;
}

/// Whoever comes back to the composer doesn't know what they have left there for nobody, and may go on with it.
void resume(OmbrivantelView& view)
{
    auto& composer = inputs_of(view).composer;
    bool const is_back = composer.entered() || view.talks_to() == TalksTo::Person;
    bool const is_left = composer.stray || (is_back && names_its_audience(composer->text()));
    view.talks_to() = is_left && !composer.empty() ? TalksTo::Nobody : TalksTo::Channel;
    if (is_left)
        view.active_session().keep_unsent(composer.give_up());
}

/// It calls off what stood in the composer, or leads back to the channel. Nobody presses it twice without a look at
/// those who are shown.
void escape(OmbrivantelView& view, std::string const& stood_there)
{
    auto& inputs = inputs_of(view);
    auto& composer = inputs.composer;
    if (unicode::trim(composer->text()) == "/join") // The "+" was no good idea.
        return composer->clear();
    if (composer.stray || (names_its_audience(composer->text()) && (composer.entered() || !composer->focused())))
        view.active_session().keep_unsent(composer.give_up());
    bool const again = std::exchange(inputs.escaped, true);
    if (!again && composer.empty() && !stood_there.empty()) // The rest of it may follow.
        return void(view.talks_to() = TalksTo::Nobody);
    if (again && inputs.is_for_others())
        talk_to(view, inputs.shown);
    resume(view);
}

/// Whether an input would do something with it.
bool is_for_an_input(Event const& key)
{
    constexpr std::string_view edits[] = {"backspace", "delete", "left", "right", "home", "end", "a", "v", "x", "z"};
    return (!key.typed.empty() && !key.ctrl) ||
           (std::ranges::count(edits, key.key) > 0 && key.ctrl == (key.key.size() == 1));
}

/// Whether Escape leads from the open panel to the channel.
bool leads_to_channel(OmbrivantelView& view)
{
    bool const is_said = !view.active_session().social.is_in_mid_whisper();
    return view.talks_to() == TalksTo::Channel ||
           (view.talks_to() == TalksTo::Person && view.shell_overlay.is_open(ShellOverlay::Social) && is_said);
}

/// The key goes to whichever input has the keys, or else to the one where the user is talking.
void hear(OmbrivantelView& view, Event const& key)
{
    auto& social = view.active_session().social;
    bool const whispers = view.shell_overlay.is_open(ShellOverlay::Social) && social.conversation_open;
    auto& line = whispers ? social.whisper_input : inputs_of(view).composer;
    if (inputs_of(view).role() == InputRole::Roster && key.typed != "/")
        return;
    line->focus(*key.window);
    bool const is_talked_to = view.talks_to() == (whispers ? TalksTo::Person : TalksTo::Channel);
    bool const is_command = line->text().starts_with('/') || names_its_audience(line->text());
    // The user has sent it, or turned to somebody else since.
    bool const is_left = line.is_as_entered() || (!is_talked_to && !line.stray && is_command);
    // A command that lacks something waits for more.
    bool const waits = line->text() == "/join " || (is_talked_to && lacks_its_message(line->text()));
    if (is_left && !key.typed.empty() && (key.typed == "/" || (is_command && !waits)))
        refuse_line(view, line);
    line.hear(key, is_talked_to && view.talks_to() != TalksTo::Nobody && whispers == view.shell_overlay.is_open());
}

} // namespace

void follow_typing(OmbrivantelView& view, Window& window)
{
    follow_service(view, window);
    bring_back_unsent(view);
}

void follow_key(OmbrivantelView& view, Event const& event, bool (*route)(OmbrivantelView&, Event const&))
{
    if (route(view, event))
        event.stop();
    else if (view.shell_shown() && is_for_an_input(event))
        hear(view, event);
    else if (!view.shell_shown() && std::string_view("123 ").find(event.typed) == std::string_view::npos)
        for (auto& session : view.sessions) { // The games list has taken words that were for somebody.
            auto& composer = view.surface(session.product).inputs(view).composer;
            session.keep_unsent(composer.give_up());
            if (!composer.audience().key.empty())
                composer.address(channel_called({}));
        }
}

bool handle_game_key(OmbrivantelView& view, Event const& event)
{
    auto& inputs = inputs_of(view);
    auto& composer = inputs.composer;
    bool const submits = event.key == "enter" && composer->focused() && !composer.empty();
    bool const looks_up = event.key == "enter" && (inputs.is_for_others() || view.now() - inputs.shown_since < 500ms);
    bool const filters = inputs.role() == InputRole::Roster && (!inputs.roster_filter->text().empty() || looks_up);
    if (submits && refuse_stray_words(view, composer))
        return true;
    follow_service(view, *event.window);
    auto const before = composer->text();
    if (event.key == "enter" && lacks_its_message(before) && (submits || view.talks_to() != TalksTo::Person))
        view.talks_to() = TalksTo::Channel; // What follows is for whomever it names.
    bool const taken = (submits && withhold_line(view)) || view.active_surface().key(view, event);
    inputs.escaped &= event.key == "escape";
    if (event.key == "escape" && !filters)
        escape(view, before);
    else if (event.key == "enter" && filters) // The user may want to talk to whom they have looked up.
        names_its_audience(before) ? refuse_line(view, composer) : void(view.talks_to() = TalksTo::Nobody);
    else if (event.key == "enter" && !submits && !refuse_stray_words(view, composer))
        names_its_audience(composer->text()) ? composer.mark_entered() : resume(view);
    else if (submits && composer->text() == before) // A command gets a second chance, with what is typed behind it.
        composer.entered() && before.starts_with('/') ? refuse_line(view, composer) : composer.mark_entered();
    return taken;
}

bool refuse_stray_words(OmbrivantelView& view, TypedLine& line)
{
    if (constexpr std::string_view wide_slash = "／"; line->text().starts_with(wide_slash))
        line->set_text("/" + line->text().substr(wide_slash.size()));
    if (auto const typed = unicode::trim(line->text()); typed.starts_with("/ ")) // A slip, if a command follows.
        if (auto const meant = fmt::format("/{}", unicode::trim(typed.substr(1))); names_its_audience(meant))
            line->set_text(meant);
    auto const text = line->text();
    auto const command = command_within(text);
    auto const start = text.size() - command.size();
    // Whoever writes "come/join us" to a friend wants to join nothing.
    bool const is_meant = (&line == &inputs_of(view).composer && !text.starts_with('/')) || !channel_to_join(command);
    if (is_meant && !command.empty() && text[start - 1] != ' ') {
        auto const end = line->state.caret() > start ? line->state.caret() : text.size();
        view.active_session().keep_unsent({text.substr(0, start) + text.substr(end), line.audience()});
        line.give_up();
        line->set_text(text.substr(start, end - start));
        return false;
    }
    bool const is_plain = !line.stray && !names_its_audience(text);
    bool const tells_of_one = is_plain && (channel_to_join(command) || lacks_its_message(command));
    if (tells_of_one)
        view.talks_to() = TalksTo::Nobody;
    if (tells_of_one || (command.empty() && (!line.stray || text.empty() || names_its_audience(text))))
        return false;
    refuse_line(view, line);
    if (auto const channel = channel_to_join(command)) { // Where the user takes themselves to be.
        refuse_line(view, inputs_of(view).composer);
        inputs_of(view).composer.address(channel_called(*channel));
    }
    return true;
}

void talk_to(OmbrivantelView& view, Audience const& audience)
{
    overlays::close_overlay(view);
    auto& composer = inputs_of(view).composer;
    if (composer.stray || composer.audience() != audience || names_its_audience(composer->text()))
        view.active_session().keep_unsent(composer.give_up());
    composer.address(audience);
    inputs_of(view).named = true;
    view.talks_to() = TalksTo::Channel;
}

char const* invitation(OmbrivantelView& view, char const* usual)
{
    auto const& inputs = inputs_of(view);
    bool const filters = inputs.role() == InputRole::Roster, below_panel = view.shell_overlay.is_open();
    if (inputs.shown.key.empty())
        return usual;
    if (inputs.is_for_others() || (below_panel && !leads_to_channel(view)) ||
        (filters && !inputs.roster_filter->text().empty()))
        return "Press Escape twice to chat here";
    if (below_panel)
        return "First press Escape to chat here";
    return filters || view.talks_to() != TalksTo::Channel ? "First press Enter to chat here" : usual;
}

void turn_to_composer(OmbrivantelView& view, Window& window)
{
    overlays::close_overlay(view);
    auto& inputs = inputs_of(view);
    auto& composer = inputs.composer;
    composer->focus(window);
    if (composer->state.caret() < composer->text().size() && !composer.entered()) { // Words that were read.
        composer.stray = false;
        composer.address(inputs.is_for_others() ? inputs.shown : composer.audience());
    } else if ((inputs.is_for_others() || composer.stray) && !names_its_audience(composer->text())) {
        view.active_session().keep_unsent(composer.give_up());
    }
    view.shell_overlay.pressed_away != ShellOverlay::None ? resume(view) : void(view.talks_to() = TalksTo::Channel);
}

void leave_panel(OmbrivantelView& view, Window& window)
{
    bool const leads_back = leads_to_channel(view);
    overlays::end_glance(view);
    inputs_of(view).escaped = true;
    if (leads_back)
        resume(view);
    window.focus(leads_back && view.shell_shown() ? inputs_of(view).composer->focus_handle() : FocusHandle());
}

void begin_command(OmbrivantelView& view, Window& window, std::string_view command)
{
    overlays::close_overlay(view);
    auto& composer = inputs_of(view).composer;
    composer.empty() ? void(composer.give_up()) : refuse_line(view, composer); // The rest of it may follow.
    composer->set_text(command);
    composer->focus(window);
}

} // namespace app
