#pragma once
#include "core/wire/proto_schema.h"

namespace bgs {

/// Identifies an account or a game account. The account id shown to users is `low`.
struct EntityId {
    std::uint64_t high = 0;
    std::uint64_t low = 0;

    bool operator==(EntityId const&) const = default;

    static proto::Schema const schema;
};

} // namespace bgs
