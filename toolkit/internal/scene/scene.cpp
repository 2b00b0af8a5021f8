/*
 * Builds and paints the frames of a window and passes its input to the listeners of the current
 * tree. Drawing frees the old nodes, so a `Visit` guards any code that uses them, and input first
 * goes through `catch_up`, which redraws an outdated tree unless a visit is running. What has to
 * outlast a frame, such as element state and focus, is kept by key or handle instead of by node.
 * The host must be attached before input arrives.
 */
#include "toolkit/internal/scene/scene.h"

#include "system/unicode.h"
#include "toolkit/internal/desktop/application_state.h"
#include "toolkit/internal/drawing/assets.h"
#include "toolkit/internal/drawing/renderer.h"
#include "toolkit/internal/scene/keyboard.h"
#include "toolkit/internal/scene/keystroke.h"
#include "toolkit/internal/scene/layout.h"
#include "toolkit/internal/scene/place.h"
#include "toolkit/internal/scene/resolve.h"

#include <cassert>

namespace toolkit {
namespace {

constexpr Point keyboard_menu_corner{8, 8};

Scene* current_scene = nullptr;

} // namespace

/// Makes a scene the current one and keeps its tree from being rebuilt, for as long as the visit lives.
class Scene::Visit {
public:
    // Visits can nest, also across scenes, so each one remembers the scene that was current before
    // it.
    explicit Visit(Scene& scene) : scene_(scene), outer_(std::exchange(current_scene, &scene)) { ++scene.visits_; }
    ~Visit()
    {
        --scene_.visits_;
        current_scene = outer_;
    }

private:
    Scene& scene_;
    Scene* outer_;
};

Scene::Scene(WindowOptions options, View view)
    : options_(std::move(options)), view_(std::move(view)), size_(options_.size),
      renderer_(std::make_unique<Renderer>())
{}

// Defined here because `Renderer` is an incomplete type in the header, where the `unique_ptr`
// couldn't delete it.
Scene::~Scene() = default;

Scene& Scene::current()
{
    assert(current_scene && "elements can be built only while a view or a listener runs");
    return *current_scene;
}

Scene* Scene::current_if_any()
{
    return current_scene;
}

// All of a frame's animations see the same time, however long building it takes.
Instant Scene::now() const
{
    return frame_time_ ? *frame_time_ : toolkit::now();
}

void Scene::focus(FocusHandle handle)
{
    if (handle == focused_)
        return;
    // Taken out before the calls below, so that `input_` no longer offers the old handler.
    // Unfinished text stays in the old input, and the input method is told to start over.
    if (auto const input = std::exchange(input_, {}); input && input->marked()) {
        input->unmark();
        reset_input_method();
    }
    FocusHandle const previous = std::exchange(focused_, handle);
    invalidate();
    report_focus(previous, false);
    // A listener that heard of the loss may have moved the focus on, in which case `handle` has
    // nothing to report.
    if (focused_ == handle)
        report_focus(handle, true);
}

// A request made while a frame is built, as by an animation, wants a later frame but doesn't
// outdate this one, so events needn't redraw first. At other times it marks the tree as outdated.
void Scene::request_frame()
{
    (frame_time_ ? animating_ : stale_) = true;
    if (host_)
        host_->schedule_frame();
}

void Scene::invalidate()
{
    // Set here as well because `request_frame` wouldn't set it while a frame is being built.
    stale_ = true;
    request_frame();
}

void Scene::on_action(std::string_view action, std::function<void()> handler)
{
    // A later handler for the same action replaces the earlier one.
    actions_[std::string(action)] = std::move(handler);
}

void Scene::show_menus(Point corner)
{
    menu_.open(corner);
    invalidate();
}

void Scene::close()
{
    close_soon(*this);
}

void Scene::resize(Size size, float scale)
{
    // Compared before the new values are stored, and added to a mark that may already be set.
    stale_ |= size != size_ || scale != renderer_->scale;
    size_ = size;
    renderer_->scale = scale;
}

void Scene::draw()
{
    Visit const visit(*this);
    frame_time_ = toolkit::now();
    // Cleared before the view runs, so that requests made while building survive for the next
    // frame.
    stale_ = animating_ = false;
    counts_ = {};
    scope_ = 0;
    // The input handler and the pointers to nodes go before the arena that holds the nodes is
    // cleared.
    input_.reset();
    regions_.clear();
    root_ = nullptr;
    arena_.clear();

    Element const content = view_(*this);
    // The root isn't resolved or laid out itself, so its boxes are set by hand for the layers to
    // refer to.
    root_ = div().node();
    root_->frame = root_->bounds = root_->clip = viewport();
    add_layer(content ? content.cover() : div().cover());
    add_layer(menu_.build(viewport()));
    // Needs the regions that both layers have just filled in. The tooltip depends on what is
    // hovered, so it comes last.
    pointer_.find_again();
    tooltip_.follow(pointer_);
    add_tooltip();
    renderer_->paint(*root_);

    // Drops the state that no element asked for in this frame.
    states_.end_frame();
    release_unused_assets();
    frame_time_.reset();
}

void Scene::add_layer(Element layer)
{
    if (!layer)
        return;
    // The content layer is there in every frame, if only as an empty box, so a menu always gets
    // position 1 and keeps its keys.
    bool const is_first = !root_->first_child;
    root_->append(*layer.node());
    // Animators run in here and may change sizes, so layout has to follow, and placing needs the
    // sizes from layout.
    resolve(*layer.node(), is_first ? 0 : 1);
    lay_out_absolute(*layer.node());
    place(*layer.node(), {}, viewport(), regions_);
}

void Scene::add_tooltip()
{
    Element const content = tooltip_.build(pointer_);
    if (!content)
        return;
    Node& layer = *div().id("tooltip").absolute().child(content).node();
    root_->append(layer);
    resolve(layer, 0);
    lay_out_absolute(layer);
    // The tooltip's regions are thrown away, so the pointer can't hit it and it can't take the
    // hover from the element it describes.
    std::vector<Node*> never_hit;
    place(layer, tooltip_.corner({layer.frame.w, layer.frame.h}, viewport()), viewport(), never_hit);
}

void Scene::catch_up()
{
    if (stale_ && visits_ == 0) {
        draw();
        // The renderer holds the new frame, but the host still has to show it.
        host_->schedule_frame();
    }
}

void Scene::handle_pointer(Event event)
{
    catch_up();
    // Has to be compared before `handle` stores the new position. A press where the pointer
    // already rests doesn't count as pointing.
    if (event.type == Event::Wheel || event.position() != pointer_.position())
        last_pointed_ = now();
    {
        Visit const visit(*this);
        pointer_.handle(event);
        tooltip_.follow(pointer_);
        if (event.type == Event::Press || event.type == Event::Wheel || event.left_held)
            tooltip_.dismiss();
        if (event.type == Event::Press && event.button == Button::Right && pointer_.area() == Area::Drag)
            show_menus(event.position());
    }
    // Draws the new frame at once, so that only elements moved by the wheel count as scrolled to the pointer.
    if (event.type == Event::Wheel) {
        catch_up();
        pointer_.reach_scrolled();
    }
}

void Scene::pointer_left()
{
    catch_up();
    Visit const visit(*this);
    pointer_.leave_window();
    tooltip_.follow(pointer_);
}

void Scene::click_area(Area area)
{
    switch (area) {
    case Area::Minimise: return host_->minimize();
    case Area::Maximise: return host_->toggle_maximized();
    case Area::Close: return close();
    case Area::Drag: return;
    }
}

std::vector<Node*> Scene::focus_path() const
{
    Node* node = root_ ? root_->first_child : nullptr;
    // Regions run from back to front and the loop doesn't stop at a match, so the frontmost one
    // wins. Without a match the path starts at the content layer.
    for (Node* region : regions_)
        if (focused_ && region->behaviour->focus == focused_)
            node = region;
    std::vector<Node*> path;
    for (; node; node = node->parent)
        if (node->behaviour)
            path.push_back(node);
    return path;
}

bool Scene::handle_key(Event event)
{
    catch_up();
    FocusHandle const focused_before = focused_;
    {
        // This visit has to end before the `catch_up` below, which does nothing during a visit.
        Visit const visit(*this);
        tooltip_.dismiss();
        if (menu_.is_open()) {
            // Needed even if the menu declines the key, which then goes on to the elements.
            request_frame();
            if (menu_.key(event))
                return true;
        }
        if (route_key(focus_path(), event))
            return true;
    }
    if (is_keystroke(event, "f10")) {
        show_menus(keyboard_menu_corner);
        return true;
    }
    // If a listener moved the focus to a text input without stopping the key, the key is typed there.
    if (focused_ != focused_before)
        catch_up();
    // Tells `offer_text` that the listeners have seen this key, so the text that follows isn't
    // sent to them again.
    text_heard_ |= input_ && !event.typed.empty();
    return false;
}

bool Scene::offer_text(std::string_view text)
{
    if (!input_)
        catch_up();
    if (text.empty())
        return true;
    if (!text_heard_) {
        std::string const lower = unicode::to_lower(text);
        // A word is not a key, even if it is the name of a key, such as "enter".
        bool const is_word = unicode::character_count(text) > 1;
        std::string_view const key = is_word ? "" : text == " " ? "space" : std::string_view(lower);
        // "A" is sent as key "a" with shift and typed text "A"; "ab" is sent with an empty key.
        handle_key({.type = Event::Key, .shift = lower != text, .key = key, .typed = text});
    }
    // Still false if a listener took the key, and cleared if no input is left to type into.
    return text_heard_ &= input_ != nullptr;
}

bool Scene::compose(std::string_view text, size_t caret)
{
    if (!offer_text(text))
        return false;
    edit([=](InputHandler& input) {
        // With nothing marked, an empty text would replace the selection.
        if (!text.empty() || input.marked())
            input.replace_and_mark({}, text, Range{caret, caret});
    });
    return true;
}

bool Scene::commit(std::string_view text)
{
    bool const is_wanted = offer_text(text);
    // Reset so that the next text is offered to the listeners again. `compose` leaves it set, so
    // later texts of one composition aren't taken for new keys.
    text_heard_ = false;
    if (is_wanted)
        edit([text](InputHandler& input) { input.replace({}, text); });
    return is_wanted;
}

void Scene::end_composition()
{
    text_heard_ = false;
    edit([](InputHandler& input) { input.unmark(); });
}

void Scene::reset_input_method()
{
    text_heard_ = false;
    host_->reset_input_method();
}

bool Scene::edit(std::function<void(InputHandler&)> const& change)
{
    if (!input_)
        catch_up();
    // A copy, which keeps the handler alive if the change moves the focus and so clears `input_`.
    auto const input = input_;
    if (!input)
        return false;
    Visit const visit(*this);
    change(*input);
    request_frame();
    return true;
}

bool Scene::offer_to_elements(std::string_view action)
{
    catch_up();
    Visit const visit(*this);
    bool const taken = route_action(focus_path(), action);
    if (taken)
        request_frame();
    return taken;
}

bool Scene::offer_to_window(std::string_view action)
{
    auto const handler = actions_.find(action);
    if (handler == actions_.end())
        return false;
    Visit const visit(*this);
    // Runs a copy, because the handler may register another one for the same action and so replace
    // itself while running.
    std::function(handler->second)();
    request_frame();
    return true;
}

std::shared_ptr<void>& Scene::state(Id id, void const* type)
{
    // The type is part of the key, so one id can hold states of several types side by side.
    return states_[join_key(join_key(scope_, id), reinterpret_cast<uintptr_t>(type))];
}

void Scene::offer_input(FocusHandle handle, std::shared_ptr<InputHandler> handler)
{
    // An empty handle is refused even when nothing is focused, as the two would compare equal.
    if (handle && handle == focused_)
        input_ = std::move(handler);
}

Window& current_window()
{
    return Scene::current();
}

std::shared_ptr<void>& element_state_slot(Id id, void const* type)
{
    return Scene::current().state(id, type);
}

void set_input(FocusHandle focus, std::shared_ptr<InputHandler> handler)
{
    Scene::current().offer_input(focus, std::move(handler));
}

} // namespace toolkit
