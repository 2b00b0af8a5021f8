#include "core/bgs/json/envelope.h"

#include "system/decimal.h"
#include "system/strings.h"

namespace bgs::json {
namespace {

/// Returns a header value as text, since the server may send numbers and booleans as strings.
std::optional<std::string> scalar_text(Json const& header, char const* key)
{
    auto const found = header.find(key);
    if (found == header.end() || found->is_null())
        return std::nullopt;
    return found->is_string() ? found->get<std::string>() : found->dump();
}

template <class Number>
std::optional<Number> number_in(Json const& header, char const* key)
{
    return strings::parse_decimal<Number>(scalar_text(header, key).value_or(""));
}

} // namespace

CoreResult<Envelope> Envelope::parse(std::string_view text)
{
    auto pair = TRY(json::parse(text));
    if (!pair.is_array() || pair.size() != 2 || !pair[0].is_object() || !pair[1].is_object()) {
        wipe_texts(pair);
        return fail(CoreError::BgsWire, "BGS message is not a header/body pair");
    }
    auto const& header = pair[0];
    Envelope envelope;
    envelope.is_response = strings::equal_ignoring_ascii_case(scalar_text(header, "is_response").value_or(""), "true");
    envelope.token = number_in<std::uint64_t>(header, "token");
    envelope.service_hash = number_in<std::uint32_t>(header, "service_hash");
    envelope.method_id = number_in<std::uint32_t>(header, "method_id");
    if (number_in<std::uint64_t>(header, "status") != 0U)
        envelope.failed_status = scalar_text(header, "status");
    envelope.body = std::move(pair[1]);
    return envelope;
}

} // namespace bgs::json
