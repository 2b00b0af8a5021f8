/*
 * Turns an update event into one line of JSON. The index of the variant selects the kind, and a
 * visitor then adds the fields that the event has.
 */
#include "updater/events.h"

#include <nlohmann/json.hpp>

namespace updater {
namespace {

using Json = nlohmann::ordered_json;

/// In the order of the variant `UpdateEvent::what`.
constexpr char const* kinds[] = {"checking",  "available", "downloading", "extracting", "ready", "installing",
                                 "installed", "not_found", "error",       "dismissed",  "focus", "quit_requested"};
// Catches a missing or surplus name, but not a wrong order, which would label events with another
// event's kind.
static_assert(std::size(kinds) == std::variant_size_v<decltype(UpdateEvent::what)>);

// Overload resolution prefers this plain function to the template below, which would find neither
// `progress` nor `message` in an offer and drop its fields.
void add_payload(Json& json, UpdateEvent::Available const& offer)
{
    json["version"] = offer.version;
    json["title"] = offer.title;
    json["notes"] = offer.notes;
    json["notes_format"] = offer.notes_format;
    json["size"] = offer.size;
}

// The checks are made at compile time, so an event with neither member, such as `Ready`, adds
// nothing.
void add_payload(Json& json, auto const& event)
{
    if constexpr (requires { event.progress; })
        json["progress"] = event.progress;
    if constexpr (requires { event.message; })
        json["message"] = event.message;
}

} // namespace

std::string UpdateEvent::to_json() const
{
    Json json{{"kind", kinds[what.index()]}};
    std::visit([&json](auto const& event) { add_payload(json, event); }, what);
    // Invalid UTF-8 in a feed's texts or a message is replaced, since `dump` would otherwise
    // throw.
    return json.dump(-1, ' ', false, Json::error_handler_t::replace);
}

} // namespace updater
