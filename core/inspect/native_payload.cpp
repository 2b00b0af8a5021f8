#include "core/inspect/native_payload.h"

namespace inspect {

void push_traces(InspectedFields& rows, FieldTraces traces)
{
    constexpr std::string_view root = "value";
    for (auto& trace : traces) {
        if (trace.path.starts_with(root))
            trace.path.replace(0, root.size(), "payload");
        rows.push_back({std::move(trace.path), std::move(trace.value), trace.type_label, trace.start_bit, trace.end_bit,
                        trace.depth});
    }
}

TypeNameParts split_type_name(std::string_view name)
{
    constexpr std::string_view separator = "::";
    auto const last_part = [&](std::string_view text) {
        auto const found = text.rfind(separator);
        return found == text.npos ? text : text.substr(found + separator.size());
    };
    auto const end_of_scope = name.rfind(separator);
    return {end_of_scope == name.npos ? "Native" : last_part(name.substr(0, end_of_scope)), last_part(name)};
}

} // namespace inspect
