#pragma once

#include "app/products/sc2/composer/popup_model.h"
#include "system/clock.h"

namespace app {

/// What follows a "/w".
struct AddressedMessage {
    std::string name; ///< As the user has typed it.
    std::string message;
    std::optional<Addressee> addressee; ///< None if the name fits several people.
    bool by_whole_name = false;         ///< And not merely by some letters of it, which may be meant for another.
};

/// The completion popup of the composer, and what it was made for.
struct CompletionState {
    /// The composer as it was last examined.
    struct Snapshot {
        std::string text;
        std::size_t cursor = 0;
    };
    /// A popup that fades out.
    struct Closing {
        ComposerPopupModel model;
        Choice lit;
        Instant started;
    };

    static constexpr Duration closing_time = 160ms;

    Snapshot snapshot;
    /// What there is to offer for the snapshot, shown or not.
    std::optional<ComposerPopupModel> offer;
    bool pointed_at = false; ///< The pointer was moved to where it is on the popup.
    /// The message in it, for whoever was called so when the name was typed. Others may have come to bear it.
    std::optional<AddressedMessage> begun;
    bool dismissed = false;       ///< Until the text changes or the composer takes the focus anew.
    Choice lit;                   ///< What the keyboard points at, which may have gone.
    std::uint64_t generation = 0; ///< Raised whenever the popup opens afresh, to play its entrance again.
    std::optional<Closing> closing;
    bool focus_seen = false; ///< The composer had the focus in the last frame.

    /// A command or a mention is being written, so the composer holds on to the keys.
    bool wanted() const { return !dismissed && composer::token_at_cursor(snapshot.text, snapshot.cursor); }
    ComposerPopupModel const* showing() const { return offer && !dismissed ? &*offer : nullptr; }
};

} // namespace app
