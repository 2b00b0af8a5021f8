#include "core/bgs/header.h"

#include <array>

namespace bgs {

using proto::field;
constexpr auto fixed = proto::Coding::Fixed;

constexpr std::array process_id_fields{
    field<&ProcessId::label>(1, "label"),
    field<&ProcessId::epoch>(2, "epoch"),
};
constinit proto::Schema const ProcessId::schema{"ProcessId", process_id_fields};

constexpr std::array object_address_fields{
    field<&ObjectAddress::host>(1, "host"),
    field<&ObjectAddress::object_id>(2, "object_id"),
};
constinit proto::Schema const ObjectAddress::schema{"ObjectAddress", object_address_fields};

constexpr std::array error_info_fields{
    field<&ErrorInfo::object_address>(1, "object_address"),
    field<&ErrorInfo::status>(2, "status"),
    field<&ErrorInfo::service_hash>(3, "service_hash"),
    field<&ErrorInfo::method_id>(4, "method_id"),
};
constinit proto::Schema const ErrorInfo::schema{"ErrorInfo", error_info_fields};

constexpr std::array fanout_target_fields{
    field<&FanoutTarget::client_id>(1, "client_id"),
    field<&FanoutTarget::key>(2, "key"),
    field<&FanoutTarget::object_id>(3, "object_id"),
};
constinit proto::Schema const FanoutTarget::schema{"FanoutTarget", fanout_target_fields};

constexpr std::array header_fields{
    field<&Header::service_id>(1, "service_id"),
    field<&Header::method_id>(2, "method_id"),
    field<&Header::token>(3, "token"),
    field<&Header::object_id>(4, "object_id"),
    field<&Header::size>(5, "size"),
    field<&Header::status>(6, "status"),
    field<&Header::error>(7, "error"),
    field<&Header::timeout>(8, "timeout"),
    field<&Header::is_response>(9, "is_response"),
    field<&Header::forward_targets>(10, "forward_targets"),
    field<&Header::service_hash, fixed>(11, "service_hash"),
    field<&Header::client_id>(13, "client_id"),
    field<&Header::fanout_target>(14, "fanout_target"),
    field<&Header::client_id_fanout_target>(15, "client_id_fanout_target"),
    field<&Header::client_record>(16, "client_record"),
};
constinit proto::Schema const Header::schema{"Header", header_fields};

Header Header::request(Method method, std::uint32_t token)
{
    return {.method_id = method.method_id, .token = token, .service_hash = method.service_hash};
}

Header Header::response(std::uint32_t token)
{
    return {.service_id = response_service_id, .token = token};
}

std::optional<Method> Header::method() const
{
    if (!service_hash || !method_id)
        return std::nullopt;
    return Method{*service_hash, *method_id};
}

} // namespace bgs
