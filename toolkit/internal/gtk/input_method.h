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
    /// Tells it whether a text input has the keyboard, and where its caret is.
    void follow(bool window_is_active);
    void reset();

private:
    void commit(char const*);
    void start_preedit();
    void show_preedit();
    void end_preedit();
    bool give_surrounding();
    bool delete_surrounding(int offset, int count);

    Scene& scene_;
    GRef<GtkIMContext> context_;
    bool focused_ = false, composing_ = false;
    bool deaf_ = false; ///< while it is being reset
    GdkRectangle caret_{};
    Task unmarking_;
};

} // namespace toolkit
