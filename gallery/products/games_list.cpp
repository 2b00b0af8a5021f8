#include "app/shell/games/screen.h"
#include "app/shell/games/steps.h"
#include "gallery/products/contact_sheet.h"

namespace gallery {
namespace {

using namespace toolkit;
using namespace app;
using enum ProductKind;

/// The games screen without a client. `arrange` sets the state that a client would provide.
std::function<View()> games_screen(bool live, void (*arrange)(GamesPicker&, AccountStanding&))
{
    return [=]() -> View {
        GamesPicker picker({.live = live}, now());
        AccountStanding account;
        arrange(picker, account);
        return [picker, account](Window& window) mutable {
            games_list::advance_mode(picker, window.now());
            auto const enter = [games = &picker](ProductKind card, Instant at) {
                games->mode = GamesScreenMode::Entering{card, at};
            };
            GamesContext const context{picker, window, account, {.select_game = enter}};
            return games_list::games_wrapper(context, games_list::render_games_screen(context));
        };
    };
}

void unknown_yet(GamesPicker&, AccountStanding&) {}

void signed_in(GamesPicker&, AccountStanding& account)
{
    account = {.name = "Marrow", .region = 1};
}

void half_connected(GamesPicker& picker, AccountStanding& account)
{
    account = {.name = "Marrow", .region = 2, .remaining = 1};
    picker.owned_codes = {"S2", "S1", "W3"};
    picker.refresh_started_at = picker.sign_out_armed_at = now();
    picker.refresh_total = 3;
    picker.card_states = {ui::GameCardState::Connecting, ui::GameCardState::Unreachable, ui::GameCardState::NoAccount};
    picker.card_texts[StarCraft2] = {
        .account_name = "Marrow", .stage_text = "Reaching the chat service", .stage_step = "Step 3 of 4", .region = 2};
    picker.card_texts[Remastered] = {
        .account_name = "Marrow", .stage_text = "The connection to Battle.net was lost", .region = 2};
}

void failed(GamesPicker& picker, AccountStanding&)
{
    picker.owned_codes = {"S2", "S1", "W3"};
    picker.card_states.fill(ui::GameCardState::Unreachable);
    picker.card_texts[StarCraft2].stage_text =
        R"("starcraft2_licenses" is missing in the service profile /opt/ombrivantel/resources/service-profile.conf)";
    picker.card_texts[Remastered].stage_text = "The connection was lost";
    picker.card_texts[Warcraft3].stage_text =
        "The server closed the connection and gave a reason that is far too long for a card: it is being worked on, "
        "nobody can say for how long, and all who wait for it are asked to look at its status page now and then";
}

void let_it_appear(TestWindow& window)
{
    window.advance(2s);
}

void enter_for(TestWindow& window, Duration time)
{
    let_it_appear(window);
    window.key("enter");
    window.advance(time);
}

constexpr Size smallest{860, 540};
auto const samples = games_screen(false, signed_in);

Exhibit const pages[] = {
    Exhibit{{.name = "games-list", .make_view = samples, .pose = let_it_appear}},
    Exhibit{{.name = "games-list-small", .size = smallest, .make_view = samples, .pose = let_it_appear}},
    Exhibit{{.name = "games-list-syncing",
             .size = smallest,
             .make_view = games_screen(true, unknown_yet),
             .pose = let_it_appear}},
    Exhibit{{.name = "games-list-connecting", .make_view = games_screen(true, half_connected), .pose = let_it_appear}},
    Exhibit{{.name = "games-list-failed",
             .size = smallest,
             .make_view = games_screen(true, failed),
             .pose =
                 [](TestWindow& window) {
                     let_it_appear(window);
                     window.hover({"game-card", index_of(Warcraft3)});
                 }}},
    Exhibit{{.name = "games-list-flying",
             .make_view = samples,
             .pose = [](TestWindow& window) { enter_for(window, 400ms); }}},
    Exhibit{{.name = "games-list-entering",
             .make_view = samples,
             .pose = [](TestWindow& window) { enter_for(window, 1500ms); }}},
};

} // namespace
} // namespace gallery
