#pragma once
#include "core/bgs/json/records.h"
#include "core/error.h"

#include <nlohmann/json_fwd.hpp>

namespace bgs::json {

/// If a member's name repeats, the last one counts. `nlohmann::ordered_json` would need quadratic time for large
/// objects.
using Json = nlohmann::json;

/// Rejects more than 128 levels of nesting, since copying a value recurses. Errors quote nothing of the text.
CoreResult<Json> parse(std::string_view text);

void wipe_texts(Json&);

/// Reads a response or notification from an object, or from an array of its fields in order. Wipes every text in
/// `value`, even after a failure, since any may be a credential.
template <class Record>
CoreResult<Record> read(Json&& value);

/// Returns the text of the first attribute that has this name and a text: its blob, still in base64, or else its
/// string.
std::optional<std::string_view> find_attribute_value(Json const& attributes, std::string_view name);

} // namespace bgs::json
