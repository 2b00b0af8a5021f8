#pragma once

#include <string_view>

/// To read, copy or write a JSON value takes stack for each of its levels, so no document may have more of them.
inline constexpr int most_json_levels = 128;

/// Whether it has. Of a text that is no JSON it may say either.
bool is_nested_too_deeply(std::string_view json);
