#pragma once

#include "ui/products/sc2/person.h"

namespace ui::sc2 {

/// Describes a conversation.
struct ChannelTooltip {
    std::string name;
    std::string kind;
    std::string identity;
    std::optional<uint16_t> shard;

    toolkit::Element render() const;
};

/// Describes a person, and names the conversation in which they were seen.
struct RosterTooltip {
    Sc2RosterEntry entry;
    std::string channel;

    toolkit::Element render() const;
};

/// Gives the element a `RosterTooltip`.
toolkit::Element with_person_tooltip(toolkit::Element, Sc2RosterEntry const&, std::string_view channel);

} // namespace ui::sc2
