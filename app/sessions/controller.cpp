#include "app/sessions/controller.h"

#include "app/sessions/client_events.h"
#include "app/sessions/connection.h"
#include "app/sessions/deadlines.h"
#include "app/sessions/update_check.h"

namespace app {
namespace {

/// Receives all events before handling any, so that replies to commands sent by the handlers wait for the next tick.
bool drain_events(OmbrivantelView& view, ProductSession& session)
{
    if (!session.worker)
        return false;
    std::vector<session::ClientEvent> arrived;
    while (auto event = session.worker->events.try_receive())
        arrived.push_back(std::move(*event));

    bool changed = false;
    for (auto& event : arrived)
        changed |= handle_client_event(view, session.product, std::move(event));
    return changed;
}

} // namespace

bool controller_tick(OmbrivantelView& view)
{
    bool changed = drain_update_events(view);
    for (auto& session : view.sessions)
        changed |= drain_events(view, session);
    changed |= serve_connection_queue(view);
    changed |= meet_deadlines(view, view.now());
    return changed;
}

ControllerPump::ControllerPump(OmbrivantelView& view) : view_(view)
{
    for (auto& session : view.sessions)
        if (session.worker)
            session.worker->events.on_news(tick_requester());
    if (view.update_engine)
        view.update_engine->events.on_news(tick_requester());
}

std::function<void()> ControllerPump::tick_requester() const
{
    return [requested = tick_requested_, weak_lifetime = std::weak_ptr(lifetime_)] {
        if (requested->exchange(true))
            return;
        toolkit::post([weak_lifetime] {
            if (auto const lifetime = weak_lifetime.lock())
                lifetime->pump.tick_at(lifetime->pump.view_.now());
        });
    };
}

void ControllerPump::watch_deadlines()
{
    if (auto const deadline = next_deadline(view_))
        tick_at(*deadline);
}

void ControllerPump::tick_at(Instant wanted)
{
    auto const now = view_.now();
    auto const instant = std::max({wanted, rested_at_, now});
    if (planned_at_ && *planned_at_ <= instant)
        return;
    planned_at_ = instant;
    planned_tick_ = toolkit::after(instant - now, [this] { tick(); });
}

void ControllerPump::tick()
{
    planned_at_.reset();
    tick_requested_->store(false);
    if (controller_tick(view_))
        window.request_frame();
    rested_at_ = view_.now() + tick_spacing;
    watch_deadlines();
}

} // namespace app
