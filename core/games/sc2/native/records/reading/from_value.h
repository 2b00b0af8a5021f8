#pragma once
#include "core/games/sc2/bsn/expect.h"
#include "core/games/sc2/native/records/record.h"
#include "core/games/sc2/native/records/wire/targets.h"

/// Converts values that the schema decoded into the parts of typed records. Every failure is `Native`.
namespace sc2::layout {

/// An integer, or the bits of a four-character code.
CoreResult<Int128> number_of(BsnValue const&, std::string_view label);

template <std::unsigned_integral T>
CoreResult<T> unsigned_of(BsnValue const& value, std::string_view label)
{
    return narrowed<T>(TRY(number_of(value, label)), label);
}

template <std::unsigned_integral T>
CoreResult<void> from_value(BsnValue const& value, Labelled<T> target)
{
    target.value = TRY(unsigned_of<T>(value, target.label));
    return {};
}

CoreResult<void> from_value(BsnValue const&, Labelled<Int128>);
CoreResult<void> from_value(BsnValue const&, Labelled<Bytes>);
CoreResult<void> from_value(BsnValue const&, Unused);
CoreResult<void> from_value(BsnValue const&, UnusedToonName);
CoreResult<void> from_value(BsnValue const&, RealName);
CoreResult<void> from_value(BsnValue const&, ItemCount);

/// Leaves the status as it is unless the value holds a known one.
CoreResult<void> from_value(BsnValue const&, std::optional<PartyMemberStatus>&);
CoreResult<void> from_value(BsnValue const&, std::optional<ProfileAddress>&);
CoreResult<void> from_value(BsnValue const&, std::vector<BsnStruct>& frame_headers);

CoreResult<void> from_value(BsnValue const&, ProfileReadResult&);
CoreResult<void> from_value(BsnValue const&, ProfileAddressQueryResponse&);
CoreResult<void> from_value(BsnValue const&, ToonNameResolved&);
CoreResult<void> from_value(BsnValue const&, ClubSearch&);
CoreResult<void> from_value(BsnValue const&, MemberClanTag&);
CoreResult<void> from_value(BsnValue const&, ClubInviteAction&);

/// The value of the member `name`, taken out of any optionals. Null if it is missing or of another kind.
template <typename Kind>
Kind const* find_member(BsnStruct const* structure, std::string_view name)
{
    auto const* field = structure ? structure->field_named(name) : nullptr;
    return field ? bsn::unwrapped(field->value).get_if<Kind>() : nullptr;
}

/// The number as 32 bits. Empty if it is null or doesn't fit.
std::optional<std::uint32_t> as_u32(Int128 const*);

/// Calls `visit` with each value that lies directly inside a struct, an optional or a choice.
void for_each_part(BsnValue const& value, auto&& visit)
{
    if (auto const* members = value.get_if<BsnStruct>()) {
        for (auto const& field : members->fields)
            visit(field.value);
    } else if (auto const* optional = value.get_if<BsnOptional>(); optional && optional->value) {
        visit(*optional->value);
    } else if (auto const* choice = value.get_if<BsnChoice>()) {
        visit(*choice->value);
    }
}

} // namespace sc2::layout
