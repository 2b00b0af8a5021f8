#include "core/bgs/connection_messages.h"

#include <array>

namespace bgs {

using proto::field;
constexpr auto fixed = proto::Coding::Fixed;

constexpr std::array connect_request_fields{
    field<&ConnectRequest::use_bindless_rpc>(3, "use_bindless_rpc"),
};
constinit proto::Schema const ConnectRequest::schema{"ConnectRequest", connect_request_fields};

constexpr std::array bind_response_fields{
    field<&BindResponse::imported_service_id>(1, "imported_service_id"),
};
constinit proto::Schema const BindResponse::schema{"BindResponse", bind_response_fields};

constexpr std::array content_handle_fields{
    field<&ContentHandle::region, fixed>(1, "region"),
    field<&ContentHandle::usage, fixed>(2, "usage"),
    field<&ContentHandle::hash>(3, "hash"),
    field<&ContentHandle::proto_url>(4, "proto_url"),
};
constinit proto::Schema const ContentHandle::schema{"ContentHandle", content_handle_fields};

constexpr std::array connection_metering_content_handles_fields{
    field<&ConnectionMeteringContentHandles::content_handle>(1, "content_handle"),
};
constinit proto::Schema const ConnectionMeteringContentHandles::schema{"ConnectionMeteringContentHandles",
                                                                       connection_metering_content_handles_fields};

constexpr std::array connect_response_fields{
    field<&ConnectResponse::server_id>(1, "server_id"),
    field<&ConnectResponse::client_id>(2, "client_id"),
    field<&ConnectResponse::bind_result>(3, "bind_result"),
    field<&ConnectResponse::bind_response>(4, "bind_response"),
    field<&ConnectResponse::content_handle_array>(5, "content_handle_array"),
    field<&ConnectResponse::server_time>(6, "server_time"),
    field<&ConnectResponse::use_bindless_rpc>(7, "use_bindless_rpc"),
    field<&ConnectResponse::binary_content_handle_array>(8, "binary_content_handle_array"),
    field<&ConnectResponse::server_config_id>(9, "server_config_id"),
    field<&ConnectResponse::server_config_present>(10, "server_config_present"),
};
constinit proto::Schema const ConnectResponse::schema{"ConnectResponse", connect_response_fields};

constexpr std::array echo_request_fields{
    field<&EchoRequest::time, fixed>(1, "time"),
    field<&EchoRequest::network_only>(2, "network_only"),
    field<&EchoRequest::payload>(3, "payload"),
    field<&EchoRequest::forward>(4, "forward"),
    field<&EchoRequest::forward_client_id>(5, "forward_client_id"),
};
constinit proto::Schema const EchoRequest::schema{"EchoRequest", echo_request_fields};

constexpr std::array echo_response_fields{
    field<&EchoResponse::time, fixed>(1, "time"),
    field<&EchoResponse::payload>(2, "payload"),
};
constinit proto::Schema const EchoResponse::schema{"EchoResponse", echo_response_fields};

} // namespace bgs
