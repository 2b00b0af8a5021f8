#include "app/chat/typing.h"

#include "app/chat/composed_line.h"
#include "app/sessions/notices.h"
#include "app/state/overlays.h"
#include "system/unicode.h"

namespace app {
namespace {

using namespace toolkit;

ChatInputs& inputs_of(OmbrivantelView& view)
{
    return view.active_surface().inputs(view);
}

/// Returns whether a text input would handle this key.
bool edits_text(Event const& key)
{
    constexpr std::string_view edits[] = {"backspace", "delete", "left", "right", "home", "end", "a", "v", "x", "z"};
    return (!key.typed.empty() && !key.ctrl) ||
           (std::ranges::count(edits, key.key) > 0 && key.ctrl == (key.key.size() == 1));
}

/// Clears the composer. Its line becomes the draft of the picked channel, or else is reported as not sent. `bare_join`
/// and a line that was already reported are dropped.
void put_line_away(OmbrivantelView& view)
{
    auto& session = view.active_session();
    auto& composer = *inputs_of(view).composer;
    bool const is_for_channel = is_chat(composer.text());
    auto* const draft = view.active_surface().draft_for(view, session.picked);
    // `draft` is null if the channel's tab was closed, and the first report is gone with the tab.
    bool const is_reported = draft && composer.state.all_selected() && composer.text() == inputs_of(view).reported_line;
    if (is_reported || composer.text() == bare_join)
        return composer.reset();
    if (is_for_channel && session.can_chat() && draft && draft->empty())
        *draft = composer.text();
    else
        session.report_unsent(composer.text(), is_for_channel ? session.picked.name : "");
    composer.reset();
}

/// Puts the draft of the picked channel into an empty composer.
void restore_draft(OmbrivantelView& view)
{
    auto const& session = view.active_session();
    auto& composer = *inputs_of(view).composer;
    auto* const draft = view.active_surface().draft_for(view, session.picked);
    if (session.can_chat() && draft && composer.text().empty())
        composer.reset(std::exchange(*draft, {}));
}

/// Returns whether `shown` is the channel that the user asked to join, or the first channel of the session.
bool is_awaited(Audience const& picked, Audience const& shown)
{
    return picked.key.empty() &&
           (picked.name.empty() || unicode::to_lower(picked.name) == unicode::to_lower(shown.name));
}

/// Whether closing the open panel resumes the composer. Only the friends panel without an unfinished whisper does.
bool closing_resumes(OmbrivantelView& view)
{
    auto const& social = view.active_session().social;
    return view.shell_overlay.kind == ShellOverlay::Social &&
           (!social.conversation_open || social.whisper_input->text().empty());
}

} // namespace

void follow_typing(OmbrivantelView& view, Window& window)
{
    auto const& surface = view.active_surface();
    auto& session = view.active_session();
    surface.follow_inputs(view, window);
    inputs_of(view).roster_entered = false;

    if (auto const shown = surface.audience(view); !shown.key.empty()) {
        if (is_awaited(session.picked, shown)) {
            session.picked = shown;
        } else if (shown != session.shown) {
            if (is_chat(inputs_of(view).composer->text())) // A command names its own audience.
                put_line_away(view);
            session.composer_paused = true;
        }
        session.shown = shown;
    }
    std::erase_if(session.unsent, [&](std::string const& report) { return surface.status_line(view, report); });
}

void focus_input_for(OmbrivantelView& view, Event const& key)
{
    auto const& inputs = inputs_of(view);
    if (!edits_text(key) || (inputs.role() == InputRole::Roster && key.typed != "/"))
        return;
    if (view.is_whispering())
        return view.active_session().social.whisper_input->focus(*key.window);
    if (view.shell_overlay.is_open()) {
        bool const shows_people =
            view.shell_overlay.is_open(ShellOverlay::Social) || view.shell_overlay.is_open(ShellOverlay::ClanHall);
        overlays::close_overlay(view);
        if (shows_people && inputs.composer->text().empty()) // The line may be for a person in the panel.
            pause_composer(view);
    }
    if (key.typed == "/" && !inputs.composer->focused())
        put_line_away(view);
    inputs.composer->focus(*key.window);
}

void pick_audience(OmbrivantelView& view, Audience const& audience)
{
    overlays::close_overlay(view);
    auto& session = view.active_session();
    if (!session.can_chat() || session.picked != audience)
        put_line_away(view);
    session.picked = audience;
    if (!audience.key.empty())
        session.shown = audience;
    session.composer_paused = false;
    restore_draft(view);
}

void resume_composer(OmbrivantelView& view, Window& window)
{
    pick_audience(view, view.active_session().shown);
    inputs_of(view).composer->focus(window);
}

void pause_composer(OmbrivantelView& view)
{
    put_line_away(view);
    view.active_session().composer_paused = true;
}

bool refuse_command(OmbrivantelView& view, std::string why)
{
    show_status_line(view, view.active_product, std::move(why));
    view.active_session().composer_paused = true; // Otherwise a "/me" would become a draft.
    put_line_away(view);
    return true;
}

void leave_panel(OmbrivantelView& view, Window& window)
{
    if (closing_resumes(view))
        return resume_composer(view, window);
    overlays::close_overlay(view);
    inputs_of(view).composer->focus(window);
}

void submit_line(OmbrivantelView& view, std::function<bool()> const& submit)
{
    auto& session = view.active_session();
    auto& composer = *inputs_of(view).composer;
    auto const line = composer.text();
    if (is_chat(line) && session.composer_paused)
        return put_line_away(view);
    bool const is_joining = is_chat(line) && !session.can_chat();
    if (!is_joining && submit())
        return inputs_of(view).reported_line.clear();
    session.report_unsent(line, is_chat(line) ? session.picked.name : "");
    inputs_of(view).reported_line = line;
    session.composer_paused |= !is_chat(line);
    composer.state.select(0, line.size());
}

void begin_command(OmbrivantelView& view, Window& window, std::string_view command)
{
    overlays::close_overlay(view);
    put_line_away(view);
    inputs_of(view).composer->set_text(command);
    inputs_of(view).composer->focus(window);
}

bool cancel_join(OmbrivantelView& view)
{
    if (inputs_of(view).composer->text() != bare_join)
        return false;
    inputs_of(view).composer->clear();
    restore_draft(view);
    return true;
}

char const* composer_placeholder(OmbrivantelView& view, char const* usual)
{
    auto const& session = view.active_session();
    auto const& inputs = inputs_of(view);
    bool const filtering = inputs.role() == InputRole::Roster;
    if (session.shown.key.empty())
        return usual;
    bool const in_panel = view.shell_overlay.is_open();
    if ((in_panel && !session.can_chat() && !closing_resumes(view)) ||
        (filtering && !inputs.roster_filter->text().empty()))
        return "First press Escape, then Enter to chat here";
    if (in_panel)
        return "First press Escape to chat here";
    return session.can_chat() && !filtering ? usual : "First press Enter to chat here";
}

} // namespace app
