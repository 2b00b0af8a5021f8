/*
 * Reads message frames, the site information for the startup summary and pages of cached stream
 * items. The first two find their members by name in the record's schema type, while the item page
 * has its sequence of fields written out here.
 */
#pragma once
#include "core/games/sc2/native/records/connection.h"
#include "core/games/sc2/native/records/wire/wire.h"

namespace sc2::layout {

void message_frame(auto& wire, ConnectionMessageFrame& frame)
{
    auto const type = wire.record_type();
    wire.member("m_payload", type, "m_payload", Labelled{frame.payload, "message frame payload"});
    wire.member("m_frameType", type, "m_frameType", Labelled{frame.frame_type, "message frame type"});
    wire.member("m_headers", type, "m_headers", frame.headers);
    wire.describe("MessageFrame", "3 fields");
}

void game_site_info(auto& wire, StartupSummary& summary)
{
    auto const type = wire.record_type();
    summary.kind = StartupSummary::game_site_info;
    wire.unused_members(type, {"m_externalIp4Addr"});
    // Stores the number of items and not the items themselves.
    wire.member("m_siteData", type, "m_siteData", ItemCount{summary.item_count});
    // The end of a record is only known by reading all its members, so any others in the schema must be read as well.
    for (auto const* name : wire.members_besides(type, {"m_externalIp4Addr", "m_siteData"}))
        wire.unused_member(name, type, name);
    wire.describe("GameSiteInfo", "2 fields");
}

void stream_items_response(auto& wire, CacheStreamItems& page)
{
    // Six bits could announce 63 items, but more than 49 are refused.
    wire.list("items", page.items, {6, 49, "cache response contains too many items"}, [&](CacheStreamItem& item) {
        wire.unused("wire_layout_selector", obfuscation_selector(23));
        wire.bytes("content_handle", item.content_handle);
        wire.field("publication_time", item.publication_time, int32);
        wire.describe("CacheStreamItem", "3 fields");
    });
    // The numbers that place the page within the whole stream come after its items, so they aren't
    // known while the items are being read.
    wire.field("token", page.token, uint32);
    wire.field("total_items", page.total_items, uint16);
    wire.field("offset", page.offset, uint16);
    wire.describe("CacheStreamItems", "4 fields");
}

} // namespace sc2::layout
