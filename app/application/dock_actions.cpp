#include "app/application/dock_actions.h"

#include "system/clock.h"
#include "system/folders.h"

#include <limits>

namespace app {
namespace {

// Retries give a client that is just starting time to open its mailbox.
constexpr int attempts = 10;
constexpr auto pause = 20ms;

std::optional<Path> mailbox_place(Environment const& environment)
{
    auto const folder = folders::user_runtime(environment);
    return folder ? std::optional(*folder / "Ombrivantel-Dock-Actions") : std::nullopt;
}

/// Wayland desktops set `XDG_ACTIVATION_TOKEN`; X11 and older Wayland desktops set `DESKTOP_STARTUP_ID`.
std::string activation_token(Environment const& environment)
{
    auto const token = environment.non_empty("XDG_ACTIVATION_TOKEN");
    return token ? *token : environment.get("DESKTOP_STARTUP_ID").value_or("");
}

} // namespace

bool hand_over_dock_action(Environment const& environment, std::uint64_t number)
{
    auto const place = mailbox_place(environment);
    if (!place || number > std::numeric_limits<std::uint8_t>::max())
        return false;
    auto const token = activation_token(environment);
    for (int attempt = 0; attempt < attempts; ++attempt) {
        // The action number is a one-byte message. Older client versions accept no other message.
        if (Mailbox::deliver(*place, as_bytes(token)) &&
            Mailbox::deliver(*place, Bytes{static_cast<std::uint8_t>(number)}))
            return true;
        std::this_thread::sleep_for(pause);
    }
    return false;
}

std::unique_ptr<Mailbox> listen_for_dock_actions(Environment const& environment,
                                                 std::function<void(DockAction)> receive)
{
    auto const place = mailbox_place(environment);
    if (!place)
        return nullptr;
    auto const on_message = [receive = std::move(receive), token = std::string()](ByteView message) mutable {
        if (message.size() == 1)
            receive({message[0], std::exchange(token, {})});
        else
            token = as_text(message);
    };
    return Mailbox::open(*place, "DockActions", on_message).value_or(nullptr);
}

} // namespace app
