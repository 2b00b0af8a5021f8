/*
 * Fills in a `GameSurface`, a table of functions through which StarCraft II is started, drawn,
 * connected and fed with events. They work on the state behind `view.sc2_ui`, which `start`
 * creates. The other functions here dereference that pointer without a check, so `start` has to
 * run before them.
 */
#include "app/products/sc2/surface.h"

#include "app/products/sc2/actions/chat_events.h"
#include "app/products/sc2/actions/conversations.h"
#include "app/products/sc2/actions/keys.h"
#include "app/products/sc2/actions/transcript.h"
#include "app/products/sc2/composer/completion.h"
#include "app/products/sc2/deadlines.h"
#include "app/products/sc2/preview.h"
#include "app/products/sc2/window.h"
#include "core/games/sc2/native/records/wire/forms.h"

namespace app {

namespace {

void start(OmbrivantelView& view)
{
    // Makes the view let go of the whole previous state, with its tabs, drafts and inputs, before
    // stored tabs or the preview are filled in.
    view.sc2_ui = std::make_shared<Sc2UiState>();
    if (view.switches.live_mode)
        restore_tabs(view);
    else
        fill_sc2_preview(view);
}

void rejoin_tabs(OmbrivantelView const& view, session::ConnectRequest& request)
{
    request.rejoin = view.sc2_ui->tab_keys();
    // The request never goes out with an empty list: without open tabs, it asks for the general
    // channel alone.
    if (request.rejoin.empty())
        request.rejoin.emplace_back(ConversationKey::general());
    // The stored channels are added only while the account has no id. Otherwise `open_before`
    // stays as the caller left it.
    if (!view.account.id)
        request.open_before = view.preferences.load_channels_by_account();
}

bool on_event(OmbrivantelView& view, session::ClientEvent event)
{
    // An event of another type gives false. The payload of a chat event is moved out, so `event`
    // must not be read after this call.
    auto* const chat = event.get_if<session::ClientEvent::Sc2Chat>();
    return chat && apply_chat_event(view, std::move(chat->event));
}

bool on_status_line(OmbrivantelView& view, std::string const& text)
{
    auto* const channel = view.sc2_ui->selected_channel();
    // A closing tab can still be the selected one while its animation runs. A line added there
    // would vanish with it, so false reports that it was not shown.
    if (!channel || view.sc2_ui->tabs.motion.is_closing(channel->tab_id))
        return false;
    push_transcript_entry(view, *channel, TranscriptEntry::Notice{text});
    // Asks for the end of the transcript, so that the line comes into view even if the user has
    // scrolled up.
    channel->transcript.wants_end = true;
    return true;
}

session::Audience audience(OmbrivantelView const& view)
{
    auto const* const shown = composer_channel(view);
    return shown ? shown->audience() : session::Audience{};
}

/// Keeps the popup's rows as they are while the pointer is on them and the typed name is the same, so that a click hits
/// the intended row.
void follow_inputs(OmbrivantelView& view, toolkit::Window& window)
{
    auto& completion = view.sc2_ui->completion;
    // Has to be copied before `composer::follow_inputs`, which may replace the offer.
    auto pointed_at = completion.pointed_at ? completion.offer : std::nullopt;
    composer::follow_inputs(view, window);
    // An equal token means that the name being completed is the same, so the old rows return. If
    // the user has typed on, the tokens differ and the new rows stay.
    if (pointed_at && completion.offer && pointed_at->token == completion.offer->token)
        completion.offer = std::move(pointed_at);
    // Can clear the flag but not set it: once no popup is showing, the pointer cannot be on one.
    completion.pointed_at &= completion.showing() != nullptr;
}

GameSummary summary(OmbrivantelView const& view)
{
    auto const* const channel = view.sc2_ui->selected_channel();
    if (!channel)
        return {};
    GameSummary summary{.channel = channel->title};
    // Until the channel is joined, `online_count` keeps its default instead of reporting a count
    // of members.
    if (channel->joined())
        summary.online_count = channel->members.size();
    if (auto const* user = channel->own_member()) {
        summary.clan_tag = user->clan_tag;
        summary.portrait = user->portrait;
    }
    return summary;
}

} // namespace

GameSurface sc2_surface()
{
    return {
        .start = start,
        .render = render_sc2_window,
        .inputs = [](OmbrivantelView& view) -> ChatInputs& { return view.sc2_ui->inputs; },
        .audience = audience,
        .draft_for = [](OmbrivantelView& view, session::Audience const& audience) -> std::string* {
            // Null if no open tab has this audience. The result points into the tab itself, so it
            // must not be kept while tabs are opened or closed.
            auto* const tab = first_with(view.sc2_ui->tabs.open, audience, &OpenChannel::audience);
            return tab ? &tab->draft : nullptr;
        },
        .follow_inputs = follow_inputs,
        .key = handle_sc2_key,
        .settle = [](OmbrivantelView& view, Instant now) { return view.sc2_ui->settle(now); },
        .deadlines = sc2_deadlines(),
        .prepare_connect = rejoin_tabs,
        .event = on_event,
        .status_line = on_status_line,
        .offline = detach_channels,
        .adopt_account = adopt_tabs,
        .sign_out = reset_conversations,
        .summary = summary,
        .longest_line = sc2::layout::chat_line_text.max_characters,
    };
}

} // namespace app
