#pragma once

#include "toolkit/internal/drawing/owned.h"
#include "toolkit/task.h"

namespace toolkit {

class Scene;

/// Joins GTK's input context to the focused text input of a window.
class GtkInputMethod {
public:
    GtkInputMethod(Scene&, GtkWidget*);
    ~GtkInputMethod();

    /// Dead keys compose too, although they show no text.
    bool is_composing() const { return composing_; }
    /// Answers whether it took the key.
    bool filter(GdkEvent*);
    /// Has it listen while the keys come to this window, with or without a text input: even the letter that gives one
    /// the keys may be its to compose. Tells it where the caret is.
    void follow(bool window_is_active);
    void reset();

private:
    bool let_others_go_first();
    void commit(char const*);
    void start_preedit();
    void show_preedit();
    void end_preedit();
    bool give_surrounding();
    bool delete_surrounding(int offset, int count);

    Scene& scene_;
    GtkWidget* widget_;
    GRef<GtkIMContext> context_;
    bool focused_ = false, composing_ = false;
    bool deaf_ = false; ///< while it is being reset
    int resets_ = 0;
    GdkRectangle caret_{};
    Task unmarking_;
};

} // namespace toolkit
