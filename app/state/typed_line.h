#pragma once

#include "core/session/audience.h"
#include "ui/foundation/text_input.h"

namespace app {

using session::Audience;

/// A line that was not delivered, or that an input has let go of.
struct UnsentLine {
    std::string text;
    Audience audience;
    bool comes_back = false; ///< The service has refused it, and the user may want to send it again.
};

/// An input whose text is sent to others: to those whom the user has named last, whoever comes to be shown meanwhile.
class TypedLine {
public:
    explicit TypedLine(std::string placeholder) : input_(ui::TextInputView::create(std::move(placeholder))) {}

    ui::TextInputView* operator->() const { return input_.get(); }
    ui::TextInputView& operator*() const { return *input_; }

    bool empty() const { return input_->text().empty(); }
    Audience const& audience() const { return audience_; }

    /// The text and all that follows is for them.
    void address(Audience);
    /// What was not delivered comes back, unless something else stands here.
    bool take_back(std::string_view text);
    /// Empties the input for good, and answers what stood there.
    UnsentLine give_up();
    /// A key is about to change the text, while its audience is addressed or nobody is.
    void hear(toolkit::Event const& key, bool addressed);

    /// Enter was pressed on what stands here, so the user may take it for sent.
    void mark_entered() { entered_ = input_->text().size(); }
    bool entered() const { return entered_ > 0; }
    /// What is typed next would go on behind it.
    bool is_as_entered() const;

    bool stray = false; ///< Some of the text was typed while nobody was addressed.

private:
    std::size_t entered_ = 0; ///< The length of the text then.

    std::shared_ptr<ui::TextInputView> input_;
    Audience audience_;
};

} // namespace app
