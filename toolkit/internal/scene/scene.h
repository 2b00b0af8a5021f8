#pragma once

#include "toolkit/input_method.h"
#include "toolkit/internal/desktop/desktop.h"
#include "toolkit/internal/scene/arena.h"
#include "toolkit/internal/scene/frame_cache.h"
#include "toolkit/internal/scene/frame_counts.h"
#include "toolkit/internal/scene/menu_popup.h"
#include "toolkit/internal/scene/pointer.h"
#include "toolkit/internal/scene/tooltip.h"
#include "toolkit/window.h"

#include <map>

namespace toolkit {

class Renderer;

/// The part of a window that needs no display: frames, element state, focus and pointer. A `WindowHost` shows the
/// frames and sends events to the scene.
class Scene final : public Window {
public:
    Scene(WindowOptions, View);
    ~Scene();

    /// The scene whose frame is being built or whose listener is running.
    static Scene& current();
    static Scene* current_if_any();

    Instant now() const override;
    Rect viewport() const override { return {0, 0, size_.w, size_.h}; }
    bool maximized() const override { return host_->maximized(); }
    bool active() const override { return host_->active(); }
    void focus(FocusHandle) override;
    FocusHandle focused() const override { return focused_; }
    Instant last_pointed() const override { return last_pointed_; }
    void request_frame() override;
    void on_action(std::string_view action, std::function<void()>) override;
    void show_menus(Point) override;
    void activate() override { host_->activate(); }
    void close() override;

    // Called by the host.
    void attach(std::unique_ptr<WindowHost> host) { host_ = std::move(host); }
    WindowHost& host() { return *host_; }
    WindowOptions const& options() const { return options_; }
    void resize(Size, float scale = 1);
    /// Builds, lays out and paints a frame, which the renderer then holds.
    void draw();
    /// Draws if the last frame is outdated. Events can come faster than frames, and the listeners of an outdated tree
    /// would act on rows that are gone.
    void catch_up();
    bool wants_frame() const { return stale_ || animating_; }
    void handle_pointer(Event);
    void pointer_left();
    /// Returns false if the key is left for typing.
    bool handle_key(Event);
    Pointer const& pointer() const { return pointer_; }
    /// The focused node and its ancestors, without nodes that have no behaviour.
    std::vector<Node*> focus_path() const;
    /// The handler of the focused text input, if any.
    std::shared_ptr<InputHandler> const& input() const { return input_; }
    // Text from an input method goes into the focused text input. The first text of a composition may be a shortcut or
    // move the focus, so listeners first get it as a key event, unless they already got the key itself. `compose` and
    // `commit` return false if no text input takes the text.
    /// Shows unfinished text, with the caret at this offset in UTF-16 units.
    bool compose(std::string_view, size_t caret);
    /// Inserts text that ends a composition, or that came without one.
    bool commit(std::string_view);
    /// Ends the composition and keeps its text.
    void end_composition();
    void reset_input_method();
    /// Lets the input method change the focused text input. Returns false if there is none.
    bool edit(std::function<void(InputHandler&)> const&);

    // Used while a frame is built or a listener runs.
    Arena& arena() { return arena_; }
    Renderer& renderer() { return *renderer_; }
    FrameCounts& counts() { return counts_; }
    /// Scopes the ids of `element_state` by this node from now on.
    void enter(Node const& node) { scope_ = node.scope; }
    std::shared_ptr<void>& state(Id, void const* type);
    void offer_input(FocusHandle, std::shared_ptr<InputHandler>);
    /// Marks the last frame as outdated, so that a new one is drawn before the next event is handled.
    void invalidate();
    void click_area(Area);
    bool offer_to_elements(std::string_view action);
    bool offer_to_window(std::string_view action);

    /// The box around the view's element, the menu and the tooltip; none before the first frame.
    Node const* root() const { return root_; }

private:
    class Visit;

    bool offer_text(std::string_view);
    void add_layer(Element);
    void add_tooltip();

    WindowOptions options_;
    View view_;
    std::map<std::string, std::function<void()>, std::less<>> actions_;
    Size size_;
    std::unique_ptr<Renderer> renderer_;
    FrameCache<uint64_t, std::shared_ptr<void>> states_{0};

    Arena arena_;
    Node* root_ = nullptr;
    std::vector<Node*> regions_;
    uint64_t scope_ = 0;
    FrameCounts counts_;
    std::optional<Instant> frame_time_; ///< while a frame is being built
    bool stale_ = true, animating_ = false;
    int visits_ = 0; ///< running calls that use the tree, which must not be rebuilt meanwhile

    FocusHandle focused_;
    std::shared_ptr<InputHandler> input_;
    bool text_heard_ = false; ///< listeners already got the input method's next text as a key
    Pointer pointer_{regions_};
    Instant last_pointed_;
    Tooltip tooltip_;
    MenuPopup menu_;
    std::unique_ptr<WindowHost> host_;
};

} // namespace toolkit
