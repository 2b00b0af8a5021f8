#pragma once
#include "core/bgs/header.h"
#include "core/wire/proto_schema.h"

namespace bgs {

struct ConnectRequest {
    std::optional<bool> use_bindless_rpc;

    static proto::Schema const schema;
};

struct BindResponse {
    std::vector<std::uint32_t> imported_service_id;

    static proto::Schema const schema;
};

struct ContentHandle {
    std::uint32_t region = 0;
    std::uint32_t usage = 0;
    Bytes hash;
    std::optional<std::string> proto_url;

    static proto::Schema const schema;
};

struct ConnectionMeteringContentHandles {
    std::vector<ContentHandle> content_handle;

    static proto::Schema const schema;
};

struct ConnectResponse {
    ProcessId server_id;
    std::optional<ProcessId> client_id;
    std::optional<std::uint32_t> bind_result;
    std::optional<BindResponse> bind_response;
    std::optional<ConnectionMeteringContentHandles> content_handle_array;
    std::optional<std::uint64_t> server_time;
    std::optional<bool> use_bindless_rpc;
    std::optional<ConnectionMeteringContentHandles> binary_content_handle_array;
    std::optional<std::string> server_config_id;
    std::optional<bool> server_config_present;

    static proto::Schema const schema;
};

/// The server's check that the client still responds.
struct EchoRequest {
    std::optional<std::uint64_t> time;
    std::optional<bool> network_only;
    std::optional<Bytes> payload;
    std::optional<ProcessId> forward;
    std::optional<std::string> forward_client_id;

    static proto::Schema const schema;
};

struct EchoResponse {
    std::optional<std::uint64_t> time;
    std::optional<Bytes> payload;

    static proto::Schema const schema;
};

} // namespace bgs
