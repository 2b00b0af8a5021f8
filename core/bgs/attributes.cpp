#include "core/bgs/attributes.h"

#include <array>

namespace bgs {

using proto::field;
constexpr auto fixed = proto::Coding::Fixed;

constexpr std::array variant_fields{
    field<&Variant::bool_value>(2, "bool_value"),
    field<&Variant::int_value>(3, "int_value"),
    field<&Variant::float_value>(4, "float_value"),
    field<&Variant::string_value>(5, "string_value"),
    field<&Variant::blob_value>(6, "blob_value"),
    field<&Variant::message_value>(7, "message_value"),
    field<&Variant::fourcc_value>(8, "fourcc_value"),
    field<&Variant::uint_value>(9, "uint_value"),
    field<&Variant::entity_id_value>(10, "entity_id_value"),
};
constinit proto::Schema const Variant::schema{"Variant", variant_fields};

constexpr std::array attribute_fields{
    field<&Attribute::name>(1, "name"),
    field<&Attribute::value>(2, "value"),
};
constinit proto::Schema const Attribute::schema{"Attribute", attribute_fields};

constexpr std::array client_request_fields{
    field<&ClientRequest::attribute>(1, "attribute"),    field<&ClientRequest::host>(2, "host"),
    field<&ClientRequest::account_id>(3, "account_id"),  field<&ClientRequest::game_account_id>(4, "game_account_id"),
    field<&ClientRequest::program, fixed>(5, "program"),
};
constinit proto::Schema const ClientRequest::schema{"ClientRequest", client_request_fields};

constexpr std::array client_response_fields{
    field<&ClientResponse::attribute>(1, "attribute"),
};
constinit proto::Schema const ClientResponse::schema{"ClientResponse", client_response_fields};

} // namespace bgs
