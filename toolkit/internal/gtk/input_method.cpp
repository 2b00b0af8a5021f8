#include "toolkit/internal/gtk/input_method.h"

#include "system/unicode.h"
#include "toolkit/internal/gtk/signals.h"
#include "toolkit/internal/scene/scene.h"

namespace toolkit {
namespace {

/// The text of an input without its unfinished composition, and the selection in bytes.
struct Surrounding {
    std::string text;
    size_t caret, anchor;
};

Surrounding surrounding_of(InputHandler& input)
{
    Range used;
    std::string text = input.text({0, input.length()}, used).value_or("");
    auto const [range, reversed] = input.selection();
    if (auto const marked = input.marked()) {
        size_t const begin = unicode::byte_offset(text, marked->begin);
        text.erase(begin, unicode::byte_offset(text, marked->end) - begin);
        return {std::move(text), begin, begin};
    }
    size_t const begin = unicode::byte_offset(text, range.begin), end = unicode::byte_offset(text, range.end);
    return {std::move(text), reversed ? begin : end, reversed ? end : begin};
}

size_t utf16_length(std::string_view text)
{
    return unicode::utf16_offset(text, text.size());
}

} // namespace

GtkInputMethod::GtkInputMethod(Scene& scene, GtkWidget* widget)
    : scene_(scene), widget_(widget), context_(gtk_im_multicontext_new())
{
    gtk_im_context_set_client_widget(context_.get(), widget);
    connect<&GtkInputMethod::commit>(context_.get(), "commit", this);
    connect<&GtkInputMethod::start_preedit>(context_.get(), "preedit-start", this);
    connect<&GtkInputMethod::show_preedit>(context_.get(), "preedit-changed", this);
    connect<&GtkInputMethod::end_preedit>(context_.get(), "preedit-end", this);
    connect<&GtkInputMethod::give_surrounding>(context_.get(), "retrieve-surrounding", this);
    connect<&GtkInputMethod::delete_surrounding>(context_.get(), "delete-surrounding", this);
    // GTK asks a Wayland compositor for its input method only at the first focus, and some compositors offer the input
    // method only to a window that gets the focus afterwards.
    gtk_im_context_focus_in(context_.get());
    gtk_im_context_focus_out(context_.get());
}

GtkInputMethod::~GtkInputMethod()
{
    g_signal_handlers_disconnect_by_data(context_.get(), this);
    if (focused_)
        gtk_im_context_focus_out(context_.get());
    gtk_im_context_set_client_widget(context_.get(), nullptr);
}

bool GtkInputMethod::filter(GdkEvent* key)
{
    return focused_ && gtk_im_context_filter_keypress(context_.get(), key);
}

void GtkInputMethod::follow(bool window_is_active)
{
    if (std::exchange(focused_, window_is_active) != window_is_active)
        (focused_ ? gtk_im_context_focus_in : gtk_im_context_focus_out)(context_.get());
    auto const input = scene_.input();
    if (!focused_ || !input)
        return;

    Range const selected = input->selection().range;
    Rect const place = input->bounds(input->marked().value_or(selected)).value_or(input->element_bounds());
    GdkRectangle const caret{static_cast<int>(place.x), static_cast<int>(place.y), 1, static_cast<int>(place.h)};
    if (!gdk_rectangle_equal(&caret, &caret_))
        gtk_im_context_set_cursor_location(context_.get(), &(caret_ = caret));
}

void GtkInputMethod::reset()
{
    resetting_ = true;
    ++resets_;
    gtk_im_context_reset(context_.get());
    // On Wayland, a reset in GTK 4.8 doesn't end the composition; only losing the focus does.
    if (focused_) {
        gtk_im_context_focus_out(context_.get());
        // The compositor may answer with the unfinished text, which must be ignored.
        gdk_display_sync(gdk_display_get_default());
        gtk_im_context_focus_in(context_.get());
    }
    resetting_ = composing_ = false;
    unmarking_.cancel();
}

/// GTK delivers text from a Wayland compositor at once, while earlier keys and clicks may still be queued. Flushes that
/// queue first, as GTK does before a frame. Returns whether the composition still exists afterwards.
bool GtkInputMethod::deliver_earlier_events()
{
    int const resets = resets_;
    // `flush-events` also pauses the events, and must not pause them twice.
    for (char const* signal : {"resume-events", "flush-events", "resume-events"})
        g_signal_emit_by_name(gtk_widget_get_frame_clock(widget_), signal);
    return resets_ == resets;
}

// `commit` and `show_preedit` reset the composition if no text input takes the text, as after a shortcut.

void GtkInputMethod::commit(char const* text)
{
    unmarking_.cancel();
    if (!resetting_ && deliver_earlier_events() && !scene_.commit(text))
        reset();
}

void GtkInputMethod::start_preedit()
{
    composing_ = true;
    unmarking_.cancel();
}

void GtkInputMethod::show_preedit()
{
    if (resetting_)
        return;
    char* preedit = nullptr;
    int caret_characters = 0;
    gtk_im_context_get_preedit_string(context_.get(), &preedit, nullptr, &caret_characters);
    std::string const text = OwnedText(preedit).get();
    size_t const caret = utf16_length(unicode::first_characters(text, static_cast<size_t>(caret_characters)));
    if ((text.empty() || deliver_earlier_events()) && !scene_.compose(text, caret))
        reset();
}

// IBus ends a composition and then commits it, or starts another, all within one key. Only if neither follows, the
// composition was cancelled.
void GtkInputMethod::end_preedit()
{
    composing_ = false;
    unmarking_ = after({}, [this] { scene_.end_composition(); });
}

bool GtkInputMethod::give_surrounding()
{
    // Without an answer, IBus would never ask for the surrounding text again.
    auto const [text, caret, anchor] = scene_.input() ? surrounding_of(*scene_.input()) : Surrounding{};
    gtk_im_context_set_surrounding_with_selection(context_.get(), text.c_str(), static_cast<int>(text.size()),
                                                  static_cast<int>(caret), static_cast<int>(anchor));
    return true;
}

/// `offset` and `count` are in characters; `offset` is relative to the caret.
bool GtkInputMethod::delete_surrounding(int offset, int count)
{
    return scene_.edit([=](InputHandler& input) {
        if (input.marked())
            input.replace_and_mark({}, "", {});
        Surrounding const around = surrounding_of(input);
        std::string_view const text = around.text;
        auto const first = static_cast<long>(unicode::character_count(text.substr(0, around.caret))) + offset;
        auto const units = [text](long characters) {
            return utf16_length(unicode::first_characters(text, static_cast<size_t>(std::max(characters, 0L))));
        };
        input.replace(Range{units(first), units(first + count)}, "");
    });
}

} // namespace toolkit
