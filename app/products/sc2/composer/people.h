#pragma once

#include "app/products/sc2/model/sc2_ui_state.h"
#include "app/state/social_model.h"

namespace app::composer {

/// Where the trimmed needle first stands in the haystack, whatever the case of either. None for an empty needle.
std::optional<ByteRange> find_ignoring_case(std::string_view haystack, std::string_view needle);

/// What "/w" offers: friends, then the members of all conversations, then others with whom there were whispers.
ComposerPopupModel whisper_completions(Sc2UiState const&, SocialModel const&, ComposerToken const&);

/// What "@" offers: the members of the selected conversation.
ComposerPopupModel mention_completions(Sc2UiState const&, ComposerToken const&);

/// Splits the trimmed argument of "/w", which isn't empty. A name that nobody is known by is its first word.
AddressedMessage split_whisper(Sc2UiState const&, SocialModel const&, std::string_view argument);

} // namespace app::composer
