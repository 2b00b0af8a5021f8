/*
 * Turns a tree of scene nodes into text that tests can compare or print. `collect` flattens the
 * tree, parents before children, which sets the order for `read_texts`; `print` walks the same way
 * but writes one indented line for each node.
 */
#include "toolkit/testing/tree_text.h"

#include "system/strings.h"

namespace toolkit {
namespace {

void collect(Node const& node, std::vector<Node const*>& nodes)
{
    nodes.push_back(&node);
    for (Node const* child = node.first_child; child; child = child->next)
        collect(*child, nodes);
}

std::string kind_of(Node const& node)
{
    // Content names itself. Only a node without it is named after its flow, where a stack is a
    // plain "box".
    if (node.content)
        return node.content->describe();
    switch (node.arrangement.flow) {
    case Arrangement::Flow::Row: return "row";
    case Arrangement::Flow::Column: return "column";
    case Arrangement::Flow::Stack: break;
    }
    return "box";
}

std::string line_of(Node const& node)
{
    // Builds lines such as "row #member:1002 click scroll". Absent parts add no word and so leave
    // no gap.
    std::vector<std::string> words{kind_of(node)};
    if (node.id)
        words.push_back("#" + print_id(*node.id));
    if (!node.text.empty())
        words.push_back(strings::quoted(node.text));
    if (Behaviour const* behaviour = node.behaviour) {
        std::pair<bool, char const*> const abilities[] = {
            {behaviour->hears(Event::Click), "click"},          {behaviour->drag_payload.has_value(), "drag"},
            {behaviour->scroll_axes.has_value(), "scroll"},     {static_cast<bool>(behaviour->focus), "focus"},
            {static_cast<bool>(behaviour->tooltip), "tooltip"},
        };
        for (auto const& [has, name] : abilities)
            if (has)
                words.emplace_back(name);
    }
    return strings::join(words, " ");
}

void print(Node const& node, size_t depth, std::string& out)
{
    // A node at depth 3 starts after six spaces.
    out.append(2 * depth, ' ').append(line_of(node)).append("\n");
    for (Node const* child = node.first_child; child; child = child->next)
        print(*child, depth + 1, out);
}

} // namespace

std::vector<Node const*> subtree(Node const& root)
{
    std::vector<Node const*> nodes;
    collect(root, nodes);
    return nodes;
}

std::string read_texts(Node const& root)
{
    // The views refer to the nodes' texts, but the joined result is a string of its own and may
    // outlive the tree.
    std::vector<std::string_view> texts;
    for (Node const* node : subtree(root))
        if (!node->text.empty())
            texts.push_back(node->text);
    return strings::join(texts, " | ");
}

std::string print_tree(Node const& root)
{
    std::string out;
    print(root, 0, out);
    return out;
}

std::string print_id(Id id)
{
    // Zero counts as no number: "row" with 7 gives "row:7", with 0 just "row".
    return std::string(id.name) + (id.number ? ":" + std::to_string(id.number) : "");
}

} // namespace toolkit
