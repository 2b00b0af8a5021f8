/*
 * Draws a frame after the composer has followed its inputs and the time-driven state has advanced,
 * so the picture shows the results of both.
 */
#include "app/sessions/client.h"

#include "app/products/sc2/composer/completion.h"
#include "app/root/root.h"
#include "app/sessions/frame_clock.h"
#include "app/sessions/start_up.h"

namespace app {

Client::Client(Surroundings surroundings) : view_(std::move(surroundings)), pump_(start_up(view_)) {}

toolkit::Element Client::render(toolkit::Window& window)
{
    if (view_.is_shown(ProductKind::StarCraft2))
        composer::follow_inputs(view_, window);
    // Without this request, a change that takes several frames would wait for some other cause to
    // redraw.
    if (advance_frame(view_, window.now()))
        window.request_frame();
    pump_.watch_deadlines();
    return render_client(view_, window);
}

} // namespace app
