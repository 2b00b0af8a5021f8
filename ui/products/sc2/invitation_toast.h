#pragma once

#include "toolkit/element.h"

namespace ui::sc2 {

/// The card of an invitation to a group. It slides in when it is first drawn, and out once it is answered.
struct InvitationToast {
    uint64_t invitation_id = 0;
    std::string_view inviter;
    std::string_view group;
    bool answered = false;
    Duration leaving_time{};
    toolkit::Fn<void(bool accept)> on_answer;

    toolkit::Element render() const;
};

/// The column for invitation cards, in the lower right corner of its parent.
toolkit::Element toast_stack();

} // namespace ui::sc2
