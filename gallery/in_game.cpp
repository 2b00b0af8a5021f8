#include "gallery/in_game.h"

#include "app/sessions/frame_clock.h"
#include "app/shell/layers.h"
#include "app/testing/staged_remastered.h"

namespace gallery {

using namespace toolkit;
using namespace app;

namespace {

/// The dialogs of a game without a window stand before its chat's background.
Element backdrop_with_dialogs(OmbrivantelView& view, Window& window)
{
    advance_frame(view, window.now());
    auto const scene = image(asset(view.settings.chat_background_path(view.active_product)), Fit::Cover);
    return with_dialog_layers(div().bg(rgb(0x000000)).child(scene.cover().full().opacity(0.5f)), view, window);
}

} // namespace

View in_game(ProductKind product, void (*open)(OmbrivantelView&))
{
    constexpr PerProduct<std::size_t> backgrounds{0, 2, 3};
    auto const chat = std::make_shared<StagedChat>(Environment::Variables{{"OMBRIVANTEL_LEGACY_CONNECT", ""}});
    chat->stage_evening();
    auto& view = chat->view();
    view.settings.chat_backgrounds = backgrounds;
    view.active_product = product;
    view.active_session().account = view.sc2_session().account;
    view.active_session().status = {.stage = ConnectionStage::Done};
    if (product == ProductKind::Remastered)
        staged_remastered::stage_evening(*chat);
    open(view);
    if (view.active_surface().render)
        return [chat](Window& window) { return chat->render(window); };
    return [chat](Window& window) { return backdrop_with_dialogs(chat->view(), window); };
}

} // namespace gallery
