#pragma once

#include "ui/foundation/text_input.h"
#include "ui/products/social/person.h"

// The pieces of a whisper conversation.

namespace ui::social {

/// No bubble or picture is wider, and no picture higher.
inline constexpr toolkit::Size largest_picture{258, 240};

/// The way back, and who the peer is.
toolkit::Element conversation_header(ProductKind, Person const& peer, toolkit::Listener on_back);

/// A picture that a message links to. Without an image the link stands in its place, so that nothing said is lost.
struct LinkedPicture {
    std::string link;
    toolkit::Image image;
};

/// One message: the user's own on the right, the peer's on the left.
struct ConversationLine {
    uint64_t number = 0;
    std::string_view time_label; ///< above it, unless empty
    bool outgoing = false;
    bool continues = false; ///< the line before is from the same side
    std::string text;       ///< without the links to pictures; no bubble if empty
    std::vector<LinkedPicture> pictures;

    toolkit::Element render(ProductKind) const;
};

toolkit::Element no_messages_row(ProductKind, std::string_view peer);

/// Also gives the input the game's caret and placeholder colour.
toolkit::Element whisper_box(ProductKind, TextInputView&, bool active);

} // namespace ui::social
