/*
 * Shows a message in a small window of its own, with a scrolling text and a button. `show_message`
 * opens the window and returns without waiting for the user. The button and the confirming keys
 * both end in `close_window`, which asks the window of the event to close.
 */
#include "toolkit/internal/scene/dialog_palette.h"
#include "toolkit/toolkit.h"

namespace toolkit {
namespace {

namespace palette = dialog_palette;

constexpr Size box_size{480, 200};

void close_window(Event const& event)
{
    event.window->close();
}

Element information_mark()
{
    return div()
        .size(32, 32)
        .fixed()
        .center()
        .radius(16)
        .bg(palette::highlight)
        .child(text("i").font_size(18).weight(700));
}

// The id is what the test of the message box clicks, so the two must change together.
Element ok_button()
{
    return div()
        .id("ok")
        .size(88, 30)
        .fixed()
        .self(Align::End)
        .center()
        .radius(3)
        .border(1, palette::edge)
        .cursor(Cursor::Hand)
        .hover([](Refinement look) { look.bg(palette::highlight); })
        .on_click(close_window)
        .child("OK");
}

Element message_view(std::string_view message)
{
    return div()
        .col()
        .gap(16)
        .pad(20)
        .bg(palette::ground)
        .color(palette::ink)
        .font_size(14)
        .on_key([](Event const& event) {
            if (event.key == "enter" || event.key == "escape" || event.key == "space")
                close_window(event);
        })
        .child(div().row().flex1().gap(16).child(information_mark()).child(div().flex1().scroll().child(message)))
        .child(ok_button());
}

} // namespace

void show_message(std::string_view title, std::string_view text)
{
    // The view function owns a copy of the text, because it may be called after the caller's
    // string is gone.
    open_window({.title = std::string(title), .size = box_size, .min_size = box_size, .title_bar = TitleBar::System},
                [message = std::string(text)](Window&) { return message_view(message); });
}

} // namespace toolkit
