/*
 * Wraps content in a covering layer whose opacity a live client animates for 340 ms; otherwise the
 * layer gets no animation.
 */
#include "app/root/reveal.h"

#include "system/clock.h"

namespace app {

using namespace toolkit;

Element animated_reveal(bool live, Id wrapper, Id animation, Element content)
{
    auto const layer = div().id(wrapper).cover().child(content);
    if (live)
        layer.animate(animation, {.duration = 340ms}, [](Element self, float t) { self.opacity(t); });
    return layer;
}

} // namespace app
