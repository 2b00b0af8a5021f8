#pragma once

#include "app/products/sc2/model/sc2_ui_state.h"
#include "app/state/social_model.h"

namespace app::composer {

/// Returns the first match of the trimmed needle in the haystack, ignoring case. None for an empty needle.
std::optional<ByteRange> find_ignoring_case(std::string_view haystack, std::string_view needle);

/// The suggestions for "/w": friends, then members of all conversations, then other people from whisper conversations.
ComposerPopupModel whisper_completions(Sc2UiState const&, SocialModel const&, ComposerToken const&);

/// The suggestions for "@": the members of the selected conversation.
ComposerPopupModel mention_completions(Sc2UiState const&, ComposerToken const&);

/// Splits the argument of "/w" into name and message. The argument must be trimmed and not empty. If it begins with no
/// known name, the first word is the name.
AddressedMessage split_whisper(Sc2UiState const&, SocialModel const&, std::string_view argument);

} // namespace app::composer
