#pragma once
#include "core/bgs/methods.h"
#include "core/wire/proto_schema.h"

namespace bgs {

struct ProcessId {
    std::uint32_t label = 0;
    std::uint32_t epoch = 0;

    static proto::Schema const schema;
};

struct ObjectAddress {
    ProcessId host;
    std::optional<std::uint64_t> object_id;

    static proto::Schema const schema;
};

/// One cause of a failed response.
struct ErrorInfo {
    ObjectAddress object_address;
    std::uint32_t status = 0;
    std::uint32_t service_hash = 0;
    std::uint32_t method_id = 0;

    static proto::Schema const schema;
};

struct FanoutTarget {
    std::optional<std::string> client_id;
    std::optional<Bytes> key;
    std::optional<std::uint64_t> object_id;

    static proto::Schema const schema;
};

/// Precedes the body of every RPC message. A response repeats the `token` of its request.
struct Header {
    std::uint32_t service_id = 0;
    std::optional<std::uint32_t> method_id;
    std::uint32_t token = 0;
    std::optional<std::uint64_t> object_id;
    std::optional<std::uint32_t> size;
    std::optional<std::uint32_t> status;
    std::vector<ErrorInfo> error;
    std::optional<std::uint64_t> timeout;
    std::optional<bool> is_response;
    std::vector<ProcessId> forward_targets;
    std::optional<std::uint32_t> service_hash;
    std::optional<std::string> client_id;
    std::vector<FanoutTarget> fanout_target;
    std::vector<std::string> client_id_fanout_target;
    std::optional<Bytes> client_record;

    static Header request(Method, std::uint32_t token);
    static Header response(std::uint32_t token);

    bool answers_a_request() const { return service_id == response_service_id; }
    /// Absent unless both `service_hash` and `method_id` are set.
    std::optional<Method> method() const;

    static proto::Schema const schema;
};

} // namespace bgs
