#pragma once

#include "app/products/sc2/model/open_channel.h"
#include "ui/products/sc2/transcript_row_model.h"

// From a transcript's entries to what its rows show.

namespace app {

/// The person as the conversation knows them by now, and ranked if there are `relations`.
ChannelMember member_row(ChannelMember const& copy, OpenChannel const&, RelationContext const* relations);

ui::sc2::TranscriptRowModel transcript_row_model(TranscriptEntry const&, OpenChannel const&,
                                                 RelationContext const* relations);

/// The positions of the clanmates and friends among `people`. A digest gives them rows of their own.
std::vector<std::size_t> related_members(std::span<ChannelMember const> people, OpenChannel const&,
                                         RelationContext const&);

/// The entries that are shown, by their numbers and as plain text.
std::vector<ui::RowText> visible_entries(OpenChannel const&, bool show_join_leave);

} // namespace app
