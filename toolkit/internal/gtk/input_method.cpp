#include "toolkit/internal/gtk/input_method.h"

#include "system/unicode.h"
#include "toolkit/internal/gtk/signals.h"
#include "toolkit/internal/scene/scene.h"

namespace toolkit {
namespace {

/// The text of an input without what is being composed, and the selection in it, in bytes.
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
    // Only now does GTK ask a Wayland compositor for its input method, and some offer it only to a window that gets the
    // focus afterwards.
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
    deaf_ = true;
    ++resets_;
    gtk_im_context_reset(context_.get());
    // On Wayland, GTK 4.8 leaves the composition where it is, and only losing the focus ends it.
    if (focused_) {
        gtk_im_context_focus_out(context_.get());
        // The compositor may answer with what was unfinished.
        gdk_display_sync(gdk_display_get_default());
        gtk_im_context_focus_in(context_.get());
    }
    deaf_ = composing_ = false;
    unmarking_.cancel();
}

/// GTK tells a Wayland compositor's text at once, while keys and clicks before it may still be waiting. As for a frame,
/// they are flushed first. Answers whether the composition has outlived them.
bool GtkInputMethod::let_others_go_first()
{
    int const resets = resets_;
    // The second pauses the events, and must not do so twice.
    for (char const* signal : {"resume-events", "flush-events", "resume-events"})
        g_signal_emit_by_name(gtk_widget_get_frame_clock(widget_), signal);
    return resets_ == resets;
}

// What was a shortcut, or finds no input, leaves nothing unfinished.

void GtkInputMethod::commit(char const* text)
{
    unmarking_.cancel();
    if (!deaf_ && let_others_go_first() && !scene_.commit(text))
        reset();
}

void GtkInputMethod::start_preedit()
{
    composing_ = true;
    unmarking_.cancel();
}

void GtkInputMethod::show_preedit()
{
    if (deaf_)
        return;
    char* preedit = nullptr;
    int caret_characters = 0;
    gtk_im_context_get_preedit_string(context_.get(), &preedit, nullptr, &caret_characters);
    std::string const text = OwnedText(preedit).get();
    size_t const caret = utf16_length(unicode::first_characters(text, static_cast<size_t>(caret_characters)));
    if ((text.empty() || let_others_go_first()) && !scene_.compose(text, caret))
        reset();
}

// IBus ends a composition and then commits it, or starts another, all within one key. Only if neither follows was
// the composition given up.
void GtkInputMethod::end_preedit()
{
    composing_ = false;
    unmarking_ = after({}, [this] { scene_.end_composition(); });
}

bool GtkInputMethod::give_surrounding()
{
    // Without an answer, IBus would never ask again.
    auto const [text, caret, anchor] = scene_.input() ? surrounding_of(*scene_.input()) : Surrounding{};
    gtk_im_context_set_surrounding_with_selection(context_.get(), text.c_str(), static_cast<int>(text.size()),
                                                  static_cast<int>(caret), static_cast<int>(anchor));
    return true;
}

/// Both count characters, the offset from the caret.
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
