#pragma once
#include "core/bgs/attributes.h"

#include <variant>

namespace bgs {

/// An encoded message, left undecoded.
struct MessageValue {
    SecretBuffer bytes;
};

struct FourCcValue {
    std::string text;
};

/// The value that is set in a `Variant`.
using AttributeValue = std::variant<bool, std::int64_t, double, std::string, SecretBuffer, MessageValue, FourCcValue,
                                    std::uint64_t, EntityId>;

CoreResult<AttributeValue> only_value_of(Variant);

/// Safe to log: leaves out texts, bytes and ids.
std::string debug_text(AttributeValue const&);

} // namespace bgs
