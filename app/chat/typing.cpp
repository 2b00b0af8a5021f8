#include "app/chat/typing.h"

#include "app/chat/composed_line.h"
#include "app/sessions/notices.h"
#include "system/unicode.h"

#include <fmt/core.h>

namespace app {
namespace {

using toolkit::Event;
using toolkit::FocusHandle;
using toolkit::Window;

/// Whoever types on sooner has not looked at what has happened.
constexpr Duration pause = 700ms;

ChatInputs& inputs_of(OmbrivantelView& view)
{
    return view.active_surface().inputs(view);
}

/// The inputs whose text is sent to others.
std::array<TypedLine*, 2> typed_lines(OmbrivantelView& view)
{
    return {&inputs_of(view).composer, &view.active_session().social.whisper_input};
}

void show_audience(OmbrivantelView& view)
{
    inputs_of(view).composer.show(view.disconnected_visible() ? Audience{} : view.active_surface().audience(view));
}

bool tell_unsent(OmbrivantelView& view, UnsentLine const& line)
{
    auto const to = line.audience.name.empty() ? "" : " to " + line.audience.name;
    return view.active_surface().status_line(view, fmt::format("Not sent{}: {}", to, line.text));
}

/// Into the composer, or else into the transcript.
void bring_back_unsent(OmbrivantelView& view)
{
    std::erase_if(view.active_session().unsent, [&](UnsentLine const& line) {
        return inputs_of(view).composer.take_back(line.text, line.audience) || tell_unsent(view, line);
    });
}

/// Enter, with a line that would not reach those it was begun for, or not whole.
bool withhold_line(OmbrivantelView& view, Event const& event)
{
    auto& composer = inputs_of(view).composer;
    auto const line = unicode::trim(composer->text());
    if (event.key != "enter" || !composer->focused() || line.empty())
        return false;
    auto const shown = view.active_surface().audience(view);
    bool const arrives = names_its_audience(line) || composer.audience() == shown;
    if (arrives && !composer.lacks_letters && (!shown.key.empty() || !is_said(line)))
        return false;
    if ((shown.key.empty() && is_said(line)) || !tell_unsent(view, {std::string(line), composer.audience()}))
        show_status_line(view, view.active_product, "Nobody would read this. Join a channel first.");
    else
        composer.give_up();
    return true;
}

void hear_letter(OmbrivantelView& view, FocusHandle heard_by)
{
    auto& sentence = view.sentence;
    bool const goes_on = view.now() - std::exchange(sentence.last_key, view.now()) < pause;
    if (!goes_on || !sentence.heard_by)
        sentence = {view.now(), heard_by};
    sentence.cut |= sentence.heard_by != heard_by;

    for (auto* const line : typed_lines(view)) {
        if ((*line)->focus_handle() != heard_by)
            line->lacks_letters |= sentence.cut && (*line)->focus_handle() == sentence.heard_by;
        else
            view.active_session().keep_unsent(line->hear(goes_on, sentence.cut));
    }
}

/// The user has closed what covered the game, and types on in its composer or open conversation.
void hand_back_keys(OmbrivantelView& view, Window& window, Cover before)
{
    auto const& social = view.active_session().social;
    if (view.cover() >= before || !view.shell_shown())
        return;
    if (!view.is_covered())
        inputs_of(view).composer->focus(window);
    else if (view.cover() == Cover::Overlay && social.conversation_open)
        social.whisper_input->focus(window);
}

} // namespace

void follow_typing(OmbrivantelView& view, Window& window)
{
    view.active_surface().follow_inputs(view, window);
    show_audience(view);
    if (!view.is_covered())
        bring_back_unsent(view);
}

void follow_key(OmbrivantelView& view, Event const& event, bool (*route)(OmbrivantelView&, Event const&))
{
    auto const cover = view.cover();
    auto const focused = event.window->focused();
    auto const lines = typed_lines(view);
    auto const texts = std::array{(*lines[0])->text(), (*lines[1])->text()};
    if (route(view, event))
        event.stop();

    if (event.key == "enter") {
        view.sentence = {view.now()};
        for (std::size_t index = 0; index < lines.size(); ++index)
            lines[index]->left_over = (*lines[index])->text() == texts[index] &&
                                      (*lines[index])->focus_handle() == focused && event.window->focused() == focused;
    } else if (!event.typed.empty() && !event.ctrl) {
        hear_letter(view, event.stopped ? FocusHandle{} : event.window->focused());
    }
    hand_back_keys(view, *event.window, cover);
}

bool handle_game_key(OmbrivantelView& view, Event const& event)
{
    auto const& surface = view.active_surface();
    surface.follow_inputs(view, *event.window);
    bool const taken = withhold_line(view, event) || surface.key(view, event);
    // What the user's own key has changed needs no frame to be known.
    if (taken) {
        surface.follow_inputs(view, *event.window);
        show_audience(view);
    } else if (!event.typed.empty() && !event.ctrl && inputs_of(view).role() == InputRole::None) {
        inputs_of(view).composer->focus(*event.window); // The letter follows.
    }
    return taken;
}

void follow_click(OmbrivantelView& view, Window& window, Cover before)
{
    // Whoever points at an input sees what is there, and begins anew.
    if (view.cover() == before && inputs_of(view).role() != InputRole::None)
        view.sentence = {};
    hand_back_keys(view, window, before);
}

void begin_join(OmbrivantelView& view, Window& window)
{
    constexpr std::string_view command = "/join ";
    auto& inputs = inputs_of(view);
    if (!inputs.composer->text().starts_with(command))
        view.active_session().keep_unsent(inputs.composer.give_up());
    inputs.composer->set_text(command);
    inputs.composer->focus(window);
}

} // namespace app
