#pragma once
#include "core/games/sc2/native/records/toon.h"
#include "core/games/sc2/native/records/wire/wire.h"

namespace sc2::layout {

constexpr std::uint8_t max_channel_index = 6;

constexpr std::string_view presence_text(bool present)
{
    return present ? "present" : "none";
}

inline std::string_view text_or_none(std::optional<std::string> const& text)
{
    return text ? std::string_view(*text) : "none";
}

template <typename Number>
void optional_number(auto& wire, Step step, std::optional<Number>& number, unsigned bits)
{
    auto const scope = wire.enter(step);
    if (wire.choose("present", number.has_value(), optional_flag))
        wire.field("value", filled(number), NumberForm{bits, "bits"});
    wire.describe("optional", "{}", presence_text(number.has_value()));
}

void optional_bool(auto& wire, Step step, std::optional<bool>& truth)
{
    auto const scope = wire.enter(step);
    if (wire.present(truth))
        wire.field(filled(truth), boolean);
    wire.describe("optional bool", "{}", !truth ? "none" : *truth ? "true" : "false");
}

void optional_text(auto& wire, Step step, std::optional<std::string>& text, TextForm const& form)
{
    auto const scope = wire.enter(step);
    if (wire.present(text))
        wire.field(filled(text), form);
    wire.describe("optional string", "{}", text_or_none(text));
}

void toon_full_name(auto& wire, ToonFullName& toon)
{
    wire.field("region", toon.region, uint8);
    wire.field("program_id", toon.program_id, fourcc);
    wire.field("realm", toon.realm, uint32);
    wire.field("name", toon.name, toon_name_text);
}

/// The names for a character's handle and its parts in error texts.
struct HandleWords {
    std::string_view handle;
    std::string_view field;
    std::string_view program_id;
    std::string_view region;
    std::string_view realm;
};

/// A character's handle. The schema gives the width of each member.
void toon_handle(auto& wire, Step step, TypeId type, auto& handle, HandleWords const& words)
{
    auto const scope = wire.enter(step);
    auto const member = [&](char const* name, std::uint64_t number) {
        Int128 wide = number;
        wire.value(name, wire.member_type(type, name), Labelled{wide, words.handle});
        wire.narrow(wide, number, words.field);
        return number;
    };
    auto const program_id = member("m_programId", handle.program_id);
    auto const region = member("m_region", handle.region);
    auto const realm = member("m_realm", handle.realm);
    handle.id = member("m_id", handle.id);
    wire.narrow(program_id, handle.program_id, words.program_id);
    wire.narrow(region, handle.region, words.region);
    wire.narrow(realm, handle.realm, words.realm);
    wire.describe("ToonHandle", "4 fields");
}

} // namespace sc2::layout
