#pragma once
#include "core/bgs/json/records.h"
#include "core/bgs/methods.h"

#include <span>
#include <string_view>

namespace bgs::json {

/// Writes compact JSON into memory that is wiped when freed, so that no copy of a credential outlives the document.
/// Inserts the commas itself; the caller closes each bracket.
class Writer {
public:
    Writer& open_array() { return token("["); }
    Writer& close_array() { return raw("]"); }
    Writer& open_object() { return token("{"); }
    Writer& close_object() { return raw("}"); }

    Writer& key(std::string_view name) { return text(name).raw(":"); }
    Writer& text(std::string_view);
    Writer& number(std::uint64_t value) { return token(std::to_string(value)); }
    Writer& boolean(bool truth) { return token(truth ? "true" : "false"); }
    Writer& null() { return token("null"); }
    Writer& base64(SecretBytes const&);

    std::string_view document() const { return as_text(document_); }

private:
    Writer& token(std::string_view);
    Writer& raw(std::string_view);

    SecretBuffer document_;
};

/// A request is an array of this header and a body.
struct RpcHeader {
    std::uint64_t token = 0;
    Method method;
    std::uint32_t service_id = 0;
};

void write_rpc_header_json(Writer&, RpcHeader const&);
void write_logon_options_field(Writer&, std::optional<LogonOptions> const&);
void write_attribute_list_field(Writer&, std::string_view key, std::span<Attribute const>);

} // namespace bgs::json
