#pragma once

#include "ui/foundation/text_input.h"
#include "ui/patterns/transcript.h"

namespace ui {

/// A chat line. Lines differ in length, and no two are equal.
std::string sample_line(size_t number);

/// A transcript above a text input. Enter adds a line, Ctrl+C copies the selection.
class SampleChat {
public:
    explicit SampleChat(size_t line_count);

    toolkit::Element render();

    std::shared_ptr<TextInputView> const input = TextInputView::create("Say something");

private:
    toolkit::Element line(size_t index) const;
    void on_key(toolkit::Event const&);

    std::vector<RowText> lines_;
    std::shared_ptr<TranscriptSelection> selection_ = std::make_shared<TranscriptSelection>();
    toolkit::Scroll scroll_ = toolkit::new_scroll();
};

} // namespace ui
