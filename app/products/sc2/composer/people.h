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

struct AddressedMessage {
    Addressee addressee;
    std::string message;
    /// The user may have meant another: the name only has the typed letters in it, or has several bearers.
    bool in_doubt = false;
};

/// Splits the trimmed argument of "/w", which isn't empty. The person is the one with the longest name that it begins
/// with, or else the only one whose name contains its beginning, or else whoever goes by its first word.
AddressedMessage split_whisper(Sc2UiState const&, SocialModel const&, std::string_view argument);

/// The one member of the joined conversations who has this name and number.
std::optional<WhisperTarget> find_member(Sc2UiState const&, std::string const& full_name);

} // namespace app::composer
