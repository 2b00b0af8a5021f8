#pragma once
#include <cstddef>
#include <optional>
#include <string>
#include <string_view>

/// In bytes, of any text that a person has written.
constexpr std::size_t longest_text = 4096;

/// What somebody has written, as it may be shown: valid UTF-8 on one line, without control characters, and not too
/// long. What tells people apart for the service stays as it came.
std::string safe_text(std::string_view);
/// Absent when nothing is left of it.
std::optional<std::string> safe_optional_text(std::optional<std::string> const&);
