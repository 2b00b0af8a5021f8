/*
 * Turns a field's path, type label and bit range into the words shown for it. A description comes
 * from a table that is scanned from the top, so the order of its rows is part of the logic: rows
 * for special types come first, then whole paths, then names, then general kinds of type. Before
 * the scan, the type is lowered and the last step of the path is converted to the snake case in
 * which the table spells its names. The explanation adds the type and the range to the
 * description.
 */
#include "app/protocol_viewer/model/field_texts.h"

#include "system/strings.h"

#include <fmt/core.h>

#include <algorithm>
#include <array>

namespace app::protocol_viewer {
namespace {

/// The property of a field that a row of `descriptions` tests. Types are compared in lower case.
enum Test { TypeIs, TypeBegins, TypeEnds, TypeHas, Path, Key, HasChildren };

// A rule of the table: if the test holds for at least one word in `any_of`, the field gets `text`.
// Type words must be in lower case and key words in snake case, since the field's values are
// converted to these forms before they are compared, while the words of a `Path` row must equal
// the path as it stands.
struct Description {
    Test test;
    // A row with fewer than three words leaves empty views here. `fits` skips them, because an
    // empty word is a prefix, a suffix and a part of every type.
    std::array<std::string_view, 3> any_of;
    std::string_view text;
    // Narrows a `Key` row to fields whose whole path contains this text; the other tests ignore
    // it. A narrowed row has to stand before the general row for the same key, or it would never
    // be reached.
    std::string_view path_has = {};
};

// A field without children can also get this text, by its type alone: "Object" is lowered and then
// equals the word "object".
constexpr std::string_view structured = "Structured schema value containing the nested properties shown below.";
constexpr std::string_view numeric = "Unsigned numeric value encoded with the width declared by the schema.";
constexpr std::string_view anything_else = "Decoded value exposed by the native protocol schema.";

/// The first row that matches a field applies.
constexpr Description descriptions[] = {
    {TypeIs,
     {"http request", "http response"},
     "HTTP message assembled from the captured start line, headers, and body."},
    {TypeIs, {"http header", "http headers", "header value"}, "HTTP metadata captured for this request or response."},
    {TypeEnds, {"body"}, "HTTP entity body captured for this request or response."},
    {TypeIs, {"bgs rpc message"}, "BGS RPC message carried by one WebSocket binary message."},
    {TypeBegins, {"protobuf "}, "Protobuf wire value decoded without requiring a registered message type."},
    {TypeIs, {"decode error"}, "Reason this captured message could not be decoded completely."},

    {Path, {"route"}, "Routing header that selects the service and command used to decode this record."},
    {Path, {"payload"}, "Command payload decoded according to the selected service and command schema."},
    {Path, {"padding"}, "Zero-valued alignment bits that complete the final wire byte."},

    {Key, {"body", "message"}, "Text content carried by this chat message."},
    {Key, {"name"}, "StarCraft II character name.", "toon"},
    {Key, {"name"}, "User-facing name of this clan or community.", "club"},
    {Key, {"name"}, "User-facing name associated with this schema object."},
    {Key, {"note"}, "User-authored Battle.net friend note."},
    {Key, {"role"}, "Server-defined role assigned to this account or group member."},
    {Key, {"kind"}, "Choice selector that determines how the channel name is encoded.", "channel_name"},
    {Key, {"kind"}, "Schema discriminator identifying the variant or classification represented by this value."},
    {Key, {"realm"}, "Realm component of this StarCraft II character identity."},
    {Key, {"index"}, "Channel identifier within the selected namespace.", "channel_name"},
    {Key, {"owner"}, "Owner component of this structured channel identity.", "channel_name"},
    {Key, {"token"}, "Opaque value used to correlate or authorize the associated operation."},
    {Key, {"region"}, "Battle.net region component of this structured identifier."},
    {Key, {"locale"}, "Four-character locale code associated with this value."},
    {Key, {"reason"}, "Protocol reason code explaining why the operation failed or changed state."},
    {Key, {"sender"}, "Identity of the user that originated this message or event."},
    {Key, {"target"}, "Identity or channel targeted by this operation."},
    {Key,
     {"success"},
     "Indicates whether the operation completed successfully. Some chat records encode false on the wire as success."},
    {Key, {"literal"}, "Literal channel name used by this channel identity variant.", "channel_name"},
    {Key, {"club_id"}, "Stable identifier for a Battle.net clan or community."},
    {Key, {"headers"}, "Metadata headers carried by this connection message frame."},
    {Key, {"changes"}, "Ordered set of membership changes reported by this notification."},
    {Key, {"private"}, "Indicates whether membership or discovery of this group is restricted."},
    {Key, {"present"}, "Presence bit that controls whether the associated optional value follows on the wire."},
    {Key, {"owner_id"}, "Identifier of the account or entity that owns this channel."},
    {Key, {"complete"}, "Indicates whether this page completes the current streamed result set."},
    {Key, {"category"}, "Server-defined category used to classify this group or item."},
    {Key, {"toon_name"}, "Structured StarCraft II character identity, including region, realm, and name."},
    {Key, {"namespace"}, "Namespace component that separates channel identifier domains."},
    {Key, {"operation"}, "Change operation describing whether the item was added, removed, or modified."},
    {Key, {"full_name"}, "Real-name value shared through Battle.net social permissions."},
    {Key, {"command_id"}, "Command number within the routed service."},
    {Key, {"program_id"}, "Four-character product identifier for the game or Battle.net program."},
    {Key, {"account_id"}, "Stable identifier for a Battle.net account."},
    {Key, {"request_id"}, "Identifier used to correlate this response with its request."},
    {Key, {"item_count"}, "Number of items represented by this decoded response."},
    {Key, {"frame_type"}, "Discriminant identifying the kind of connection message frame."},
    {Key, {"array_item"}, "One element of the containing schema array."},
    {Key,
     {"presence_id", "inviter_presence"},
     "Presence identifier used to correlate this user with presence and profile records."},
    {Key, {"service_slot"}, "Negotiated service slot used to select the protocol service for this record."},
    {Key, {"channel_type"}, "Protocol classification of the chat channel."},
    {Key,
     {"channel_name"},
     "Structured identity of the chat channel, including its namespace and selected naming form."},
    {Key, {"display_name"}, "User-facing Battle.net display name."},
    {Key, {"member_handle"}, "Channel-local handle that identifies a member within the current chat channel."},
    {Key, {"channel_index"}, "Client session slot assigned to an open chat channel."},
    {Key, {"conference_id"}, "Server identifier for the conference backing this chat channel."},
    {Key, {"member_status"}, "Presence and identity information reported for this channel member."},
    {Key, {"channel_config"}, "Optional server-provided configuration associated with this chat channel."},
    {Key, {"content_handle"}, "Opaque content-addressed handle for retrieving the associated cached data."},
    {Key, {"service_present"}, "Indicates whether an explicit service slot follows in the routing header."},
    {Key, {"publication_time"}, "Server publication timestamp associated with this cached item."},
    {Key, {"local_presence_id"}, "Presence identifier assigned within the current session."},
    {Key, {"master_presence_id"}, "Canonical presence identifier used across related sessions."},

    {HasChildren, {}, structured},
    {TypeHas, {"struct"}, structured},
    {TypeIs, {"object"}, structured},
    {TypeHas, {"array"}, "Ordered collection of values described by the nested schema entries."},
    {TypeHas, {"optional"}, "Optional schema value whose presence is controlled by an encoded marker."},
    {TypeHas, {"choice", "variant"}, "Tagged schema value whose selector determines which alternative is encoded."},
    {TypeHas, {"bool"}, "Boolean value encoded by this schema property."},
    {TypeHas, {"uint", "integer"}, numeric},
    {TypeIs, {"number"}, numeric},
    {TypeHas, {"string", "fourcc"}, "Textual value decoded using the representation declared by the schema."},
    {TypeHas, {"blob", "bytes"}, "Opaque byte sequence carried by this schema property."},
};

// An empty part is found in every text, which is how a `Key` row without `path_has` passes its
// second condition.
bool contains(std::string_view text, std::string_view part)
{
    return text.find(part) != text.npos;
}

std::string_view last_step(std::string_view path)
{
    // Without a dot, `rfind` returns `npos`, and adding 1 wraps it to 0, so the whole path is the
    // step. A path that ends in a dot gives an empty step.
    return path.substr(path.rfind('.') + 1);
}

// Tells an element such as "members[12]" from a step like "x[a]", whose brackets hold something
// other than digits. Empty brackets count as an element too.
bool is_array_item(std::string_view step)
{
    auto const bracket = step.find('[');
    // The first character after the opening bracket that is not a digit must be the final one. In
    // "x[a]" that is the letter at 2, not the bracket at 3. Testing `ends_with` first rules out an
    // empty step, for which `size() - 1` would wrap.
    return step.ends_with(']') && bracket != step.npos &&
           step.find_first_not_of("0123456789", bracket + 1) == step.size() - 1;
}

/// "channel_name" for "payload.m_channelName".
std::string description_key(std::string_view path)
{
    auto step = last_step(path);
    // An element is described as such, not by the name of its array: "members[12]" gives
    // "array_item". This must come before the conversion, which would leave the index in the key.
    if (is_array_item(step))
        return "array_item";
    // A step that is just "m_" leaves an empty key, which equals no word in the table, so that the
    // type decides.
    if (step.starts_with("m_"))
        step.remove_prefix(2);
    std::string key;
    for (char const letter : step) {
        char const lower = strings::ascii_lower(letter);
        // An upper-case letter starts a new word, except at the start of the key or after an
        // underscore. So "channelName" gives "channel_name", and "Toon_Name" gives "toon_name"
        // without a leading or doubled underscore. Capitals in a row are split one by one:
        // "userID" gives "user_i_d".
        if (lower != letter && !key.empty() && !key.ends_with('_'))
            key += '_';
        key += lower;
    }
    return key;
}

// What the rows test of one field, converted once before the scan rather than for each row. `path`
// is only a view, so the characters it refers to must outlive this object.
struct Traits {
    std::string_view path;
    std::string type, key;
    bool has_children;

