#pragma once

#include <span>
#include <string>
#include <string_view>

// What the residents say.

namespace realm {

/// A remark, and what somebody else says to it.
struct Exchange {
    std::string_view remark;
    std::string_view reply;
};

std::span<Exchange const> exchanges();

/// `turn` picks among the ways to say it.
std::string greeting_for(std::string_view visitor, std::size_t turn);
std::string reply_to(std::string_view text, std::string_view visitor, std::size_t turn);

/// Whether the word stands in the text by itself, in any case.
bool mentions(std::string_view text, std::string_view word);

} // namespace realm
