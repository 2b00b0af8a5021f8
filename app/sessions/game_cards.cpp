/*
 * Turns the state of each game's session into what its card shows, and reacts to sign-ins and
 * clicks. A sign-in stores the account; that of `leading_product` also replaces the owned games,
 * which corrects the selection, queues the other games and places new cards. A refresh derives
 * states and texts afresh from the sessions. A click refreshes first and then retries, waits or
 * enters, depending on the card's state.
 */
#include "app/sessions/game_cards.h"

#include "app/sessions/connection.h"
#include "core/battle_tag.h"
#include "system/strings.h"
#include "system/trace.h"

#include <algorithm>

namespace app {
namespace {

using ui::GameCardState;

// The order of the checks decides when several apply. A game that isn't owned or is signed out
// never gets further than the first one. A queued game looks idle or focused even if an earlier
// attempt left an error, because the error is tested later.
GameCardState card_state_of(OmbrivantelView const& view, ProductKind product)
{
    auto const& status = view.session(product).status;
    if (!view.games.owns(product) || status.signed_out)
        return GameCardState::NoAccount;
    if (is_queued(view, product) && !status.under_way())
        return view.games.hovered == product ? GameCardState::Focused : GameCardState::Idle;
    if (status.error)
        return GameCardState::Unreachable;
    if (status.under_way())
        return status.connected() ? GameCardState::Connected : GameCardState::Connecting;
    return GameCardState::NoAccount;
}

// With nobody online, the channel's name and the clan tag stay unset along with the count.
void describe_channel(ui::GameCardTexts& texts, GameSummary summary)
{
    if (!summary.online_count)
        return;
    texts.channel_name = std::move(summary.channel);
    texts.online_count = summary.online_count;
    texts.clan_tag = std::move(summary.clan_tag);
}

ui::GameCardTexts card_texts_of(OmbrivantelView const& view, ProductKind product, GameCardState state)
{
    auto const& session = view.session(product);
    ui::GameCardTexts texts{.card_state = state};
    if (auto const& name = session.account.name ? session.account.name : view.account.name)
        texts.account_name = strip_discriminator(*name);
    texts.region = session.account.region ? session.account.region : view.account.region;

    describe_channel(texts, view.surface(product).summary(view));
    if (state == GameCardState::Connecting || state == GameCardState::Unreachable) {
        auto text = connection_text(session.status);
        // Cuts the full stops at the end, so "Connecting..." becomes "Connecting". A text without
        // any other character becomes empty, because `npos + 1` is 0.
        texts.stage_text = text.sentence.substr(0, text.sentence.find_last_not_of('.') + 1);
        texts.stage_step = std::move(text.step);
    }
    return texts;
}

void queue_other_games(OmbrivantelView& view)
{
    for (auto& session : view.sessions) {
        auto const product = session.product;
        if (product == leading_product || !view.games.owns(product) || session.status.under_way())
            continue;
        // The account is signed in, and the sign-in has created a credential for this game.
        session.status.signed_out = false;
        // The list of owned games can be applied repeatedly, so a game that is still waiting must
        // not enter the queue twice.
        if (!is_queued(view, product))
            view.connection_queue.push_back(product);
    }
}

/// A card that has just appeared has no previous state to animate from.
void place_new_cards(OmbrivantelView& view, PerProduct<bool> const& owned_before)
{
    auto& games = view.games;
    for (auto const product : all_products) {
        auto const card = index_of(product);
        if (owned_before[card] || !games.owns(product))
            continue;
        games.card_states[card] = games.previous_card_states[card] = card_state_of(view, product);
        games.card_changed_at[card] = {};
    }
}

} // namespace

void apply_account_games(OmbrivantelView& view, ProductKind product, session::AccountSummary const& summary)
{
    auto& session = view.session(product);
    session.account = {summary.account_id, summary.battle_tag, summary.region};
    session.account_known = true;
    // Without an id, the name and region are kept, but the social data, the surface and the owned
    // games stay as they were.
    if (!summary.account_id)
        return;
    // If this returns true, the session's lines are dropped and the surface is signed out. That
    // must happen before the surface adopts the new account below, or the sign-out would hit the
    // new one.
    if (session.social.adopt_account(*summary.account_id)) {
        session.forget_lines();
        view.surface(product).sign_out(view);
    }
    view.surface(product).adopt_account(view, *summary.account_id);
    if (product != leading_product)
        return;

    view.account = session.account;
    auto codes = summary.owned_programs.value_or(std::vector<std::string>{});
    trace_line("account licenses: " + strings::join(codes, ", "));
    // An empty list doesn't take the cards away. The codes known so far stay, and if there are
    // none, the leading game alone gets a card.
    if (codes.empty())
        codes = view.games.owned_codes.value_or(std::vector{std::string(program_code(product))});
    set_owned_codes(view, std::move(codes));
}

void set_owned_codes(OmbrivantelView& view, std::vector<std::string> codes)
{
    auto& games = view.games;
    // Taken before the codes are replaced, so that `place_new_cards` can tell new cards from old
    // ones.
    auto const owned_before = games.owned_flags();
    games.owned_codes = std::move(codes);

    // The selection must not rest on a game without a card. `previous` is set to the same game, so
    // it can't name a lost one either.
    if (auto const first = games.first_owned(); first && !games.owns(games.selected)) {
        games.select(*first, view.now());
        games.previous = *first;
    }
    if (games.hovered && !games.owns(*games.hovered))
        games.hovered.reset();
    // Queueing comes before placing, because a new card's state depends on the queue and on
    // `signed_out`. The other way round, a game queued here would first appear as one without an
    // account.
    queue_other_games(view);
    place_new_cards(view, owned_before);
}

void refresh_all_game_cards(OmbrivantelView& view)
{
    if (!view.switches.live_mode)
        return;
    for (auto const product : all_products) {
        auto const state = card_state_of(view, product);
        view.games.set_card_state(product, state, view.now());
        view.games.card_texts[product] = card_texts_of(view, product, state);
    }
}

void select_game(OmbrivantelView& view, ProductKind card, Instant now)
{
    auto& games = view.games;
    if (!games.mode.accepts_choice() || !games.owns(card))
        return;
    games.select(card, now);
    view.active_product = card;

    // The choice below needs the state of this moment, not that of the last refresh. In a preview
    // this does nothing, and the sample state decides.
    refresh_all_game_cards(view);
    switch (games.card_states[index_of(card)]) {
    case GameCardState::NoAccount:
    case GameCardState::Unreachable: return retry_card(view, card);
    case GameCardState::Connecting: return;
    // Idle, focused and connected cards all end up here, so a queued game can be entered before it
    // is connected.
    default: games.mode = GamesScreenMode::Entering{card, now};
    }
}

} // namespace app
