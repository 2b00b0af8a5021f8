/*
 * Applies worker events to the session of their game and decides by an event's epoch whether it
 * still counts. `handle_client_event` first accepts two kinds from earlier attempts, a failed
 * sign-out and undelivered text, then drops what doesn't belong to the current attempt. Connection
 * events go to the `on_` functions, which change the session's status and open or close its
 * sign-in window. Events without a case of their own go to the game's surface.
 */
#include "app/sessions/client_events.h"

#include "app/sessions/connection.h"
#include "app/sessions/game_cards.h"
#include "app/sessions/notices.h"
#include "system/overloaded.h"

namespace app {
namespace {

using session::ClientEvent;

/// How long the connection modal stays open after the connection has been made.
constexpr Duration modal_lingering_time = 900ms;

// Answers the request with an authentication error. The reply is moved out, so a request can be
// refused once.
void refuse(session::WebSignInRequest& request, std::string reason)
{
    (void)std::move(request.reply).send(fail(CoreError::Authentication, std::move(reason)));
}

void on_web_sign_in(OmbrivantelView& view, ProductSession const& session, session::WebSignInRequest request)
{
    if (session.status.signing_out)
        return refuse(request, "Battle.net authentication was cancelled by sign-out");
    open_sign_in_window(view, std::move(request));
}

void on_failure(OmbrivantelView& view, ProductSession& session, std::string text)
{
    // Read before `go_offline`, which changes the stage. A modal that was showing the unfinished
    // connection stays open to show the error; otherwise its open flag is cleared.
    bool const shown_in_modal = session.status.stage != ConnectionStage::Done && view.connection_modal_visible();
    session.status.error = std::move(text);
    session.status.error_shown_at.reset();
    session.status.closing_error.reset();
    go_offline(view, session);

    if (!shown_in_modal)
        session.status.set_modal_open(false);
    // The leading game needs a card, which shows the failure and lets the user try again.
    if (session.product == leading_product && !view.games.owned_codes)
        set_owned_codes(view, {std::string(program_code(session.product))});
}

void on_sign_in_begun(OmbrivantelView& view, ProductSession& session)
{
    session.social.forget_friends();
    view.surface(session.product).offline(view);
}

void on_stage(OmbrivantelView& view, ProductSession& session, ConnectionStage stage)
{
    auto& status = session.status;
    // Going offline is an error if the game was connected; an unfinished attempt just goes offline
    // without a text. This comes before the check of `signing_out`, so it also applies during a
    // sign-out.
    if (stage == ConnectionStage::Offline)
        return status.connected() ? on_failure(view, session, "The connection to Battle.net was lost.")
                                  : go_offline(view, session);
    if (status.signing_out)
        return;

    status.enter_stage(stage);
    if (stage == ConnectionStage::Web)
        on_sign_in_begun(view, session);
    // The web step is over. Closing this game's window may open that of another game whose request
    // was waiting.
    if (stage == ConnectionStage::Game)
        close_sign_in_window(view, session.product);
    if (stage == ConnectionStage::Done) {
        status.error.reset();
        status.modal_close_due = view.now() + modal_lingering_time;
    }
}

// `minter` is the session that sent the event, while `minted.product` names the game that the
// credential is for. The two may differ, so the credential goes to the receiver's worker.
void on_credential(OmbrivantelView& view, ProductSession const& minter, ClientEvent::CredentialMinted minted)
{
    if (minter.status.signing_out)
        return;
    // The next account has signed in, so later failures don't belong to the previous sign-out.
    auto& receiver = view.session(minted.product);
    receiver.sign_out_attempt.reset();
    receiver.send(SessionCommand::InstallCredential{std::move(minted.credential)});
}

/// Reports a line or whisper that wasn't delivered, even if the event is from an earlier connection. Returns false for
/// all other events.
bool report_undelivered(OmbrivantelView const& view, ProductSession& session, ClientEvent const& event)
{
    if (auto* const line = event.get_if<ClientEvent::LineRefused>()) {
        session.report_unsent(line->text, line->audience.name);
        if (line->text.starts_with('/')) // The next line may be for the person in the command.
            session.composer_paused = true;
    } else if (auto* const whisper = event.get_if<ClientEvent::WhisperRefused>())
        session.social.report_undelivered(whisper->conversation, {whisper->peer}, whisper->text, view.timestamp());
    else
        return false;
    return true;
}

} // namespace

bool handle_client_event(OmbrivantelView& view, ProductKind product, ClientEvent event)
{
    auto& session = view.session(product);
    // Tested before the check of the current attempt, because the client may have reconnected
    // since. If the sign-out was attempt 5 and the new connection is 6, a failure from 5 still
    // ends up here and doesn't disturb 6.
    if (auto* failed = event.get_if<ClientEvent::Failed>(); failed && event.epoch == session.sign_out_attempt) {
        show_plain_notice(view, "SIGN OUT", std::move(failed->text));
        return true;
    }
    // A sign-out raises `first_attempt`, so text from the previous account isn't reported to the
    // next one. After a sign-out as attempt 5, refusals from 5 and 6 are reported, but not one
    // from 4.
    if (event.epoch >= session.first_attempt && report_undelivered(view, session, event))
        return true;
    if (event.epoch != session.attempt) {
        // The request carries a reply, so a stale one is refused instead of being dropped in
        // silence.
        if (auto* sign_in = event.get_if<ClientEvent::WebSignIn>())
            refuse(sign_in->request, "Battle.net authentication was cancelled");
        return false;
    }

    // The named cases count as a change; only the surface's `event` can report that nothing
    // changed.
    bool changed = true;
    std::visit(Overloaded{
                   [&](ClientEvent::Stage& e) { on_stage(view, session, e.stage); },
                   [&](ClientEvent::WebSignIn& e) { on_web_sign_in(view, session, std::move(e.request)); },

                   [&](ClientEvent::CredentialMinted& e) { on_credential(view, session, std::move(e)); },
                   [&](ClientEvent::AccountGames& e) { apply_account_games(view, product, e.account); },
                   [&](ClientEvent::StatusLine& e) { show_status_line(view, product, std::move(e.text)); },
                   [&](ClientEvent::Failed& e) { on_failure(view, session, std::move(e.text)); },
                   [&](auto& e) { changed = view.surface(product).event(view, std::move(e)); },
               },
               event.value);
    return changed;
}

} // namespace app
