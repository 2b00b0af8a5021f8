/*
 * Turns decoded native values into JSON and into display rows. The JSON comes from a record's
 * outline, through two functions that call each other: one wraps variants in their names, the
 * other turns the form of a value into a scalar, array or object. Rows come from a separate
 * recursion over a BSN value, which passes one bit range down to all nested parts. A record that
 * holds a reflected value goes straight to that recursion. Other records become JSON first, and a
 * single row stands for the payload if that fails.
 */
#include "core/inspect/native_values.h"

#include "core/games/sc2/native/records/outline.h"
#include "core/inspect/json_fields.h"
#include "system/strings.h"

#include <nlohmann/json.hpp>

#include <cmath>

namespace inspect {
namespace {

using Json = nlohmann::ordered_json;
using sc2::Outline;

/// Indexed like the variant in `BsnValue`.
constexpr std::string_view value_labels[] = {"void",     "bool",   "integer", "fourcc",    "float32",
                                             "float64",  "bytes",  "string",  "bit array", "array",
                                             "optional", "choice", "struct"};
// Labels are looked up by variant index, so a new alternative without a label would read past the
// end. The check catches a differing count but not a changed order.
static_assert(std::size(value_labels) == std::variant_size_v<decltype(sc2::BsnValue::value)>);

CoreResult<Json> json_of(Outline const&);

CoreResult<Json> literal_json(Outline const& literal)
{
    // JSON can't express infinity or NaN, so those become null.
    if (literal.real)
        return std::isfinite(*literal.real) ? Json(*literal.real) : Json();
    // Strings have the form `Text` and don't come here, so the word "true" in a message stays a
    // string.
    if (literal.text == "true" || literal.text == "false")
        return Json(literal.text == "true");
    // A number above 9223372036854775807 fits only the unsigned type and a negative one only the
    // signed type, so both are tried before giving up.
    if (auto const number = strings::parse_integer<std::uint64_t>(literal.text))
        return Json(*number);
    if (auto const number = strings::parse_integer<std::int64_t>(literal.text))
        return Json(*number);
    return fail(CoreError::Native, "number out of range");
}

CoreResult<Json> content_json(Outline const& outline)
{
    switch (outline.form) {
    case Outline::Form::Literal: return literal_json(outline);
    case Outline::Form::Text: return Json(outline.text);
    case Outline::Form::Optional:
    // Neither form adds a level of its own: the first part stands for the whole, and without parts
    // the value is null.
    case Outline::Form::Tuple: return outline.parts.empty() ? CoreResult<Json>(Json()) : json_of(outline.parts.front());
    case Outline::Form::List:
    case Outline::Form::Record: break;
    }

    bool const is_list = outline.form == Outline::Form::List;
    auto parts = is_list ? Json::array() : Json::object();
    for (auto const& part : outline.parts) {
        // An error in one part ends the whole conversion, so no partial JSON is returned. Record
        // members keep the order of the parts because `Json` is the ordered type.
        auto value = TRY(json_of(part));
        (is_list ? parts.emplace_back() : parts[std::string(part.member)]) = std::move(value);
    }
    return parts;
}

/// Only variants are written with their names. The type of any other value follows from its place.
CoreResult<Json> json_of(Outline const& outline)
{
    if (!outline.is_variant)
        return content_json(outline);
    // Without content the name alone is enough, so the result is `"Name"` rather than `{"Name":
    // null}`.
    if (outline.parts.empty())
        return Json(outline.text);
    auto content = TRY(content_json(outline));
    auto variant = Json::object();
    variant[outline.text] = std::move(content);
    return variant;
}

std::string row_text(sc2::BsnValue const& value)
{
    // The content of an optional gets its own row, so here it's enough to say whether there is
    // one.
    if (auto const* optional = value.get_if<sc2::BsnOptional>())
        return optional->value ? "present" : "none";
    if (auto const* structure = value.get_if<sc2::BsnStruct>())
        return fmt::format("type #{}", structure->type_id);
    return sc2::bsn::value_text(value);
}

} // namespace

CoreResult<Json> to_json(sc2::NativeRecord const& record)
{
    return json_of(sc2::outline_of(record));
}

void push_bsn_value_fields(InspectedFields& rows, std::string const& path, sc2::BsnValue const& value,
                           std::uint64_t start_bit, std::uint64_t end_bit, std::uint64_t depth)
{
    // A row is added before those of its parts, which puts parents above children. The final
    // `false` marks the range as inexact, since nested parts reuse the range of the whole.
    rows.push_back({path, row_text(value), value_labels[value.value.index()], start_bit, end_bit, depth, false});

    // Adds a step to the path and goes one level deeper. Element 0 of `payload` becomes
    // `payload[0]`, a field without a name and with index 3 becomes `payload.field_3`. Choices and
    // optionals pass an empty step, so their content repeats the path of its parent.
    auto const push_part = [&](std::string const& step, sc2::BsnValue const& part) {
        push_bsn_value_fields(rows, path + step, part, start_bit, end_bit, depth + 1);
    };
    if (auto const* elements = value.get_if<sc2::BsnArray>()) {
        for (std::size_t index = 0; auto const& element : *elements)
            push_part(fmt::format("[{}]", index++), element);
    } else if (auto const* structure = value.get_if<sc2::BsnStruct>()) {
        for (auto const& field : structure->fields)
            push_part(field.name ? "." + *field.name : ".field_" + decimal_text(field.index), field.value);
    } else if (auto const* choice = value.get_if<sc2::BsnChoice>()) {
        push_part("", *choice->value);
    } else if (auto const* optional = value.get_if<sc2::BsnOptional>(); optional && optional->value) {
        push_part("", *optional->value);
    }
}

void push_decoded_payload(InspectedFields& rows, sc2::NativeRecord const& record, std::uint64_t start_bit,
                          std::uint64_t end_bit)
{
    if (auto const* reflected = std::get_if<sc2::Reflected>(&record))
        return push_bsn_value_fields(rows, "payload", reflected->value, start_bit, end_bit, 1);

    // Prepared in advance because it serves twice: as the parent handed to `push_json_fields`, and
    // as the only row if the JSON can't be used.
    InspectedField whole{"payload", std::string(sc2::variant_name(record)), "decoded payload", start_bit, end_bit};
    auto const json = to_json(record);
    // `front()` drops the record's name, which `whole` already shows: `{"ChatMessage": {...}}`
    // gives the inner object. Invalid UTF-8 is replaced because `dump` would otherwise throw.
    // `whole` is moved only after both attempts are over.
    if (!json || !push_json_fields(rows, whole, json->front().dump(-1, ' ', false, Json::error_handler_t::replace)))
        rows.push_back(std::move(whole));
}

} // namespace inspect
