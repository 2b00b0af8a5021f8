/*
 * Builds request JSON by appending tokens to one buffer, with functions for the header, the logon
 * options and attribute lists on top. Commas depend on the last byte written, so the parts must be
 * written in document order.
 */
#include "core/bgs/json/writer.h"

#include "system/crypto.h"

#include <nlohmann/json.hpp>

namespace bgs::json {
namespace {

void write_variant(Writer& out, Variant const& variant)
{
    out.open_object();
    if (variant.string_value)
        out.key("string_value").text(*variant.string_value);
    if (variant.blob_value)
        out.key("blob_value").base64(*variant.blob_value);
    out.close_object();
}

} // namespace

// The library does the quoting and escaping. Its `replace` handler puts U+FFFD in place of invalid
// UTF-8, where the default would throw.
Writer& Writer::text(std::string_view value)
{
    return token(nlohmann::json(value).dump(-1, ' ', false, nlohmann::json::error_handler_t::replace));
}

// Base64 needs no escaping, so the secret bypasses the library's ordinary strings. Only the
// opening quote goes through `token`, or a comma could land inside the text.
Writer& Writer::base64(SecretBytes const& secret)
{
    return token("\"").raw(as_text(crypto::base64_encode_secret(secret.view()))).raw("\"");
}

Writer& Writer::token(std::string_view text)
{
    // After `{"a":1` the last byte is `1`, so the next key gets a comma; after `[`, `{` or `:`
    // none is due.
    constexpr std::string_view before_a_first_value = "[{:";
    if (!document_.empty() && before_a_first_value.find(document().back()) == std::string_view::npos)
        raw(",");
    return raw(text);
}

Writer& Writer::raw(std::string_view text)
{
    append(document_, as_bytes(text));
    return *this;
}

void write_rpc_header_json(Writer& out, RpcHeader const& header)
{
    out.open_object();
    out.key("method_id").number(header.method.method_id);
    out.key("service_hash").number(header.method.service_hash);
    out.key("service_id").number(header.service_id);
    out.key("token").number(header.token);
    out.close_object();
}

void write_logon_options_field(Writer& out, std::optional<LogonOptions> const& options)
{
    out.key("logon_options");
    if (!options) {
        out.null();
        return;
    }
    out.open_object();
    if (options->auth_token)
        out.key("auth_token").base64(*options->auth_token);
    out.close_object();
}

void write_attribute_list_field(Writer& out, std::string_view key, std::span<Attribute const> attributes)
{
    out.key(key).open_array();
    for (auto const& attribute : attributes) {
        out.open_object();
        if (attribute.name)
            out.key("name").text(*attribute.name);
        if (attribute.value)
            write_variant(out.key("value"), *attribute.value);
        out.close_object();
    }
    out.close_array();
}

} // namespace bgs::json
