/*
 * Turns the update engine's JSON events into what the update dialog shows. read_update_event looks
 * up the event's kind in event_kinds, lets the reader found there change the status, and answers
 * what the kind means for the dialog. The steps that follow an offer go through take_step, which
 * leaves the release notes alone, so they stay readable up to the installation. Failures and a
 * missing update go through say_without_offer, which replaces the notes with a message and sets
 * the progress back.
 */
#include "app/state/update_status.h"

#include "system/unicode.h"

#include <fmt/core.h>
#include <nlohmann/json.hpp>

#include <algorithm>

namespace app {
namespace {

using Json = nlohmann::json;
using State = UpdateDialogState;

constexpr auto installed_version = "Installed " OMBRIVANTEL_VERSION;
constexpr auto unreadable = "The update service returned an unreadable response.";
constexpr double bytes_in_a_megabyte = 1024 * 1024;

/// Limits the texts from the feed. Megabytes of text would freeze the window at every start.
constexpr std::size_t most_characters_of_a_text = 16'000;

/// Returns a string field of the event, cut to the limit, or an empty string if there is none.
std::string text_in(Json const& event, char const* name)
{
    // On a value that is no object, such as an array or a text that did not parse, find answers
    // end(), so such events need no check of their own.
    auto const found = event.find(name);
    if (found == event.end() || !found->is_string())
        return "";
    auto const& text = found->get_ref<std::string const&>();
    std::string const shown(unicode::first_characters(text, most_characters_of_a_text));
    // Compares bytes, as a cut text is shorter than the whole. 16,001 letters become 16,000 and
    // the ellipsis, which does not count towards the limit.
    return shown.size() < text.size() ? shown + "…" : shown;
}

std::optional<double> number_in(Json const& event, char const* name)
{
    auto const found = event.find(name);
    return found != event.end() && found->is_number() ? std::optional(found->get<double>()) : std::nullopt;
}

std::string or_else(std::string text, std::string fallback)
{
    return text.empty() ? std::move(fallback) : std::move(text);
}

/// Changes the state and its texts, but keeps the release notes.
void take_step(UpdateStatus& status, State state, std::string title, std::string detail)
{
    status.state = state;
    status.title = std::move(title);
    status.detail = std::move(detail);
}

void say_without_offer(UpdateStatus& status, State state, std::string title, std::string_view message)
{
    take_step(status, state, std::move(title), installed_version);
    status.notes.replace(ui::release_notes::plain_paragraphs(message));
    status.progress = 0;
}

std::string offer_detail(std::string_view version, double bytes)
{
    // 18874368 bytes give "18.0 MB". A size of 0, which also stands for a missing one, leaves this
    // part out.
    auto const size = bytes > 0 ? fmt::format(" · {:.1f} MB", bytes / bytes_in_a_megabyte) : "";
    return fmt::format("Version {}{} · installed " OMBRIVANTEL_VERSION, version, size);
}

void read_offer(UpdateStatus& status, Json const& event)
{
    auto const version = text_in(event, "version");
    if (version.empty())
        return update_check_failed(status, unreadable);

    take_step(status, State::Available, or_else(text_in(event, "title"), "Ombrivantel " + version),
              offer_detail(version, number_in(event, "size").value_or(0)));
    // The blocks are tested and not the text, since notes of a single space leave no block either.
    auto notes = ui::release_notes::markdown_blocks(text_in(event, "notes"), text_in(event, "notes_format"));
    status.notes.replace(notes.empty() ? ui::release_notes::plain_paragraphs("No release notes were provided.")
                                       : std::move(notes));
    status.progress = 0;
}

void read_progress(UpdateStatus& status, Json const& event, State state, std::string title)
{
    // The clamp comes before the cast because a number like 1e300 does not fit into a float.
    // Without a number the last progress stays, and the detail below is made from it.
    if (auto const progress = number_in(event, "progress"))
        status.progress = static_cast<float>(std::clamp(*progress, 0.0, 1.0));
    take_step(status, state, std::move(title), fmt::format("{:.0f} %", 100 * status.progress));
}

void read_download(UpdateStatus& status, Json const& event)
{
    read_progress(status, event, State::Downloading, "Downloading update…");
}

void read_extraction(UpdateStatus& status, Json const& event)
{
    read_progress(status, event, State::Extracting, "Verifying and extracting…");
}

void read_ready(UpdateStatus& status, Json const&)
{
    take_step(status, State::Ready, "Ready to install", "Relaunch to finish the update.");
}

void read_installing(UpdateStatus& status, Json const&)
{
    take_step(status, State::Installing, "Installing update…", "Ombrivantel will close and start again.");
}

void read_installed(UpdateStatus& status, Json const&)
{
    // take_step has its own copy of the detail before it assigns, so the status can hand in the
    // one it already shows.
    take_step(status, State::UpToDate, "Update installed", status.detail);
}

void read_no_update(UpdateStatus& status, Json const& event)
{
    // An empty message is accepted but a missing one is not, and text_in cannot tell the two
    // apart.
    if (auto const message = event.find("message"); message == event.end() || !message->is_string())
        return update_check_failed(status, unreadable);
    say_without_offer(status, State::UpToDate, "No update is available", text_in(event, "message"));
}

void read_error(UpdateStatus& status, Json const& event)
{
    update_check_failed(status, or_else(text_in(event, "message"), "The update could not be completed."));
}

// A kind without a reader, such as "focus", changes nothing in the dialog and only brings its
// news.
struct EventKind {
    std::string_view name;
    UpdateNews news;
    void (*read)(UpdateStatus&, Json const&) = [](UpdateStatus&, Json const&) {};
};

constexpr EventKind event_kinds[] = {
    {"checking", UpdateNews::Pending, [](UpdateStatus& status, Json const&) { status.set_checking(); }},
    {"available", UpdateNews::Answer, read_offer},
    {"downloading", UpdateNews::Answer, read_download},
    {"extracting", UpdateNews::Answer, read_extraction},
    {"ready", UpdateNews::Answer, read_ready},
    {"installing", UpdateNews::Answer, read_installing},
    {"installed", UpdateNews::Answer, read_installed},
    {"not_found", UpdateNews::Answer, read_no_update},
    {"error", UpdateNews::Answer, read_error},
    {"dismissed", UpdateNews::Dismissal},
    {"focus", UpdateNews::Pending},
    {"quit_requested", UpdateNews::Quit},
};

} // namespace

UpdateStatus UpdateStatus::initial()
{
    UpdateStatus status;
    say_without_offer(status, State::Idle, "Checking for updates…",
                      "Release notes will appear here when an update is found.");
    return status;
}

void UpdateStatus::set_checking()
{
    *this = initial();
    // Has to follow the reset, which leaves the state Idle.
    state = State::Checking;
}

// Takes the way of an event with progress 0, so "0 %" is shown before the engine has reported any.
void UpdateStatus::set_downloading()
{
    read_download(*this, {{"progress", 0}});
}

void update_check_failed(UpdateStatus& status, std::string_view reason)
{
    say_without_offer(status, State::Failed, "Update failed", reason);
}

UpdateNews read_update_event(UpdateStatus& status, std::string_view event_text)
{
    auto const event = Json::parse(event_text, nullptr, /*allow_exceptions=*/false);
    auto const name = text_in(event, "kind");
    auto const* const kind = std::ranges::find(event_kinds, name, &EventKind::name);
    if (kind == std::end(event_kinds)) {
        // No kind has an empty name, so broken JSON and a kind of 7 end up here too. The empty
        // name tells them apart from an unknown word like "paused".
        update_check_failed(status, name.empty() ? unreadable : "The update service returned an unknown event.");
        return UpdateNews::Answer;
    }
    kind->read(status, event);
    return kind->news;
}

} // namespace app
