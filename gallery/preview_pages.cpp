/*
 * Runs the whole client with a single preview switch in its environment and steers it by keys
 * alone. Each view gets a client of its own, and the pose types the characters that lead to the
 * wanted state.
 */
#include "app/root/client.h"
#include "app/testing/desktop_clock.h"
#include "gallery/page.h"

#include <fmt/core.h>

namespace gallery {
namespace {

using namespace toolkit;

/// The client as it starts with a preview switch.
std::function<View()> preview(char const* preview_switch)
{
    // Captures only the pointer, so the switch's name must be a literal or live as long as the
    // page.
    return [preview_switch]() -> View {
        // Shared by the clients of all these pages and kept until the program ends.
        static app::DesktopClock const clock;
        auto const client = std::make_shared<app::Client>(app::Surroundings{
            .clock = clock, .environment = Environment(Environment::Variables{{preview_switch, ""}})});
        return [client](Window& window) { return client->render(window); };
    };
}

/// Presses a key for each character, and waits until all animations have ended.
std::function<void(TestWindow&)> after_typing(std::string keys)
{
    return [keys](TestWindow& window) {
        window.type(keys);
        window.advance(2s);
    };
}

bool exhibit_previews()
{
    for (std::string const keys : {"1", "2", "3", "1x", "2x", "3x"})
        Exhibit{{.name = "modal-preview-" + keys,
                 .make_view = preview("OMBRIVANTEL_PREVIEW_MODAL"),
                 .pose = after_typing(keys)}};

    constexpr Size whole_board{1180, 1800};
    // The first board is the state without any key, so "design-board-3" is reached by typing "nn".
    for (std::size_t steps = 0; steps < ui::all_card_states.size(); ++steps)
        Exhibit{{.name = fmt::format("design-board-{}", steps + 1),
                 .size = whole_board,
                 .make_view = preview("OMBRIVANTEL_PREVIEW_GAMES"),
                 .pose = after_typing(std::string(steps, 'n'))}};
    return true;
}

bool const exhibited = exhibit_previews();

} // namespace
} // namespace gallery
