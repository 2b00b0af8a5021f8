#include "app/state/typed_line.h"

namespace app {

Audience const& TypedLine::audience() const
{
    return empty() || input_->beginnings != beginnings_ ? shown_ : audience_;
}

void TypedLine::show(Audience shown)
{
    // An input that has been emptied lacks nothing, whether a key or a paste comes next.
    lacks_letters &= !empty();
    // An undo must not bring back what was meant for others.
    if (audience_ != audience() || (empty() && shown_ != shown))
        input_->forget_history();
    audience_ = audience();
    beginnings_ = input_->beginnings;
    shown_ = std::move(shown);
}

void TypedLine::take_along()
{
    input_->forget_history();
    audience_ = shown_;
    left_over = false;
}

void TypedLine::put(std::string_view text, Audience whose)
{
    input_->reset(text);
    audience_ = std::move(whose);
    beginnings_ = input_->beginnings;
    lacks_letters = left_over = false;
}

bool TypedLine::take_back(std::string_view text, Audience const& whose)
{
    if (!empty() || whose != shown_ || whose.key.empty())
        return false;
    put(text, whose);
    return left_over = true;
}

UnsentLine TypedLine::give_up()
{
    UnsentLine given_up{input_->text(), audience()};
    put({}, shown_);
    return given_up;
}

UnsentLine TypedLine::hear(bool on, bool cut)
{
    auto left = std::exchange(left_over, false) && on ? give_up() : UnsentLine{};
    left.audience.key.clear(); // Or it would be back before the letter is here.
    lacks_letters = cut || (lacks_letters && on && !empty());
    // Whoever has paused, and goes on in front of others, has written for neither.
    if (!on && !empty() && audience() != shown_) {
        audience_ = {{}, audience().name};
        beginnings_ = input_->beginnings;
    }
    // What begins in the middle of a sentence is for none of those who are shown.
    if (cut && empty())
        shown_ = {};
    return left;
}

} // namespace app
