#pragma once

#include <fmt/core.h>

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

/// Diagnostic lines of the protocols. Thread-safe.
namespace trace {

/// Whether `OMBRIVANTEL_TRACE` was set at the first call.
bool trace_enabled();

/// Writes to standard error if `OMBRIVANTEL_TRACE` or `OMBRIVANTEL_PARTY_TRACE` is set, and to the file that
/// `OMBRIVANTEL_TRACE_FILE` names.
void line(std::string_view message);

template <class... Arguments>
void line_fmt(fmt::format_string<Arguments...> pattern, Arguments&&... arguments)
{
    line(fmt::format(pattern, std::forward<Arguments>(arguments)...));
}

/// "Some(3)" or "None".
std::string optional_text(std::optional<std::uint32_t>);
/// `Some("text")` or `None`.
std::string optional_text(std::optional<std::string> const&);

} // namespace trace
