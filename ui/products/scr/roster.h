#pragma once

#include "toolkit/image.h"

namespace ui::scr {

inline constexpr float roster_row_height = 40;

enum class ScrMemberStatus : uint8_t { Online, Away, Busy, InGame, InLobby };

std::string_view status_word(ScrMemberStatus);
toolkit::Color status_color(ScrMemberStatus);

struct ScrRosterRowModel {
    toolkit::Image avatar;
    std::string_view name;
    uint32_t id = 0;
    bool is_operator = false;
    ScrMemberStatus status = ScrMemberStatus::Online;
};

/// Without a listener, the row ignores the pointer.
toolkit::Element roster_row(ScrRosterRowModel const&, bool selected, toolkit::Listener on_click = {});
toolkit::Element header_row(size_t count);

} // namespace ui::scr
