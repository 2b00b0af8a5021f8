/*
 * Builds views of the client on top of staged sample state. The closures returned as views share
 * ownership of the staged chat, so the state lives as long as the view. One function stages at
 * once and opens a dialog last, over a filled chat; the other returns a factory that stages a new
 * chat on each call.
 */
#include "gallery/in_game.h"

#include "app/testing/staged_reforged.h"
#include "app/testing/staged_remastered.h"

namespace gallery {

using namespace toolkit;
using namespace app;

namespace {

// Indexed by product, like the chat backgrounds in the settings.
constexpr PerProduct<std::size_t> backgrounds{0, 2, 3};

} // namespace

View in_game(ProductKind product, void (*open)(OmbrivantelView&))
{
    auto const chat = std::make_shared<StagedChat>(Environment::Variables{{"OMBRIVANTEL_LEGACY_CONNECT", ""}});
    chat->stage_sample_chat();
    auto& view = chat->view();
    view.settings.chat_backgrounds = backgrounds;
    if (product == ProductKind::Remastered)
        staged_remastered::stage_sample_chat(*chat);
    if (product == ProductKind::Warcraft3)
        staged_reforged::stage_sample_chat(*chat);
    open(view);
    return [chat](Window& window) { return chat->render(window); };
}

std::function<View()> staged(void (*stage)(StagedChat&), std::optional<std::size_t> background)
{
    return [=]() -> View {
        auto const chat = std::make_shared<StagedChat>();
        stage(*chat);
        // Read only after `stage` has run, because that decides which product is active.
        auto const game = index_of(chat->view().active_product);
        chat->view().settings.chat_backgrounds[game] = background.value_or(backgrounds[game]);
        return [chat](Window& window) { return chat->render(window); };
    };
}

} // namespace gallery
