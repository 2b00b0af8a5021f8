#pragma once
#include "core/bgs/json/records.h"
#include "core/error.h"

#include <nlohmann/json_fwd.hpp>

namespace bgs::json {

/// Of members with one name the last counts. The library's ordered kind would search and copy all members of an object
/// for the next one, so a small document could take minutes.
using Json = nlohmann::json;

/// Refuses more than 128 levels, since copying a value takes stack for each. An error quotes nothing of the text.
CoreResult<Json> parse(std::string_view text);

void wipe_texts(Json&);

/// Reads one of the responses and notifications, from an object or from an array of its fields in order.
/// Whatever comes of it, every text in `value` is wiped, since any may be a credential.
template <class Record>
CoreResult<Record> read(Json&& value);

/// The blob, still in base64, or else the string of the first attribute that has this name and such a text.
std::optional<std::string_view> find_attribute_value(Json const& attributes, std::string_view name);

} // namespace bgs::json
