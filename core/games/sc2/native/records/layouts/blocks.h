/*
 * Reads two kinds of block lists: blocked accounts become entries of a page, while blocked
 * characters are only counted for a startup summary. The statements follow the wire order, so a
 * value that nobody keeps must still be consumed for the next one to start at the right bit.
 */
#pragma once
#include "core/games/sc2/native/records/connection.h"
#include "core/games/sc2/native/records/layouts/friends.h"

namespace sc2::layout {

void account_block_added_notify(auto& wire, AccountBlockPage& page)
{
    // Seven bits can announce up to 127 entries, so the maximum is needed as well: 64 is accepted,
    // 65 is too many.
    static constexpr ListForm entries{7, 64, "account block snapshot is too large"};

    optional_bool(wire, "complete", page.complete);
    auto const type = wire.type_named("Battlenet::Friends::AccountBlockContainer");
    wire.list("entries", page.entries, entries, [&](AccountBlockEntry& entry) {
        wire.unused("wire_layout_selector", obfuscation_selector(9));
        wire.field("account_id", entry.account_id, uint32);
        optional_text(wire, "nickname", entry.nickname, nickname_text);
        wire.unused("reserved", reserved(20));
        real_name(wire, type, entry.full_name);
        wire.field("role", entry.role, uint32);
        wire.describe("AccountBlockEntry", "6 fields");
    });
    wire.describe("AccountBlocks", "2 fields");
}

void blocked_toons(auto& wire, std::size_t count)
{
    auto const scope = wire.enter("entries");
    auto const type = wire.type_named("Battlenet::Friends::ToonBlockContainer");
    for (std::size_t index = 0; index < count; ++index) {
        auto const entry = wire.enter({index, 1});
        wire.member("toon", type, "m_toonName", UnusedToonName{});
        // This only selects the label in the trace. A removal adds to the item count just as an
        // addition does.
        auto removed = false;
        auto const update_bits = wire.field(removed, boolean);
        wire.note("update", update_bits, "choice", removed ? "Remove" : "Add");
        wire.describe("ToonBlockContainer", "2 fields");
    }
}

void toon_block_notify(auto& wire, StartupSummary& summary)
{
    summary.kind = StartupSummary::toon_blocks;
    // The entries aren't stored, so the count kept here is also what tells `blocked_toons` how
    // many to read.
    summary.item_count = wire.count("count", summary.item_count, {7, 64, "toon block snapshot is too large"});
    blocked_toons(wire, summary.item_count);
    optional_bool(wire, "complete", summary.complete);
    wire.describe("ToonBlocks", "2 fields");
}

} // namespace sc2::layout
