#pragma once
#include <cstddef>
#include <string_view>

namespace classic {

/// In bytes, of any text in either direction.
constexpr std::size_t longest_text = 4096;

/// Whether the service takes this text: UTF-8 that is not blank, not too long, and free of control characters.
bool is_sendable(std::string_view);

} // namespace classic
