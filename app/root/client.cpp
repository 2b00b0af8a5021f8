/*
 * Runs one frame of the client: follows typing while the shell is shown, advances the time-driven
 * state, then draws the result.
 */
#include "app/root/client.h"

#include "app/chat/typing.h"
#include "app/root/root.h"
#include "app/root/start_up.h"
#include "app/root/surfaces.h"
#include "app/sessions/frame_clock.h"

namespace app {

// `view_` is declared before `pump_`, so `start_up` gets a view that is already constructed.
Client::Client(Surroundings surroundings) : view_(std::move(surroundings), game_surfaces()), pump_(start_up(view_)) {}

toolkit::Element Client::render(toolkit::Window& window)
{
    if (view_.shell_shown())
        follow_typing(view_, window);
    if (advance_frame(view_, window.now()))
        window.request_frame();
    pump_.window = toolkit::WindowHandle(window);
    pump_.watch_deadlines();
    return render_client(view_, window);
}

} // namespace app
