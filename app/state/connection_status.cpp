/*
 * Keeps a connection's progress values in step with its stage and puts its state into words. Both
 * read one table by the stage's number, so a new stage needs a row at the same position.
 */
#include "app/state/connection_status.h"

#include <fmt/core.h>

#include <array>

namespace app {
namespace {

struct StageFacts {
    // Between two working stages, the limit stays below the next target, as 0.4 is below 0.5, so
    // the bar still advances when the next stage begins.
    float progress_target, creep_limit;
    char const* sentence;
};

/// Indexed by `ConnectionStage`.
constexpr std::array<StageFacts, 6> stages{{
    {0, 0, "Reconnect to chat."},
    {0.25f, 0.4f, "Signing in to Battle.net."},
    {0.5f, 0.65f, "Finding your game account."},
    {0.7f, 0.8f, "Reaching the chat service."},
    {0.85f, 0.95f, "Joining chat."},
    {1, 1, "You are connected."},
}};

constexpr int number_of(ConnectionStage stage)
{
    return static_cast<int>(stage);
}

} // namespace

void ConnectionStatus::enter_stage(ConnectionStage next)
{
    stage = next;
    // A reported stage ends the override by `starting`. `progress_shown` is left alone, so the bar
    // continues from where it is.
    starting = false;
    progress_target = stages[number_of(next)].progress_target;
    creep_limit = stages[number_of(next)].creep_limit;
}

void ConnectionStatus::clear_progress()
{
    progress_shown = progress_target = creep_limit = 0;
}

void ConnectionStatus::set_modal_open(bool open)
{
    connection_modal_open = open;
    // Both times are dropped so that a close planned earlier can't hide a modal that has just been
    // opened.
    modal_close_due.reset();
    modal_hide_at.reset();
}

ConnectionText connection_text(ConnectionStatus const& status)
{
    // An error wins over any stage. After it, `starting` hides an old stage, and `signed_out`
    // matters only when offline.
    if (status.error)
        return {"CONNECTION FAILED", *status.error};

    auto const stage = status.starting ? ConnectionStage::Web : status.stage;
    auto const* const sentence = stages[number_of(stage)].sentence;
    if (stage == ConnectionStage::Done)
        return {"CONNECTED", sentence};
    if (stage != ConnectionStage::Offline)
        return {"CONNECTING", sentence,
                fmt::format("Step {} of {}", number_of(stage), number_of(ConnectionStage::Chat))};
    if (status.signed_out)
        return {"SIGNED OUT", "Sign in again to chat."};
    return {"NOT CONNECTED", sentence};
}

} // namespace app
