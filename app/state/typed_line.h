#pragma once

#include "core/session/audience.h"
#include "ui/foundation/text_input.h"

namespace app {

using session::Audience;

/// A line that was not delivered, or that an input has let go of.
struct UnsentLine {
    std::string text;
    Audience audience;
};

/// An input whose text is sent to others. Its text is for those who were shown when the user began it, whoever comes
/// to be shown meanwhile.
class TypedLine {
public:
    explicit TypedLine(std::string placeholder) : input_(ui::TextInputView::create(std::move(placeholder))) {}

    ui::TextInputView* operator->() const { return input_.get(); }
    ui::TextInputView& operator*() const { return *input_; }

    bool empty() const { return input_->text().empty(); }
    /// For whom the text is or, without one, would be.
    Audience const& audience() const;

    /// What is begun from now on is for them.
    void show(Audience);
    /// The user has picked those who are shown to read what stands here.
    void take_along();
    /// Starts over with this text, for them.
    void put(std::string_view text, Audience);
    /// What was not delivered comes back, unless something else stands here or others are shown.
    bool take_back(std::string_view text, Audience const& whose);
    /// Empties the input for good, and answers what stood there.
    UnsentLine give_up();

    /// A letter is about to come here. If the user types `on` without having seen what was left here, that is
    /// answered, and makes room. A sentence that was `cut` has begun elsewhere.
    UnsentLine hear(bool on, bool cut);

    bool lacks_letters = false; ///< Some were typed while another had the keys.
    bool left_over = false;     ///< Enter did not send it, or it has come back by itself.

private:
    std::shared_ptr<ui::TextInputView> input_;
    Audience shown_, audience_;
    std::uint64_t beginnings_ = 0; ///< Of the input, when `audience_` was noted.
};

} // namespace app
