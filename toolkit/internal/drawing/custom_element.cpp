/*
 * Makes application drawing code usable as an element. CustomContent passes layout's questions and
 * the painting on to a Custom object that it holds by reference, so that object must stay alive as
 * long as the element is in use; canvas() puts a lone draw function into such an object.
 */
#include "toolkit/internal/drawing/render_list.h"
#include "toolkit/internal/scene/arena.h"

#include <limits>

namespace toolkit {
namespace {

class CustomContent final : public Content {
public:
    explicit CustomContent(Custom& custom) : custom_(custom) {}

    // An infinite width asks for the size without a limit; height() measures again at the width
    // that layout settled on.
    float widest(Node& node) override { return custom_.measure(std::numeric_limits<float>::infinity(), node.style).w; }
    float height(Node& node, float width) override { return custom_.measure(width, node.style).h; }
    void place(Node& node) override { custom_.prepare(node.content_bounds(), node.style); }

    void paint(Node& node, RenderList& list) override
    {
        custom_.paint(list, node.content_bounds());
        // Taken after paint(), the call that can add lines to the list.
        node.text = frame_copy(list.take_painted_lines());
    }

    std::string describe() const override { return "custom"; }

private:
    Custom& custom_;
};

class Canvas final : public Custom {
public:
    explicit Canvas(Fn<void(Painter&, Rect)> draw) : draw_(draw) {}
    void paint(Painter& painter, Rect bounds) override { draw_(painter, bounds); }

private:
    Fn<void(Painter&, Rect)> draw_;
};

} // namespace

Element custom_element(Custom& custom)
{
    return element_with(*frame_new<CustomContent>(custom));
}

Element canvas(Fn<void(Painter&, Rect)> draw)
{
    return custom<Canvas>(draw);
}

} // namespace toolkit
