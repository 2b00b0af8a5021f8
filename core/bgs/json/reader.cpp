/*
 * Turns JSON text into typed records under fixed limits. `parse` checks nesting and the number of
 * values before it builds a tree, and `read` converts that tree and then wipes its texts. The
 * conversion is driven by tables: a `Layout` lists a record's fields in order, each `Field` can
 * read its own member, and `read_value` calls itself again for records inside records. The first
 * error ends the conversion. `find_attribute_value` works on the tree directly, without a record.
 */
#include "core/bgs/json/reader.h"

#include "system/crypto.h"
#include "system/decimal.h"
#include "system/json_depth.h"
#include "system/strings.h"

#include <nlohmann/json.hpp>

#include <algorithm>

namespace bgs::json {
namespace {

tl::unexpected<CoreError> refuse(std::string_view text)
{
    return fail(CoreError::json(text));
}

// Names the JSON type and not the value, so the error cannot reveal a text: "invalid type: number,
// expected a string".
tl::unexpected<CoreError> wrong_type(Json const& value, std::string_view expectation)
{
    return refuse(fmt::format("invalid type: {}, expected {}", value.type_name(), expectation));
}

// The value must be a string, since `get_ref` throws for other types. The reference avoids a copy
// and lasts as long as the value.
std::string const& text_of(Json const& string)
{
    return string.get_ref<std::string const&>();
}

// The library stores parsed integers as unsigned if they are not negative and as signed otherwise,
// so each kind needs its own range check. For a 32-bit `Number`, 4294967295 fits, while 4294967296
// and -1 do not. A number stored as floating point, such as 1.0, is refused too.
template <std::unsigned_integral Number>
std::optional<Number> whole_number(Json const& value)
{
    bool const fits = value.is_number_unsigned()
                          ? std::in_range<Number>(value.get<std::uint64_t>())
                          : value.is_number_integer() && std::in_range<Number>(value.get<std::int64_t>());
    return fits ? std::optional(value.get<Number>()) : std::nullopt;
}

/// Reads a value that is not null. Records are read by their `layout`.
template <class T>
CoreResult<T> read_value(Json const&);

template <>
CoreResult<std::string> read_value(Json const& value)
{
    if (!value.is_string())
        return wrong_type(value, "a string");
    return text_of(value);
}

template <>
CoreResult<std::uint32_t> read_value(Json const& value)
{
    if (auto const number = whole_number<std::uint32_t>(value))
        return *number;
    // A number that does not fit is quoted, as in "invalid value: -1, expected u32". Anything
    // else, even "7" as a string, is a wrong type.
    return value.is_number() ? refuse(fmt::format("invalid value: {}, expected u32", value.dump()))
                             : wrong_type(value, "u32");
}

/// The server often writes 64-bit numbers as strings.
template <>
CoreResult<std::uint64_t> read_value(Json const& value)
{
    if (value.is_number()) {
        if (auto const number = whole_number<std::uint64_t>(value))
            return *number;
        return refuse("uint64 is outside range");
    }
    if (!value.is_string())
        return refuse("uint64 has an invalid JSON type");
    if (auto const number = strings::parse_decimal<std::uint64_t>(text_of(value)))
        return *number;
    return refuse("uint64 string is invalid");
}

template <>
CoreResult<bool> read_value(Json const& value)
{
    if (value.is_boolean())
        return value.get<bool>();
    // Text is accepted in any letter case: "False" fails against "true", then matches "false" and
    // returns false. A number such as 1 matches neither and is refused.
    for (bool const truth : {true, false})
        if (value.is_string() && strings::equal_ignoring_ascii_case(text_of(value), truth ? "true" : "false"))
            return truth;
    return refuse("bool has an invalid JSON value");
}

template <>
CoreResult<SecretBytes> read_value(Json const& value)
{
    if (!value.is_string())
        return wrong_type(value, "a string");
    auto bytes = crypto::base64_decode(text_of(value));
    if (!bytes)
        return refuse("bytes field is not valid base64");
    // An empty field is an error here, unlike null, which `read_member` leaves unset.
    auto secret = SecretBytes::from(*std::move(bytes));
    if (!secret)
        return refuse("bytes field is empty");
    return *std::move(secret);
}

// Null has the same effect as an absent key: the member stays unset and no error arises.
template <class T>
CoreResult<> read_member(std::optional<T>& member, Json const& value)
{
    if (!value.is_null())
        member = TRY(read_value<T>(value));
    return {};
}

// A list is stricter than an optional member: null is refused, both for the list and for an
// element. Elements keep the order of the JSON.
template <class T>
CoreResult<> read_member(std::vector<T>& member, Json const& value)
{
    if (!value.is_array())
        return wrong_type(value, "a sequence");
    for (auto const& element : value)
        member.push_back(TRY(read_value<T>(element)));
    return {};
}

/// Whether a record that comes as an array may end before this field.
enum Positional { Needed, MayEnd };

template <class Record>
struct Field {
    // The lambda captures the pointer to the member, and the member's type selects the overload of
    // `read_member`. `Member` then disappears behind `std::function`, which lets fields of
    // different types share one vector.
    template <class Member>
    Field(std::string_view key, Member Record::*member, Positional positional = Needed)
        : key(key), positional(positional),
          read([member](Record& record, Json const& value) { return read_member(record.*member, value); })
    {}

