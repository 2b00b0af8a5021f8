/*
 * Carries out what the user enters in the composer. A submitted line is first tried as a slash
 * command, then refused if it looks like an unknown one, and otherwise sent as chat or, outside
 * live mode, echoed locally. Choices from the popup take a shorter way to the same steps: opening
 * a conversation, opening a whisper or inserting a mention. The composer is cleared through
 * reset_after_submit, which also runs the handling of changed text, so anything needed from the
 * composer or popup must be copied before.
 */
#include "app/products/sc2/composer/actions.h"

#include "app/chat/typing.h"
#include "app/products/sc2/actions/conversations.h"
#include "app/products/sc2/actions/transcript.h"
#include "app/products/sc2/composer/completion.h"
#include "app/products/sc2/composer/people.h"
#include "app/products/sc2/preview.h"
#include "app/social/whispers.h"
#include "app/state/overlays.h"
#include "system/trace.h"
#include "system/unicode.h"

#include <fmt/core.h>

namespace app::composer {
namespace {

constexpr char const* preview_time = "7:36 PM";

void reset_after_submit(OmbrivantelView& view)
{
    view.sc2_ui->inputs.composer->clear();
    on_composer_text_changed(view);
}

bool send_chat(OmbrivantelView& view, OpenChannel const& channel, std::string text)
{
    if (auto complaint = view.active_surface().complaint_about_length(text)) {
        append_notice(view, std::move(*complaint));
        return true; // The line stays in the composer, so that the user can shorten it.
    }
    // A channel without a slot can't be addressed. Returning false before the reset keeps the line
    // in the composer.
    if (!channel.channel_slot ||
        !view.sc2_session().send(SessionCommand::SendChat{std::move(text), *channel.channel_slot, channel.audience()}))
        return false;
    reset_after_submit(view);
    // The selected tab shows the party's lines too.
    if (auto* const shown = view.sc2_ui->selected_channel())
        shown->transcript.wants_end = true;
    return true;
}

void echo_in_preview(OmbrivantelView& view, OpenChannel& channel, std::string text)
{
    push_transcript_entry(view, channel, TranscriptEntry::Chat{preview_member(0), std::move(text)});
    // Replaces the time set by push_transcript_entry with a fixed one, so the preview doesn't
    // depend on the clock.
    channel.transcript.entries.back().time = preview_time;
    reset_after_submit(view);
    trace_line("sent composer message");
}

void open_whisper_with(OmbrivantelView& view, toolkit::Window& window, Addressee const& addressee)
{
    auto& social = view.sc2_session().social;
    // Must be read before open_overlay, which opens the very overlay it asks about.
    bool const lists_were_showing = view.shell_overlay.is_open(ShellOverlay::Social) && !social.conversation_open;
    overlays::open_overlay(view, ShellOverlay::Social);

    talk_to_person(view, window, addressee);
    // The transition is kept if the user was just looking at the lists. Otherwise there is nothing
    // to move away from, and the conversation shows at once.
    if (!lists_were_showing)
        social.transition_started.reset();
}

/// Sends the message in the open whisper conversation. If `sends` is false or sending fails, the message stays in the
/// input and is reported as not sent.
void whisper_or_keep(OmbrivantelView& view, std::string const& message, bool sends = true)
{
    // An empty message means that the user just wanted to open the conversation. With `sends`
    // false, the sending is skipped altogether.
    if (message.empty() || (sends && whisper_to_open_conversation(view, message)))
        return;
    auto& input = *view.sc2_session().social.whisper_input;
    // Text already in the whisper input is kept in front: "hi" and "there" become "hi there".
    input.set_text(input.text().empty() ? message : input.text() + ' ' + message);
    report_unsent_whisper(view);
}

void whisper(OmbrivantelView& view, toolkit::Window& window, std::string_view argument)
{
    auto const& typed = view.sc2_ui->completion.typed_whisper;
    // The parts are copied, so they outlast the clearing of the composer below. A whisper already
    // worked out in the completion state goes before splitting the argument again.
    auto const [name, message, addressee, matches_start] =
        typed ? *typed : split_whisper(*view.sc2_ui, view.sc2_session().social, argument);
    // Returns before the reset, so the typed line stays and the user can still pick a person.
    if (!addressee)
        return append_notice(view, fmt::format("Several people go by {}. Choose one with the arrows.", name));
    reset_after_submit(view);
    open_whisper_with(view, window, *addressee);
    whisper_or_keep(view, message, matches_start);
}

bool run_party_command(OmbrivantelView& view, std::string const& message)
{
    auto const* const party = view.sc2_ui->party();
    if (!party)
        return refuse_command(view, "You are not in a party.");
    // "/p hello" sends one line to the party and leaves the audience alone. "/p" by itself makes
    // the party the audience for the following lines.
    if (!message.empty())
        return send_chat(view, *party, message);
    reset_after_submit(view);
    pick_audience(view, party->audience());
    return true;
}

bool run_command(OmbrivantelView& view, toolkit::Window& window, ComposerToken const& command)
{
    auto const& argument = command.argument;
    if (command.kind == ComposerTokenKind::Party)
        return run_party_command(view, argument);
    // Puts the command back with a space after it, so the user can go on with the name.
    if (argument.empty()) {
        append_notice(view, fmt::format("{} needs a name.", command_word(command.kind)));
        view.sc2_ui->inputs.composer->set_text(fmt::format("{} ", command_word(command.kind)));
    } else if (command.kind == ComposerTokenKind::Whisper) {
        whisper(view, window, argument);
    } else {
        reset_after_submit(view);
        open_conversation(view, view.sc2_ui->key_for_name(argument));
    }
    return true;
}

void insert_mention(OmbrivantelView& view, std::string const& name, ByteRange span)
{
    auto& input = *view.sc2_ui->inputs.composer;
    // The span counts bytes. Choosing Jon for "hi @jo" replaces bytes 3 to 6 and gives "hi @Jon ",
    // with the caret at 3 + 5 = 8, behind the space.
    auto const mention = "@" + name + " ";
    input.set_text(std::string(input.text()).replace(span.start, span.end - span.start, mention));
    input.state.set_caret(span.start + mention.size());
}

} // namespace

bool submit_composer(OmbrivantelView& view, toolkit::Window& window)
{
    auto& ui = *view.sc2_ui;
    // A copy, because the input is cleared while the line is still in use.
    std::string line(unicode::trim(ui.inputs.composer->text()));
    // A blank line counts as handled, although nothing is sent.
    if (line.empty())
        return true;
    if (auto const command = parse_slash_command(line))
        return run_command(view, window, *command);
    // Keeps a mistyped command such as "/jion" from going out as chat. A lone slash followed by a
    // space is ordinary text. The line is not blank here, so it has a first word.
    if (auto const word = word_ranges(line).front().of(line); word.starts_with('/') && word != "/")
        return refuse_command(view, fmt::format("{} is not a command. The commands are /join, /w, and /p.", word));

    auto const* const channel = composer_channel(view);
    if (channel && view.switches.live_mode)
        return send_chat(view, *channel, std::move(line));
    if (channel)
        echo_in_preview(view, *ui.selected_channel(), std::move(line));
    return channel != nullptr;
}

void apply_completion(OmbrivantelView& view, toolkit::Window& window, Choice choice)
{
    // Brings the popup up to date with the text before the choice is looked up in it. `choice` is
    // passed by value, so it doesn't change along with the highlighted row.
    on_composer_text_changed(view);
    auto const* const showing = view.sc2_ui->completion.showing();
    auto const row = showing ? showing->row_of(choice) : std::nullopt;
    if (!row)
        return;
    if (showing->token.kind == ComposerTokenKind::Mention)
        return insert_mention(view, std::get<PersonCompletion>(showing->entries[*row]).name, showing->token.span);

    // Copied, because the reset may change or close the popup that holds it.
    auto const message = showing->message;
    reset_after_submit(view);
    if (auto const* const channel = std::get_if<ConversationKey>(&choice))
        return open_conversation(view, *channel);
    open_whisper_with(view, window, std::get<Addressee>(choice));
    whisper_or_keep(view, message);
}

void complete_text(OmbrivantelView& view, toolkit::Window& window, Choice choice)
{
    auto const* const popup = view.sc2_ui->completion.showing();
    if (!popup)
        return;
    // Tab works without a highlighted row too and then takes the first one.
    auto const row = popup->row_of(choice).value_or(0);
    // The "Create channel" row comes right after the entries, so its index equals their count. It
    // has no entry to read a name from, and must be caught before the access below.
    if (row == popup->entries.size() || popup->token.kind == ComposerTokenKind::Mention)
        return apply_completion(view, window, popup->choice_at(row));
    // With the name John and the message "hi", the line becomes "/w John hi". Without a message it
    // ends in a space, ready for more text.
    auto const name = std::visit([](auto const& entry) { return entry.name; }, popup->entries[row]);
    view.sc2_ui->inputs.composer->set_text(
        fmt::format("{} {} {}", command_word(popup->token.kind), name, popup->message));
}

void leave_party_mode(OmbrivantelView& view)
{
    // Picks the selected tab's own audience. Without a selected tab nothing changes.
    if (auto const* const channel = view.sc2_ui->selected_channel())
        pick_audience(view, channel->audience());
}

void prefill_join_command(OmbrivantelView& view, toolkit::Window& window)
{
    begin_command(view, window);
    on_composer_text_changed(view);
    reopen_popup(view);
}

} // namespace app::composer
