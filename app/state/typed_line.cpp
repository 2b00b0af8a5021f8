#include "app/state/typed_line.h"

namespace app {

void TypedLine::address(Audience audience)
{
    // An undo must not bring back what was meant for others.
    if (audience != audience_)
        input_->forget_history();
    audience_ = std::move(audience);
}

bool TypedLine::take_back(std::string_view text, Audience const& whose)
{
    if (!empty() || whose != audience_ || whose.key.empty())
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

UnsentLine TypedLine::hear(toolkit::Event const& key, bool addressed)
{
    UnsentLine left;
    auto& line = input_->state;
    bool const goes_on =
        is_as_entered() && line.caret() == entered_ && line.selected_range.empty() && !key.typed.empty();
    bool const writes_over = line.selected_text().size() == line.text.size() && (!key.typed.empty() || key.key == "v");
    if (empty() || writes_over) {
        stray = false;
        entered_ = 0;
    } else if (goes_on && key.typed == "/") {
        left = give_up();
    }
    if (goes_on && !line.text.empty() && !line.text.ends_with(' ') && key.typed != " ")
        line.replace_range(line.selected_range, " ", ui::WithUndo::No);
    stray |= !addressed;
    return left;
}

} // namespace app
