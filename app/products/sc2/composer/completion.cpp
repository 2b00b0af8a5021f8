/*
 * Keeps the completion state in step with the composer. Before each frame and key, `follow_inputs`
 * takes over the text, from which the token at the cursor, the suggestions, the group search and
 * the whisper's addressee are derived, and then handles a change of focus. The popup shows when
 * there is an offer that isn't dismissed. Several steps read the old state before replacing it, so
 * their order matters.
 */
#include "app/products/sc2/composer/completion.h"

#include "app/products/sc2/actions/roster.h"
#include "app/products/sc2/composer/channels.h"
#include "app/products/sc2/composer/people.h"
#include "system/unicode.h"

namespace app::composer {
namespace {

constexpr Duration group_search_pause = 350ms;
// Compared with a number of characters, not bytes. A longer query starts no search.
constexpr std::size_t longest_group_name = 32;

std::optional<ComposerPopupModel> completion_entries(OmbrivantelView const& view, ComposerToken const& token)
{
    switch (token.kind) {
    case ComposerTokenKind::Join: return channel_completions(*view.sc2_ui, token);
    case ComposerTokenKind::Whisper: return whisper_completions(*view.sc2_ui, view.sc2_session().social, token);
    case ComposerTokenKind::Mention: return mention_completions(*view.sc2_ui, token);
    case ComposerTokenKind::Party: break;
    }
    return std::nullopt;
}

std::optional<ComposerPopupModel> offer_for(OmbrivantelView const& view, CompletionState::Snapshot const& snapshot)
{
    auto const token = token_at_cursor(snapshot.text, snapshot.cursor);
    auto offer = token ? completion_entries(view, *token) : std::nullopt;
    // An offer without rows counts as none. `move_popup_row` relies on this when it divides by the
    // row count.
    return offer && offer->row_count() > 0 ? offer : std::nullopt;
}

std::string join_argument(std::string_view text)
{
    auto const command = parse_slash_command(text);
    return command && command->kind == ComposerTokenKind::Join ? command->argument : "";
}

// Drops the results of the previous query at once, since found groups are not filtered by name
// later. Each new query also replaces the pending deadline, so only a pause in typing leads to a
// search.
void plan_group_search(OmbrivantelView& view, std::string query)
{
    auto& groups = view.sc2_ui->groups;
    groups.found.clear();
    groups.search.reset();
    if (!query.empty() && unicode::character_count(query) <= longest_group_name)
        groups.search = {std::move(query), view.now() + group_search_pause};
}

/// Looks up the addressee of a "/w" command when the name is typed. The command may be in the composer or in the input
/// of a whisper conversation.
void update_typed_whisper(Sc2UiState& ui, SocialModel const& social)
{
    // Text in the whisper conversation's input takes precedence over the composer's.
    auto const& line = social.whisper_input->text().empty() ? ui.inputs.composer : social.whisper_input;
    auto const command = parse_slash_command(line->text());
    auto& typed = ui.completion.typed_whisper;
    if (!command || command->kind != ComposerTokenKind::Whisper || command->argument.empty())
        return typed.reset();
    auto whisper = split_whisper(ui, social, command->argument);
    // While the name stays the same, only the message is updated, so a roster change can't
    // redirect the whisper.
    if (typed && typed->name == whisper.name)
        typed->message = std::move(whisper.message);
    else
        typed = std::move(whisper);
}

void open_afresh(CompletionState& completion)
{
    ++completion.generation;
    completion.closing.reset();
}

/// Without focus the popup isn't drawn, so there is nothing to fade out.
void fade_out(CompletionState& completion, Instant now)
{
    if (completion.showing() && completion.focus_seen)
        completion.closing = {*completion.showing(), completion.highlighted, now};
}

} // namespace

void on_composer_text_changed(OmbrivantelView& view)
{
    auto& ui = *view.sc2_ui;
    auto const& text = ui.inputs.composer->text();
    set_roster_filter(view, ui.inputs.roster_filter->text());

    auto& completion = ui.completion;
    auto const before = std::exchange(completion.snapshot, {text, ui.inputs.composer->state.caret()});
    // Arguments are trimmed, so a space typed after "/join owl" doesn't postpone the search.
    if (auto query = join_argument(text); query != join_argument(before.text))
        plan_group_search(view, std::move(query));

    // Taken before the offer and `dismissed` change, to recognize below that the popup has just
    // appeared.
    bool const was_showing = completion.showing();
    auto offer = offer_for(view, completion.snapshot);
    // Must precede the assignment below, because the fading copy is made from the old offer.
    if (!offer)
        fade_out(completion, view.now());
    completion.offer = std::move(offer);
    // A mere cursor move or a refreshed list neither brings back a dismissed popup nor moves the
    // highlight.
    if (text != before.text) {
        completion.dismissed = false;
        completion.highlighted = completion.offer ? completion.offer->first_choice() : Choice();
    }
    update_typed_whisper(ui, view.sc2_session().social);
    if (completion.showing() && !was_showing)
        open_afresh(completion);
}

void follow_inputs(OmbrivantelView& view, toolkit::Window&)
{
    on_composer_text_changed(view);
    bool const focused = view.sc2_ui->inputs.composer->focused();
    bool& focus_seen = view.sc2_ui->completion.focus_seen;
    if (focused && !focus_seen)
        reopen_popup(view);
    if (!focused)
        dismiss_popup(view);
    // Updated last: `reopen_popup` must run only when focus is gained, and `fade_out` needs to
    // know whether the popup was visible until now.
    focus_seen = focused;
}

void dismiss_popup(OmbrivantelView& view)
{
    auto& completion = view.sc2_ui->completion;
    // Once `dismissed` is set, `showing` returns null and there would be nothing to copy.
    fade_out(completion, view.now());
    completion.dismissed = true;
}

void reopen_popup(OmbrivantelView& view)
{
    auto& completion = view.sc2_ui->completion;
    if (completion.offer)
        completion.highlighted = completion.offer->first_choice();
    // The exchange clears the flag before `showing` reads it. A popup that wasn't dismissed
    // doesn't restart its animation.
    if (std::exchange(completion.dismissed, false) && completion.showing())
        open_afresh(completion);
}

void move_popup_row(OmbrivantelView& view, int step)
{
    auto& completion = view.sc2_ui->completion;
    auto const* const popup = completion.showing();
    if (!popup)
        return;
    // Without a highlighted row, a step down starts from the last row and a step up from the
    // first. With 3 rows, +1 gives (2 + 3 + 1) % 3 = 0 and -1 gives (0 + 3 - 1) % 3 = 2.
    auto const row = popup->row_of(completion.highlighted).value_or(step > 0 ? popup->row_count() - 1 : 0);
    completion.highlighted = popup->choice_at((row + popup->row_count() + step) % popup->row_count());
}

} // namespace app::composer
