#pragma once

#include <fmt/core.h>

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

/// The protocols' diagnostic lines. Any thread may write them.
namespace trace {

/// Whether `OMBRIVANTEL_TRACE` was present when this was first asked.
bool trace_enabled();

/// To standard error under `OMBRIVANTEL_TRACE` or `OMBRIVANTEL_PARTY_TRACE`, and to `OMBRIVANTEL_TRACE_FILE`.
void line(std::string_view message);

template <class... Arguments>
void line_fmt(fmt::format_string<Arguments...> pattern, Arguments&&... arguments)
{
    line(fmt::format(pattern, std::forward<Arguments>(arguments)...));
}

/// "Some(3)" or "None".
std::string optional_text(std::optional<std::uint32_t>);
/// The same, with the text in quotes.
std::string optional_text(std::optional<std::string> const&);

} // namespace trace
