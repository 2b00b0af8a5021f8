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

/// All of a window that needs no display: its frames, the state under its ids, its focus and its pointer. A
/// `WindowHost` shows what it draws and feeds it events.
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

    // For the host.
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
    /// False if the key is left for typing.
    bool handle_key(Event);
    Pointer const& pointer() const { return pointer_; }
    /// The focused node and its ancestors, as far as they have a behaviour.
    std::vector<Node*> focus_path() const;
    /// Of the focused text input, if any.
    std::shared_ptr<InputHandler> const& input() const { return input_; }
    // What an input method writes goes into the focused text input. The listeners hear the first text of each
    // composition as a key, unless they have heard its key already: it may be a shortcut, or move the focus. These two
    // answer false if no input is to have the text.
    /// Unfinished text, with the caret at this UTF-16 unit of it.
    bool compose(std::string_view, size_t caret);
    /// Text that ends a composition, or is one of its own.
    bool commit(std::string_view);
    /// Leaves what has been composed as it is. What comes next begins another composition.
    void end_composition();
    void reset_input_method();
    /// Lets the input method work on the focused text input. False if there is none.
    bool edit(std::function<void(InputHandler&)> const&);

    // For the steps of a frame and the listeners.
    Arena& arena() { return arena_; }
    Renderer& renderer() { return *renderer_; }
    FrameCounts& counts() { return counts_; }
    /// Names the node that scopes `element_state` from here on.
    void enter(Node const& node) { scope_ = node.scope; }
    std::shared_ptr<void>& state(Id, void const* type);
    void offer_input(FocusHandle, std::shared_ptr<InputHandler>);
    /// Says that the state has changed since the last frame was built, so that no event may go to that frame.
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
    int visits_ = 0; ///< calls under way that walk the tree

    FocusHandle focused_;
    std::shared_ptr<InputHandler> input_;
    bool text_heard_ = false; ///< as a key, and what the input method writes next belongs to it
    Pointer pointer_{regions_};
    Instant last_pointed_;
    Tooltip tooltip_;
    MenuPopup menu_;
    std::unique_ptr<WindowHost> host_;
};

} // namespace toolkit
