#pragma once
#include "core/bgs/entity_id.h"
#include "core/bgs/header.h"
#include "core/wire/proto_schema.h"

namespace bgs {

/// A value of one of several types. In a valid message, exactly one member is set.
struct Variant {
    std::optional<bool> bool_value;
    std::optional<std::int64_t> int_value;
    std::optional<double> float_value;
    std::optional<std::string> string_value;
    std::optional<SecretBuffer> blob_value;
    std::optional<SecretBuffer> message_value;
    std::optional<std::string> fourcc_value;
    std::optional<std::uint64_t> uint_value;
    std::optional<EntityId> entity_id_value;

    static proto::Schema const schema;
};

struct Attribute {
    std::string name;
    Variant value;

    static proto::Schema const schema;
};

/// A request to a game's own service, forwarded by the front door.
struct ClientRequest {
    std::vector<Attribute> attribute;
    std::optional<ProcessId> host;
    std::optional<EntityId> account_id;
    std::optional<EntityId> game_account_id;
    std::optional<std::uint32_t> program;

    static proto::Schema const schema;
};

struct ClientResponse {
    std::vector<Attribute> attribute;

    static proto::Schema const schema;
};

} // namespace bgs
