#include "core/trace.h"

#include "system/strings.h"
#include "system/trace.h"

namespace trace {

bool trace_enabled()
{
    static bool const enabled = Environment::of_process().has("OMBRIVANTEL_TRACE");
    return enabled;
}

void line(std::string_view message)
{
    auto const environment = Environment::of_process();
    bool const to_console = trace_enabled() || environment.has("OMBRIVANTEL_PARTY_TRACE");
    write_trace(environment, to_console ? TraceConsole::On : TraceConsole::Off, message);
}

std::string optional_text(std::optional<std::uint32_t> number)
{
    return number ? fmt::format("Some({})", *number) : "None";
}

std::string optional_text(std::optional<std::string> const& text)
{
    return text ? fmt::format("Some({})", strings::quoted(*text)) : "None";
}

} // namespace trace
