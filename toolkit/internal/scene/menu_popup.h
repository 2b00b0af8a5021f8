#pragma once

#include "toolkit/element.h"

#include <optional>

namespace toolkit {

/// The application's menus as one list that lies over a window. It never takes the focus, so that "Copy" and its
/// like reach the text input that has it.
class MenuPopup {
public:
    /// Does nothing if the application has no menus.
    void open(Point);
    bool is_open() const { return corner_.has_value(); }
    /// While open, the menu takes every key but typed text, which closes it and goes on to the window.
    bool key(Event const&);
    /// Nothing while closed.
    Element build(Rect window);

private:
    Element entry(size_t index, std::string_view label);
    void choose(size_t index);

    std::optional<Point> corner_;
    std::optional<size_t> highlighted_; ///< counts the items that have an action
};

} // namespace toolkit
