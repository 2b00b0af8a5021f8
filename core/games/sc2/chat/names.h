#pragma once

#include <string_view>

namespace sc2::chat {

/// "Mira" of "Mira#1234". Any other text stays whole.
std::string_view strip_discriminator(std::string_view name);

} // namespace sc2::chat
