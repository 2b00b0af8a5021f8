#pragma once

#include "ui/foundation/text_input.h"
#include "ui/products/social/person.h"

// The pieces of a whisper conversation.

namespace ui::social {

/// The maximum size of a picture, and the maximum width of a bubble.
inline constexpr toolkit::Size largest_picture{258, 240};

/// The header of a conversation: a back button and the peer.
toolkit::Element conversation_header(ProductKind, Person const& peer, toolkit::Listener on_back);

/// A picture that a message links to. Without an image, the link is shown instead.
struct LinkedPicture {
    std::string link;
    toolkit::Image image;
};

/// One message: the user's own on the right, the peer's on the left.
struct ConversationLine {
    uint64_t number = 0;
    std::string_view time_label; ///< shown above the line, unless empty
    bool outgoing = false;
    bool continues = false; ///< the previous line has the same sender
    std::string text;       ///< without the links to pictures; no bubble if empty
    std::vector<LinkedPicture> pictures;

    toolkit::Element render(ProductKind) const;
};

toolkit::Element no_messages_row(ProductKind, std::string_view peer);

/// The box around the whisper input, which also gets the game's caret and placeholder colour.
toolkit::Element whisper_box(ProductKind, TextInputView&, bool active);

} // namespace ui::social
