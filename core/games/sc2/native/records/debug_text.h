#pragma once
#include "core/games/sc2/native/records/outline.h"

#include <string>

namespace sc2 {

enum class DebugForm { Compact, MultiLine };

/// For developers: `ChatMessage(ChatMessage { channel_index: 2, member_handle: 17, body: "hi" })`.
/// Content handles are omitted, and message frames show only the sizes of their content.
std::string debug_fmt(Outline const&, DebugForm = DebugForm::Compact);

template <typename Shown>
requires requires(Shown const& shown)
{
    outline_of(shown);
}
std::string debug_fmt(Shown const& shown, DebugForm form = DebugForm::Compact)
{
    return debug_fmt(outline_of(shown), form);
}

} // namespace sc2
