#pragma once
#include "core/games/sc2/native/records/presence.h"
#include "core/games/sc2/native/records/wire/wire.h"

namespace sc2::layout {

constexpr bool is_presence_field_type(std::uint8_t identifier)
{
    return identifier <= 25 || identifier == 255;
}

void presence_fixed_size(auto& wire, std::optional<std::uint16_t>& size)
{
    auto const scope = wire.enter("fixed_size");
    if (wire.choose(size.has_value(), inverted_boolean)) {
        wire.field(filled(size), uint16);
        wire.describe("optional uint16", "{}", *size);
    } else {
        wire.describe("optional uint16", "none");
    }
}

void presence_field(auto& wire, PresenceField& field)
{
    auto const flag = [&](Step step, std::uint8_t bit) {
        if (wire.choose(step, (field.flags.bits & bit) != 0, boolean))
            field.flags.bits |= bit;
    };
    flag("client_only", PresenceFieldFlags::client_only);
    flag("writable", PresenceFieldFlags::writable);
    flag("ephemeral", PresenceFieldFlags::ephemeral);
    presence_fixed_size(wire, field.fixed_size);
    flag("server_only", PresenceFieldFlags::server_only);
    wire.field("identifier", field.identifier, uint8);
    wire.require(is_presence_field_type(field.identifier), "presence announcement contains an unknown field type");
    wire.field("handle", field.handle, uint32);
    wire.describe("PresenceField", "7 fields");
}

void field_spec_announce(auto& wire, PresenceFields& fields)
{
    static constexpr ListForm entries{7, 100, "presence announcement contains too many field definitions"};

    wire.list("entries", fields.entries, entries, [&](PresenceField& field) { presence_field(wire, field); });
    wire.describe("PresenceFields", "1 field");
}

void presence_numbers(auto& wire, Step step, auto& numbers, NumberForm const& form)
{
    wire.list(step, numbers, {.count_bits = 4}, [&](auto& number) { wire.field(here, number, form); });
}

void presence_target(auto& wire)
{
    auto const scope = wire.enter("optional_target");
    if (!wire.choose(false, optional_flag))
        return wire.describe("optional", "none");
    auto const flag = wire.choose(0u, wire_flag);
    auto const id = wire.choose(0u, uint32);
    wire.describe("optional", "flag {}, id {}", flag, id);
}

void presence_update_notify(auto& wire, PresenceUpdate& update)
{
    static constexpr ListForm field_data{11, 1024, "presence update field data is too large"};

    wire.unused("wire_layout_selector", obfuscation_selector(19));
    wire.field("online", update.online, inverted_boolean);
    wire.field("local_presence_id", update.local_presence_id, uint32);
    wire.field("master_presence_id", update.master_presence_id, uint32);
    update.field_data.resize(wire.count(update.field_data.size(), field_data));
    wire.bytes("field_data", update.field_data);
    wire.unused("reserved", reserved(11));
    presence_numbers(wire, "cleared_handles", update.cleared_handles, uint32);
    presence_numbers(wire, "handles", update.handles, uint32);
    presence_numbers(wire, "variable_sizes", update.variable_sizes, uint16);
    presence_target(wire);
    wire.unused("trailing_selector", obfuscation_selector(8));
    wire.describe("PresenceUpdate", "10 fields");
}

} // namespace sc2::layout
