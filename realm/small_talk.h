#pragma once

#include "product/product.h"

#include <optional>
#include <string>
#include <string_view>

// What the residents say.

namespace realm {

/// A remark and another resident's reply.
struct Exchange {
    std::string_view remark;
    std::string_view reply;
    /// The only game in which the exchange makes sense, if there is one.
    std::optional<ProductKind> game = {};
};

/// Returns the game's exchanges in turn and starts again after the last.
Exchange const& exchange_in(ProductKind, std::size_t turn);

/// `turn` selects one of several wordings.
std::string greeting_for(std::string_view visitor, std::size_t turn);
std::string reply_to(ProductKind, std::string_view text, std::string_view visitor, std::size_t turn);

/// Whether the text contains this word as a whole word, ignoring case.
bool mentions(std::string_view text, std::string_view word);

} // namespace realm
