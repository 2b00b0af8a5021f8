#include "app/sessions/client_events.h"

#include "app/products/sc2/actions/chat_events.h"
#include "app/products/sc2/actions/conversations.h"
#include "app/products/sc2/actions/transcript.h"
#include "app/sessions/connection.h"
#include "app/sessions/game_cards.h"
#include "app/sessions/notices.h"
#include "app/shell/overlays.h"
#include "system/overloaded.h"

namespace app {
namespace {

using session::ClientEvent;

/// How long the connection modal goes on showing its full bar.
constexpr Duration modal_lingering_time = 900ms;

void refuse(session::WebSignInRequest& request, std::string reason)
{
    (void)std::move(request.reply).send(fail(CoreError::Authentication, std::move(reason)));
}

void on_web_sign_in(OmbrivantelView& view, ProductSession const& session, session::WebSignInRequest request)
{
    if (session.status.signing_out)
        return refuse(request, "Battle.net authentication was cancelled by sign-out");
    view.web_sign_in.reset();
    view.web_sign_in = {session.product, view.surroundings.open_sign_in_window(std::move(request))};
}

/// The user is in that game, or on the way in and past its card.
bool is_in_front(OmbrivantelView const& view, ProductKind product)
{
    auto const* entering = view.games.mode.as<GamesScreenMode::Entering>();
    return view.is_shown(product) || (entering && entering->card == product);
}

void on_failure(OmbrivantelView& view, ProductSession& session, std::string text)
{
    bool const modal_tells_it = session.status.stage != ConnectionStage::Done && view.connection_modal_visible();
    session.status.error = text;
    go_offline(view, session);

    if (is_in_front(view, session.product) && !modal_tells_it)
        show_disconnect_warning(view, session.product, std::move(text));
    // Without a card there would be nothing to tell of the failure, or to try again with.
    if (session.product == ProductKind::StarCraft2 && !view.games.owned_codes)
        set_owned_codes(view, {std::string(program_code(session.product))});
}

void on_sign_in_begun(OmbrivantelView& view, ProductSession& session)
{
    session.social.forget_friends();
    if (view.is_shown(session.product))
        overlays::clear_overlay(view);
    if (session.product == ProductKind::StarCraft2)
        detach_channels(view);
}

void on_stage(OmbrivantelView& view, ProductSession& session, ConnectionStage stage)
{
    auto& status = session.status;
    if (stage == ConnectionStage::Offline)
        return status.connected() ? on_failure(view, session, "The connection to Battle.net was lost.")
                                  : go_offline(view, session);
    if (status.signing_out)
        return;

    status.enter_stage(stage);
    if (stage == ConnectionStage::Web)
        on_sign_in_begun(view, session);
    if (stage == ConnectionStage::Game)
        close_sign_in_window(view, session.product);
    if (stage == ConnectionStage::Done) {
        status.error.reset();
        status.modal_close_due = view.now() + modal_lingering_time;
    }
}

void on_status_line(OmbrivantelView& view, ProductKind product, std::string text)
{
    if (product == ProductKind::StarCraft2 && view.sc2_ui.selected_channel())
        append_notice(view, std::move(text));
    else if (view.is_shown(product))
        show_plain_notice(view, "STATUS", std::move(text));
}

void on_credential(OmbrivantelView& view, ProductSession const& minter, ClientEvent::CredentialMinted minted)
{
    if (!minter.status.signing_out)
        view.session(minted.product).send(SessionCommand::InstallCredential{std::move(minted.credential)});
}

} // namespace

bool handle_client_event(OmbrivantelView& view, ProductKind product, ClientEvent event)
{
    auto& session = view.session(product);
    if (auto* failed = event.get_if<ClientEvent::Failed>(); failed && event.epoch == session.sign_out_attempt) {
        show_plain_notice(view, "SIGN OUT", std::move(failed->text));
        return true;
    }
    if (event.epoch != session.attempt) {
        if (auto* sign_in = event.get_if<ClientEvent::WebSignIn>())
            refuse(sign_in->request, "Battle.net authentication was cancelled");
        return false;
    }

    bool changed = true;
    std::visit(Overloaded{
                   [&](ClientEvent::Stage& e) { on_stage(view, session, e.stage); },
                   [&](ClientEvent::WebSignIn& e) { on_web_sign_in(view, session, std::move(e.request)); },
                   [&](ClientEvent::Sc2Chat& e) { changed = apply_chat_event(view, std::move(e.event)); },
                   [&](ClientEvent::CredentialMinted& e) { on_credential(view, session, std::move(e)); },
                   [&](ClientEvent::AccountGames& e) { apply_account_games(view, product, e.account); },
                   [&](ClientEvent::StatusLine& e) { on_status_line(view, product, std::move(e.text)); },
                   [&](ClientEvent::Failed& e) { on_failure(view, session, std::move(e.text)); },
                   // The chat of the other two games has no window to show in.
                   [&](auto&) { changed = false; },
               },
               event.value);
    return changed;
}

} // namespace app
