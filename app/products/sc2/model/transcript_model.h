#pragma once

#include "app/products/sc2/model/open_channel.h"
#include "ui/products/sc2/transcript_row_model.h"

// Turns transcript entries into the contents of their rows.

namespace app {

/// Returns the person to draw in a row, ranked: `copy`, or the current member if `copy` still lacks a portrait.
ChannelMember member_row(ChannelMember const& copy, OpenChannel const&, RelationContext const&);

ui::sc2::TranscriptRowModel transcript_row_model(TranscriptEntry const&, OpenChannel const&, RelationContext const&);

/// Returns the positions of clanmates and friends in `people`. Each of them gets a separate row above a digest.
std::vector<std::size_t> related_members(std::span<ChannelMember const> people, OpenChannel const&,
                                         RelationContext const&);

/// Returns the visible entries as plain text, each with its entry number.
std::vector<ui::RowText> visible_entries(OpenChannel const&, RelationContext const&, bool show_join_leave);

} // namespace app
