#pragma once

#include "toolkit/element.h"

#include <optional>

namespace toolkit {

/// The application's menus as one list on top of a window. The popup never takes the focus, so that actions such as
/// "Copy" reach the focused text input. An item whose action is bound to a key does what the key does.
class MenuPopup {
public:
    /// Does nothing if the application has no menus.
    void open(Point);
    bool is_open() const { return corner_.has_value(); }
    /// While open, the menu takes every key but typed text, which closes it and goes on to the window.
    bool key(Event const&);
    /// Returns an empty element while the menus are closed.
    Element build(Rect window);

private:
    Element entry(size_t index, std::string_view label);
    void choose(size_t index);

    std::optional<Point> corner_;
    std::optional<size_t> highlighted_; ///< among the items that have an action
};

} // namespace toolkit
