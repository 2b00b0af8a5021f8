/*
 * Renders the open whisper conversation of the active session: a header with a way back to the
 * lists, and a pane with the messages above the input. Both take the person from the selected
 * conversation and fall back to a neutral name if none is selected. Click handlers keep a pointer
 * to the view and look up the session when they run, so the view must outlive the elements.
 */
#include "app/social/view.h"

#include "ui/foundation/scrollbar.h"
#include "ui/products/chat_links.h"
#include "ui/products/image_links.h"
#include "ui/products/social/conversation.h"

namespace app {

using namespace toolkit;

namespace {

constexpr float side_margin = 30;
constexpr float scrollbar_room = 14;
// The assumed height of a row in the message list.
constexpr float usual_line_height = 44;
/// Limits the memory for the pictures of a line in view. Further links aren't loaded.
constexpr size_t most_pictures_in_a_line = 4;

// Without a selection, "Conversation" stands in for the person, so the header and the placeholder
// still have a name to show.
SocialEntry open_peer(OmbrivantelView const& view)
{
    auto const& social = view.active_session().social;
    return social.entry_of(social.selected ? social.selected->peer : Addressee{"Conversation"});
}

Element message(OmbrivantelView& view, WhisperThread const& thread, size_t index)
{
    auto const& line = thread[index];
    auto const* const previous = index > 0 ? &thread[index - 1] : nullptr;
    auto const [words, links] = ui::extract_image_links(line.text, view.surroundings.picture_hosts);

    ui::social::ConversationLine shown{.number = line.number,
                                       .outgoing = line.outgoing,
                                       .continues = previous && previous->outgoing == line.outgoing,
                                       .text = ui::lobby_links(words).text};
    // Lines with the same time share one label. Of three lines at 10:01, 10:01 and 10:02, the
    // first and the third get one.
    if (!previous || previous->time_text != line.time_text)
        shown.time_label = line.time_text;
    for (auto const& link : links) {
        // The entry is added before the count is compared, so links one to four get an image and a
        // fifth keeps its entry without one.
        shown.pictures.push_back({link});
        if (shown.pictures.size() <= most_pictures_in_a_line)
            shown.pictures.back().image = view.pictures->show(link, ui::social::largest_picture, view.frame_instant);
    }
    return shown.render(view.active_product);
}

Element messages(OmbrivantelView& view, WhisperThread const* thread)
{
    auto const& scroll = view.active_session().social.conversation_scroll;
    // A row's key is the line's own number, so its identity doesn't depend on its position. The
    // callbacks hold the thread by pointer and don't copy it.
    Rows const lines{
        .count = thread->size(),
        .key = [thread](size_t index) { return (*thread)[index].number; },
        .item = [view = &view, thread](size_t index) { return message(*view, *thread, index); },
        .guess = [] { return usual_line_height; },
    };
    auto const list = rows(scroll, lines).id("conversation-scroll").full().pad(0, scrollbar_room, 0, 0);
    return ui::attach_scrollbar(list, scroll, ui::ScrollbarStyle::for_product(view.active_product));
}

Element viewport(OmbrivantelView& view)
{
    auto const& social = view.active_session().social;
    auto const box = div().id("conversation-viewport").absolute().top(6).bottom(72).left(side_margin);
    // The scrollbar is in the margin, so that it doesn't cover the user's own messages.
    if (social.selected && !social.selected->thread.empty())
        return box.right(side_margin - scrollbar_room).child(messages(view, &social.selected->thread));
    // The setters change the element that `box` refers to, even through a const variable, so the
    // result needn't be kept.
    box.right(side_margin).col().justify(Justify::End);
    return box.child(ui::social::no_messages_row(view.active_product, open_peer(view).name));
}

Element input_box(OmbrivantelView& view)
{
    auto& input = *view.active_session().social.whisper_input;
    input.set_placeholder("Whisper " + open_peer(view).full_name);
    auto const box = ui::social::whisper_box(view.active_product, input, input.focused());
    return box.id("conversation-input").on_click([view = &view](Event const& click) {
        view->active_session().social.whisper_input->focus(*click.window);
    });
}

} // namespace

Element render_conversation_header(OmbrivantelView& view)
{
    auto const go_back = [view = &view](Event const& click) {
        view->active_session().social.back_to_lists(click.window->now());
        // Takes the focus from the whisper input, which is no longer on show.
        click.window->focus({});
    };
    return ui::social::conversation_header(view.active_product, open_peer(view).person(), go_back);
}

Element render_conversation_pane(OmbrivantelView& view)
{
    // The viewport ends 72 above the bottom and the input starts at 26, which leaves 46 for the
    // input and the gap.
    return div()
        .child(viewport(view))
        .child(input_box(view).absolute().left(side_margin).right(side_margin).bottom(26));
}

} // namespace app
