/*
 * Controls how the games connect, go offline and sign out. `begin_attempt` raises the session's
 * attempt number and sends it along with the `Connect` command, which lets the client tell stale
 * events from current ones. The leading game connects first; `serve_connection_queue` then starts
 * the queued games one after another, once `view.account.id` is known, and `connecting_product`
 * marks the game that it waits for. Web sign-in windows take turns as well: one is open, and
 * requests of other games wait in `waiting_sign_ins`.
 */
#include "app/sessions/connection.h"

#include "app/sessions/live_switch.h"
#include "app/sessions/notices.h"
#include "app/state/overlays.h"
#include "core/battle_tag.h"
#include "core/capture/capture_store.h"
#include "core/session/account.h"
#include "system/files.h"
#include "ui/products/modal/transitions.h"

namespace app {
namespace {

enum class SignIn { Stored, Fresh };

/// Part of Warcraft III's error text for a rejected credential. Only a fresh web sign-in can replace that credential.
constexpr std::string_view classic_rejection = "Classic AuthSession rejected";

// Reads `error` and `signed_out`, which `begin_attempt` resets, so it must be evaluated before
// that call does its work.
SignIn sign_in_for(ProductSession const& session)
{
    auto const& error = session.status.error;
    bool const rejected =
        session.product == ProductKind::Warcraft3 && error && error->find(classic_rejection) != error->npos;
    return session.status.signed_out || rejected ? SignIn::Fresh : SignIn::Stored;
}

/// From now on, the worker's events of the previous attempt are ignored.
void next_attempt(ProductSession& session)
{
    ++session.attempt;
    session.account_known = false;
    session.status.error.reset();
    session.status.clear_progress();
}

void begin_attempt(OmbrivantelView& view, ProductSession& session, SignIn sign_in)
{
    // Copies the error before `next_attempt` clears it, so that it remains available until the
    // modal's closing time has passed.
    if (session.status.error && view.is_shown(session.product) && view.disconnected_visible())
        session.status.closing_error = {*session.status.error, view.now() + ui::modal::closing_time};
    next_attempt(session);
    if (session.product == leading_product)
        view.update_dialog.deferred_connection = false; // This attempt replaces the deferred one.
    session.status.starting = true;
    session.status.signed_out = session.status.signing_out = false;
    session::ConnectRequest request{.authoritative_account_id = view.account.id,
                                    .authoritative_battle_tag = view.account.name,
                                    .fresh_sign_in = sign_in == SignIn::Fresh};
    // The request is moved into the command below, so the surface has to see it first.
    view.surface(session.product).prepare_connect(view, request);
    session.send(SessionCommand::Connect{std::move(request), session.attempt});
}

// Tells the worker nothing: `disconnect` sends it a command beforehand, and `sign_out` calls it
// afterwards.
void cancel_attempt(OmbrivantelView& view, ProductSession& session)
{
    next_attempt(session);
    go_offline(view, session);
}

void disconnect(OmbrivantelView& view, ProductSession& session)
{
    session.send(SessionCommand::Disconnect{});
    cancel_attempt(view, session);
}

void forget_queue(OmbrivantelView& view)
{
    view.connection_queue.clear();
    view.connecting_product.reset();
}

/// Deletes temporary files and browsing data, which belong to no single game and could sign the user in again.
void delete_shared_traces(OmbrivantelView& view)
{
    if (auto const& folder = view.surroundings.data_folder)
        files::sweep_temporaries(*folder);
    if (auto const deleted = session::delete_browsing_data(view.surroundings.environment); !deleted)
        show_plain_notice(view, "SIGN OUT", deleted.error().to_string());
}

void sign_out(OmbrivantelView& view)
{
    // Must come before the loop. Cancelling the game whose sign-in window is open would otherwise
    // open the window of the next waiting request.
    view.waiting_sign_ins.clear();
    for (auto& session : view.sessions) {
        cancel_attempt(view, session);
        // Taken after `cancel_attempt` has raised the number, say from 4 to 5. The worker signs
        // out as 5 and the leading game reconnects as 6, which keeps the failures of the two
        // apart.
        session.sign_out_attempt = session.first_attempt = session.attempt;
        if (session.worker)
            session.worker->sign_out(session.attempt);
        session.status.signed_out = session.status.signing_out = true;
        session.account = {};
        session.social.clear();
        session.forget_lines();
        view.surface(session.product).sign_out(view);
    }
    forget_queue(view);
    view.account = {};
    view.games.owned_codes.reset();
    view.games.card_texts.clear();
    view.waiting_notices.clear();
    if (view.warning_notice && view.warning_notice->tab)
        view.warning_notice.reset();
    overlays::clear_overlay(view);
    view.pictures = std::make_unique<PictureCache>(view.surroundings.web);
    if (view.switches.live_mode) {
        end_live_link(view);
        // Runs after the waiting notices were cleared, because it may show one of its own.
        delete_shared_traces(view);
    }

    view.active_product = leading_product;
    inspect::capture_store().forget_account();
    // `signed_out` is set by now, so `sign_in_for` asks for a fresh sign-in. Without a worker the
    // call does nothing.
    connect(view, leading_product);
}

} // namespace

void connect(OmbrivantelView& view, ProductKind product)
{
    auto& session = view.session(product);
    // The worker would ignore a second `Connect`, and the client would then ignore the events of the running attempt.
    if (!session.worker || session.status.under_way())
        return;

    begin_attempt(view, session, sign_in_for(session));
    session.status.set_modal_open(true);
}

void reconnect(OmbrivantelView& view, ProductKind product)
{
    connect(view, product);
}

void retry_card(OmbrivantelView& view, ProductKind product)
{
    // The queue doesn't move without an account id, so until there is one, and for the leading
    // game itself, the connection starts directly. Other games wait their turn and are queued
    // once, however often the user retries.
    if (product == leading_product || !view.account.id)
        return reconnect(view, product);
    if (!is_queued(view, product))
        view.connection_queue.push_back(product);
    serve_connection_queue(view);
}

bool is_queued(OmbrivantelView const& view, ProductKind product)
{
    return std::ranges::count(view.connection_queue, product) > 0;
}

void open_sign_in_window(OmbrivantelView& view, session::WebSignInRequest request)
{
    auto const product = request.product;
    // The window of another game stays open and the request waits. A new request of the same game
    // replaces its window, and the old one is released before the new one opens.
    if (view.web_sign_in && view.web_sign_in->product != product)
        return view.waiting_sign_ins.push_back(std::move(request));
    view.web_sign_in.reset();
    view.web_sign_in = {product, view.surroundings.open_sign_in_window(std::move(request))};
}

void close_sign_in_window(OmbrivantelView& view, ProductKind product)
{
    auto& waiting = view.waiting_sign_ins;
    std::erase_if(waiting, [product](auto const& request) { return request.product == product; });
    if (!view.web_sign_in || view.web_sign_in->product != product)
        return;
    // Emptied before the next request is opened; `open_sign_in_window` would otherwise find a
    // window of another game and put the request back in the queue.
    view.web_sign_in.reset();
    if (!waiting.empty()) {
        open_sign_in_window(view, std::move(waiting.front()));
        waiting.pop_front();
    }
}

void go_offline(OmbrivantelView& view, ProductSession& session)
{
    session.status.enter_stage(ConnectionStage::Offline);
    close_sign_in_window(view, session.product);
    view.surface(session.product).offline(view);
}

void connection_action(OmbrivantelView& view)
{
    auto& session = view.active_session();
    // Works as a toggle: it starts a connection if none is under way and cancels the running one
    // otherwise.
    if (!session.status.under_way())
        return reconnect(view, session.product);
    disconnect(view, session);
    overlays::clear_overlay(view);
    session.status.set_modal_open(true);
}

void refresh_games(OmbrivantelView& view)
{
    view.games.refresh_started_at = view.now();
    view.games.refresh_done_at.reset();
    view.games.refresh_total = 0;
    if (!view.switches.live_mode)
        return;

    // Cleared here because the loop below fills the queue anew with the owned games.
    forget_queue(view);
    for (auto& session : view.sessions) {
        bool const leads = session.product == leading_product;
        if (!leads && !view.games.owns(session.product))
            continue;
        // Counts the leading game and each other owned one. With two others owned, the total is 3
        // and the queue holds 2.
        ++view.games.refresh_total;
        disconnect(view, session);
        session.account = {};
        if (!leads)
            view.connection_queue.push_back(session.product);
    }
    // Unlike `connect`, this leaves the modal closed and uses the stored sign-in. The loop has
    // already disconnected the session, so no attempt is under way.
    begin_attempt(view, view.session(leading_product), SignIn::Stored);
    view.connecting_product = leading_product;
}

void press_sign_out(OmbrivantelView& view)
{
    auto& games = view.games;
    auto const now = view.now();
    if (!games.sign_out_armed(now)) {
        games.sign_out_armed_at = now;
        return;
    }
    games.sign_out_armed_at.reset();
    // Name and region are saved first, because `sign_out` empties `view.account`.
    games.severing = {std::string(strip_discriminator(view.account.name.value_or(""))), view.account.region, now};
    sign_out(view);
}

// Returns whether a game was finished or another one taken from the queue. The wait ends when the
// current game's account is known or its attempt is no longer under way, so a failed game doesn't
// hold up the rest.
bool serve_connection_queue(OmbrivantelView& view)
{
    if (view.connecting_product) {
        auto const& session = view.session(*view.connecting_product);
        if (session.status.under_way() && !session.account_known)
            return false;
    }
    bool const one_finished = std::exchange(view.connecting_product, {}).has_value();
    // With one game connecting and two queued, the first call after the account is known passes
    // this check and starts the second game; the third waits for a later call.
    if (view.connection_queue.empty() || !view.account.id)
        return one_finished;

    auto& next = view.session(view.connection_queue.front());
    view.connection_queue.pop_front();
    // A game that is already connecting isn't started twice, but the queue still waits for it.
    if (!next.status.under_way())
        begin_attempt(view, next, sign_in_for(next));
    view.connecting_product = next.product;
    return true;
}

} // namespace app
