#pragma once

#include "toolkit/element.h"

namespace ui {

/// Explains a field or a control of the protocol viewer.
struct InspectorTooltip {
    std::string title, body;

    toolkit::Element render() const;
};

toolkit::Element attach_inspector_tooltip(toolkit::Element, std::string title, std::string body);

} // namespace ui
