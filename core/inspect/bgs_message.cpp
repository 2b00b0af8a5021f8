#include "core/inspect/bgs_message.h"

#include "core/inspect/protobuf_fields.h"

#include <fmt/core.h>

#include <algorithm>

namespace inspect {
namespace {

struct MethodName {
    std::uint32_t id;
    std::string_view name;
};

constexpr MethodName connection_methods[] = {
    {1, "Connect"},           {2, "Bind"}, {3, "Echo"}, {4, "ForceDisconnect"}, {5, "KeepAlive"}, {6, "Encrypt"},
    {7, "RequestDisconnect"},
};

constexpr MethodName authentication_methods[] = {
    {1, "Logon"},
    {2, "ModuleNotify"},
    {3, "ModuleMessage"},
    {4, "SelectGameAccountDeprecated"},
    {5, "GenerateSsoToken"},
    {6, "SelectGameAccount"},
    {7, "VerifyWebCredentials"},
    {8, "GenerateWebCredentials"},
};

constexpr MethodName authentication_client_methods[] = {
    {1, "OnModuleLoad"},     {2, "OnModuleMessage"},        {4, "OnServerStateChange"},   {5, "OnLogonComplete"},
    {6, "OnMemModuleLoad"},  {10, "OnLogonUpdate"},         {11, "OnVersionInfoUpdated"}, {12, "OnLogonQueueUpdate"},
    {13, "OnLogonQueueEnd"}, {14, "OnGameAccountSelected"},
};

constexpr MethodName challenge_methods[] = {{3, "OnExternalChallenge"}, {4, "OnExternalChallengeResult"}};

constexpr MethodName game_utilities_methods[] = {
    {1, "ProcessClientRequest"}, {2, "PresenceChannelCreated"}, {6, "ProcessServerRequest"},
    {7, "OnGameAccountOnline"},  {8, "OnGameAccountOffline"},   {10, "GetAllValuesForAttribute"},
    {11, "RegisterUtilities"},   {12, "UnregisterUtilities"},
};

struct Service {
    consteval Service(std::string_view short_name, std::string_view full_name, std::span<MethodName const> methods = {})
        : hash(bgs::hash_of_service(full_name)), short_name(short_name), full_name(full_name), methods(methods)
    {}

    std::uint32_t hash;
    std::string_view short_name;
    std::string_view full_name;
    std::span<MethodName const> methods;
};

constexpr Service services[] = {
    {"Connection", "bnet.protocol.connection.ConnectionService", connection_methods},
    {"Authentication", "bnet.protocol.authentication.AuthenticationServer", authentication_methods},
    {"Authentication Client", "bnet.protocol.authentication.AuthenticationClient", authentication_client_methods},
    {"Challenge", "bnet.protocol.challenge.ChallengeNotify", challenge_methods},
    {"Game Utilities", "bnet.protocol.game_utilities.GameUtilities", game_utilities_methods},
    {"Account", "bnet.protocol.account.AccountService"},
    {"Session", "bnet.protocol.session.SessionService"},
    {"Presence", "bnet.protocol.presence.PresenceService"},
    {"Channel", "bnet.protocol.channel.ChannelService"},
};

/// Indexed by field number.
constexpr std::string_view header_field_names[] = {
    "",
    "service_id",
    "method_id",
    "token",
    "object_id",
    "size",
    "status",
    "error",
    "timeout",
    "is_response",
    "forward_targets",
    "service_hash",
    "",
    "client_id",
    "fanout_target",
    "client_id_fanout_target",
    "client_record",
};

constexpr std::size_t length_size = 2;

Service const* service_of(std::optional<RpcIdentity> identity)
{
    if (!identity)
        return nullptr;
    auto const found = std::ranges::find(services, identity->service_hash, &Service::hash);
    return found == std::end(services) ? nullptr : found;
}

std::string method_name(std::optional<RpcIdentity> identity, Service const* service)
{
    if (!identity)
        return "Message";
    if (service) {
        auto const found = std::ranges::find(service->methods, identity->method_id, &MethodName::id);
        if (found != service->methods.end())
            return std::string(found->name);
    }
    return fmt::format("Method {}", identity->method_id);
}

InspectedRecord named_record(BgsCapture const& capture)
{
    auto const* const service = service_of(capture.rpc_identity);
    InspectedRecord record{
        .service = fmt::format("BGS · {}", service ? service->short_name : "Unknown"),
        .summary = "Malformed message",
        .message_name = "BGS malformed WebSocket message",
        .size = capture.bytes.size(),
        .direction = capture.direction,
    };
    if (!capture.header)
        return record;

    auto const& header = *capture.header;
    auto const method = method_name(capture.rpc_identity, service);
    record.summary = is_response(header) ? method + " response" : method;
    record.message_name =
        service ? fmt::format("{}::{}", service->full_name, method) : fmt::format("BGS RPC token {}", header.token);
    if (capture.rpc_identity && std::in_range<std::uint8_t>(capture.rpc_identity->method_id))
        record.command = static_cast<std::uint8_t>(capture.rpc_identity->method_id);
    return record;
}

void push_message(InspectedFields& rows, ProtobufMessage const& message, std::size_t declared_size)
{
    if (message.bytes.empty())
        return;
    rows.push_back({std::string(message.prefix), fmt::format("{} bytes", declared_size), "protobuf message",
                    8 * message.offset, 8 * (message.offset + message.bytes.size()), 0, true, message.region});
    push_protobuf_fields(rows, message);
}

void push_header_and_body(InspectedFields& rows, ByteView message, std::span<ByteRange const> blanked)
{
    std::size_t const declared = read_big_endian<std::uint16_t>(message.first(length_size));
    auto const header = message.subspan(length_size, std::min(declared, message.size() - length_size));
    auto const body_offset = length_size + header.size();
    auto const body = message.subspan(body_offset);

    rows.push_back({"message.header_length", std::to_string(declared), "uint16 big-endian", 0, 8 * length_size, 1, true,
                    BitRegion::Header});
    push_message(rows, {"header", header, length_size, BitRegion::Header, header_field_names, blanked}, declared);
    push_message(rows, {"body", body, body_offset, BitRegion::Payload, {}, blanked}, body.size());
}

} // namespace

InspectedRecord inspect_bgs(BgsCapture const& capture, Detail detail)
{
    auto record = named_record(capture);
    if (detail == Detail::Names)
        return record;

    record.payload = capture.bytes;
    record.bit_length = 8 * record.payload.size();
    auto& rows = record.fields;
    rows.push_back({"message", fmt::format("{} bytes", record.payload.size()), "BGS RPC message", 0, record.bit_length,
                    0, true, BitRegion::Header});
    if (record.payload.size() >= length_size)
        push_header_and_body(rows, record.payload, capture.blanked);
    if (capture.note)
        rows.push_back({"error", *capture.note, "decode error", 0, record.bit_length, 0, false, BitRegion::Header});
    return record;
}

} // namespace inspect
