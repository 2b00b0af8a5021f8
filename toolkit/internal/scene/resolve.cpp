/*
 * Walks a subtree from the top down and gives each node its key, scope and text style. A node with
 * an id is keyed within the nearest ancestor that has one, so it keeps its key when it moves among
 * its siblings; other nodes are keyed by their position. The parent has to be resolved first,
 * because its key, scope and style are read here.
 */
#include "toolkit/internal/scene/resolve.h"

#include "toolkit/internal/scene/scene.h"

#include <cmath>

namespace toolkit {
namespace {

struct AnimationStart {
    std::optional<Instant> instant;
};

// The start time is element state, so an animation starts anew once its element has been absent
// for a frame.
void animate(Node& node, Animation const& animation)
{
    Scene& scene = Scene::current();
    auto& start = element_state<AnimationStart>(animation.id)->instant;
    if (!start)
        start = scene.now();

    Motion const& motion = animation.motion;
    std::chrono::duration<double> const elapsed = scene.now() - *start;
    // A motion without duration counts as one finished round, which avoids a division by zero.
    double const rounds = motion.duration > Duration::zero() ? elapsed / motion.duration : 1;
    if (motion.repeat || rounds < 1)
        scene.request_frame();

    // After 250 ms of a 200 ms motion, `rounds` is 1.25: progress is 0.25 if it repeats and 1 if
    // not.
    auto const progress = static_cast<float>(motion.repeat ? rounds - std::floor(rounds) : std::min(rounds, 1.0));
    animation.animator(Element(&node), motion.ease ? motion.ease(progress) : progress);
}

TextStyle inherit(TextStyle style, Node const& node)
{
    TextChanges const& changes = node.text_changes;
    style.family = changes.family.value_or(style.family);
    style.size = changes.size.value_or(style.size);
    style.line_height = changes.line_height.value_or(style.line_height);
    style.weight = changes.weight.value_or(style.weight);
    style.align = changes.align.value_or(style.align);
    style.ellipsis = changes.ellipsis.value_or(style.ellipsis);
    style.color = node.look.text_color.value_or(style.color);
    // These flags can be switched on by a node but not off again by its descendants.
    style.italic |= changes.italic;
    style.underline |= changes.underline;
    style.nowrap |= changes.nowrap;
    return style;
}

} // namespace

uint64_t join_key(uint64_t key, uint64_t number)
{
    // The finaliser of SplitMix64: each bit of the input affects every bit of the output.
    uint64_t mixed = (key ^ (key >> 29)) * 0x9e3779b97f4a7c15 + number + 1;
    mixed = (mixed ^ (mixed >> 30)) * 0xbf58476d1ce4e5b9;
    mixed = (mixed ^ (mixed >> 27)) * 0x94d049bb133111eb;
    return mixed ^ (mixed >> 31);
}

uint64_t join_key(uint64_t key, Id id)
{
    return join_key(join_key(key, std::hash<std::string_view>{}(id.name)), id.number);
}

void resolve(Node& node, uint64_t position)
{
    Node const& parent = *node.parent;
    node.key = node.id ? join_key(parent.scope, *node.id) : join_key(parent.key, position);
    node.scope = node.id ? node.key : parent.scope;

    // Comes before the animators, whose start times are looked up in the current scope.
    Scene::current().enter(node);
    ++Scene::current().counts().nodes;
    for (Animation const& animation : node.animations)
        animate(node, animation);
    // Comes after the animators, which may change the node's text colour, and before the children,
    // which inherit the result.
    node.style = inherit(parent.style, node);

    uint64_t child_position = 0;
    for (Node* child = node.first_child; child; child = child->next)
        resolve(*child, child_position++);
}

} // namespace toolkit
