#pragma once
#include <cstddef>
#include <optional>
#include <string>
#include <string_view>

/// The limit for any text that a user has written, in bytes.
constexpr std::size_t longest_text = 4096;

/// Makes text from other users fit to show: valid UTF-8 on one line, without control characters and at most
/// `longest_text` long. Identifiers that go back to the service must stay as received.
std::string safe_text(std::string_view);
/// Absent if the safe text is empty.
std::optional<std::string> safe_optional_text(std::optional<std::string> const&);
