#pragma once

#include "product/product.h"

#include <optional>
#include <string>
#include <string_view>

// What the residents say.

namespace realm {

/// A remark, and what somebody else says to it.
struct Exchange {
    std::string_view remark;
    std::string_view reply;
    /// The one game in which it makes sense.
    std::optional<ProductKind> game = {};
};

/// One after the other, round and round.
Exchange const& exchange_in(ProductKind, std::size_t turn);

/// `turn` picks among the ways to say it.
std::string greeting_for(std::string_view visitor, std::size_t turn);
std::string reply_to(ProductKind, std::string_view text, std::string_view visitor, std::size_t turn);

/// Whether the word stands in the text by itself, in any case.
bool mentions(std::string_view text, std::string_view word);

} // namespace realm
