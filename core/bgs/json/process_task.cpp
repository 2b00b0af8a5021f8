/*
 * Obtains a classic handoff over a logged-on JSON-RPC connection: an address and a ticket for the
 * game's classic service. `request_classic_handoff` packs a protobuf request into base64 and sends
 * it as one of three text attributes. The game's dialect selects which of two readers takes the
 * reply, and both give the same thing, the protobuf answer as a `SecretBuffer`. `read_handoff`
 * then extracts the address and the ticket from that answer and passes them through
 * `check_classic_handoff`.
 */
#include "core/bgs/json/process_task.h"

#include "core/bgs/json/envelope.h"
#include "core/secret.h"
#include "core/wire/protobuf.h"
#include "system/crypto.h"
#include "system/strings.h"
#include "system/unicode.h"

#include <algorithm>

namespace bgs::json {
namespace {

constexpr std::uint32_t address_field = 1;
constexpr std::uint32_t ticket_field = 2;

// The field numbers start at 2 and are part of the wire format, so they must not be renumbered.
// Fields 7 and 8 carry nothing from the arguments.
Bytes connect_request(classic::ClassicGame const& game, std::uint64_t account_id, std::uint64_t game_account_id)
{
    Bytes request;
    proto::put_varint(request, 2, game.title_id);
    proto::put_bytes(request, 3, as_bytes(game.client_version));
    proto::put_varint(request, 4, classic::platform_code);
    proto::put_varint(request, 5, account_id);
    proto::put_varint(request, 6, game_account_id);
    proto::put_varint(request, 7, 0);
    proto::put_bytes(request, 8, {});
    return request;
}

// Sets only `string_value`. `blob_value` stays unset, so the writer leaves that key out.
Attribute text_attribute(std::string name, std::string_view text)
{
    return {std::move(name), Variant{std::string(text)}};
}

tl::unexpected<CoreError> missing_attribute(std::string_view name)
{
    return fail(CoreError::BgsWire, "ProcessTask has no {} attribute", name);
}

tl::unexpected<CoreError> unexpected_type()
{
    return fail(CoreError::BgsWire, "ProcessTask returned an unexpected response type");
}

tl::unexpected<CoreError> not_bytes()
{
    return fail(CoreError::BgsWire, "ProcessTask protobuf result is not bytes");
}

// The returned pointer refers into `attributes`, so the vector must outlive it.
CoreResult<Variant const*> find_task_attribute(std::vector<Attribute> const& attributes, std::string const& name)
{
    auto const found = std::ranges::find(attributes, name, &Attribute::name);
    if (found == attributes.end())
        return missing_attribute(name);
    // A repeated name is refused rather than resolved to one of its values, since the two could
    // disagree.
    if (std::ranges::count(attributes, name, &Attribute::name) > 1)
        return fail(CoreError::BgsWire, "ProcessTask has multiple {} attributes", name);
    // An attribute whose value was absent or null in the JSON arrives here unset, and this check
    // is what allows the dereference below.
    if (!found->value)
        return fail(CoreError::BgsWire, "ProcessTask {} has no value", name);
    return &*found->value;
}

/// Requires each attribute exactly once, with a value of the right type.
CoreResult<SecretBuffer> read_bgs_answer(Json&& body)
{
    auto const response = TRY(read<ProcessTaskResponse>(std::move(body)));
    // An unset `string_value` compares unequal to any text, so a type sent only as a blob also
    // ends here.
    if (TRY(find_task_attribute(response.result, "client_response"))->string_value != connect_response_type)
        return unexpected_type();
    auto const* const answer = TRY(find_task_attribute(response.result, "protobuf"));
    if (!answer->blob_value)
        return not_bytes();
    // `response` owns the blob and is destroyed on return, so the bytes must be copied out.
    return secret_copy(answer->blob_value->view());
}

/// Takes the first attribute of each name, whether its text is in `string_value` or in `blob_value`.
CoreResult<SecretBuffer> read_aurora_answer(Json&& body)
{
    // If the body is an object without "result", this lookup inserts null. `find_attribute_value`
    // finds nothing in that, and the error reports a missing client_response.
    auto const& result = body["result"];
    auto const type = find_attribute_value(result, "client_response");
    if (!type)
        return missing_attribute("client_response");
    if (*type != connect_response_type)
        return unexpected_type();
    auto const text = find_attribute_value(result, "protobuf");
    if (!text)
        return missing_attribute("protobuf");
    // The text is still base64 whichever member it came from, whereas the other reader receives a
    // blob that `read` has already decoded.
    auto answer = crypto::base64_decode(*text);
    if (!answer)
        return not_bytes();
    return *std::move(answer);
}

/// Returns the number, type and size of each field: "1:bytes(34), 2:varint". Omits the values, which may be secret.
std::string shape_of(ByteView message)
{
    std::vector<std::string> fields;
    proto::FieldReader reader(message);
    // `value_or` turns a read error into the end of the loop. For a malformed message the result
    // therefore lists just the fields before the fault.
    while (auto const field = reader.next_field().value_or(std::nullopt)) {
        if (field->type == proto::WireType::Bytes)
            fields.push_back(fmt::format("{}:bytes({})", field->number, field->bytes.size()));
        else
            fields.push_back(
                fmt::format("{}:{}", field->number, field->type == proto::WireType::Varint ? "varint" : "fixed"));
    }
    return strings::join(fields, ", ");
}

CoreResult<classic::ClassicHandoff> read_handoff(classic::ClassicGame const& game, ByteView answer,
                                                 std::string_view service_domain)
{
    auto const address = proto::find_bytes_field(answer, address_field);
    // A protobuf bytes field can hold any bytes, so the encoding is checked before the address is
    // treated as text.
    if (!address || !unicode::is_valid(as_text(*address)))
        return fail(CoreError::BgsWire, "ProcessTask returned no endpoint URL");
    auto const ticket_bytes = proto::find_bytes_field(answer, ticket_field);
    if (!ticket_bytes)
        return fail(CoreError::BgsWire, "ProcessTask returned no ticket");
    auto ticket = TRY(make_secret(*ticket_bytes));
    auto handoff = TRY(classic::check_classic_handoff(game, as_text(*address), std::move(ticket), service_domain));
    // The shape is added last, from the whole answer, so it also lists fields that are not read
    // here.
    handoff.shape = shape_of(answer);
    return handoff;
}

} // namespace

CoreResult<classic::ClassicHandoff> request_classic_handoff(JsonRpcConnection& connection, std::uint64_t account_id,
                                                            std::uint64_t game_account_id,
                                                            std::string_view service_domain)
{
    // Fails before anything is sent.
    if (!connection.logged_on)
        return fail(CoreError::BgsWire, "ProcessTask requires a completed logon");
    auto const& game = connection.game();
    Attribute const task[] = {
        text_attribute("client_request", connect_request_type),
        text_attribute("protobuf", crypto::base64_encode(connect_request(game, account_id, game_account_id))),
        text_attribute("server_instance", "Release"),
    };
    auto response = TRY(connection.call(method::process_task,
                                        [&](Writer& body) { write_attribute_list_field(body, "attribute", task); }));
    // Both readers share one signature, so the choice is a plain function pointer. They differ in
    // strictness: one refuses duplicate attributes, the other takes the first usable one.
    auto const read_answer = game.dialect == classic::Dialect::Aurora ? read_aurora_answer : read_bgs_answer;
    auto const answer = TRY(read_answer(std::move(response.body)));
    return read_handoff(game, answer, service_domain);
}

} // namespace bgs::json
