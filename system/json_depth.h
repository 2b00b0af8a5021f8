#pragma once

#include <string_view>

/// The deepest allowed nesting of a JSON document. Reading, copying and writing recurse once per level.
inline constexpr int most_json_levels = 128;

/// Whether the document has more than `most_json_levels`. The result is arbitrary for a text that isn't JSON.
bool is_nested_too_deeply(std::string_view json);
