#pragma once

#include "toolkit/internal/drawing/owned.h"
#include "toolkit/task.h"

namespace toolkit {

class Scene;

/// Connects GTK's input context to the focused text input of a window.
class GtkInputMethod {
public:
    GtkInputMethod(Scene&, GtkWidget*);
    ~GtkInputMethod();

    /// Whether a composition is under way. A dead key starts one too, although it shows no text.
    bool is_composing() const { return composing_; }
    /// Offers a key to the input method. Returns whether it took the key.
    bool filter(GdkEvent*);
    /// Activates the input method while the window is active, even without a text input: the letter that moves the
    /// focus to a text input may already begin a composition. Also reports the caret's position.
    void follow(bool window_is_active);
    void reset();

private:
    bool deliver_earlier_events();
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
    bool resetting_ = false; ///< signals of the input method are then ignored
    int resets_ = 0;
    GdkRectangle caret_{};
    Task unmarking_;
};

} // namespace toolkit