    std::string_view key;
    Positional positional;
    std::function<CoreResult<>(Record&, Json const&)> read;
};

// The order of `fields` matters, because a record sent as an array is matched by position. `name`
// appears only in errors.
template <class Record>
struct Layout {
    std::string_view name;
    std::vector<Field<Record>> fields;
};

template <class Record>
Layout<Record> layout();

template <>
Layout<ConnectResponse> layout()
{
    using R = ConnectResponse;
    return {"ConnectResponse", {{"ciid", &R::ciid}, {"connected_region", &R::connected_region}}};
}

template <>
Layout<GenerateAuthTokenResponse> layout()
{
    return {"GenerateAuthTokenResponse", {{"auth_token", &GenerateAuthTokenResponse::auth_token}}};
}

template <>
Layout<GameAccountHandle> layout()
{
    using R = GameAccountHandle;
    return {"GameAccountHandle", {{"id", &R::id, MayEnd}, {"region", &R::region}, {"title_id", &R::title_id}}};
}

// An array may stop only where each remaining field is `MayEnd`. Here that permits four or five
// elements: with three, `session_key` is still `Needed` and the length is refused. The marks on
// the first two fields do not make shorter arrays valid.
template <>
Layout<LogonRecord> layout()
{
    using R = LogonRecord;
    return {"LogonRecord",
            {{"account_id", &R::account_id, MayEnd},
             {"game_account", &R::game_account, MayEnd},
             {"battle_tag", &R::battle_tag},
             {"session_key", &R::session_key},
             {"employee_only_mode", &R::employee_only_mode, MayEnd}}};
}

template <>
Layout<LogonCompleteNotification> layout()
{
    using R = LogonCompleteNotification;
    return {"LogonCompleteNotification", {{"error_code", &R::error_code}, {"record", &R::record}}};
}

template <>
Layout<LogonQueueState> layout()
{
    return {"LogonQueueState", {{"position", &LogonQueueState::position}}};
}

template <>
Layout<LogonQueueUpdateNotification> layout()
{
    return {"LogonQueueUpdateNotification", {{"state", &LogonQueueUpdateNotification::state}}};
}

template <>
Layout<ExternalChallengeNotification> layout()
{
    using R = ExternalChallengeNotification;
    return {"ExternalChallengeNotification", {{"payload_type", &R::payload_type}, {"payload", &R::payload}}};
}

template <>
Layout<Variant> layout()
{
    return {"Variant", {{"string_value", &Variant::string_value}, {"blob_value", &Variant::blob_value}}};
}

template <>
Layout<Attribute> layout()
{
    return {"Attribute", {{"name", &Attribute::name}, {"value", &Attribute::value}}};
}

// With its single field marked `MayEnd`, an empty array is valid and gives an empty `result`.
template <>
Layout<ProcessTaskResponse> layout()
{
    return {"ProcessTaskResponse", {{"result", &ProcessTaskResponse::result, MayEnd}}};
}

// Unknown keys are skipped and missing ones leave their members unset, so callers must test for
// what they need.
template <class Record>
CoreResult<Record> read_by_key(Layout<Record> const& layout, Json const& object)
{
    Record record;
    for (auto const& [key, value] : object.items())
        for (auto const& field : layout.fields)
            if (field.key == key)
                TRY(field.read(record, value));
    return record;
}

template <class Record>
CoreResult<Record> read_by_position(Layout<Record> const& layout, Json const& array)
{
    auto const count = layout.fields.size();
    auto const wrong_length = [&] {
        return refuse(fmt::format("invalid length {}, expected struct {} with {} element{}", array.size(), layout.name,
                                  count, count == 1 ? "" : "s"));
    };
    Record record;
    // Walks the layout rather than the array, so that fields beyond the end of a short array are
    // examined too.
    for (std::size_t i = 0; i < count; ++i) {
        if (i < array.size())
            TRY(layout.fields[i].read(record, array[i]));
        else if (layout.fields[i].positional == Needed)
            return wrong_length();
    }
    // Surplus elements are noticed only after the known ones were read, so a bad element is
    // reported before a bad length. Three good elements for a layout of two give "invalid length
    // 3".
    if (array.size() > count)
        return wrong_length();
    return record;
}

// Handles the types without a specialization above, which must be records. Such a type needs its
// own `layout`, as the general one has no definition.
template <class Record>
CoreResult<Record> read_value(Json const& value)
{
    auto const fields = layout<Record>();
    if (value.is_object())
        return read_by_key(fields, value);
    if (value.is_array())
        return read_by_position(fields, value);
    return wrong_type(value, fmt::format("struct {}", fields.name));
}

/// Limits the memory for a document: a value of 2 bytes in the text can take 100 once parsed.
constexpr std::ptrdiff_t most_values = 250'000;

// Bounds the count without parsing: apart from the root, a value follows a comma or is the first
// in a bracket. `[1,2,{"a":3}]` scores 4 and holds 5 values. Commas and brackets inside strings
// count too, so the estimate can be too high but not too low.
bool has_too_many_values(std::string_view text)
{
    return std::ranges::count_if(text, [](char letter) { return letter == ',' || letter == '[' || letter == '{'; }) >
           most_values;
}

// Accepts and returns null, so lookups can be chained without checks between them. `contains` is
// false for anything but an object, which keeps `at` from throwing.
Json const* member_of(Json const* object, char const* key)
{
    return object && object->contains(key) ? &object->at(key) : nullptr;
}

} // namespace

CoreResult<Json> parse(std::string_view text)
{
    // Both limits are checked on the raw text, because once the tree exists its memory is already
    // spent.
    if (is_nested_too_deeply(text))
        return refuse("recursion limit exceeded");
    if (has_too_many_values(text))
        return refuse("the message has too many values");
    // With exceptions off, a syntax error yields a discarded value, which must be tested before
    // use.
    auto value = Json::parse(text, nullptr, /*allow_exceptions=*/false);
    if (value.is_discarded())
        return refuse("the message is not valid JSON");
    return value;
}

void wipe_texts(Json& root)
{
    // Keeps its own stack instead of recursing. The pointers stay valid because wiping a string
    // does not move any element of the tree.
    for (std::vector<Json*> open{&root}; !open.empty();) {
        auto& value = *open.back();
        open.pop_back();
        if (value.is_string())
            wipe(value.get_ref<std::string&>());
        else if (value.is_structured())
            for (auto& inner : value)
                open.push_back(&inner);
    }
}

template <class Record>
CoreResult<Record> read(Json&& value)
{
    // The result is kept without `TRY`, since an early return on failure would skip the wipe. The
    // record holds its own copies and is not affected by it.
    auto record = read_value<Record>(value);
    wipe_texts(value);
    return record;
}

// The body of `read` is visible only in this source file, so each message type needs an
// instantiation here. A new type needs a `layout` as well.
template CoreResult<ConnectResponse> read(Json&&);
template CoreResult<GenerateAuthTokenResponse> read(Json&&);
template CoreResult<LogonCompleteNotification> read(Json&&);
template CoreResult<LogonQueueUpdateNotification> read(Json&&);
template CoreResult<ExternalChallengeNotification> read(Json&&);
template CoreResult<ProcessTaskResponse> read(Json&&);

// The view points into `attributes` and is usable only until that tree is changed, wiped or
// destroyed.
std::optional<std::string_view> find_attribute_value(Json const& attributes, std::string_view name)
{
    if (!attributes.is_array())
        return std::nullopt;
    for (auto const& attribute : attributes) {
        auto const* const its_name = member_of(&attribute, "name");
        if (!its_name || !its_name->is_string() || text_of(*its_name) != name)
            continue;
        auto const* const value = member_of(&attribute, "value");
        auto const* const blob = member_of(value, "blob_value");
        // A "blob_value" key wins even if it holds null or a number. Its "string_value" is then
        // not tried, and the search moves on to the next attribute.
        auto const* const text = blob ? blob : member_of(value, "string_value");
        if (text && text->is_string())
            return text_of(*text);
    }
    return std::nullopt;
}

} // namespace bgs::json
