#pragma once
#include "core/bgs/attributes.h"

#include <variant>

namespace bgs {

/// An encoded message that an attribute carries unread.
struct MessageValue {
    SecretBuffer bytes;
};

struct FourCcValue {
    std::string text;
};

/// The one value of a `Variant`.
using AttributeValue = std::variant<bool, std::int64_t, double, std::string, SecretBuffer, MessageValue, FourCcValue,
                                    std::uint64_t, EntityId>;

CoreResult<AttributeValue> only_value_of(Variant);

/// Safe to show: it keeps texts, bytes and ids to itself.
std::string debug_text(AttributeValue const&);

} // namespace bgs