    bool fits(Description const& row) const
    {
        auto const any = [&row](auto const& holds) {
            return std::ranges::any_of(row.any_of, [&](std::string_view word) { return !word.empty() && holds(word); });
        };
        switch (row.test) {
        case TypeIs: return any([this](auto word) { return type == word; });
        case TypeBegins: return any([this](auto word) { return type.starts_with(word); });
        case TypeEnds: return any([this](auto word) { return type.ends_with(word); });
        case TypeHas: return any([this](auto word) { return contains(type, word); });
        case Path: return any([this](auto word) { return path == word; });
        // The key "kind" fits its first row at "channel_name.kind". At "toon.kind" the path test
        // fails there, and the next row for "kind" takes the field.
        case Key: return any([this](auto word) { return key == word; }) && contains(path, row.path_has);
        case HasChildren: break;
        }
        // Only a `HasChildren` row gets here. It has no words, so the flag alone decides.
        return has_children;
    }
};

} // namespace

std::string_view field_display_label(std::string_view path)
{
    auto const step = last_step(path);
    auto const bracket = step.find_first_of("[]");
    // The first bracket of either sort must be an opening one: "a[1][2]" gives "[1][2]", but
    // "x]y[1]" stays whole because its first bracket closes. `ends_with` is tested first and
    // guarantees that a bracket was found, so `step[bracket]` is within the step.
    return step.ends_with(']') && step[bracket] == '[' ? step.substr(bracket) : step;
}

// The result refers to a string literal, so it stays valid after the field is gone.
std::string_view field_description(inspect::InspectedField const& field, bool has_children)
{
    Traits const traits{field.path, strings::ascii_lower(field.type_label), description_key(field.path), has_children};
    for (auto const& row : descriptions)
        if (traits.fits(row))
            return row.text;
    // For example, a field of type "int32" with no known name and no children gets here, since
    // "int32" contains neither "uint" nor "integer".
    return anything_else;
}

std::string field_explanation(inspect::InspectedField const& field, bool has_children)
{
    auto const description = field_description(field, has_children);
    if (field.exact_range)
        return fmt::format("{} Encoded as {} in {}.", description, field.type_label, range_text(field));
    // Without an exact range, the start and end only bound the place where the value lies, so the
    // sentence must not present them as the field's own bits. `BitRange::of` treats such a field
    // alike and gives it no bits.
    return fmt::format("{} Decoded as {}; its encoded value is contained within bits [{}, {}), but an exact field "
                       "boundary is not available.",
                       description, field.type_label, field.start_bit, field.end_bit);
}

std::string range_text(inspect::InspectedField const& field)
{
    // The end is exclusive: [3, 11) holds the eight bits 3 to 10.
    return fmt::format("{} [{}, {})", field.exact_range ? "bits" : "within", field.start_bit, field.end_bit);
}

} // namespace app::protocol_viewer
