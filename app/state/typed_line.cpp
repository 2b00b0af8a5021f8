/*
 * Keeps a line of input together with the audience it is for and the length it had when it was
 * last marked as entered, by which a later key is known to go on behind words the user may take
 * for sent.
 */
#include "app/state/typed_line.h"

namespace app {

void TypedLine::address(Audience audience)
{
    // An undo must not bring back what was meant for others.
    if (audience != audience_)
        input_->forget_history();
    audience_ = std::move(audience);
}

bool TypedLine::take_back(std::string_view text)
{
    if (!empty())
        return false;
    input_->reset(text);
    stray = false;
    mark_entered();
    return true;
}

UnsentLine TypedLine::give_up()
{
    UnsentLine given_up{input_->text(), audience_};
    input_->reset();
    stray = false;
    entered_ = 0;
    return given_up;
}

void TypedLine::hear(toolkit::Event const& key, bool addressed)
{
    auto& line = input_->state;
    bool const writes_over = line.selected_text().size() == line.text.size() && (!key.typed.empty() || key.key == "v");
    // Parts new words from entered ones: "hi" and then "y" give "hi y". The space makes the line
    // longer than entered_, so the next key adds no other.
    if (is_as_entered() && !key.typed.empty() && key.typed != " " && !line.text.ends_with(' '))
        line.replace_range(line.selected_range, " ", ui::WithUndo::No);
    if (empty() || writes_over) {
        stray = false;
        entered_ = 0;
    }
    stray |= !addressed;
}

bool TypedLine::is_as_entered() const
{
    auto const& line = input_->state;
    return entered() && line.text.size() == entered_ && line.caret() == entered_ && line.selected_range.empty();
}

} // namespace app
