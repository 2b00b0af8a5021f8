#pragma once

#include "app/products/sc2/composer/popup_model.h"
#include "system/clock.h"

namespace app {

/// The name and the message that follow a "/w".
struct AddressedMessage {
    std::string name; ///< As the user has typed it.
    std::string message;
    std::optional<Addressee> addressee; ///< None if the name fits several people.
    /// False if the name only matches inside a longer name. Then the message isn't sent at once.
    bool matches_start = false;
};

/// The state of the completion popup of the composer.
struct CompletionState {
    /// The text and the cursor of the composer when the popup was last updated.
    struct Snapshot {
        std::string text;
        std::size_t cursor = 0;
    };
    /// A popup that fades out.
    struct Closing {
        ComposerPopupModel model;
        Choice highlighted;
        Instant started;
    };

    static constexpr Duration closing_time = 160ms;

    Snapshot snapshot;
    /// The suggestions for `snapshot`, even while the popup is hidden.
    std::optional<ComposerPopupModel> offer;
    bool pointed_at = false; ///< The pointer has moved on the popup. False if the popup opened under a resting pointer.
    /// The "/w" command that is being typed. The addressee is looked up when the name is typed, and stays the same if
    /// somebody else takes that name.
    std::optional<AddressedMessage> typed_whisper;
    bool dismissed = false;       ///< Reset when the text changes or the composer gets focus again.
    Choice highlighted;           ///< The highlighted row, which `offer` may no longer contain.
    std::uint64_t generation = 0; ///< Incremented whenever the popup opens, to restart the opening animation.
    std::optional<Closing> closing;
    bool focus_seen = false; ///< The composer had the focus in the last frame.

    /// Whether the user is typing a command or a mention.
    bool wanted() const { return !dismissed && composer::token_at_cursor(snapshot.text, snapshot.cursor); }
    ComposerPopupModel const* showing() const { return offer && !dismissed ? &*offer : nullptr; }
};

} // namespace app
