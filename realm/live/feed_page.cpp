/*
 * Keeps the latest lines of a feed's channels in memory and renders them as a page that reloads
 * itself every two seconds. take_batch parses a JSON batch, drops the events it has already seen
 * and hands the others to take_event, which creates, renames, fills or removes channels. html only
 * reads that state. Nothing here locks, so the caller must keep calls on the same page apart.
 */
#include "realm/live/feed_page.h"

#include "system/strings.h"

#include <fmt/core.h>
#include <nlohmann/json.hpp>

namespace realm {
namespace {

constexpr std::size_t lines_shown = 30;

constexpr std::string_view page_head = R"(<!doctype html>
<meta charset="utf-8"><meta http-equiv="refresh" content="2"><meta name="color-scheme" content="dark light">
<title>Ombrivantel Live</title>
<body style="font-family: sans-serif; max-width: 48em; margin: 2em auto; overflow-wrap: anywhere">
<h1>Ombrivantel Live</h1>
)";

/// Escapes text that stands between HTML tags.
std::string escaped(std::string_view text)
{
    // The ampersand must go first: "<" becomes "&lt;", and a later pass over "&" would turn that
    // into "&amp;lt;".
    return strings::replace_all(strings::replace_all(strings::replace_all(text, "&", "&amp;"), "<", "&lt;"), ">",
                                "&gt;");
}

std::string line_of(nlohmann::json const& event)
{
    auto const body = event.at("body").get<std::string>();
    if (!event.contains("sender"))
        return body;
    auto const is_emote = event.value("subkind", "") == "emote";
    return event["sender"].value("name", "Somebody") + (is_emote ? " " : ": ") + body;
}

} // namespace

Result<> FeedPage::take_batch(std::string_view json)
{
    try {
        auto const batch = nlohmann::json::parse(json);
        if (batch.at("v") != 1)
            return fail("unknown version");
        auto const& session = batch.at("session");
        auto& last_seq = last_seq_of_session_[session.at("id").get<std::string>()];
        for (auto const& event : batch.at("events")) {
            // A new session counts from 0, so its first event needs a seq of at least 1. After 5,
            // a repeated batch of 4, 5 and 6 adds only 6. If an event throws, those before it stay
            // taken, and a repeat resumes at the one that failed.
            if (auto const seq = event.at("seq").get<std::uint64_t>(); seq > last_seq) {
                take_event(session.at("product").get<std::string>(), event);
                last_seq = seq;
            }
        }
        return {};
    } catch (nlohmann::json::exception const& error) {
        return fail(error.what());
    }
}

void FeedPage::take_event(std::string const& product, nlohmann::json const& event)
{
    if (!event.contains("channel"))
        return;
    std::pair const place{product, event["channel"].at("key").get<std::string>()};
    if (event.at("kind") == "left") {
        channels_.erase(place);
        return;
    }
    // A new channel goes by its key until an event brings a name. Later events without a name keep
    // the last one.
    auto& channel = channels_.try_emplace(place, place.second).first->second;
    channel.name = event["channel"].value("name", channel.name);
    if (event.contains("body"))
        channel.lines.push_back(line_of(event));
    if (channel.lines.size() > lines_shown)
        channel.lines.pop_front();
}

std::string FeedPage::html() const
{
    std::string page(page_head);
    for (auto const& [place, channel] : channels_) {
        page += fmt::format("<h2>{} <small>({})</small></h2>\n", escaped(channel.name), escaped(place.first));
        for (auto const& line : channel.lines)
            page += fmt::format("<div>{}</div>\n", escaped(line));
    }
    return channels_.empty() ? page + "<p>Nothing has been published here yet.</p>\n" : page;
}

} // namespace realm
