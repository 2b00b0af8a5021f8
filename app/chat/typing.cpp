#include "app/chat/typing.h"

#include "app/chat/composed_line.h"
#include "app/sessions/notices.h"
#include "system/unicode.h"

namespace app {
namespace {

using toolkit::Event;
using toolkit::FocusHandle;
using toolkit::Window;

/// Whoever types on sooner has not looked at what has happened.
constexpr Duration pause = 700ms;
constexpr Duration time_to_read = 30s;

ChatInputs& inputs_of(OmbrivantelView& view)
{
    return view.active_surface().inputs(view);
}

/// The inputs whose text is sent to others.
std::array<std::shared_ptr<ui::TextInputView>, 2> line_inputs(OmbrivantelView& view)
{
    return {inputs_of(view).composer, view.active_session().social.whisper_input};
}

/// What is in the composer already stays with those it was begun for.
void show_audience(OmbrivantelView& view)
{
    auto& inputs = inputs_of(view);
    auto shown = view.disconnected_visible() ? "" : view.active_surface().audience(view);
    if (inputs.composer->text().empty() && inputs.audience != shown)
        inputs.turn_to({}, std::move(shown));
}

bool tell_unsent(OmbrivantelView& view, std::string_view line)
{
    return view.active_surface().status_line(view, "Not sent: " + std::string(line));
}

/// Into the composer, if that is empty and has the same audience, or else into the transcript.
void bring_back_unsent(OmbrivantelView& view)
{
    auto& inputs = inputs_of(view);
    std::erase_if(view.active_session().unsent, [&](UnsentLine& line) {
        if (line.told_at)
            return view.now() - *line.told_at > time_to_read;
        if (inputs.composer->text().empty() && line.audience == inputs.audience) {
            inputs.composer->set_text(line.text);
            return inputs.composer->left_over = true;
        }
        if (tell_unsent(view, line.text))
            line.told_at = view.now();
        return false;
    });
}

/// Enter, with a line that would not reach those it was begun for, or not whole.
bool withhold_line(OmbrivantelView& view, Event const& event)
{
    auto& inputs = inputs_of(view);
    auto const line = unicode::trim(inputs.composer->text());
    if (event.key != "enter" || inputs.role() != InputRole::Composer || line.empty())
        return false;
    bool const arrives = names_its_audience(line) || inputs.audience == view.active_surface().audience(view);
    if (arrives && !inputs.composer->lacks_letters)
        return false;
    if (tell_unsent(view, line)) {
        view.active_session().unsent.push_back({std::string(line), {}, view.now()});
        inputs.turn_to({}, inputs.audience);
    }
    return true;
}

void hear_letter(OmbrivantelView& view, FocusHandle heard_by)
{
    auto& sentence = view.sentence;
    bool const goes_on = view.now() - std::exchange(sentence.last_key, view.now()) < pause;
    if (!goes_on || !sentence.heard_by)
        sentence = {view.now(), heard_by};
    sentence.cut |= sentence.heard_by != heard_by;

    for (auto const& input : line_inputs(view)) {
        bool const hears = input->focus_handle() == heard_by;
        if (hears && std::exchange(input->left_over, false) && goes_on)
            set_aside(view.active_session(), *input);
        // After a pause the user has seen what is there.
        if (hears && (!goes_on || input->text().empty()))
            input->lacks_letters = false;
        input->lacks_letters |= sentence.cut && (hears || input->focus_handle() == sentence.heard_by);
    }

    show_audience(view);
    // What begins in the middle of a sentence is for none of those who are shown.
    auto& composer = *inputs_of(view).composer;
    if (sentence.cut && heard_by == composer.focus_handle() && composer.text().empty())
        inputs_of(view).audience.clear();
}

/// The user has closed what covered the game, and types on in its composer or open conversation.
void hand_back_keys(OmbrivantelView& view, Window& window, Cover before)
{
    auto const& social = view.active_session().social;
    if (view.cover() >= before || !view.shell_shown())
        return;
    if (!view.is_covered())
        inputs_of(view).focus_composer(window);
    else if (view.cover() == Cover::Overlay && social.conversation_open)
        social.whisper_input->focus(window);
}

} // namespace

void follow_typing(OmbrivantelView& view, Window& window)
{
    view.active_surface().follow_inputs(view, window);
    show_audience(view);
    // An input that has been emptied lacks nothing, whether a key or a paste comes next.
    for (auto const& input : line_inputs(view))
        input->lacks_letters &= !input->text().empty();
    if (!view.is_covered())
        bring_back_unsent(view);
}

void follow_key(OmbrivantelView& view, Event const& event, bool (*route)(OmbrivantelView&, Event const&))
{
    auto const cover = view.cover();
    auto const focused = event.window->focused();
    auto const inputs = line_inputs(view);
    auto const texts = std::array{inputs[0]->text(), inputs[1]->text()};
    if (route(view, event))
        event.stop();

    if (event.key == "enter") {
        view.sentence = {view.now()};
        for (std::size_t index = 0; index < inputs.size(); ++index)
            inputs[index]->left_over = inputs[index]->text() == texts[index] &&
                                       inputs[index]->focus_handle() == focused && event.window->focused() == focused;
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

void set_aside(ProductSession& session, ui::TextInputView& input)
{
    if (auto const text = unicode::trim(input.text()); !text.empty())
        session.unsent.push_back({std::string(text)});
    input.reset();
}

void begin_join(OmbrivantelView& view, Window& window)
{
    constexpr std::string_view command = "/join ";
    auto& inputs = inputs_of(view);
    if (!inputs.composer->text().starts_with(command))
        set_aside(view.active_session(), *inputs.composer);
    inputs.composer->set_text(command);
    inputs.focus_composer(window);
}

} // namespace app
